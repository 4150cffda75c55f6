#include "core/src/sound/equalizer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <limits>
#include <numbers>

using namespace kest::core;

namespace {

constexpr double nan = std::numeric_limits<double>::quiet_NaN();

/// How much louder a steady tone of 0.1 comes out, in dB.
double gainAt(EqualizerBank &bank, double frequency, double rate)
{
    std::vector<float> tone(static_cast<std::size_t>(rate)), out(tone.size());
    for (std::size_t i = 0; i < tone.size(); ++i)
        tone[i] = static_cast<float>(0.1 * std::sin(2 * std::numbers::pi * frequency * double(i) / rate));
    bank.process(tone, out);
    double in = 0, filtered = 0;
    for (std::size_t i = tone.size() / 2; i < tone.size(); ++i) {
        in += double(tone[i]) * tone[i];
        filtered += double(out[i]) * out[i];
    }
    return 10 * std::log10(filtered / in);
}

TEST(Equalizer, EachBandRaisesItsOwnFrequency)
{
    for (std::size_t band = 0; band < equalizerBandCount; ++band) {
        std::array<double, equalizerBandCount> gains{};
        gains[band] = 9;
        EqualizerBank bank;
        bank.configure(48000, 1, gains);
        EXPECT_NEAR(gainAt(bank, equalizerFrequencies[band], 48000), 9, 0.1) << band;
    }
}

TEST(Equalizer, CorrectsWhatItIsGiven)
{
    const struct
    {
        double rate, gain, frequency, heard;
    } cases[] = {
        {48000, 40, 16000, 12},   {48000, -20, 16000, -12}, {48000, nan, 16000, 0},
        {48000, 0.005, 16000, 0}, {32000, 6, 14400, 6},
    };
    for (const auto &c : cases) {
        std::array<double, equalizerBandCount> gains{};
        gains.back() = c.gain;
        EqualizerBank bank;
        bank.configure(c.rate, 1, gains);
        EXPECT_NEAR(gainAt(bank, c.frequency, c.rate), c.heard, 0.1) << c.gain;
    }
}

TEST(Equalizer, FlatPassesAllButNonsense)
{
    EqualizerBank bank;
    bank.configure(44100, 2, {});
    const float in[] = {1.5f, -7, std::numeric_limits<float>::quiet_NaN(), 0.5f, 1, -1};
    std::vector<float> out(6);
    bank.process(in, out);
    EXPECT_FALSE(bank.active());
    EXPECT_EQ(out, (std::vector<float>{1.5f, -4, 0, 0.5f, 1, -1}));
}

TEST(Equalizer, BandGlidesToItsNewDesignInTenMilliseconds)
{
    EqualizerBand band;
    band.design(48000, 125, 6, 480);
    std::vector<ChannelPair> samples(479, {0.25, 0.25});
    band.process(samples, 479);
    EXPECT_NE(band.current(), band.target());
    band.process(std::span(samples).first(1), 1);
    EXPECT_EQ(band.current(), band.target());

    band.design(48000, 125, 0, 480);
    for (int block = 0; block < 10; ++block) {
        EXPECT_TRUE(band.active());
        band.process(samples, 479);
    }
    band.process(samples, 479);
    EXPECT_FALSE(band.active());
}

TEST(Equalizer, MovedSliderDoesNotClickAndGoesBackToFlat)
{
    EqualizerBank bank;
    bank.configure(48000, 2, {});
    std::vector<float> tone(2 * 4800), out(tone.size());
    for (std::size_t i = 0; i < tone.size(); ++i)
        tone[i] = static_cast<float>(0.4 * std::cos(2 * std::numbers::pi * 120 * double(i / 2) / 48000));
    double largestStep = 0, last = tone[0]; // the slider moves at the height of a wave
    for (const double gain : {0.0, 6.0, 5.5, 0.0, 0.5, -1.5, 6.0, 0.0, 0.0}) {
        const double gains[] = {0, 0, 0, gain};
        bank.configure(48000, 2, gains);
        bank.process(tone, out);
        for (std::size_t i = 0; i < out.size(); i += 2) {
            largestStep = std::max(largestStep, std::abs(out[i] - last));
            last = out[i];
            ASSERT_EQ(out[i], out[i + 1]) << "both channels sound alike";
        }
    }
    EXPECT_LT(largestStep, 0.03); // the tone itself moves by 0.013 a frame at +6 dB
    EXPECT_FALSE(bank.active());
}

} // namespace
