// The real window plays a song into a silent room, and we listen whether sound and lyrics stay together.
#include "KaraokeFile.h"
#include "SoundServer.h"
#include "base/Clock.h"
#include "base/Literals.h"

#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "platform/SafeFiles.h"
#include "playback/CurrentSong.h"
#include "playback/MediaPreloads.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "profiles/DjProfiles.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "shell/KestQtQuickApp.h"
#include "sound/AudioOutputs.h"
#include "sound/AudioRoutes.h"
#include "sound/KeyAndTempo.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;

namespace {

struct PlayThrough : testing::Test
{
    PlayThrough()
    {
        qputenv("KEST_REAL_MEDIA_SMOKE", "1");
        SoundServer::instance();
        qml_register_types_KestQtQuick();
        program = std::make_unique<KestQtQuickApp>();
        program->operatorState().profiles->completeStartupProfileSelection();
    }
    ~PlayThrough() override { qunsetenv("KEST_REAL_MEDIA_SMOKE"); }

    KestQtQuickOperatorState &state() { return program->operatorState(); }

    void start(int seconds)
    {
        ASSERT_TRUE(program->load());
        ASSERT_TRUE(kest::test::makeKaraokeSong(folder.filePath("song"), seconds));
        state().session->confirmSessionReady();
        state().windows->setSafetyMode(false);
        ASSERT_TRUE(state().rotation->addSinger("Ann"));
        state().queueing->addSongsToSinger({folder.filePath("song.mp3")}, 0);
        ASSERT_TRUE(QTest::qWaitFor([this] { return kest_core_queue_count(state().core.get()) == 1; }, 30s));
        state().transport->playPause();
        ASSERT_EQ(state().transport->playbackStatus(), "playing");
    }

    /// Waits until so much more has gone to the output.
    bool soundGoesOn(std::chrono::milliseconds length)
    {
        const KestQtQuickAudioProcessor &sound = state().sound->karaoke();
        const quint64 wanted = sound.renderedFrames() + quint64(length.count()) * 44;
        return QTest::qWaitFor([&] { return sound.renderedFrames() >= wanted; }, 20s);
    }

    /// How far the sound follows the picture, in milliseconds: the median over some changes.
    double soundBehindPicture()
    {
        constexpr double quiet = 300;
        QElapsedTimer clock;
        clock.start();
        QList<double> pictures, sounds;
        double lastPicture = 0, lastSound = 0;
        const auto watch = QObject::connect(&state(), &OperatorSignals::cdgFrameChanged, [&] {
            const double now = double(clock.nsecsElapsed()) / 1e6;
            if (now - lastPicture > quiet)
                pictures.append(now);
            lastPicture = now;
        });
        Listener room(u"first"_s);
        while (sounds.size() < 4 && clock.elapsed() < 12000) {
            QTest::qWait(2);
            if (room.loudest() < 0.05)
                continue;
            const double now = double(clock.nsecsElapsed()) / 1e6;
            if (now - lastSound > quiet)
                sounds.append(now);
            lastSound = now;
        }
        QObject::disconnect(watch);
        QList<double> distances;
        for (const double sound : sounds.mid(1)) {
            const auto picture = std::min_element(pictures.begin(), pictures.end(), [&](double a, double b) {
                return std::abs(a - sound) < std::abs(b - sound);
            });
            if (picture != pictures.end())
                distances.append(sound - *picture);
        }
        std::sort(distances.begin(), distances.end());
        return distances.isEmpty() ? 1e9 : distances[distances.size() / 2];
    }

    QTemporaryDir folder;
    std::unique_ptr<KestQtQuickApp> program;
};

} // namespace

TEST_F(PlayThrough, LyricsStayWithTheSound)
{
    start(90);
    const struct
    {
        const char *when;
        std::function<void()> change;
    } cases[] = {
        {"at the song's own tempo", [] {}},
        {"slower", [this] { state().keyAndTempo->setPlaybackTempo(0.8); }},
        {"faster", [this] { state().keyAndTempo->setPlaybackTempo(1.25); }},
        {"after a seek", [this] { state().seeking->seekPlayback(40000); }},
        {"after a pause",
         [this] {
             state().transport->playPause();
             QTest::qWait(700);
             state().transport->playPause();
         }},
    };
    constexpr double limit = 250;
    bool repeated = false;
    for (const auto &c : cases) {
        c.change();
        ASSERT_TRUE(soundGoesOn(300ms)) << c.when;
        double distance = soundBehindPicture();
        if (std::abs(distance) >= limit && !HasFailure() && !std::exchange(repeated, true)) {
            qInfo("Only a time measure failed (%s: %.0f ms); it is repeated once", c.when, distance);
            distance = soundBehindPicture();
        }
        RecordProperty(c.when, std::to_string(distance));
        EXPECT_LT(std::abs(distance), limit) << c.when;
    }
}

TEST_F(PlayThrough, EverySongBeginsAtTheSkipPoint)
{
    const auto expectSkipped = [this](const char *when) {
        const Stopwatch playing; // the song goes on while a busy window keeps us from looking
        const KestQtQuickAudioProcessor &sound = state().sound->karaoke();
        EXPECT_TRUE(QTest::qWaitFor([&] { return sound.heardMilliseconds().has_value(); }, 30s));
        const double heard = sound.heardMilliseconds().value_or(-1);
        EXPECT_GT(heard, 6000) << when;
        EXPECT_LT(heard, 10000 + playing.elapsedMilliseconds()) << when;
    };
    state().transport->setKaraokeSkipSeconds(8);
    start(30);
    expectSkipped("read from the disk");

    state().transport->stopPlayback();
    state().transport->playPause();
    expectSkipped("once more after Stop");

    ASSERT_TRUE(kest::test::makeKaraokeSong(folder.filePath("next"), 30));
    state().queueing->addSongsToSinger({folder.filePath("next.mp3")}, 0);
    ASSERT_TRUE(QTest::qWaitFor(
        [this] { return !state().preloads->preloadedBytes(folder.filePath("next.mp3")).isEmpty(); }, 30s));
    state().transport->finishCurrentPlayback();
    ASSERT_TRUE(state().rotation->addSinger("Bob")); // selected, and without a song
    state().transport->playPause();
    expectSkipped("found by the rotation, waiting in memory");

    state().queueing->addSongsToSinger({folder.filePath("song.mp3")}, 1);
    ASSERT_TRUE(QTest::qWaitFor([this] { return kest_core_queue_count(state().core.get()) == 1; }, 30s));
    state().transport->nextPerformance();
    expectSkipped("begun by Next");
}

TEST_F(PlayThrough, OnlyTheKeyChangesThePitch)
{
    start(40);
    Listener room(u"first"_s);
    const struct
    {
        double tempo;
        int key;
        double hertz;
    } cases[] = {{1, 0, 700}, {0.8, 0, 700}, {1.25, 3, 832.4}, {1, -6, 495}};
    for (const auto &c : cases) {
        state().keyAndTempo->setPlaybackTempo(c.tempo);
        state().keyAndTempo->setPlaybackKeySemitones(c.key);
        ASSERT_TRUE(soundGoesOn(1s));
        EXPECT_NEAR(room.pitch(2600), c.hertz, 5) << "tempo " << c.tempo << ", key " << c.key;
    }
}

TEST_F(PlayThrough, NightGoesOnWithoutTheOutputThatWentAway)
{
    SoundServer &server = SoundServer::instance();
    const QByteArray module = server.addOutput(u"third"_s);
    state().audioOutputs->setAudioOutputDeviceId(u"third"_s);
    start(30);
    const KestQtQuickAudioProcessor &sound = state().sound->karaoke();
    ASSERT_TRUE(QTest::qWaitFor([&] { return sound.renderedFrames() > 0; }, 30s));
    server.removeOutput(module);
    ASSERT_TRUE(QTest::qWaitFor([this] { return state().transport->playbackStatus() == "stopped"; }, 30s));
    EXPECT_TRUE(state().property("status").toString().startsWith("Playback error: "))
        << state().property("status").toString().toStdString();

    state().audioOutputs->setAudioOutputDeviceId(QString());
    state().queueing->addSongsToSinger({folder.filePath("song.mp3")}, 0);
    ASSERT_TRUE(QTest::qWaitFor([this] { return kest_core_queue_count(state().core.get()) > 0; }, 30s));
    const quint64 before = sound.renderedFrames();
    state().transport->playPause();
    EXPECT_TRUE(QTest::qWaitFor([&] { return sound.renderedFrames() > before; }, 30s));
    EXPECT_EQ(state().transport->playbackStatus(), "playing");
}

/// Otherwise the stalls of a busy machine would add up until the song is given up.
TEST_F(PlayThrough, SongMakesUpForAStallOfTheOutput)
{
    start(60);
    ASSERT_TRUE(soundGoesOn(500ms));
    const auto waiting = [this] { return state().sound->karaoke().bufferSnapshot()["pendingDurationMs"].toDouble(); };
    SoundServer::instance().setFrozen(true);
    QTest::qWait(5000);
    SoundServer::instance().setFrozen(false);
    ASSERT_TRUE(QTest::qWaitFor([&] { return waiting() > 600; }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return waiting() < 300; }, 25s)) << waiting();
    EXPECT_EQ(state().transport->playbackStatus(), "playing");
}

TEST_F(PlayThrough, EndOfTheSongMovesTheRotationOn)
{
    start(5);
    state().rotation->addSinger("Bob");
    ASSERT_TRUE(QTest::qWaitFor([this] { return state().transport->playbackStatus() == "stopped"; }, 30s));
    EXPECT_EQ(state().property("status").toString(), "Playback finished");
    EXPECT_EQ(state().rotation->singers().last().section(' ', 0, 0), "Ann");
}

/// A video plays from its file.
TEST_F(PlayThrough, VideoWhoseDriveIsPulledOutIsNotFiledAsSung)
{
    start(5);
    const QString video = folder.filePath("video.mkv");
    ASSERT_EQ(QProcess::execute("ffmpeg", {"-loglevel", "error", "-f", "lavfi", "-i", "testsrc=duration=60:rate=5",
                                           "-f", "lavfi", "-i", "sine=duration=60", "-c:a", "pcm_s16le", video}),
              0);
    state().queueing->addSongsToSinger({video}, 0);
    ASSERT_TRUE(QTest::qWaitFor([this] { return kest_core_queue_count(state().core.get()) == 1; }, 30s));
    state().transport->nextPerformance();
    ASSERT_TRUE(soundGoesOn(500ms));
    ASSERT_TRUE(QFile::copy(video, folder.filePath("again")) && QFile::resize(video, 0) && QFile::remove(video));
    EXPECT_TRUE(QTest::qWaitFor([this] { return state().transport->playbackStatus() == "stopped"; }, 30s));
    EXPECT_EQ(state().property("status").toString(), "The song broke off, because its drive or file is gone");
    EXPECT_TRUE(state().currentSong->hasLoadedPerformance());

    ASSERT_TRUE(QFile::rename(folder.filePath("again"), video));
    state().transport->playPause();
    ASSERT_TRUE(soundGoesOn(500ms));
    EXPECT_GT(state().sound->karaoke().heardMilliseconds().value_or(0), 3000) << "the beginning is skipped";
}

/// The sound output keeps the converter of the first frame: what does not fit it used to end the program.
TEST_F(PlayThrough, SongsThatWereCutTogetherPlayToTheirEnd)
{
    start(2);
    const auto part = [&](const QString &extension, int channels, int rate = 44100) {
        const QString path = folder.filePath(u"part."_s + extension);
        EXPECT_EQ(QProcess::execute("ffmpeg", {"-loglevel", "error", "-y", "-f", "lavfi", "-i", "sine=duration=2",
                                               "-ac", QString::number(channels), "-ar", QString::number(rate), path}),
                  0);
        return readWholeFile(path, 1 << 20).bytes;
    };
    const auto inContainer = [&](const QString &extension, const QByteArray &sound, const QString &container) {
        const QString path = folder.filePath(u"packed."_s + container);
        EXPECT_TRUE(replaceWholeFile(folder.filePath(u"joined."_s + extension), sound));
        EXPECT_EQ(QProcess::execute("ffmpeg", {"-loglevel", "error", "-y", "-i",
                                               folder.filePath(u"joined."_s + extension), "-c", "copy", path}),
                  0);
        return readWholeFile(path, 1 << 20).bytes;
    };
    const QByteArray stereo = part("mp3", 2);
    QByteArray cover = "ID3\4" + QByteArray(2, 0) + QByteArray("\0\x0c\0\0", 4) + QByteArray(12 << 14, 'x'),
               flipped = stereo;
    for (qsizetype at = flipped.size() / 3; (at = flipped.indexOf("\xff\xfb", at)) >= 0; at += 3000)
        flipped[at + 3] = char(flipped[at + 3] | 0xc0); // one channel, says the header
    const std::pair<QString, QByteArray> files[] = {
        {"cover-between.mp3", stereo + cover + part("mp3", 1, 22050)},
        {"damaged.mp3", flipped},
        {"aac.mp4", inContainer("aac", part("aac", 2) + part("aac", 1), "mp4")},
        {"ac3.mkv", inContainer("ac3", part("ac3", 6) + part("ac3", 2), "mkv")},
    };
    for (const auto &[name, bytes] : files) {
        SCOPED_TRACE(name.toStdString());
        state().transport->stopPlayback();
        state().queue->clearQueue(); // where a song returns to that was stopped before it was heard
        ASSERT_TRUE(replaceWholeFile(folder.filePath(name), bytes));
        state().queueing->addSongsToSinger({folder.filePath(name)}, 0);
        ASSERT_TRUE(QTest::qWaitFor([this] { return kest_core_queue_count(state().core.get()) == 1; }, 30s));
        state().transport->nextPerformance();
        state().transport->playPause();
        ASSERT_EQ(state().transport->playbackStatus(), "playing");
        EXPECT_TRUE(QTest::qWaitFor([this] { return state().transport->playbackStatus() == "stopped"; }, 40s));
        EXPECT_EQ(state().property("status").toString(), "Playback finished");
    }
}

TEST_F(PlayThrough, BadFilesEndStoppedWithTheirErrorAndAreNotFiled)
{
    start(5);
    ASSERT_TRUE(soundGoesOn(200ms)); // what an earlier song did must not speak for the next
    state().transport->stopPlayback();
    QByteArray noise(300'000, 0);
    std::mt19937 dice(1);
    std::ranges::generate(noise, [&] { return char(dice()); });
    const EventReader event(state().core.get());
    const std::pair<QString, QByteArray> files[] = {
        {"text.mp4", "This is no video."}, {"empty.mp3", {}}, {"noise.mp3", noise}, {"text.mp3", "Nor is this."}};
    for (const auto &[name, bytes] : files) {
        SCOPED_TRACE(name.toStdString());
        ASSERT_TRUE(replaceWholeFile(folder.filePath(name), bytes));
        state().queue->clearQueue(); // where the bad file before it has returned to
        state().queueing->addSongsToSinger({folder.filePath(name)}, 0);
        ASSERT_TRUE(QTest::qWaitFor([&] { return event.queueCount() == 1; }, 20s));
        state().transport->nextPerformance();
        for (int attempt = 0; attempt < 2; ++attempt) {
            state().transport->playPause();
            ASSERT_TRUE(QTest::qWaitFor([&] { return event.isStopped(); }, 20s));
            const QString status = state().property("status").toString();
            EXPECT_TRUE(status.startsWith("Playback error") || status.startsWith("Could not")) << qPrintable(status);
            EXPECT_EQ(state().property("toastMessage"), status);
        }
    }
    EXPECT_EQ(event.historyCount(), 1);
    EXPECT_EQ(event.queueCount(), 1);
}
