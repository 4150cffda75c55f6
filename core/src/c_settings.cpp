#include "kest_core.h"

int kest_settings_clamp_application_font_size(int)
{
    return 0;
}

int kest_settings_clamp_marquee_speed(int)
{
    return 0;
}

int kest_settings_clamp_progress_bar_thickness(int)
{
    return 0;
}

int kest_settings_clamp_marquee_singer_count(int)
{
    return 0;
}

int kest_settings_clamp_karaoke_skip_seconds(int)
{
    return 0;
}

int kest_settings_clamp_intro_outro_fade_seconds(int)
{
    return 0;
}

int kest_settings_clamp_jog_seconds(int)
{
    return 0;
}

int kest_settings_clamp_key_semitones(int)
{
    return 0;
}

int kest_settings_clamp_remote_queue_port(int)
{
    return 0;
}

int kest_settings_clamp_statistics_snapshot_limit(int)
{
    return 0;
}

double kest_settings_clamp_audience_font_size(double, double)
{
    return 0.0;
}

int kest_settings_clamp_audience_position(double, int)
{
    return 0;
}

double kest_settings_clamp_text_shadow_strength(double)
{
    return 0.0;
}

double kest_settings_clamp_equalizer_gain(double)
{
    return 0.0;
}

double kest_settings_clamp_fade_seconds(double)
{
    return 0.0;
}

double kest_settings_clamp_crossfader(double)
{
    return 0.0;
}

double kest_settings_clamp_lyric_display_scale(double)
{
    return 0.0;
}

double kest_settings_clamp_tempo(double)
{
    return 0.0;
}

double kest_settings_clamp_volume(double, double)
{
    return 0.0;
}

const char *kest_settings_normalize_marquee_direction(const char *)
{
    return "";
}

const char *kest_settings_normalize_progress_bar_position(const char *)
{
    return "";
}

const char *kest_settings_normalize_crossfader_curve(const char *)
{
    return "";
}

const char *kest_settings_normalize_filler_mode(const char *)
{
    return "";
}

const char *kest_settings_normalize_playlist_name(const char *)
{
    return "";
}

double kest_filler_crossfader_mix(double)
{
    return 0.0;
}

int kest_filler_should_auto_transition(int, int, int, double, double, double)
{
    return 0;
}

int kest_diagnostics_key_is_sensitive(const char *)
{
    return 0;
}
