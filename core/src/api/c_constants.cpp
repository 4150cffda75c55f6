#include "kest_core.h"

#include "library/media_types.h"

#include <iterator>

// Several names share a value by chance and may part one day: callers choose the name that fits their use.
#define KEST_CONSTANT(type, name, value)                                                                               \
    type name()                                                                                                        \
    {                                                                                                                  \
        return value;                                                                                                  \
    }

KEST_CONSTANT(int, kest_core_default_common_cache_word_limit, 25000)
KEST_CONSTANT(int, kest_core_max_common_cache_word_limit, 50000)
KEST_CONSTANT(int, kest_core_min_common_cache_word_limit, 100)
KEST_CONSTANT(int, kest_core_max_marquee_text_length, 512)
KEST_CONSTANT(int, kest_core_default_one, 1)
KEST_CONSTANT(int, kest_core_default_value_20, 20)
KEST_CONSTANT(int, kest_core_default_value_500, 500)
KEST_CONSTANT(double, kest_core_default_value_4, 4.0)
KEST_CONSTANT(double, kest_core_default_value_0, 0.0)
KEST_CONSTANT(double, kest_core_default_value_045, 0.45)
KEST_CONSTANT(double, kest_core_default_scale, 1.0)
KEST_CONSTANT(double, kest_core_default_music_volume, 0.85)
KEST_CONSTANT(int, kest_core_limit_256, 256)
KEST_CONSTANT(int, kest_core_limit_2000, 2000)
KEST_CONSTANT(int, kest_core_limit_10000, 10000)
KEST_CONSTANT(int, kest_core_limit_1mib, 1024 * 1024)
KEST_CONSTANT(int, kest_core_max_json_file_bytes, 32 * 1024 * 1024)
KEST_CONSTANT(int, kest_event_recovery_schema_version, 2)
KEST_CONSTANT(int, kest_recovery_limit_50, 50)
KEST_CONSTANT(int, kest_recovery_max_archive_bytes, 256 * 1024 * 1024)
KEST_CONSTANT(int, kest_cdg_max_file_bytes, 64 * 1024 * 1024)
KEST_CONSTANT(int, kest_lyrics_sync_limit_ms, 5000)
KEST_CONSTANT(int, kest_profile_limit_80, 80)
KEST_CONSTANT(int, kest_queue_recent_performance_window, 25)
KEST_CONSTANT(const char *, kest_diagnostics_redacted_text, "[redacted]")
KEST_CONSTANT(const char *, kest_filler_default_playlist_name, "Default")

KEST_CONSTANT(int, kest_remote_default_port, 8090)
KEST_CONSTANT(int, kest_remote_connection_limit, 64)
KEST_CONSTANT(int, kest_remote_timeout_seconds, 30)
KEST_CONSTANT(int, kest_remote_limit_3, 3)
KEST_CONSTANT(int, kest_remote_limit_120, 120)
KEST_CONSTANT(int, kest_remote_limit_2048, 2048)
KEST_CONSTANT(int, kest_remote_limit_4096, 4096)
KEST_CONSTANT(int, kest_remote_size_limit_64k, 64 * 1024)
KEST_CONSTANT(int, kest_remote_size_limit_128k, 128 * 1024)

KEST_CONSTANT(const char *, kest_audience_default_marquee_direction, "rightToLeft")
KEST_CONSTANT(int, kest_audience_default_value_36, 36)
KEST_CONSTANT(const char *, kest_audience_default_progress_bar_position, "top")
KEST_CONSTANT(double, kest_audience_default_text_shadow_strength, 0.72)
KEST_CONSTANT(int, kest_library_max_visible_search_rows, 250)

namespace {

constexpr int textFieldFontSizes[] = {58, 34, 34, 34, 34};
constexpr int textFieldRows[] = {120, 230, 300, 370, 440};
constexpr const char *capabilityOptions[] = {"--capabilities", "--debugging", "--diagnostic-dump", "--crash-dumps",
                                             "--no-crash-dumps"};
constexpr int pageSizes[] = {100, 250, 500, 1000};
constexpr const char *fillerExtensions[] = {"mp3", "m4a", "aac", "wav", "aif", "aiff", "flac", "mp4", "m4v", "mov"};
constexpr const char *soundboardExtensions[] = {"mp3", "wav", "m4a", "aif", "aiff", "caf"};

template <typename Table, typename Value>
Value entryOf(const Table &table, uint64_t index, Value otherwise)
{
    return index < std::size(table) ? table[index] : otherwise;
}

} // namespace

KEST_CONSTANT(int, kest_audience_text_field_count, std::size(textFieldRows))
KEST_CONSTANT(int, kest_library_page_size_option_count, std::size(pageSizes))
KEST_CONSTANT(int, kest_filler_audio_extension_count, std::size(fillerExtensions))
KEST_CONSTANT(int, kest_media_extension_count, std::size(soundboardExtensions))

int kest_audience_text_field_default_font_size(uint64_t index)
{
    return entryOf(textFieldFontSizes, index, 0);
}

int kest_audience_text_field_default_x(uint64_t index)
{
    return index < std::size(textFieldRows) ? 120 : 0;
}

int kest_audience_text_field_default_y(uint64_t index)
{
    return entryOf(textFieldRows, index, 0);
}

const char *kest_capabilities_option_name(uint64_t index)
{
    return entryOf(capabilityOptions, index, "");
}

int kest_library_page_size_option(uint64_t index)
{
    return entryOf(pageSizes, index, 250);
}

const char *kest_filler_audio_extension(uint64_t index)
{
    return entryOf(fillerExtensions, index, "");
}

const char *kest_queue_media_extension(uint64_t index)
{
    return entryOf(kest::core::mediaExtensions(), index, "");
}

const char *kest_soundboard_audio_extension(uint64_t index)
{
    return entryOf(soundboardExtensions, index, "");
}
