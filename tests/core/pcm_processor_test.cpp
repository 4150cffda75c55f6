#include "kest_pcm.h"

#include <gtest/gtest.h>
#include <soundtouch/SoundTouch.h>

#include <cmath>
#include <limits>
#include <numbers>
#include <random>

using namespace kest::core;

namespace {

constexpr double nan = std::numeric_limits<double>::quiet_NaN();

std::vector<float> tone(double frequency, std::uint32_t rate, std::uint32_t channels, double seconds)
{
    std::vector<float> samples(static_cast<std::size_t>(rate * seconds) * channels);
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<float>(0.5 * std::sin(2 * std::numbers::pi * frequency * double(i / channels) / rate));
    return samples;
}

/// Plays the whole stream in blocks of 1024 frames.
std::vector<float> played(PcmProcessor &processor, std::span<const float> samples, std::uint32_t channels)
{
    std::vector<float> all, block;
    for (std::size_t first = 0; first < samples.size(); first += 1024 * channels) {
        processor.process(samples.subspan(first, std::min<std::size_t>(1024 * channels, samples.size() - first)),
                          block);
        all.insert(all.end(), block.begin(), block.end());
    }
    processor.finish(block);
    all.insert(all.end(), block.begin(), block.end());
    return all;
}

/// Zero crossings of the middle half: the pitch, without the edges of the stream.
double pitch(const std::vector<float> &samples, double rate)
{
    int crossings = 0;
    for (std::size_t i = samples.size() / 4; i < samples.size() * 3 / 4; ++i)
        crossings += samples[i] < 0 && samples[i + 1] >= 0;
    return crossings * rate / (double(samples.size()) / 2);
}

TEST(PcmProcessor, RefusesFormatsAndPartialFrames)
{
    const auto refusal = [](auto call) -> std::string {
        try {
            call();
        } catch (const std::invalid_argument &error) {
            return error.what();
        }
        return "";
    };
    const struct
    {
        std::uint32_t rate, channels;
        bool accepted;
    } formats[] = {{0, 0, true},       {7999, 2, false},   {384001, 2, false}, {48000, 0, false},
                   {48000, 17, false}, {384000, 16, true}, {8000, 1, true}};
    PcmProcessor processor;
    std::vector<float> out;
    EXPECT_EQ(refusal([&] { processor.process({}, out); }), "Incomplete PCM frame");
    for (const auto &format : formats) {
        EXPECT_EQ(refusal([&] { processor.configure(format.rate, format.channels); }),
                  format.accepted ? "" : "Unsupported PCM format")
            << format.rate << " Hz, " << format.channels;
    }
    processor.configure(48000, 2);
    const float five[5] = {};
    EXPECT_EQ(refusal([&] { processor.process(five, out); }), "Incomplete PCM frame");
    EXPECT_EQ(refusal([&] { processor.process({}, out); }), "");
}

TEST(PcmProcessor, WithoutSettingsIsTheBareStretcher)
{
    const auto input = tone(440, 44100, 2, 0.5);
    soundtouch::SoundTouch bare;
    bare.setSampleRate(44100);
    bare.setChannels(2);
    bare.putSamples(input.data(), static_cast<unsigned>(input.size() / 2));
    bare.flush();
    std::vector<float> expected(bare.numSamples() * 2);
    bare.receiveSamples(expected.data(), bare.numSamples());

    PcmProcessor processor;
    processor.configure(44100, 2);
    EXPECT_EQ(played(processor, input, 2), expected);
}

TEST(PcmProcessor, TempoKeepsThePitchAndKeyKeepsTheLength)
{
    const struct
    {
        double tempo;
        int key;
        double length, pitch;
    } cases[] = {
        {1.25, 0, 0.8, 440}, {0.8, 0, 1.25, 440}, {1, 3, 1, 523.25}, {9, -99, 1 / 1.5, 311.13}, {nan, 0, 1, 440}};
    for (const std::uint32_t rate : {8000u, 48000u, 384000u}) {
        for (const auto &c : cases) {
            PcmProcessor processor;
            processor.setControls(c.tempo, c.key, {});
            processor.configure(rate, 1);
            const auto out = played(processor, tone(440, rate, 1, 2), 1);
            EXPECT_NEAR(double(out.size()) / rate, 2 * c.length, 0.02) << rate << " tempo " << c.tempo;
            EXPECT_NEAR(pitch(out, rate), c.pitch, 8) << rate << " key " << c.key;
        }
    }
}

/// A click bends the wave far more sharply than the tones do.
TEST(PcmProcessor, KeyAndTempoChangeWithoutAClickAndLoseNoSound)
{
    const auto song = tone(440, 48000, 1, 10);
    PcmProcessor processor;
    processor.configure(48000, 1);
    std::vector<float> all, block;
    const int keys[] = {0, 1, 0, -1, 0, 3, -3, 2, 1, 0, 6, -6, 6, 0, -2, -1};
    double due = 0, longestWait = 0;
    for (std::size_t at = 0; at < song.size(); at += 1000) {
        const double tempo = at / 96000 % 2 ? 0.8 : 1.2;
        processor.setControls(tempo, keys[at / 8000 % std::size(keys)], {});
        processor.process(std::span(song).subspan(at, 1000), block);
        all.insert(all.end(), block.begin(), block.end());
        due += 1000 / tempo;
        longestWait = std::max(longestWait, due - double(all.size()));
    }
    double sharpestBend = 0;
    for (std::size_t i = 1000; i < all.size(); ++i) // after the tone has set in
        sharpestBend = std::max(sharpestBend, std::abs(double(all[i]) - 2.0 * all[i - 1] + all[i - 2]));
    const double ofHighestTone = 0.5 * std::pow(2 * std::numbers::pi * 622 / 48000, 2);
    EXPECT_LT(sharpestBend, 4 * ofHighestTone);
    EXPECT_LT(longestWait, 0.2 * 48000);
}

TEST(PcmProcessor, StaysFiniteWhateverComesIn)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<double> anything(-60, 60);
    PcmProcessor processor;
    processor.configure(48000, 2);
    std::vector<float> in(2048), out;
    for (int block = 0; block < 300; ++block) {
        std::vector<double> gains(20);
        for (double &gain : gains)
            gain = random() % 9 ? anything(random) : nan;
        const auto value = [&] { return random() % 9 ? std::abs(anything(random)) / 100 : nan; };
        processor.setControls(std::abs(anything(random)) / 20, int(anything(random)), gains);
        processor.setEffectParameters({value(), 1000 * value(), value(), value(), value(), value(), value(), value(),
                                       10 * value(), 20 * value(), 90 * value()});
        for (float &sample : in)
            sample = random() % 50 ? static_cast<float>(anything(random)) : std::numeric_limits<float>::infinity();
        processor.process(in, out);
        ASSERT_EQ(out.size() % 2, 0u);
        for (float sample : out)
            ASSERT_TRUE(std::isfinite(sample));
    }
}

TEST(PcmProcessor, CountsWhatIsStillInside)
{
    PcmProcessor processor;
    EXPECT_EQ(processor.initialLatencyFrames(), 0u);
    processor.configure(48000, 2);
    EXPECT_GT(processor.initialLatencyFrames(), 0u);
    processor.setControls(0.5, 0, {});
    std::vector<float> out;
    processor.process(std::vector<float>(2 * 300), out);
    EXPECT_EQ(processor.bufferedFrames(), 600 - double(out.size()) / 2);
    processor.reset();
    EXPECT_EQ(processor.bufferedFrames(), 0);
}

TEST(PcmProcessor, EndOfStreamLetsTheReverbRingOut)
{
    const auto input = tone(440, 48000, 2, 1);
    const auto framesWith = [&](EffectParameters effects) {
        PcmProcessor processor;
        processor.setEffectParameters(effects);
        processor.configure(48000, 2);
        return played(processor, input, 2).size() / 2;
    };
    const std::size_t dry = framesWith({});
    EXPECT_EQ(framesWith({.chorusMix = 0.2}), dry);
    const std::size_t reverb = framesWith({.reverbMix = 0.1}) - dry;
    EXPECT_GT(reverb, 24000u);
    EXPECT_LE(reverb, 67200u);
    const std::size_t echo = framesWith({.echoMix = 0.2, .echoDelayMilliseconds = 100}) - dry;
    EXPECT_GT(echo, 4800u);
    EXPECT_LE(echo, 7200u);
}

} // namespace
