// A night that ends badly, and the next start.
#include "SavedNight.h"
#include "base/EventReader.h"
#include "kest_media_folders.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "recovery/EventMusic.h"
#include "recovery/EventSnapshot.h"
#include "rotation/SongQueue.h"

#include <QSignalSpy>

using namespace kest::qtquick;
using namespace kest::test;

TEST_F(Night, ComesBackWholeAfterACrash)
{
    kest_core *core = state->core.get();
    const int ann = sing("Ann", {"One", "Two"});
    const int bob = sing("Bob", {"Three"});
    state->rotation->updateSingerState(1, "Away");
    kest_core_activate_queued_entry(core, kest_core_queue_id(core, 0));
    ASSERT_TRUE(kest_core_advance_for_singer(core, ann)); // "One" is sung, "Two" is loaded
    state->currentSong->performanceRestored(false, 58000, 1791576400.5);
    state->mediaFolders->settings.mediaFolder = songs.path();
    applyEventMusic(*state, {"continuous", "single", 0.25, {"/a.mp3", "/b.mp3"}, 1});
    state->seeking->updatePlaybackProgress(61000, 180000);
    const auto queuedAt = state->rotation->marks.queueEntryQueuedAt.value(kest_core_queue_id(core, 0));
    const auto enteredAt = state->rotation->marks.singerEnteredAt.value(bob);
    ASSERT_GT(queuedAt, 0);
    ASSERT_TRUE(state->session->renameSession("Friday"));
    state->refreshPublishedState();
    const std::string shown = rows();

    // A restore can do without some of what Session History and other versions read.
    const QJsonObject saved = eventRecoveryDocument(*state);
    const auto members = [](const QJsonValue &entry) { return entry.toObject().keys().join(' ').toStdString(); };
    EXPECT_EQ(members(saved),
              "current currentPerformanceBeganAt currentPerformanceCompleted currentPerformanceHeardMilliseconds "
              "fillerCurrentIndex fillerDeckMode fillerMode fillerTracks fillerVolume history mediaFolder musicVolume "
              "playbackPositionMilliseconds profileId profileName queue schemaVersion selectedSingerId "
              "selectedSingerIndex sessionCustomName sessionName sessionStartedAt singers");
    EXPECT_EQ(members(saved["queue"][0]),
              "artist cdgPath id karaokeProvider path queuedAt singer singerId songId title");
    EXPECT_EQ(members(saved["history"][0]),
              "artist cdgPath id karaokeProvider path playedAt singer singerId songId title");
    EXPECT_EQ(members(saved["current"]), "artist cdgPath karaokeProvider path singerId songId title");
    state->mediaFolders->settings = {}; // The settings must not bring back what the event has lost.
    state->music->settings = {};
    state->playlists->settings = {};
    crash();

    start();
    QSignalSpy seeks(state.get(), &OperatorSignals::restorePlaybackPositionRequested);
    awaitRestore();
    EXPECT_EQ(status(), "Restored 2 singers, 1 queued, 1 history");
    EXPECT_EQ(rows(), shown);
    core = state->core.get();
    EXPECT_EQ(singers(), "Ann Bob");
    EXPECT_EQ(state->rotation->singerState(kest_core_singer_id(core, 1)), "Away");
    EXPECT_EQ(state->rotation->selectedSingerIndex(), 1);
    EXPECT_EQ(state->rotation->marks.singerEnteredAt.value(kest_core_singer_id(core, 1)), enteredAt);
    EXPECT_EQ(coreText(kest_core_queue_title(core, 0)), "Three");
    EXPECT_EQ(state->rotation->marks.queueEntryQueuedAt.value(kest_core_queue_id(core, 0)), queuedAt);
    EXPECT_EQ(coreText(kest_core_history_title(core, 0)), "One");
    EXPECT_EQ(state->currentSong->currentTitle(), "Two");
    EXPECT_EQ(state->transport->primaryPlaybackButtonTitle(), "Start Ann - Two");
    EXPECT_EQ(state->seeking->playbackPositionMilliseconds(), 61000);
    EXPECT_EQ(seeks.size(), 1);
    EXPECT_EQ(state->currentSong->performance().heardMilliseconds, 58000);
    EXPECT_EQ(state->currentSong->performance().beganAt, 1791576400.5);
    EXPECT_EQ(state->session->sessionCustomName(), "Friday");
    EXPECT_EQ(state->mediaFolders->mediaFolder(), songs.path());
    const EventMusic music = eventMusic(*state);
    EXPECT_EQ(music.mode, "continuous");
    EXPECT_EQ(music.deckMode, "single");
    EXPECT_EQ(music.volume, 0.25);
    EXPECT_EQ(music.tracks, (QStringList{"/a.mp3", "/b.mp3"}));
    EXPECT_EQ(music.currentIndex, 1);
    EXPECT_EQ(state->property("undoCount").toInt(), 0);
    EXPECT_EQ(archived(), "");

    state->transport->playPause();
    EXPECT_EQ(state->currentSong->currentTitle(), "Two");
    EXPECT_EQ(state->seeking->playbackPositionMilliseconds(), 61000) << "the song goes on where the crash cut it off";
}

TEST_F(Night, IsSavedWithThePerformancesAsTheyAreNow)
{
    const int ann = sing("Ann", {"One", "Two", "Three"});
    const SharedCore core = state->core;
    const auto restoreOneSong = [](kest_core *into, const char *title) {
        EXPECT_TRUE(kest_core_restore_history_entry_with_song(into, "/a.mp3", title, "", 0, "Ann", 1));
    };
    const char *elsewhere = "/elsewhere";
    const std::pair<const char *, std::function<void()>> changes[] = {
        {"a song is loaded", [&] { kest_core_advance_for_singer(core.get(), ann); }},
        {"it is sung", [&] { kest_core_advance_for_singer(core.get(), ann); }},
        {"it leaves the library", [&] { kest_core_keep_media_folders(core.get(), &elsewhere, 1); }},
        {"the next one is sung", [&] { kest_core_advance_for_singer(core.get(), ann); }},
        {"it is taken back", [&] { kest_core_previous(core.get()); }},
        {"another event begins with as many",
         [&] { kest_core_reset_event(core.get()), restoreOneSong(core.get(), "A"); }},
        {"one comes back", [&] { restoreOneSong((state->core = createSharedCore()).get(), "B"); }},
        {"a second one like it", [&] { restoreOneSong((state->core = createSharedCore()).get(), "C"); }},
    };
    for (const auto &[what, change] : changes) {
        change();
        QStringList saved, sung;
        for (const QJsonValue &entry : eventRecoveryDocument(*state)["history"].toArray())
            saved.append(u"%1 %2"_s.arg(entry["songId"].toInt()).arg(entry["title"].toString()));
        for (const HistoryEntry &entry : EventReader(state->core.get()).history())
            sung.append(u"%1 %2"_s.arg(entry.song.id).arg(entry.song.title));
        EXPECT_EQ(saved, sung) << what;
    }
}

TEST_F(Night, BeginsAnewWhenNobodyHadComeYet)
{
    for (const bool begun : {false, true}) {
        if (begun)
            sing("Ann", {});
        ASSERT_TRUE(saveNow()) << status();
        crash();
        QJsonObject saved = QJsonDocument::fromJson(contentOf(paths.recoveryFile)).object();
        saved["sessionStartedAt"] = "2026-01-03T01:30:00.000";
        write(paths.recoveryFile, QJsonDocument(saved).toJson());
        begin();
        EXPECT_EQ(state->session->sessionStartedAtIso() == "2026-01-03T01:30:00.000", begun);
    }
}

TEST_F(Night, IsSavedWhateverIsPastedAsAName)
{
    sing("Ann", {});
    sing(QString::fromUtf8("🎤").repeated(600), {});
    ASSERT_TRUE(saveNow()) << status();
    crash();
    begin();
    EXPECT_EQ(singers(), "Ann " + QString::fromUtf8("🎤").repeated(170).toStdString());
}

TEST_F(Night, ComesBackWithBothMusicDecksCued)
{
    state->music->settings.fillerTrackBehavior = "delete";
    state->playlists->settings.deckBConsumedTracks = {"/c.mp3"};
    state.reset();
    write(paths.recoveryFile, saved("Ann", R"(,"fillerTracks":["/a.mp3","/b.mp3","/c.mp3"],"fillerCurrentIndex":1)"));
    begin();
    EXPECT_EQ(state->property("fillerDeckAIndex"), 1);
    EXPECT_EQ(state->property("fillerDeckBIndex"), 0);
    state->playlists->settings = {};
    state->music->settings.fillerTrackBehavior = "retain";
}

TEST_F(Night, WaitsForALibraryThatWasLost)
{
    sing("Ann", {"One"});
    state->mediaFolders->settings.mediaFolder = songs.path();
    state->mediaFolders->settings.mediaFolders = state->mediaFolders->settings.activeMediaFolders = {songs.path()};
    ASSERT_TRUE(saveNow());
    crash();
    QDir(MediaIndexing::fuzzyIndexDirectory()).removeRecursively();

    // The song is out of sight until the restore has failed, or the indexer may be the quicker one.
    const QString song = songs.filePath("One.mp3");
    ASSERT_TRUE(QFile::rename(song, song + ".away"));
    start();
    const QObject listener;
    QObject::connect(state.get(), &OperatorSignals::statusChanged, &listener, [&] {
        if (status() == "Saved session protected: media library could not be loaded")
            QFile::rename(song + ".away", song);
    });
    EXPECT_TRUE(QTest::qWaitFor([&] { return singers() == "Ann"; }, 20000)) << status();
    EXPECT_EQ(coreText(kest_core_queue_title(state->core.get(), 0)), "One");
    state->mediaFolders->settings = {}; // The other nights have no library.
}

TEST_F(Night, SavesSoonAfterTheFirstOfManyChanges)
{
    // Never quiet: a save that waited for a pause in the edits would not come at all.
    for (int edits = 1; edits <= 100 && !QFile::exists(paths.recoveryFile); ++edits) {
        state->rotation->addSinger(u"Singer %1"_s.arg(edits));
        QTest::qWait(100ms);
    }
    EXPECT_TRUE(QFile::exists(paths.recoveryFile));
    EXPECT_TRUE(QTest::qWaitFor([&] { return state->recovery->recoveryStatus() == "Event recovery autosaved"; }));
}

TEST_F(Night, WarnsWhileSavingFailsAndTriesAgainByItself)
{
    ASSERT_TRUE(QDir().mkpath(paths.recoveryFile)); // nothing can be written in its place
    sing("Ann", {"One"});
    ASSERT_TRUE(QTest::qWaitFor([&] { return !state->recovery->recoveryWarning().isEmpty(); }, 20s));
    EXPECT_EQ(recoveryLight(), "warn");
    ASSERT_TRUE(QDir().rmdir(paths.recoveryFile));
    EXPECT_TRUE(QTest::qWaitFor([&] { return recoveryLight() == "ok"; }, 20s));
    EXPECT_TRUE(contentOf(paths.recoveryFile).contains("Ann"));
    EXPECT_EQ(status(), "Event recovery autosaved");
}

TEST_F(Night, ComesBackWithoutTheFileOfASongAlreadySung)
{
    state.reset();
    write(paths.recoveryFile,
          saved("Ann", R"(,"currentPerformanceCompleted":true,"currentPerformanceBeganAt":1577836800,)"
                       R"("current":{"singerId":7,"path":"/stick/own.mp3","title":"Own"})"));
    begin();
    const EventReader event(state->core.get());
    EXPECT_EQ(singers(), "Ann") << status();
    EXPECT_FALSE(event.loaded());
    ASSERT_EQ(event.historyCount(), 1);
    EXPECT_EQ(event.history().first().song.title + event.history().first().singer.name, "OwnAnn");
    EXPECT_EQ(event.history().first().playedAt, 1577836800);
}

/// A guest took the stick home. Nobody else's night ends with that.
TEST_F(Night, ComesBackWithSongsWhoseFilesAreGone)
{
    sing("Ann", {"One", "Two"});
    sing("Bob", {"Three"});
    kest_core_activate_queued_entry(state->core.get(), kest_core_queue_id(state->core.get(), 0));
    ASSERT_TRUE(saveNow());
    crash();
    for (const char *name : {"One.mp3", "Three.mp3"})
        ASSERT_TRUE(QFile::rename(songs.filePath(name), songs.filePath(name) + ".away"));
    begin();
    EXPECT_EQ(status(), "Restored 2 singers, 3 queued, 0 history. The files of 2 songs are missing");
    const EventReader event(state->core.get());
    EXPECT_FALSE(event.loaded());
    QStringList waiting;
    for (const QueueEntry &entry : event.queue())
        waiting += QStringList{entry.singer.name, entry.song.artist, entry.song.title, entry.song.karaokeProvider,
                               QFileInfo(entry.song.cdgPath).fileName()}
                       .join(' ');
    EXPECT_EQ(waiting,
              (QStringList{"Ann Artist One SC One.cdg", "Ann Artist Two SC Two.cdg", "Bob Artist Three SC Three.cdg"}));
    const auto issue = [this] { return state->queue->queueRows().value(0).toMap()["issue"].toString(); };
    EXPECT_TRUE(QTest::qWaitFor([&] { return issue() == "Missing media"; }, 20s));
    ASSERT_TRUE(QFile::rename(songs.filePath("One.mp3.away"), songs.filePath("One.mp3")));
    state->mediaFolders->refreshQueueMediaIssues();
    EXPECT_TRUE(QTest::qWaitFor([&] { return issue() != "Missing media"; }, 20s));
}

TEST_F(Night, ComesBackWithoutItsMediaFolderWhenAsked)
{
    state.reset();
    write(paths.recoveryFile, saved("Ann", R"(,"mediaFolder":"/unplugged",)"
                                           R"("queue":[{"singerId":7,"path":"/unplugged/own.mp3","title":"Own"}])"));
    begin();
    EXPECT_EQ(singers(), "");
    EXPECT_TRUE(state->recovery->recoveryNeedsMediaFolder());
    state->recovery->restoreWithoutMediaFolder();
    awaitRestore();
    EXPECT_EQ(singers(), "Ann");
    EXPECT_EQ(coreText(kest_core_queue_title(state->core.get(), 0)), "Own");
    EXPECT_EQ(state->recovery->recoveryWarning(), QString());
    EXPECT_EQ(state->mediaFolders->mediaFolder(), "/unplugged") << "it may be plugged in later";
    state->mediaFolders->settings = {};
}

TEST_F(Night, ComesBackFromTheBackup)
{
    const QByteArray good = saved("Ann");
    const struct
    {
        QByteArray file;
        bool isProtected;
        const char *status;
    } cases[] = {
        {"{damaged", false, "Restored 1 singers, 0 queued, 0 history from backup"},
        {R"({"schemaVersion":3})", true, "Saved event uses a newer recovery schema and is protected"},
    };
    for (const auto &c : cases) {
        state.reset();
        write(paths.recoveryFile, c.file);
        write(paths.backupFile, good);
        begin();
        EXPECT_EQ(singers(), "Ann");
        EXPECT_EQ(state->recovery->recoveryStatus().toStdString(), c.status);
        EXPECT_EQ(state->recovery->recoveryProtected(), c.isProtected);
        EXPECT_EQ(recoveryLight(), c.isProtected ? "warn" : "ok");
        saveNow();
        EXPECT_EQ(contentOf(paths.recoveryFile) == c.file, c.isProtected);
    }
}
