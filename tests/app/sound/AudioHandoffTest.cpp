#include "sound/AudioHandoff.h"

#include <gtest/gtest.h>

#include <limits>

using namespace kest::qtquick;

namespace {

constexpr double nan = std::numeric_limits<double>::quiet_NaN();

QAudioBuffer buffer(int frames, int rate = 48000, QAudioFormat::SampleFormat sample = QAudioFormat::Int16)
{
    QAudioFormat format;
    format.setSampleRate(rate);
    format.setChannelCount(1);
    format.setSampleFormat(sample);
    return QAudioBuffer(frames, format);
}

TEST(AudioHandoff, OverflowsAtEachOfItsThreeBounds)
{
    const struct
    {
        const char *what;
        QAudioBuffer each, last;
        int fitting;
    } cases[] = {
        {"1024 buffers", buffer(1), buffer(1), 1024},
        {"6 seconds", buffer(48000), buffer(1), 6},
        {"16 MiB", buffer(1 << 20, 384000 * 60, QAudioFormat::Int32), buffer(1, 384000, QAudioFormat::UInt8), 4},
    };
    for (const auto &c : cases) {
        AudioHandoff handoff;
        for (int i = 0; i < c.fitting; ++i)
            handoff.pushBuffer(c.each);
        EXPECT_TRUE(handoff.isCurrentGeneration(1)) << c.what;
        handoff.pushBuffer(c.last);
        EXPECT_TRUE(handoff.isCurrentGeneration(2)) << c.what;
        handoff.pushBuffer(c.last); // not taken before a reset
        AudioWorkItem item = handoff.takeWork();
        EXPECT_TRUE(item.overflowed && !item.buffer.isValid()) << c.what;
        handoff.reset();
        handoff.pushBuffer(c.last);
        item = handoff.takeWork();
        EXPECT_TRUE(!item.overflowed && item.buffer.isValid()) << c.what;
    }
}

TEST(AudioHandoff, AcceptsBuffersOnlyWhileTheTransportRuns)
{
    const struct
    {
        const char *state;
        bool accepting, keepsQueue;
    } steps[] = {{"playing", true, true},
                 {"paused", true, true},
                 {"stopped", false, false},
                 {"idle", false, false},
                 {"preparing", true, true}};
    for (const auto &step : steps) {
        AudioHandoff handoff;
        handoff.pushBuffer(buffer(10));
        handoff.setTransportState(QLatin1String(step.state));
        EXPECT_EQ(handoff.takeWork().buffer.isValid(), step.keepsQueue) << step.state;
        handoff.reset();
        handoff.pushBuffer(buffer(10));
        EXPECT_EQ(handoff.takeWork().buffer.isValid(), step.accepting) << step.state;
    }
}

TEST(AudioHandoff, FinishComesAfterTheLastBufferAndOnce)
{
    AudioHandoff handoff;
    handoff.pushBuffer(buffer(1));
    handoff.pushBuffer(buffer(2));
    handoff.finishStream();
    handoff.finishStream();
    handoff.pushBuffer(buffer(3));
    EXPECT_EQ(handoff.takeWork().buffer.frameCount(), 1);
    const AudioWorkItem last = handoff.takeWork();
    EXPECT_EQ(last.buffer.frameCount(), 2);
    EXPECT_FALSE(last.finish);
    EXPECT_TRUE(handoff.takeWork().finish);
    EXPECT_FALSE(handoff.takeWork().finish);
}

TEST(AudioHandoff, WakesOnceForAllThatWaits)
{
    int wakes = 0;
    AudioHandoff handoff;
    handoff.setWake([&] { ++wakes; });
    handoff.setVolume(0.5);
    handoff.setVolume(0.5);
    handoff.setTempoAndKey(nan, 9);
    handoff.pushBuffer(buffer(1));
    EXPECT_EQ(wakes, 1);
    AudioWorkItem item = handoff.takeWork();
    EXPECT_EQ(item.controlSequence, 2u);
    EXPECT_EQ(item.coalescedControls, 1u);
    EXPECT_EQ(item.control.tempo, 1);
    EXPECT_EQ(item.control.keySemitones, 6);
    handoff.pushBuffer(buffer(1));
    EXPECT_EQ(wakes, 1);
    handoff.completeStep();
    EXPECT_EQ(wakes, 2) << "work arrived during the step";
    handoff.takeWork();
    handoff.completeStep();
    EXPECT_EQ(wakes, 2);
    handoff.close();
    handoff.setVolume(1);
    EXPECT_EQ(wakes, 2);
    EXPECT_FALSE(handoff.isCurrentGeneration(1));
}

TEST(AudioHandoff, GainsAndVolumeAreMadeSound)
{
    AudioHandoff handoff;
    handoff.setEqualizerGains({3, 99, -99, nan});
    handoff.setVolume(nan);
    const AudioControlBlock control = handoff.takeWork().control;
    EXPECT_EQ(control.equalizerGains, (std::array<double, 20>{3, 12, -12}));
    EXPECT_EQ(control.volume, 0);
}

} // namespace
