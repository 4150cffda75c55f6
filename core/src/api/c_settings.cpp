#include "api/core_handle.h"
#include "kest_settings_rules.h"
#include "support/text.h"

#include <algorithm>
#include <cmath>

using namespace kest::core;

namespace {

double clampFinite(double value, double low, double high, double fallback)
{
    return std::isfinite(value) ? std::clamp(value, low, high) : fallback;
}

/// Runs a rule over a caller's text. What cannot be read, or not be stored, counts as an empty text.
template <typename Rule>
const char *normalized(std::string &buffer, const char *text, const char *fallback, Rule rule)
{
    try {
        buffer = rule(readText(text).value_or(""));
        return buffer.c_str();
    } catch (...) {
        return fallback;
    }
}

std::string normalizeMarqueeDirection(std::string text)
{
    text = trimmedText(std::move(text));
    const std::string word = lowerAscii(text);
    return text == "leftToRight" || word == "right" || word == "ltr" ? "leftToRight" : "rightToLeft";
}

std::string normalizePlaylistName(std::string text)
{
    constexpr int longestName = 80;
    std::string name = cleanTextLimited(std::move(text), 4 * longestName);
    int characters = 0;
    const auto end = std::ranges::find_if(name, [&](char byte) {
        const bool startsCharacter = (static_cast<unsigned char>(byte) & 0xC0) != 0x80;
        return startsCharacter && ++characters > longestName;
    });
    name.erase(end, name.end());
    return name.empty() ? "Default" : name;
}

} // namespace

int kest_settings_clamp_application_font_size(int value)
{
    return std::clamp(value, 14, 26);
}

int kest_settings_clamp_marquee_speed(int value)
{
    return std::clamp(value, 1, 120);
}

int kest_settings_clamp_progress_bar_thickness(int value)
{
    return std::clamp(value, 1, 12);
}

int kest_settings_clamp_marquee_singer_count(int value)
{
    return std::clamp(value, 1, 20);
}

int kest_settings_clamp_karaoke_skip_seconds(int value)
{
    return clampKaraokeSkipSeconds(value);
}

int kest_settings_clamp_intro_outro_fade_seconds(int value)
{
    return clampKaraokeSkipSeconds(value);
}

int kest_settings_clamp_jog_seconds(int value)
{
    return clampJogSeconds(value);
}

int kest_settings_clamp_key_semitones(int value)
{
    return std::clamp(value, -6, 6);
}

int kest_settings_clamp_remote_queue_port(int value)
{
    return std::clamp(value, 1024, 65535);
}

int kest_settings_clamp_statistics_snapshot_limit(int value)
{
    return std::clamp(value, 25, 10000);
}

double kest_settings_clamp_audience_font_size(double value, double fallback)
{
    return clampFinite(value, 12, 220, fallback);
}

int kest_settings_clamp_audience_position(double value, int fallback)
{
    return static_cast<int>(clampFinite(std::round(value), 0, 10000, fallback));
}

double kest_settings_clamp_text_shadow_strength(double value)
{
    return clampUnitInterval(value, kest_audience_default_text_shadow_strength());
}

double kest_settings_clamp_equalizer_gain(double value)
{
    return clampFinite(value, -12, 12, 0);
}

double kest_settings_clamp_fade_seconds(double value)
{
    return clampFinite(value, 0, 12, 4);
}

double kest_settings_clamp_crossfader(double value)
{
    return clampFinite(value, -1, 1, 0);
}

double kest_settings_clamp_lyric_display_scale(double value)
{
    return clampFinite(value, 0.75, 1.5, 1);
}

double kest_settings_clamp_tempo(double value)
{
    return clampFinite(value, 0.5, 1.5, 1);
}

double kest_settings_clamp_volume(double value, double fallback)
{
    return clampUnitInterval(value, fallback);
}

const char *kest_settings_normalize_marquee_direction(const char *text)
{
    thread_local std::string buffer;
    return normalized(buffer, text, "rightToLeft", normalizeMarqueeDirection);
}

const char *kest_settings_normalize_progress_bar_position(const char *text)
{
    thread_local std::string buffer;
    return normalized(buffer, text, "top", [](std::string position) {
        return lowerAscii(trimmedText(std::move(position))) == "bottom" ? "bottom" : "top";
    });
}

const char *kest_settings_normalize_crossfader_curve(const char *text)
{
    thread_local std::string buffer;
    return normalized(buffer, text, "equalPower", [](std::string curve) {
        return lowerAscii(trimmedText(std::move(curve))) == "linear" ? "linear" : "equalPower";
    });
}

const char *kest_settings_normalize_filler_mode(const char *text)
{
    thread_local std::string buffer;
    return normalized(buffer, text, "off", normalizeFillerMode);
}

const char *kest_settings_normalize_playlist_name(const char *text)
{
    thread_local std::string buffer;
    return normalized(buffer, text, "Default", normalizePlaylistName);
}

double kest_filler_crossfader_mix(double position)
{
    return (kest_settings_clamp_crossfader(position) + 1) / 2;
}

int kest_filler_should_auto_transition(int transition_enabled, int deck_auto_fade_enabled, int automatic_mode,
                                       double position_milliseconds, double duration_milliseconds,
                                       double transition_seconds)
{
    if (!transition_enabled || !deck_auto_fade_enabled || !automatic_mode || !std::isfinite(position_milliseconds) ||
        !std::isfinite(duration_milliseconds) || !std::isfinite(transition_seconds))
        return 0;
    const double window = kest_settings_clamp_fade_seconds(transition_seconds) * 1000;
    return window > 0 && duration_milliseconds > window && position_milliseconds >= duration_milliseconds - window &&
           position_milliseconds < duration_milliseconds;
}

int kest_diagnostics_key_is_sensitive(const char *key)
{
    try {
        const std::optional<std::string> read = readText(key);
        if (!read)
            return 1;
        const std::string lower = lowerAscii(*read);
        // "pass" covers passwords and passphrases.
        return std::ranges::any_of(
            std::initializer_list<std::string_view>{"key", "token", "secret", "pass", "credential", "cookie"},
            [&](std::string_view word) { return lower.find(word) != std::string::npos; });
    } catch (...) {
        return 1;
    }
}
