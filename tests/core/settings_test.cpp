#include "kest_core.h"
#include "kest_settings_rules.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <string>

namespace {

constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();
constexpr double infinity = std::numeric_limits<double>::infinity();

} // namespace

TEST(SettingsRules, ValuesThatAreNoNumbersBecomeTheFallback)
{
    for (const double value : {notANumber, infinity, -infinity}) {
        EXPECT_EQ(kest_settings_clamp_tempo(value), 1);
        EXPECT_EQ(kest_settings_clamp_crossfader(value), 0);
        EXPECT_EQ(kest_settings_clamp_fade_seconds(value), 4);
        EXPECT_EQ(kest_settings_clamp_equalizer_gain(value), 0);
        EXPECT_EQ(kest_settings_clamp_lyric_display_scale(value), 1);
        EXPECT_EQ(kest_settings_clamp_text_shadow_strength(value), 0.72);
        EXPECT_EQ(kest_settings_clamp_volume(value, 5), 5) << "the caller's fallback is not bounded";
        EXPECT_EQ(kest_settings_clamp_audience_font_size(value, 500), 500);
        EXPECT_EQ(kest_settings_clamp_audience_position(value, 7), 7);
        EXPECT_EQ(kest_filler_crossfader_mix(value), 0.5);
    }
    EXPECT_EQ(kest_settings_clamp_audience_position(2.5, 7), 3);
    EXPECT_EQ(kest_settings_clamp_audience_position(-0.4, 7), 0);
    EXPECT_EQ(kest_settings_clamp_audience_position(1e300, 7), 10000);
    EXPECT_EQ(kest_filler_crossfader_mix(3), 1);
}

TEST(SettingsRules, TextsAreReadLeniently)
{
    const std::string tooLong(32769, ' ');
    const struct
    {
        const char *(*rule)(const char *);
        const char *text;
        std::string result;
    } cases[] = {
        {kest_settings_normalize_marquee_direction, " leftToRight\t", "leftToRight"},
        {kest_settings_normalize_marquee_direction, "RTL", "rightToLeft"},
        {kest_settings_normalize_marquee_direction, "Right", "leftToRight"},
        {kest_settings_normalize_marquee_direction, "LeftToRight", "rightToLeft"},
        {kest_settings_normalize_marquee_direction, nullptr, "rightToLeft"},
        {kest_settings_normalize_crossfader_curve, " LINEAR ", "linear"},
        {kest_settings_normalize_crossfader_curve, "EqualPower", "equalPower"},
        {kest_settings_normalize_filler_mode, "Between Singers", "between"},
        {kest_settings_normalize_filler_mode, "AFTER", "after"},
        {kest_settings_normalize_filler_mode, "", "off"},
        {kest_settings_normalize_progress_bar_position, "Bottom", "bottom"},
        {kest_settings_normalize_progress_bar_position, tooLong.c_str(), "top"},
        {kest_settings_normalize_playlist_name, " \x01 ", "Default"},
        {kest_settings_normalize_playlist_name, "Warm\xFFup", "Warm up"},
        {kest_settings_normalize_playlist_name, tooLong.c_str(), "Default"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(c.rule(c.text), c.result) << (c.text ? c.text : "null");

    std::string name;
    for (int i = 0; i < 100; ++i)
        name += "\xF0\x9F\x8E\xA4";
    EXPECT_EQ(kest_settings_normalize_playlist_name(name.c_str()), name.substr(0, 80 * 4))
        << "80 characters, not bytes";
    EXPECT_EQ(kest::core::normalizeAdPlacement(" Overlay"), "overlay");
    EXPECT_EQ(kest::core::normalizeAdMediaType("pdf"), "text");
}

TEST(SettingsRules, TheNextTrackStartsWithinTheTransitionTime)
{
    const struct
    {
        double position, duration, seconds;
        int starts;
    } cases[] = {
        {56000, 60000, 4, 1},    {55999, 60000, 4, 0},          {59999, 60000, 4, 1}, {60000, 60000, 4, 0},
        {48000, 60000, 20, 1},   {59999, 60000, 0, 0},          {3000, 4000, 4, 0},   {notANumber, 60000, 4, 0},
        {56000, infinity, 4, 0}, {56000, 60000, notANumber, 0},
    };
    for (const auto &c : cases)
        EXPECT_EQ(kest_filler_should_auto_transition(1, 1, 1, c.position, c.duration, c.seconds), c.starts)
            << c.position << " of " << c.duration << " with " << c.seconds;
    EXPECT_EQ(kest_filler_should_auto_transition(1, 0, 1, 56000, 60000, 4), 0);
}

TEST(SettingsRules, SecretsAreKnownByTheirKeys)
{
    for (const char *key : {"apiKey", "authCookie", "passphrase", "Client_Secret", "accessToken", "CREDENTIALS"})
        EXPECT_EQ(kest_diagnostics_key_is_sensitive(key), 1) << key;
    EXPECT_EQ(kest_diagnostics_key_is_sensitive("volume"), 0);
    EXPECT_EQ(kest_diagnostics_key_is_sensitive(nullptr), 0);
    EXPECT_EQ(kest_diagnostics_key_is_sensitive(std::string(32769, 'x').c_str()), 1) << "unread, so not shown";
}

/// Other programs read them by these names.
TEST(SharedConstants, HaveTheirValues)
{
    EXPECT_EQ(kest_core_default_one(), 1);
    EXPECT_EQ(kest_core_default_value_20(), 20);
    EXPECT_EQ(kest_core_default_value_500(), 500);
    EXPECT_EQ(kest_core_default_value_4(), 4.0);
    EXPECT_EQ(kest_core_default_value_0(), 0.0);
    EXPECT_EQ(kest_core_limit_256(), 256);
    EXPECT_EQ(kest_core_limit_1mib(), 1 << 20);
    EXPECT_EQ(kest_cdg_max_file_bytes(), 64 << 20);
    EXPECT_EQ(kest_audience_default_value_36(), 36);
    EXPECT_EQ(kest_settings_clamp_karaoke_skip_seconds(31), 30);
}

TEST(SharedConstants, TablesAnswerBeyondTheirEnd)
{
    EXPECT_EQ(kest_library_page_size_option(3), 1000);
    EXPECT_EQ(kest_library_page_size_option(4), 250) << "the default page size";
    EXPECT_EQ(kest_audience_text_field_default_y(4), 440);
    EXPECT_EQ(kest_audience_text_field_default_y(5), 0);
    EXPECT_EQ(kest_audience_text_field_default_x(UINT64_MAX), 0);
    EXPECT_STREQ(kest_capabilities_option_name(5), "");
    EXPECT_STREQ(kest_queue_media_extension(kest_media_extension_count() - 1), "webm");
    EXPECT_STREQ(kest_queue_media_extension(kest_media_extension_count()), "");
}
