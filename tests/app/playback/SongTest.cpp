// A loaded song and the media behind it, with real files.
#include "EventFixture.h"
#include "KaraokeFile.h"
#include "SongFolder.h"

#include "playback/CdgFeed.h"
#include "playback/DecodedSound.h"
#include "playback/KestCdgImageProvider.h"
#include "playback/MediaFile.h"
#include "playback/QueuedMedia.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "rotation/NextPerformance.h"
#include "rotation/QueueActivation.h"

#include <QFile>
#include <QMediaPlayer>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTemporaryDir>
#include <QTest>

#include <functional>
#include <thread>

using namespace kest::qtquick;

namespace {

struct LoadedSong : kest::test::Event
{
    QTemporaryDir folder;
    int ann = sing("Ann");

    /// A file of the given bytes, queued for Ann.
    QString queueFile(const QString &name, const QByteArray &bytes)
    {
        QFile file(folder.filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
        file.close(); // it is read as soon as it is queued
        const int id = kest_core_add_song(core, file.fileName().toUtf8(), name.toUtf8(), "", "mp3");
        state.queueing->queueSongIdsForSinger({{id}, ann}, false);
        return file.fileName();
    }
    void queueWithLyrics(const QString &name)
    {
        QFile cdg(folder.filePath(name + ".cdg"));
        ASSERT_TRUE(cdg.open(QIODevice::WriteOnly) && cdg.write(kest::test::cdgSong(60)) > 0);
        cdg.close();
        queueFile(name + ".mp3", "x");
    }
    QByteArray readByPlayer()
    {
        QIODevice *device = state.currentSong->currentMediaDevice();
        return device ? device->readAll() : QByteArray();
    }
    void load(int index)
    {
        state.activation->requestQueueEntryActivation(index, false);
        state.activation->confirmQueueActivation();
    }
};

} // namespace

TEST_F(LoadedSong, PlayerGetsADeviceOfItsOwnForEverySong)
{
    queueFile("a.mp3", kest::test::waveSound(1));
    queueFile("b.mp3", kest::test::waveSound(2));
    load(0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return state.currentSong->currentMediaDevice() != nullptr; }));
    QIODevice *first = state.currentSong->currentMediaDevice();
    const qint64 length = first->size();
    EXPECT_GT(length, 44100);
    load(0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return state.currentSong->currentMediaUrl().fileName() == "b.mp3"; }));
    first->readAll(); // the decoder may still do so
    EXPECT_EQ(first->size(), length);
    EXPECT_NEAR(double(readByPlayer().size()) / double(length), 2, 0.01);
}

TEST_F(LoadedSong, PlayerOfARunningSongGetsTheNextOneStopped)
{
    queueFile("a.mp3", "first");
    queueFile("b.mp3", "second");
    state.transport->playPause();
    ASSERT_EQ(state.transport->playbackStatus(), "playing");
    QStringList statuses;
    QObject player;
    QObject::connect(&state, &OperatorSignals::currentMediaSourceChanged, &player,
                     [&] { statuses << state.transport->playbackStatus(); });
    load(0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return state.currentSong->currentMediaUrl().fileName() == "b.mp3"; }));
    statuses.removeDuplicates();
    EXPECT_EQ(statuses, QStringList{"stopped"});
}

TEST_F(LoadedSong, FileThatCannotBeReadIsSaid)
{
    const struct
    {
        const char *reason;
        std::function<bool(const QString &)> spoil;
    } cases[] = {
        {"unreadable", [](const QString &path) { return QFile::remove(path); }},
        {"size", [](const QString &path) { return QFile::resize(path, 300LL << 20); }},
    };
    for (const auto &c : cases) {
        ASSERT_TRUE(c.spoil(queueFile(u"%1.mp3"_s.arg(c.reason), "x")));
        load(0);
        ASSERT_TRUE(QTest::qWaitFor([&] { return status().startsWith("Could not load media"); }));
        EXPECT_EQ(status(), u"Could not load media without disk streaming: %1"_s.arg(c.reason));
        EXPECT_TRUE(state.currentSong->currentMediaUrl().isEmpty());
    }
}

TEST_F(LoadedSong, LyricsOfASongThatWasDroppedWhileTheyLoadedStayAway)
{
    KestCdgImageProvider pictures;
    state.cdgFeed->setCdgImageProvider(&pictures);
    const auto loadWithLyrics = [&](const QString &name) {
        queueWithLyrics(name);
        load(0);
        ASSERT_FALSE(state.currentSong->currentCdgPath().isEmpty());
    };
    loadWithLyrics("dropped");
    queueFile("plain.mp3", "x");
    load(0);
    ASSERT_TRUE(QTest::qWaitFor([this] { return !state.isBusy(); }, 20s));
    EXPECT_EQ(state.cdgFeed->cdgFrameDataUrl(), QString());
    loadWithLyrics("kept");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !state.cdgFeed->cdgFrameDataUrl().isEmpty(); }));
    state.cdgFeed->setCdgImageProvider(nullptr);
}

TEST_F(LoadedSong, LyricsThatWereReadBeforeThereWasAWindowAppearInIt)
{
    queueWithLyrics("restored");
    load(0);
    ASSERT_TRUE(QTest::qWaitFor([this] { return state.cdgFeed->statistics.renders > 0; }));
    KestCdgImageProvider pictures;
    state.cdgFeed->setCdgImageProvider(&pictures);
    EXPECT_FALSE(state.cdgFeed->cdgFrameDataUrl().isEmpty());
    EXPECT_FALSE(pictures.requestImage({}, nullptr, {}).isNull());
    state.cdgFeed->setCdgImageProvider(nullptr);
}

TEST_F(LoadedSong, LyricsOutliveTheirDrive)
{
    KestCdgImageProvider pictures;
    state.cdgFeed->setCdgImageProvider(&pictures);
    const auto showsLyrics = [this] { return !state.cdgFeed->cdgFrameDataUrl().isEmpty(); };
    for (const char *name : {"first", "second"})
        queueWithLyrics(name);
    load(0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return showsLyrics() && state.cdgFeed->preloadedLyrics() == 1; }));
    ASSERT_TRUE(folder.remove());
    load(0);
    ASSERT_EQ(state.currentSong->currentTitle(), "second.mp3");
    EXPECT_TRUE(showsLyrics());
    load(0);
    ASSERT_EQ(state.currentSong->currentTitle(), "first.mp3");
    EXPECT_TRUE(showsLyrics()) << "of a song that went back to the queue";
    state.cdgFeed->setCdgImageProvider(nullptr);
}

TEST_F(LoadedSong, LengthsAreFoundInABurstOfEdits)
{
    qputenv("KEST_REAL_MEDIA_SMOKE", "1");
    const QByteArray sound = kest::test::waveSound(1);
    const QString first = queueFile("0.wav", sound);
    for (int i = 1; i < 40; ++i)
        queueFile(u"%1.wav"_s.arg(i), sound);
    EXPECT_TRUE(QTest::qWaitFor([&] { return state.queuedMedia->queueDurationsRevision() > 0; }));
    EXPECT_EQ(state.queuedMedia->durationMilliseconds(first), 1000);
    qunsetenv("KEST_REAL_MEDIA_SMOKE");
}

TEST_F(LoadedSong, ALengthThatIsCountedHoldsUpNoEdit)
{
    qputenv("KEST_REAL_MEDIA_SMOKE", "1");
    queueFile("hours.mp3", kest::test::silentMp3().repeated(30000));
    const DecodedSound *counted = nullptr;
    ASSERT_TRUE(QTest::qWaitFor([&] {
        for (const QIODevice *device : state.findChildren<QIODevice *>())
            counted = counted ? counted : dynamic_cast<const DecodedSound *>(device);
        return counted != nullptr;
    }));
    queueFile("next.mp3", "x");
    EXPECT_EQ(counted->size(), 0) << "the window has waited for its length";
    qunsetenv("KEST_REAL_MEDIA_SMOKE");
}

TEST_F(LoadedSong, LengthOfASlowlyReadFileIsFoundWhileTheQueueChanges)
{
    qputenv("KEST_REAL_MEDIA_SMOKE", "1");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }));
    const QString slow = queueFile("slow.wav", kest::test::waveSound(1));
    state.workQueue->waitForDone(); // it has been read, and not yet delivered
    ASSERT_TRUE(QFile::resize(slow, 1));
    queueFile("next.wav", kest::test::waveSound(2));
    EXPECT_TRUE(QTest::qWaitFor([&] { return state.queuedMedia->queueDurationsRevision() > 0; }));
    EXPECT_EQ(state.queuedMedia->durationMilliseconds(slow), 1000) << "it was read once more";
    qunsetenv("KEST_REAL_MEDIA_SMOKE");
}

TEST_F(LoadedSong, StopThenPlayRestartsTheSongAndEndThenPlayMovesOn)
{
    const int bob = sing("Bob");
    queue(ann, {"a"});
    queue(bob, {"b"});
    state.rotation->setSelectedSingerIndex(0);
    state.transport->playPause();
    EXPECT_EQ(loaded(), "a");
    EXPECT_EQ(state.transport->playbackStatus(), "playing");
    state.seeking->seekPlayback(50000);
    state.transport->stopPlayback();
    state.transport->playPause();
    EXPECT_EQ(loaded(), "a");
    EXPECT_EQ(state.seeking->playbackPositionMilliseconds(), 3000);
    state.transport->stopPlayback();
    state.seeking->seekPlayback(20000);
    state.transport->playPause();
    EXPECT_EQ(state.seeking->playbackPositionMilliseconds(), 3000);
    state.transport->finishCurrentPlayback();
    EXPECT_EQ(singers(), (QStringList{"Bob", "Ann"}));
    state.transport->playPause();
    EXPECT_EQ(loaded(), "b");
    state.transport->finishCurrentPlayback();
    state.transport->playPause();
    EXPECT_EQ(status(), "No eligible singer has a queued song");
}

TEST_F(LoadedSong, PositionIsToldTenTimesASecondWhileItPlays)
{
    queue(ann, {"a"});
    state.transport->playPause();
    QSignalSpy told(&state, &OperatorSignals::playbackProgressChanged);
    QElapsedTimer clock;
    clock.start();
    int reports = 0;
    for (; clock.elapsed() < 350; QTest::qSleep(5)) // without the event loop, which would tell that there is no file
        state.seeking->updatePlaybackProgress(++reports * 5, 60000);
    EXPECT_GE(told.count(), 1);
    EXPECT_LE(told.count(), clock.elapsed() / 100 + 1);
    state.transport->playPause();
    ASSERT_EQ(state.transport->playbackStatus(), "paused");
    told.clear();
    for (int more = 0; more < 3; ++more)
        state.seeking->updatePlaybackProgress(++reports * 5, 60000);
    EXPECT_EQ(told.count(), 3);
}

TEST_F(LoadedSong, ScrubbingSeeksOnceAndLettingGoAtOnce)
{
    queue(ann, {"a"});
    load(0);
    ASSERT_TRUE(
        QTest::qWaitFor([&] { return status().startsWith("Could not load media"); })); // a new source ends a scrub
    state.seeking->updatePlaybackProgress(0, 60000);
    QSignalSpy seeks(&state, &OperatorSignals::seekRequested);
    for (const double position : {1000.0, 2000.0, 3000.0})
        state.seeking->requestPlaybackSeek(position);
    EXPECT_EQ(seeks.count(), 0);
    ASSERT_TRUE(seeks.wait(1000));
    EXPECT_EQ(seeks.last().first().toDouble(), 3000);
    state.seeking->requestPlaybackSeek(99000, true);
    EXPECT_EQ(seeks.last().first().toDouble(), 60000);
    EXPECT_EQ(status(), "Playback moved to 1:00");
    state.seeking->jogPlayback(-70);
    EXPECT_EQ(seeks.last().first().toDouble(), 0);
    EXPECT_EQ(status(), "Jogged back 70 seconds");
}

TEST_F(LoadedSong, VideoThatNamesAnAddressIsNotFetched)
{
    QTcpServer author;
    ASSERT_TRUE(author.listen(QHostAddress::LocalHost));
    const QByteArray address = "http://127.0.0.1:" + QByteArray::number(author.serverPort());
    const QString path =
        queueFile("a.mp4", R"(<MPD xmlns="urn:mpeg:dash:schema:mpd:2011" type="static"
mediaPresentationDuration="PT9S" profiles="urn:mpeg:dash:profile:isoff-on-demand:2011"><Period><AdaptationSet
mimeType="video/mp4"><Representation id="1" bandwidth="1"><BaseURL>)" +
                               address + "/a.mp4</BaseURL></Representation></AdaptationSet></Period></MPD>");
    QMediaPlayer player;
    const QUrl video = QUrl::fromLocalFile(path);
    player.setSourceDevice(state.currentSong->openVideo(video), video);
    EXPECT_TRUE(QTest::qWaitFor([&] { return player.error() != QMediaPlayer::NoError; }));
    EXPECT_FALSE(author.hasPendingConnections());
}

TEST(MediaFile, FileThatChangesWhileItIsReadIsRefused)
{
    constexpr qint64 size = 16 << 20;
    QTemporaryDir folder;
    const QString path = folder.filePath("a.mp3");
    for (const int step : {1, -1}) {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.resize(size));
        std::atomic_bool go = false, done = false;
        std::thread writer([&] {
            for (qint64 now = size + step; !done; now += step)
                file.resize(now);
        });
        const MediaRead result = readMediaFile(path, 2 * size, go);
        done = true;
        writer.join();
        EXPECT_FALSE(result.ok()) << step;
        EXPECT_TRUE(result.bytes.isEmpty()) << step;
    }
}

TEST(MediaFile, ReasonsForARefusal)
{
    QTemporaryDir folder;
    QFile empty(folder.filePath("empty.mp3"));
    ASSERT_TRUE(empty.open(QIODevice::WriteOnly));
    std::atomic_bool go = false, stop = true;
    EXPECT_EQ(readMediaFile(folder.path(), 10, go).reason, "unreadable");
    EXPECT_EQ(readMediaFile(empty.fileName(), 10, go).reason, "size");
    empty.write("0123456789a");
    empty.flush();
    EXPECT_EQ(readMediaFile(empty.fileName(), 10, go).reason, "size");
    EXPECT_EQ(readMediaFile(empty.fileName(), 11, go).bytes, "0123456789a");
    EXPECT_EQ(readMediaFile(empty.fileName(), 11, stop).reason, "read");
}
