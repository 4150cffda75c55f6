#include "core/src/sound/effects.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>

using namespace kest::core;

namespace {

constexpr double nan = std::numeric_limits<double>::quiet_NaN();

std::vector<float> impulse(std::size_t frames, float height = 1)
{
    std::vector<float> samples(frames);
    samples[0] = height;
    return samples;
}

std::size_t loudestAfter(const std::vector<float> &samples, std::size_t first)
{
    const auto louder = [](float a, float b) { return std::abs(a) < std::abs(b); };
    return std::size_t(std::max_element(samples.begin() + std::ptrdiff_t(first), samples.end(), louder) -
                       samples.begin());
}

TEST(Effects, ParametersStayInTheirRanges)
{
    EXPECT_EQ(boundedEffects({9, 9e9, 9, 9, 9, 9, 9, 9, 9, 99, 99}),
              (EffectParameters{0.28, 2000, 0.55, 0.95, 0.22, 0.75, 0.95, 0.2, 3, 12, 45}));
    EXPECT_EQ(boundedEffects({-1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1}),
              (EffectParameters{0, 40, 0, 0, 0, 0, 0, 0, 0.05, 0, 3}));
    EXPECT_EQ(boundedEffects({nan, nan, nan, nan, nan, nan, nan, nan, nan, nan, nan}), EffectParameters{});
}

TEST(Effects, EchoRepeatsAfterItsDelayAndGetsQuieter)
{
    EffectChain chain;
    chain.setParameters({.echoMix = 0.2, .echoDelayMilliseconds = 320, .echoFeedback = 0.5, .echoDamping = 0});
    chain.configure(48000, 1);
    std::vector<float> out;
    chain.apply(impulse(48000), out);
    EXPECT_EQ(loudestAfter(out, 1), 15360u);
    EXPECT_EQ(loudestAfter(out, 20000), 30720u);
    EXPECT_NEAR(out[30720] / out[15360], 0.5, 0.001);
}

TEST(Effects, ReverbAndChorusMatchAPlainReading)
{
    // The first sounds of the reverb are those of its shortest comb through four all-passes of -1 each.
    EffectChain reverb;
    reverb.setParameters({.reverbMix = 0.22});
    reverb.configure(44100, 2);
    std::vector<float> stereo(2 * 4000), out;
    stereo[1] = 1; // right only
    reverb.apply(stereo, out);
    std::size_t first = 1;
    while (first < 4000 && out[2 * first + 1] < 1e-3f)
        ++first;
    EXPECT_EQ(first, 1116u);
    for (std::size_t i = 0; i < 4000; ++i)
        ASSERT_EQ(out[2 * i], 0) << "nothing leaks to the left";

    // Without depth the chorus is one repeat at the base delay.
    EffectChain chorus;
    chorus.setParameters({.chorusMix = 0.2, .chorusDepthMilliseconds = 0, .chorusBaseDelayMilliseconds = 10});
    chorus.configure(48000, 1);
    chorus.apply(impulse(9000, 0.5f), out);
    EXPECT_NEAR(out[0], 0.5 / 1.07, 1e-6);
    EXPECT_NEAR(out[480], 0.1, 1e-6);
    EXPECT_EQ(loudestAfter(out, 481), 481u) << "silence after it";
}

TEST(Effects, WhatExceedsFullScalePassesWhole)
{
    EffectChain chain;
    chain.setParameters({.chorusMix = 0.2, .chorusDepthMilliseconds = 0, .chorusBaseDelayMilliseconds = 10});
    chain.configure(48000, 1);
    std::vector<float> out;
    chain.apply(std::vector<float>(1000, 1.0f), out);
    EXPECT_NEAR(out[999], 1 / 1.07 + 0.2, 1e-5);
}

TEST(Effects, SwitchedOffEffectFadesAndThenCostsNothing)
{
    EffectChain chain;
    chain.setParameters({.chorusMix = 0.2});
    chain.configure(48000, 1);
    const std::vector<float> steady(4800, 1.0f);
    std::vector<float> out;
    chain.apply(steady, out);
    chain.setParameters({});
    chain.apply(steady, out);
    EXPECT_NE(out.front(), 1.0f);
    EXPECT_NE(out.back(), 1.0f);
    chain.apply(steady, out); // 200 ms after the switch the glide has ended
    chain.apply(steady, out);
    EXPECT_EQ(out, steady);
}

TEST(Effects, BlockSizeIsNotHeard)
{
    const EffectParameters all{0.28, 50, 0.5, 0.3, 0.22, 0.7, 0.2, 0.2, 3, 12, 3};
    std::vector<float> song(2 * 20000), whole, block, pieces;
    for (std::size_t i = 0; i < song.size(); ++i)
        song[i] = static_cast<float>(std::sin(double(i) * double(i) * 1e-6));
    EffectChain one, many;
    for (EffectChain *chain : {&one, &many}) {
        chain->setParameters(all);
        chain->configure(8000, 2);
    }
    one.apply(song, whole);
    for (std::size_t first = 0, size = 2; first < song.size(); first += size, size = size * 3 % 1999 * 2) {
        size = std::min(size, song.size() - first);
        many.apply(std::span(song).subspan(first, size), block);
        pieces.insert(pieces.end(), block.begin(), block.end());
    }
    EXPECT_EQ(pieces, whole);
}

} // namespace
