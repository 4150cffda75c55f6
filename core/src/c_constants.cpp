#include "kest_core.h"

int kest_core_default_common_cache_word_limit()
{
    return 0;
}

int kest_core_max_common_cache_word_limit()
{
    return 0;
}

int kest_core_min_common_cache_word_limit()
{
    return 0;
}

int kest_core_max_marquee_text_length()
{
    return 0;
}

int kest_core_default_one()
{
    return 0;
}

int kest_core_default_value_20()
{
    return 0;
}

int kest_core_default_value_500()
{
    return 0;
}

double kest_core_default_value_4()
{
    return 0.0;
}

double kest_core_default_value_0()
{
    return 0.0;
}

double kest_core_default_value_045()
{
    return 0.0;
}

double kest_core_default_scale()
{
    return 0.0;
}

double kest_core_default_music_volume()
{
    return 0.0;
}

int kest_core_limit_256()
{
    return 0;
}

int kest_core_limit_2000()
{
    return 0;
}

int kest_core_limit_10000()
{
    return 0;
}

int kest_core_limit_1mib()
{
    return 0;
}

int kest_core_max_json_file_bytes()
{
    return 0;
}

int kest_event_recovery_schema_version()
{
    return 0;
}

int kest_recovery_limit_50()
{
    return 0;
}

int kest_recovery_max_archive_bytes()
{
    return 0;
}

int kest_cdg_max_file_bytes()
{
    return 0;
}

int kest_lyrics_sync_limit_ms()
{
    return 0;
}

int kest_profile_limit_80()
{
    return 0;
}

int kest_queue_recent_performance_window()
{
    return 0;
}

const char *kest_diagnostics_redacted_text()
{
    return "";
}

const char *kest_filler_default_playlist_name()
{
    return "";
}

int kest_remote_default_port()
{
    return 0;
}

int kest_remote_connection_limit()
{
    return 0;
}

int kest_remote_timeout_seconds()
{
    return 0;
}

int kest_remote_limit_3()
{
    return 0;
}

int kest_remote_limit_120()
{
    return 0;
}

int kest_remote_limit_2048()
{
    return 0;
}

int kest_remote_limit_4096()
{
    return 0;
}

int kest_remote_size_limit_64k()
{
    return 0;
}

int kest_remote_size_limit_128k()
{
    return 0;
}

const char *kest_audience_default_marquee_direction()
{
    return "";
}

int kest_audience_default_value_36()
{
    return 0;
}

const char *kest_audience_default_progress_bar_position()
{
    return "";
}

double kest_audience_default_text_shadow_strength()
{
    return 0.0;
}

int kest_audience_text_field_count()
{
    return 0;
}

int kest_audience_text_field_default_font_size(uint64_t)
{
    return 0;
}

int kest_audience_text_field_default_x(uint64_t)
{
    return 0;
}

int kest_audience_text_field_default_y(uint64_t)
{
    return 0;
}

const char *kest_capabilities_option_name(uint64_t)
{
    return "";
}

int kest_library_max_visible_search_rows()
{
    return 0;
}

int kest_library_page_size_option_count()
{
    return 0;
}

int kest_library_page_size_option(uint64_t)
{
    return 0;
}

int kest_filler_audio_extension_count()
{
    return 0;
}

const char *kest_filler_audio_extension(uint64_t)
{
    return "";
}

int kest_media_extension_count()
{
    return 0;
}

const char *kest_queue_media_extension(uint64_t)
{
    return "";
}

const char *kest_soundboard_audio_extension(uint64_t)
{
    return "";
}
