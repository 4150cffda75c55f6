#include "SoundServer.h"
#include "base/Literals.h"
#include "platform/AudioOutputWatch.h"
#include "sound/KestQtQuickAudioProcessor.h"

#include <QMediaPlayer>
#include <QScopeGuard>
#include <QSignalSpy>

using namespace kest::qtquick;

namespace {

class AudioProcessorTest : public testing::Test
{
protected:
    SoundServer &server = SoundServer::instance();
    KestQtQuickAudioProcessor processor;
    QSignalSpy drained{&processor, &KestQtQuickAudioProcessor::drained};
    QSignalSpy errors{&processor, &KestQtQuickAudioProcessor::routeError};

    int sent = 0; ///< milliseconds

    void decode(const QAudioBuffer &buffer)
    {
        sent += int(buffer.duration() / 1000);
        Q_EMIT processor.audioBufferOutput()->audioBufferReceived(buffer);
    }

    /// Plays at the speed of a decoder.
    void play(int milliseconds)
    {
        QElapsedTimer clock;
        clock.start();
        for (int at = 0; at < milliseconds; at += 20) {
            decode(tone(20));
            QTest::qWait(int(std::max<qint64>(1, at + 20 - clock.elapsed())));
        }
    }

    /// Plays on until the room hears a certain loudness; false when it never does.
    bool playsUntil(Listener &room, double loudness)
    {
        for (int tries = 0; tries < 30; ++tries) {
            play(100);
            if (std::abs(room.loudest() - loudness) < 0.05)
                return true;
        }
        return false;
    }

    QString error() { return errors.isEmpty() ? QString() : errors.first().first().toString(); }
    QVariant state(const char *key) { return processor.bufferSnapshot()[QLatin1String(key)]; }
};

TEST_F(AudioProcessorTest, PlaysAStreamToItsEnd)
{
    Listener room(u"first"_s);
    processor.setTransportState(u"playing"_s);
    EXPECT_TRUE(playsUntil(room, 0.5));
    play(200); // the meter reports at its own pace
    EXPECT_TRUE(QTest::qWaitFor([&] { return std::abs(processor.peakAmplitude() - 0.5) < 0.05; }));
    processor.finishStream();
    ASSERT_TRUE(drained.wait(8000));
    EXPECT_NEAR(double(processor.renderedFrames()), sent * 48, 48);
    EXPECT_TRUE(QTest::qWaitFor([&] { return state("sinkState") == -1; }));
    processor.reset();
    decode(tone(100));
    processor.finishStream();
    EXPECT_TRUE(QTest::qWaitFor([&] { return drained.size() > 1 && state("sinkState") == -1; }));
    EXPECT_EQ(drained.size(), 2) << "each stream ends once";
    EXPECT_EQ(error(), QString());
}

TEST_F(AudioProcessorTest, EveryEndOfAStreamIsHeardOf)
{
    const struct
    {
        const char *what;
        int milliseconds;
        EffectParameters effects;
    } cases[] = {
        {"less than the device's buffer", 5, {}},
        {"a song", 300, {}},
        {"the longest echo", 300, {.echoMix = 0.28, .echoDelayMilliseconds = 2000, .echoFeedback = 0.55}},
    };
    for (const auto &c : cases) {
        processor.reset();
        processor.setEffects(c.effects);
        decode(tone(c.milliseconds));
        processor.finishStream();
        EXPECT_TRUE(drained.wait(8000)) << c.what;
        EXPECT_EQ(error(), QString()) << c.what;
        drained.clear();
    }
}

/// About one time in five, such an output plays all that it was given and still calls itself active.
TEST_F(AudioProcessorTest, StreamsEndOnAnOutputThatDoesNotSayItRanDry)
{
    const QByteArray module =
        server.control({u"load-module"_s, u"module-null-sink"_s, u"sink_name=coarse"_s, u"norewinds=1"_s});
    const auto unplug = qScopeGuard([&] { server.removeOutput(module); });
    ASSERT_TRUE(QTest::qWaitFor([] {
        return std::ranges::any_of(AudioOutputWatch::outputs(),
                                   [](const QAudioDevice &output) { return output.id() == "coarse"; });
    }));
    processor.setOutputDeviceId(u"coarse"_s);
    for (int song = 0; song < 25; ++song) {
        processor.reset();
        play(200 + 7 * song);
        decode(tone(1 + 3 * song));
        processor.finishStream();
        ASSERT_TRUE(drained.wait(8000)) << song << ": " << error().toStdString();
    }
}

TEST_F(AudioProcessorTest, SilentStreamIsAFaultOnlyBeforeTheFirstSound)
{
    processor.finishStream();
    ASSERT_TRUE(errors.wait(8000));
    EXPECT_EQ(error(), u"No decoded audio received. Kest requires the Qt FFmpeg media backend."_s);
    EXPECT_TRUE(drained.isEmpty());
    errors.clear();

    processor.reset();
    decode(tone(500));
    ASSERT_TRUE(QTest::qWaitFor([&] { return processor.renderedFrames() > 0; }));
    processor.reset(); // a seek to the very end
    processor.finishStream();
    EXPECT_TRUE(drained.wait(8000));
    EXPECT_EQ(error(), QString());
}

TEST_F(AudioProcessorTest, PauseSilencesTheRoomAndGoesOnWhereItStopped)
{
    Listener room(u"first"_s);
    processor.setTransportState(u"playing"_s);
    decode(tone(1500)); // what would ring on if the pause only stopped the decoder
    ASSERT_TRUE(QTest::qWaitFor([&] { return room.loudest() > 0.4; }));
    processor.setTransportState(u"paused"_s);
    EXPECT_LT(room.ringsFor(), 400);
    const quint64 rendered = processor.renderedFrames();
    decode(tone(300));
    EXPECT_EQ(room.ringsFor(), 0);
    EXPECT_EQ(processor.renderedFrames(), rendered);
    EXPECT_EQ(processor.peakAmplitude(), 0);

    processor.setTransportState(u"playing"_s);
    processor.finishStream();
    EXPECT_TRUE(drained.wait(8000));
    EXPECT_NEAR(double(processor.renderedFrames()), sent * 48, 48);
    EXPECT_NEAR(room.loudest(), 0.5, 0.05);
}

TEST_F(AudioProcessorTest, StopClosesTheOutputAndIgnoresWhatStillArrives)
{
    Listener room(u"first"_s);
    decode(tone(1900));
    ASSERT_TRUE(QTest::qWaitFor([&] { return room.loudest() > 0.4; }));
    processor.setTransportState(u"stopped"_s);
    EXPECT_LT(room.ringsFor(), 1000);
    decode(tone(100));
    QTest::qWait(100);
    EXPECT_TRUE(QTest::qWaitFor([&] { return state("sinkState") == -1; }));
    EXPECT_EQ(state("hadBuffers"), false);
}

TEST_F(AudioProcessorTest, VolumeTempoAndKeyReachTheSoundWhilePlaying)
{
    Listener room(u"first"_s);
    processor.setTempoAndKey(1.25, 2);
    processor.setVolume(0.5);
    EXPECT_TRUE(playsUntil(room, 0.25));
    processor.setVolume(0);
    EXPECT_TRUE(playsUntil(room, 0));
    processor.setVolume(1);
    EXPECT_TRUE(playsUntil(room, 0.5));
    processor.finishStream();
    EXPECT_TRUE(drained.wait(8000));
    EXPECT_NEAR(double(processor.renderedFrames()), sent / 1.25 * 48, 100);
}

TEST_F(AudioProcessorTest, RunningDryIsNoFailure)
{
    play(100);
    QTest::qWait(300);
    play(100);
    EXPECT_TRUE(QTest::qWaitFor([&] { return state("idleTransitions").toInt() >= 1; }));
    EXPECT_EQ(error(), QString());
}

/// A busy machine may cost a stream a moment now and then. Without a cushion every one of them runs dry.
TEST_F(AudioProcessorTest, DecoderThatIsALittleLateLeavesNoGap)
{
    int judged = 0, streamsWithGaps = 0;
    for (int stream = 0; stream < 20 && judged < 6; ++stream) {
        processor.reset();
        QElapsedTimer clock;
        clock.start();
        qint64 latest = 0;
        for (int at = 0; at < 1200; at += 20) {
            const int due = at + (at > 300 ? 35 : 0);
            QTest::qSleep(int(std::max<qint64>(1, due - clock.elapsed())));
            latest = std::max(latest, clock.elapsed() - due);
            decode(tone(20));
        }
        QCoreApplication::processEvents();
        if (latest > 10) // the machine held this decoder up by more
            continue;
        ++judged;
        ASSERT_GT(state("renderedFrames").toInt(), 0);
        streamsWithGaps += state("idleTransitions").toInt() > 0;
    }
    if (judged < 4)
        GTEST_SKIP() << "the machine is too busy to judge it";
    EXPECT_LE(streamsWithGaps, judged / 2);
}

TEST_F(AudioProcessorTest, NewFormatReopensTheOutput)
{
    decode(tone(100));
    decode(tone(100, 44100, 1));
    EXPECT_TRUE(QTest::qWaitFor([&] { return state("sampleRate") == 44100 && state("channels") == 1; }));
    EXPECT_EQ(error(), QString());
}

TEST_F(AudioProcessorTest, FollowsTheChosenDeviceAndMissesItWhenItGoes)
{
    const QByteArray module = server.addOutput(u"third"_s);
    Listener first(u"first"_s), third(u"third"_s);
    processor.setOutputDeviceId(u" third "_s);
    EXPECT_TRUE(playsUntil(third, 0.5));
    EXPECT_EQ(first.loudest(), 0);

    server.removeOutput(module);
    EXPECT_TRUE(QTest::qWaitFor([&] {
        play(20);
        return !errors.isEmpty() &&
               errors.last().first().toString() == u"Selected audio output device is unavailable"_s;
    }));

    processor.setOutputDeviceId(QString());
    EXPECT_TRUE(playsUntil(first, 0.5));
}

TEST_F(AudioProcessorTest, FollowsTheSystemDefault)
{
    Listener first(u"first"_s), second(u"second"_s);
    EXPECT_TRUE(playsUntil(first, 0.5));
    EXPECT_EQ(second.loudest(), 0);
    server.control({u"set-default-sink"_s, u"second"_s});
    EXPECT_TRUE(playsUntil(second, 0.5));
    EXPECT_EQ(error(), QString());
    server.control({u"set-default-sink"_s, u"first"_s});
}

TEST_F(AudioProcessorTest, ReportsOfAnEarlierStreamAreDropped)
{
    decode(tone(6100)); // more than may wait
    processor.reset();
    decode(tone(100));
    processor.finishStream(); // whose report comes behind any of the first
    EXPECT_TRUE(drained.wait(8000));
    EXPECT_EQ(error(), QString());

    processor.reset();
    decode(tone(6100));
    EXPECT_TRUE(errors.wait(8000));
    EXPECT_EQ(error(), u"Decoded audio queue exceeded its bounded capacity; playback stopped"_s);
}

TEST_F(AudioProcessorTest, PlaysAgainWhenTheServerIsBack)
{
    const auto sounds = [this] {
        Listener room(u"first"_s);
        processor.reset();
        return playsUntil(room, 0.5);
    };
    ASSERT_TRUE(sounds());
    for (const auto absence : {0ms, 2700ms, 4000ms}) { // Qt tries once, after three seconds
        server.stop();
        ASSERT_TRUE(QTest::qWaitFor([] { return AudioOutputWatch::outputs().isEmpty(); }));
        QTest::qWait(absence);
        server.start();
        ASSERT_TRUE(QTest::qWaitFor([] { return !AudioOutputWatch::outputs().isEmpty(); }, 30s));
        EXPECT_TRUE(sounds()) << "an output was listed but did not play, after " << absence.count();
    }
}

/// Qt's list keeps what it has seen, and waits for it without end.
TEST_F(AudioProcessorTest, MissesAnOutputThatTheServerCameBackWithout)
{
    // A new server numbers its outputs anew, and Qt then lists them twice.
    server.control({u"unload-module"_s, u"module-null-sink"_s});
    for (const QString &output : {u"third"_s, u"first"_s, u"second"_s})
        server.addOutput(output);
    const auto ids = [] {
        QByteArrayList all;
        for (const QAudioDevice &output : AudioOutputWatch::outputs())
            all.append(output.id());
        return all;
    };
    ASSERT_TRUE(QTest::qWaitFor([&] { return ids().size() == 3; }));
    processor.setOutputDeviceId(u"third"_s);
    play(300);
    ASSERT_TRUE(QTest::qWaitFor([&] { return processor.renderedFrames() > 0; }));

    server.stop();
    ASSERT_TRUE(QTest::qWaitFor([&] { return ids().isEmpty(); }));
    server.start();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !ids().isEmpty(); }, 30s));
    errors.clear();
    processor.reset();
    decode(tone(100));
    ASSERT_TRUE(errors.wait(8000));
    EXPECT_EQ(error(), u"Selected audio output device is unavailable"_s);
    EXPECT_EQ(ids(), QByteArrayList({"first", "second"}));

    Listener room(u"first"_s);
    processor.setOutputDeviceId(QString());
    EXPECT_TRUE(playsUntil(room, 0.5));
}

TEST_F(AudioProcessorTest, OpensNothingWhileTheServerHangs)
{
    play(100);
    ASSERT_TRUE(QTest::qWaitFor([&] { return processor.renderedFrames() > 0; }));
    server.setFrozen(true);
    const auto thaw = qScopeGuard([&] { server.setFrozen(false); });
    processor.reset(); // as a seek does
    decode(tone(100));
    EXPECT_TRUE(errors.wait(8000));
    EXPECT_EQ(error(), u"The sound system does not answer"_s);
}

/// Qt neither says that the server has ended a stream nor bears a pause of it.
TEST_F(AudioProcessorTest, PauseAndPlayOutliveTheLastOutput)
{
    for (const bool pausedBefore : {false, true}) {
        const quint64 rendered = processor.renderedFrames();
        processor.reset();
        processor.setTransportState(u"playing"_s);
        play(300);
        ASSERT_TRUE(QTest::qWaitFor([&] { return processor.renderedFrames() > rendered; }));
        if (pausedBefore) {
            processor.setTransportState(u"paused"_s);
            ASSERT_TRUE(QTest::qWaitFor([&] { return state("sinkState") == QAudio::SuspendedState; }));
        }
        server.control({u"unload-module"_s, u"module-null-sink"_s});
        for (const QString &output : {u"first"_s, u"second"_s})
            server.addOutput(output);
        server.control({u"set-default-sink"_s, u"first"_s});
        processor.setTransportState(u"paused"_s);
        EXPECT_TRUE(QTest::qWaitFor([&] { return state("sinkState") == -1; })) << pausedBefore;
        processor.setTransportState(u"playing"_s);
        Listener room(u"first"_s);
        EXPECT_TRUE(playsUntil(room, 0.5)) << pausedBefore;
    }
}

TEST(AudioProcessorWithPlayer, PlaysAFileAndMayGoWhileItPlays)
{
    SoundServer::instance();
    QTemporaryDir folder;
    const QString song = folder.filePath(u"song.wav"_s);
    QProcess::execute(u"ffmpeg"_s, {u"-v"_s, u"error"_s, u"-f"_s, u"lavfi"_s, u"-i"_s, u"sine=duration=1"_s, song});
    QFile file(song);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    QMediaPlayer player;
    auto processor = std::make_unique<KestQtQuickAudioProcessor>();
    QSignalSpy drained(processor.get(), &KestQtQuickAudioProcessor::drained);
    QObject::connect(&player, &QMediaPlayer::mediaStatusChanged, processor.get(), [&](auto status) {
        if (status == QMediaPlayer::EndOfMedia)
            processor->finishStream();
    });
    player.setAudioBufferOutput(processor->audioBufferOutput());
    player.setSourceDevice(&file);
    player.play();
    ASSERT_TRUE(drained.wait(10000));
    EXPECT_NEAR(double(processor->renderedFrames()), 44100, 2000);

    player.setPosition(0);
    player.play();
    QTest::qWait(200);
    processor.reset();
    QTest::qWait(50);
}

} // namespace
