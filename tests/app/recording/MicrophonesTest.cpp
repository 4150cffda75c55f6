#include "Takes.h"

using namespace kest::qtquick;
using namespace kest::test;

namespace {

constexpr int second = 48000;

/// The frequency of a stretch of a tone; 0 for silence.
double hertzOf(const QList<qint16> &samples)
{
    int rises = 0;
    for (qsizetype i = 1; i < samples.size(); ++i)
        rises += samples[i - 1] < 0 && samples[i] >= 0;
    return samples.isEmpty() ? 0 : double(rises) * second / double(samples.size());
}

qsizetype longestSilence(const QList<qint16> &samples)
{
    qsizetype longest = 0, run = 0;
    for (const qint16 sample : samples)
        longest = std::max(longest, run = sample == 0 ? run + 1 : 0);
    return longest;
}

/// Two inputs, "low" and "high", that hear 440 and 1000 Hz.
struct Microphones : Takes
{
    Microphones()
    {
        server.removeOutput(plugged.takeLast());
        for (const auto &[output, hertz] : {std::pair{"first", 440}, {"second", 1000}})
            load({"module-sine", u"sink="_s + output, u"frequency=%1"_s.arg(hertz)});
        plug("low", "first");
        plug("high", "second");
        EXPECT_TRUE(lists({"low", "high"}));
    }
};

TEST_F(Microphones, EachIsOnItsOwnChannelWithoutAHole)
{
    takes.startRecording();
    ASSERT_TRUE(recordsUpTo(second / 4));
    QTest::qSleep(1500); // the window hangs
    ASSERT_TRUE(recordsUpTo(2 * second));
    takes.stopRecording();

    EXPECT_TRUE(passesFlacTest(capture()));
    EXPECT_EQ(manifest()["capture"].toObject()["channelCount"], 7);
    EXPECT_EQ(manifest()["tracks"].toArray()[1].toObject()["captured"], true);
    for (const auto &[channel, hertz] : {std::pair{0, 440}, {1, 1000}}) {
        const QList<qint16> sound = channelOf(capture(), channel);
        const QList<qint16> middle = sound.mid(second / 4, sound.size() - second / 2);
        EXPECT_NEAR(hertzOf(middle), hertz, 10);
        EXPECT_LT(longestSilence(middle), 10) << hertz;
    }
    const QList<qint16> reserved = channelOf(capture(), 2);
    EXPECT_EQ(longestSilence(reserved), reserved.size());
}

TEST_F(Microphones, TakeThatWouldHaveTooManyChannelsSaysWhyItDoesNotStart)
{
    for (const QString name : {"third", "fourth"})
        plug(name, "first");
    ASSERT_TRUE(lists({"low", "high", "third", "fourth"}));
    takes.startRecording();
    EXPECT_FALSE(takes.recordingArmed());
    EXPECT_EQ(status(), "Recording failed: Could not open FLAC recording file: "
                        "FLAC__STREAM_ENCODER_INIT_STATUS_INVALID_NUMBER_OF_CHANNELS");
    takes.setRecordingIncludeAppSources(false);
    takes.startRecording();
    EXPECT_EQ(takes.recordingTrackRows().size(), 4);
    takes.stopRecording();
    takes.setRecordingIncludeAppSources(true);
}

TEST_F(Microphones, OneThatWakesLateIsHeardToTheEnd)
{
    server.control({"suspend-sink", "second", "1"});
    takes.startRecording();
    EXPECT_TRUE(recordsUpTo(second / 4));
    server.control({"suspend-sink", "second", "0"});
    ASSERT_TRUE(recordsUpTo(2 * second));
    takes.stopRecording();
    const QList<qint16> sound = channelOf(capture(), 1);
    EXPECT_EQ(hertzOf(sound.first(second / 2)), 0);
    EXPECT_LT(longestSilence(sound.last(second / 2)), second * 4 / 10);
}

/// The server then delivers at once what it held back.
TEST_F(Microphones, AreInTimeAfterTheServerStalled)
{
    takes.startRecording();
    QElapsedTimer clock;
    clock.start();
    ASSERT_TRUE(recordsUpTo(second / 4));
    server.setFrozen(true);
    QTest::qWait(2000);
    server.setFrozen(false);
    QTest::qWait(1000);
    server.removeOutput(plugged.takeFirst()); // the low tone
    const qint64 toneEnded = clock.elapsed();
    QTest::qWait(2000);
    takes.stopRecording();
    QList<qint16> sound = channelOf(capture(), 0);
    while (!sound.isEmpty() && sound.last() == 0)
        sound.removeLast();
    EXPECT_NEAR(double(sound.size()) / second, double(toneEnded) / 1000, 0.7);
}

TEST_F(Microphones, UnpluggedOneFallsSilentAndNoOtherTakesItsPlace)
{
    takes.startRecording();
    ASSERT_TRUE(recordsUpTo(second / 2));
    server.removeOutput(plugged.takeLast());
    EXPECT_TRUE(lists({"low"}));
    QTest::qWait(1500);
    EXPECT_TRUE(state.property("toastMessage").toString().startsWith("Recording input lost: "));
    takes.stopRecording();
    const QList<qint16> gone = channelOf(capture(), 1);
    EXPECT_GT(hertzOf(gone.first(second / 2)), 0);
    EXPECT_EQ(longestSilence(gone.last(second)), second);
    EXPECT_GT(hertzOf(channelOf(capture(), 0).last(second)), 0);

    takes.startRecording();
    EXPECT_EQ(takes.recordingTrackRows().size(), 6);
    takes.stopRecording();
    plug("high", "second");
    EXPECT_TRUE(lists({"low", "high"}));
    takes.startRecording();
    EXPECT_EQ(takes.recordingTrackRows().value(1).toMap()["captured"], true);
    EXPECT_EQ(takes.recordingTrackRows().size(), 7);
}

} // namespace
