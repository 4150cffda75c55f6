// Songs and pictures on a drive that has stopped answering, or may do so at any moment.
#include "Desktop.h"
#include "EventFixture.h"
#include "KaraokeFile.h"
#include "SongFolder.h"
#include "SoundServer.h"

#include "audience/AudienceAds.h"
#include "audience/AudienceDisplay.h"
#include "library/FolderListing.h"
#include "library/MediaFolders.h"
#include "library/MediaPreflight.h"
#include "platform/FileReveal.h"
#include "playback/DriveFile.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventRecoveryDocument.h"
#include "recovery/KestRecoveryWriter.h"
#include "rotation/NextPerformance.h"
#include "shell/KestQtQuickApp.h"

#include <QImage>
#include <QTest>

#include <cstdarg>
#include <cstring>
#include <fcntl.h>
#include <future>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

extern void qml_register_types_KestQtQuick();

using namespace kest::qtquick;
using namespace kest::test;

namespace {

std::atomic_bool hangs = false;
std::atomic_int waiting = 0;
QByteArray hungFolder; ///< Changes only while the drive answers.
std::atomic_bool isWatched = false;
QByteArrayList askedByWindow; ///< While it is watched; only the window's thread touches this.

void waitForDrive(const char *path)
{
    if ((!hangs && !isWatched) || !path || !QByteArrayView(path).startsWith(hungFolder))
        return;
    if (isWatched && gettid() == getpid())
        askedByWindow.append(path);
    if (!hangs)
        return;
    ++waiting;
    while (hangs)
        QTest::qSleep(5);
    --waiting;
}

/// Whoever asks for a file in this folder waits, but not for ever: a test that does is to fail.
struct HungDrive
{
    explicit HungDrive(const SongFolder &folder)
    {
        hungFolder = QFile::encodeName(folder.path());
        hangs = true;
    }
    ~HungDrive()
    {
        hangs = false;
        EXPECT_TRUE(QTest::qWaitFor([] { return waiting == 0; }));
    }

private:
    std::jthread m_comesBack{[](const std::stop_token &over) {
        for (int i = 0; i < 6000 && !over.stop_requested(); ++i)
            QTest::qSleep(10);
        hangs = false;
    }};
};

/// The window's own thread asks nothing of this folder.
struct WatchedDrive
{
    explicit WatchedDrive(const SongFolder &folder)
    {
        hungFolder = QFile::encodeName(folder.path());
        isWatched = true;
    }
    ~WatchedDrive()
    {
        isWatched = false;
        EXPECT_EQ(std::exchange(askedByWindow, {}).join('\n').toStdString(), "");
    }
};

struct SongOnADrive : Event
{
    const SongFolder folder{{"a.mp3", "a.cdg", "a.mp4"}};
    const int ann = sing("Ann");
    const int a = kest_core_add_song(core, folder.filePath("a.mp3").toUtf8(), "a", "", "mp3");

    void queueIt() { state.queueing->queueSongIdsForSinger({{a}, ann}, false); }
};

} // namespace

// The program finds these before those of the system. Qt calls some by their longer names.
extern "C" {
int statx(int folder, const char *path, int flags, unsigned mask, struct statx *status) noexcept
{
    waitForDrive(path);
    return int(syscall(SYS_statx, folder, path, flags, mask, status));
}
int stat(const char *path, struct stat *status) noexcept
{
    waitForDrive(path);
    return int(syscall(SYS_newfstatat, AT_FDCWD, path, status, 0));
}
int stat64(const char *path, struct stat64 *status) noexcept
{
    waitForDrive(path);
    return int(syscall(SYS_newfstatat, AT_FDCWD, path, status, 0));
}
int lstat(const char *path, struct stat *status) noexcept
{
    waitForDrive(path);
    return int(syscall(SYS_newfstatat, AT_FDCWD, path, status, AT_SYMLINK_NOFOLLOW));
}
int lstat64(const char *path, struct stat64 *status) noexcept
{
    waitForDrive(path);
    return int(syscall(SYS_newfstatat, AT_FDCWD, path, status, AT_SYMLINK_NOFOLLOW));
}
int access(const char *path, int kind) noexcept
{
    waitForDrive(path);
    return int(syscall(SYS_faccessat, AT_FDCWD, path, kind));
}
int open(const char *path, int flags, ...)
{
    waitForDrive(path);
    va_list more;
    va_start(more, flags);
    const int mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(more, int) : 0;
    va_end(more);
    return int(syscall(SYS_openat, AT_FDCWD, path, flags, mode));
}
int open64(const char *path, int flags, ...)
{
    va_list more;
    va_start(more, flags);
    const int mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(more, int) : 0;
    va_end(more);
    return open(path, flags, mode);
}
char *realpath(const char *path, char *resolved) noexcept
{
    waitForDrive(path);
    char *found = canonicalize_file_name(path);
    if (!found || !resolved)
        return found;
    std::strcpy(resolved, found);
    std::free(found);
    return resolved;
}
char *__realpath_chk(const char *path, char *resolved, size_t) noexcept
{
    return realpath(path, resolved);
}
}

TEST_F(SongOnADrive, ThatHangsHidesNoOtherFolder)
{
    const SongFolder songs{{"b.mp3"}};
    const HungDrive drive(folder);
    state.mediaFolders->settings.mediaFolder = songs.path();
    state.mediaFolders->settings.activeMediaFolders = {songs.path(), folder.path()};
    state.mediaFolders->refreshMediaLocationState();
    EXPECT_TRUE(QTest::qWaitFor([&] { return state.mediaFolders->mediaFolderAvailable(); }));
    EXPECT_TRUE(hangs);
}

TEST_F(SongOnADrive, ThatHangsKeepsNobodyFromQuitting)
{
    const HungDrive drive(folder);
    queueIt(); // looks for its files and for its first lyrics
    state.preflight->runMediaPreflight();
    EXPECT_TRUE(QTest::qWaitFor([] { return waiting >= 4; })) << waiting;
    state.beginShutdown();
    EXPECT_TRUE(state.workQueue->waitForDone(5s));
    EXPECT_TRUE(hangs);
}

TEST_F(SongOnADrive, ThatDoesNotWakeIsGivenUp)
{
    const HungDrive drive(folder);
    QElapsedTimer clock;
    clock.start();
    queueIt();
    state.transport->playPause();
    EXPECT_EQ(status(), "Playback started");
    DriveFile video(folder.filePath("a.mp4"));
    const auto picture = std::async(std::launch::async, [&] { return video.read(1); });
    EXPECT_TRUE(QTest::qWaitFor([&] { return status() != "Playback started" && video.hasFailed(); }, 60000));
    EXPECT_EQ(status(), "Could not load media without disk streaming: unreadable");
    EXPECT_EQ(state.transport->playbackStatus(), "stopped");
    EXPECT_GT(clock.elapsed(), 10000) << "a disk may need so long to wake";
    EXPECT_TRUE(hangs);
}

/// Both are guests' sticks, and one of them answers.
TEST_F(SongOnADrive, ThatHangsLetsTheSongsOfOthersBeQueued)
{
    const SongFolder songs{{"b.mp3"}};
    const HungDrive drive(folder);
    state.mediaFolders->settings.mediaFolder = folder.path();
    queueIt();
    state.mediaFolders->refreshMediaLocationState();
    ASSERT_TRUE(QTest::qWaitFor([] { return waiting >= 2; })) << waiting;
    state.queueing->addSongsToSinger({songs.filePath("b.mp3")}, 0);
    EXPECT_TRUE(QTest::qWaitFor([&] { return queued().contains("b"); })) << status().toStdString();
    EXPECT_TRUE(hangs);
}

TEST_F(SongOnADrive, ThatHangsIsLookedAtWithoutWaiting)
{
    const SongFolder songs{{"b.mp3"}};
    const HungDrive drive(folder);
    QElapsedTimer clock;
    clock.start();
    std::vector<std::unique_ptr<FolderListing>> listings;
    for (int i = 0; i <= QThreadPool::globalInstance()->maxThreadCount(); ++i) {
        listings.push_back(std::make_unique<FolderListing>(nullptr));
        listings.back()->show(folder.path(), {"*"}, true);
    }
    EXPECT_EQ(state.windows->pathKind(folder.path()), "");
    EXPECT_EQ(revealLocations({folder.filePath("a.mp3"), folder.filePath("a.mp4")}), QStringList{folder.path()});
    EXPECT_LT(clock.elapsed(), 5000);
    listings[0]->show(songs.path(), {"*"}, true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return listings[0]->count() == 1; }));
    EXPECT_TRUE(hangs);
}

TEST_F(SongOnADrive, ThatHangsOpensItsOwnFolder)
{
    folder.remove("a.cdg");
    state.preflight->runMediaPreflight();
    ASSERT_TRUE(QTest::qWaitFor([&] { return state.preflight->mediaPreflightIssueCount() == 1; }));
    const Desktop desktop;
    const HungDrive drive(folder);
    state.preflight->revealMediaPreflightIssue(0);
    EXPECT_TRUE(desktop.opens({folder.path()})) << desktop.opened().join(' ').toStdString();
    EXPECT_TRUE(hangs);
}

TEST(NightOnADrive, ThatHangsComesBackWithoutIt)
{
    const SongFolder folder{{"a.mp3"}};
    const QJsonObject night{
        {"schemaVersion", 2},
        {"mediaFolder", folder.path()},
        {"singers", QJsonArray{QJsonObject{{"id", 7}, {"name", "Ann"}}}},
        {"queue", QJsonArray{QJsonObject{{"singerId", 7}, {"path", folder.filePath("a.mp3")}, {"title", "a"}}}}};
    ASSERT_TRUE(writeFileAtomically(eventRecoveryPaths().recoveryFile, QJsonDocument(night).toJson()));
    const HungDrive drive(folder);
    KestQtQuickOperatorState state;
    EXPECT_TRUE(QTest::qWaitFor([&] { return state.recovery->recoveryNeedsMediaFolder(); }, 30s));
    state.recovery->restoreWithoutMediaFolder();
    EXPECT_TRUE(QTest::qWaitFor([&] { return EventReader(state.core.get()).queueCount() == 1; }));
    EXPECT_TRUE(hangs);
}

TEST(NightOnADrive, ThatHangsComesBackThoughSomebodyHasSungFromIt)
{
    const SongFolder stick{{"a.mp3", "b.mp3"}};
    const auto entry = [&](const QString &song, const QString &cdgPath) {
        return QJsonObject{{"singerId", 7}, {"path", stick.filePath(song + ".mp3")}, {"cdgPath", cdgPath}};
    };
    const QString a = stick.filePath("a.cdg"), b = stick.filePath("b.cdg");
    const QJsonObject night{{"schemaVersion", 2},
                            {"singers", QJsonArray{QJsonObject{{"id", 7}, {"name", "Ann"}}}},
                            {"queue", QJsonArray{entry("a", a)}},
                            {"history", QJsonArray{entry("b", b), entry("b", ""), entry("a", "")}}};
    ASSERT_TRUE(writeFileAtomically(eventRecoveryPaths().recoveryFile, QJsonDocument(night).toJson()));
    const HungDrive drive(stick);
    KestQtQuickOperatorState state;
    EXPECT_TRUE(QTest::qWaitFor([&] { return EventReader(state.core.get()).historyCount() == 3; }, 30s));
    const EventReader event(state.core.get());
    QStringList lyrics{event.queueEntryAt(0).value_or(QueueEntry()).song.cdgPath};
    for (const HistoryEntry &sung : event.history())
        lyrics.append(sung.song.cdgPath);
    EXPECT_EQ(lyrics, (QStringList{a, b, b, a}));
    EXPECT_TRUE(hangs);
}

namespace {

void quitWhileAPictureHangs()
{
    const SongFolder stick;
    ASSERT_TRUE(QImage(64, 48, QImage::Format_RGB32).save(stick.filePath("room.png")));
    qml_register_types_KestQtQuick();
    const HungDrive drive(stick);
    KestQtQuickApp program;
    program.operatorState().audience->settings.audienceBackgroundImagePath = stick.filePath("room.png");
    ASSERT_TRUE(program.load());
    program.operatorState().audience->showAudience();
    ASSERT_TRUE(QTest::qWaitFor([] { return waiting > 0; }));
    program.end(7);
}

} // namespace

TEST(WindowOnADriveDeathTest, EndsWithoutWaitingForAPicture)
{
    EXPECT_EXIT(quitWhileAPictureHangs(), testing::ExitedWithCode(7), "");
}

TEST(WindowOnADrive, NeverAsksForItItself)
{
    const SongFolder stick{{"a.mp3", "b.mp3"}};
    stick.add("a.cdg", cdgSong(1));
    stick.add("b.cdg", cdgSong(1));
    QImage picture(64, 48, QImage::Format_RGB32);
    picture.fill(Qt::darkGreen);
    ASSERT_TRUE(picture.save(stick.filePath("room.png")) && picture.save(stick.filePath("ad.png")));
    qputenv("KEST_REAL_MEDIA_SMOKE", "1");
    const auto isOver = qScopeGuard([] { qunsetenv("KEST_REAL_MEDIA_SMOKE"); });
    SoundServer::instance();
    qml_register_types_KestQtQuick();

    const WatchedDrive watch(stick);
    KestQtQuickApp program;
    KestQtQuickOperatorState &state = program.operatorState();
    state.profiles->completeStartupProfileSelection();
    state.audience->settings.audienceBackgroundImagePath = stick.filePath("room.png");
    ASSERT_TRUE(program.load());
    state.session->confirmSessionReady();
    state.windows->setSafetyMode(false);
    state.audience->showAudience();
    state.ads->setScheduledAudienceAdIntervalSeconds(60);
    state.ads->setScheduledAudienceAdDurationSeconds(60);
    state.ads->setScheduledAudienceAds({QVariantMap{{"placement", "fullscreen"},
                                                    {"mediaType", "image"},
                                                    {"mediaPath", stick.filePath("ad.png")},
                                                    {"startTime", "00:00"},
                                                    {"endTime", "23:59:59"}}});
    const auto shows = [](const QString &file) {
        const auto windows = QGuiApplication::topLevelWindows();
        return std::ranges::any_of(windows, [&](const QWindow *window) {
            const auto items = window->findChildren<QQuickItem *>();
            return std::ranges::any_of(items, [&](const QQuickItem *item) {
                return item->property("source").toUrl().fileName() == file && item->property("status").toInt() == 1;
            });
        });
    };
    EXPECT_TRUE(QTest::qWaitFor([&] { return shows("room.png") && shows("ad.png"); }, 20s));

    ASSERT_TRUE(state.rotation->addSinger("Ann"));
    state.queueing->addSongsToSinger({stick.filePath("a.mp3"), stick.filePath("b.mp3")}, 0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return kest_core_queue_count(state.core.get()) == 2; }, 20s));
    const auto endsBy = [&](const char *song) {
        return QTest::qWaitFor(
            [&] {
                return state.currentSong->currentTitle() == song && state.property("status") == "Playback finished";
            },
            20s);
    };
    state.transport->playPause();
    EXPECT_TRUE(endsBy("a")) << state.property("status").toString().toStdString();
    state.nextPerformance->advanceRotation();
    state.transport->startSong();
    EXPECT_TRUE(endsBy("b")) << state.property("status").toString().toStdString();
    EXPECT_EQ(program.end(0), 0);
}
