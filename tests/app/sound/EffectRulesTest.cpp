#include "EventFixture.h"

#include "sound/EffectRules.h"
#include "sound/Effects.h"

#include <cmath>

using namespace kest::qtquick;
using kest::test::Event;

TEST(EffectRhythm, PatternSoundsOnlyOnItsTaps)
{
    const EffectPattern pattern{"echo", {0, 500}, 1000, 3500};
    const struct
    {
        qint64 at;
        double echo;
    } cases[] = {{1000, 0.13}, {1600, 0.13}, {1700, 0}, {4400, 0.13}, {4300, 0}};
    for (const auto &c : cases) {
        kest::core::EffectParameters effects;
        effects.echoMix = 0.1;
        effects.reverbMix = 0.1;
        applyRhythm(effects, pattern, {}, c.at);
        EXPECT_NEAR(effects.echoMix, c.echo, 1e-9) << c.at;
        EXPECT_NEAR(effects.reverbMix, 0.13, 1e-9) << c.at;
    }
}

TEST(EffectRhythm, IsLoudestOnTheBeat)
{
    const auto echoAt = [](qint64 now, double confidence) {
        kest::core::EffectParameters effects;
        effects.echoMix = 0.1;
        applyRhythm(effects, {}, {120, confidence, 1000}, now);
        return effects.echoMix;
    };
    EXPECT_NEAR(echoAt(1500, 1), 0.13, 1e-9);
    EXPECT_NEAR(echoAt(1750, 1), 0.13 * 0.6, 1e-9);
    EXPECT_NEAR(echoAt(1750, 0.24), 0.13, 1e-9);
}

TEST(TapTempo, NeedsAnEvenHand)
{
    EXPECT_EQ(tapTempo({1000}, 1500).interval, 500);
    EXPECT_EQ(tapTempo({1000}, 1150).interval, 0);
    EXPECT_EQ(tapTempo({1000}, 4000).taps.size(), 1);
}

TEST_F(Event, ATappedTempoStaysWhenAnotherEffectMoves)
{
    Effects &effects = *state.effects;
    for (int taps = 0; taps < 4; ++taps) {
        effects.tapEffectsTempo();
        QTest::qWait(210);
    }
    ASSERT_GT(effects.effectsTapBpm(), 0);
    effects.setEchoMix(0.1);
    EXPECT_DOUBLE_EQ(effects.chorusRateHz(), effects.effectsTapBpm() / 60);
    effects.setChorusRateHz(5);
    EXPECT_EQ(effects.chorusRateHz(), 3);
}

TEST(BeatTracker, HearsASteadyKick)
{
    BeatTracker tracker;
    for (qint64 now = 1000; now < 9000; now += 50) {
        const double level = now % 500 < 50 ? 0.6 : 0.05;
        tracker.listen(QVariantList(15, level), level, now, false);
    }
    EXPECT_NEAR(tracker.beat.bpm, 120, 2);
    EXPECT_GT(tracker.beat.confidence, 0.9);
    BeatTracker::Step step;
    for (qint64 now = 9000; now < 20000 && !step.lost; now += 50)
        step = tracker.listen(QVariantList(15, 0.0), 0, now, false);
    EXPECT_TRUE(step.lost);
}
