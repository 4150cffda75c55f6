// A night that ends badly, and the next start.
#include "AppTest.h"
#include "TestFiles.h"
#include "base/EventReader.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "music/MusicPlaylists.h"
#include "operator/KestQtQuickOperatorState.h"
#include "operator/SessionIdentity.h"
#include "platform/DamagedFiles.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "recovery/RecoveryArchives.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"

#include <QDir>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSignalSpy>
#include <QTest>

#include <functional>
#include <sys/stat.h>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct Night : testing::Test
{
    QTemporaryDir songs;
    EventRecoveryPaths paths = eventRecoveryPaths();
    std::unique_ptr<KestQtQuickOperatorState> state;

    Night()
    {
        QDir(paths.archivesFolder).removeRecursively();
        QDir(paths.sessionHistoryFolder).removeRecursively();
        begin();
        state->recovery->settings.automaticallyLoadLastSession = true;
    }
    /// The program starts; what it wants to bring back is back.
    void begin()
    {
        start();
        awaitRestore();
    }
    void awaitRestore()
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return !state->recovery->isPreparingRestore(); }));
    }
    void start()
    {
        state = std::make_unique<KestQtQuickOperatorState>();
        state->session->confirmSessionReady();
        state->rotation->settings.singerRotationInsertMode = "alwaysLast";
    }
    /// The program dies: what it would still write at its end is not written.
    void crash()
    {
        QByteArray files[2];
        const QString names[] = {paths.recoveryFile, paths.backupFile};
        for (int i = 0; i < 2; ++i)
            files[i] = contentOf(names[i]);
        state.reset();
        for (int i = 0; i < 2; ++i)
            write(names[i], files[i]);
    }

    static void write(const QString &path, const QByteArray &bytes)
    {
        QFile file(path);
        QDir().mkpath(QFileInfo(path).path());
        if (bytes.isEmpty())
            file.remove();
        else if (file.open(QIODevice::WriteOnly))
            file.write(bytes);
    }
    /// An event of an earlier night with one singer.
    static QByteArray saved(const char *singer, const char *more = "")
    {
        return uR"({"schemaVersion":2,"singers":[{"id":7,"name":"%1"}]%2})"_s.arg(singer, more).toUtf8();
    }

    int song(const QString &title)
    {
        const QString path = songs.filePath(title + ".mp3");
        write(path, "sound");
        return kest_core_add_song(state->core.get(), path.toUtf8(), title.toUtf8(), "Artist", "mp3");
    }
    int sing(const QString &name, const QStringList &titles)
    {
        EXPECT_TRUE(state->rotation->addSinger(name)) << status();
        const int singer = state->rotation->selectedSingerId();
        QList<int> ids;
        for (const QString &title : titles)
            ids.append(song(title));
        state->queueing->queueSongIdsForSinger({ids, singer}, false);
        return singer;
    }
    std::string singers() const
    {
        QStringList names;
        for (int i = 0; i < kest_core_singer_count(state->core.get()); ++i)
            names.append(coreText(kest_core_singer_name(state->core.get(), i)));
        return names.join(u' ').toStdString();
    }
    std::string status() const { return state->property("status").toString().toStdString(); }
    QString recoveryLight() const
    {
        for (const QVariant &row : state->property("tonightBarRows").toList()) {
            if (row.toMap()["id"] == "recovery")
                return row.toMap()["state"].toString();
        }
        return {};
    }

    /// The singers of every archived event.
    std::string archived() const
    {
        RecoveryArchiveListing listing;
        listRecoveryArchives(listing, paths.archivesFolder, false);
        QStringList names;
        for (const QVariant &row : listing.rows)
            names.append(row.toMap()["preview"].toString());
        names.sort();
        return names.join(u' ').toStdString();
    }
    bool saveNow()
    {
        state->recovery->saveEventRecovery();
        return state->recovery->flushRecoveryWriter(true);
    }
};

} // namespace

TEST_F(Night, ComesBackWholeAfterACrash)
{
    kest_core *core = state->core.get();
    const int ann = sing("Ann", {"One", "Two"});
    const int bob = sing("Bob", {"Three"});
    state->rotation->updateSingerState(1, "Away");
    kest_core_activate_queued_entry(core, kest_core_queue_id(core, 0));
    ASSERT_TRUE(kest_core_advance_for_singer(core, ann)); // "One" is sung, "Two" is loaded
    state->seeking->updatePlaybackProgress(61000, 180000);
    const auto queuedAt = state->rotation->marks.queueEntryQueuedAt.value(kest_core_queue_id(core, 0));
    const auto enteredAt = state->rotation->marks.singerEnteredAt.value(bob);
    ASSERT_GT(queuedAt, 0);
    ASSERT_TRUE(state->session->renameSession("Friday"));
    crash();

    start();
    QSignalSpy seeks(state.get(), &OperatorSignals::restorePlaybackPositionRequested);
    awaitRestore();
    EXPECT_EQ(status(), "Restored 2 singers, 1 queued, 1 history");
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
    EXPECT_EQ(state->session->sessionCustomName(), "Friday");
    EXPECT_EQ(state->property("undoCount").toInt(), 0);
    EXPECT_EQ(archived(), "");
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
    state->playlists->settings.deckBConsumedTracks = {"/c.mp3"};
    state.reset();
    write(paths.recoveryFile, saved("Ann", R"(,"fillerTracks":["/a.mp3","/b.mp3","/c.mp3"],"fillerCurrentIndex":1)"));
    begin();
    EXPECT_EQ(state->property("fillerDeckAIndex"), 1);
    EXPECT_EQ(state->property("fillerDeckBIndex"), 0);
    state->playlists->settings = {};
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
    const QString song = QDir(songs.path()).entryInfoList({"*One*"}).value(0).filePath();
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

TEST_F(Night, KeepsWhatItCannotReadUntilTheOperatorDecides)
{
    const struct
    {
        const char *file;
        const char *status;
    } cases[] = {
        {"{damaged", "Saved session is corrupt and protected from overwrite"},
        {R"({"schemaVersion":2,"mediaFolder":"/unplugged","singers":[{"id":1,"name":"Ann"}]})",
         "Saved session protected: reconnect the media folder before restoring"},
        {R"({"schemaVersion":2,"singers":[{"id":1,"name":"Ann"}],"queue":[{"singerId":1,"path":"/gone.mp3"}]})",
         "Saved session protected: queued media could not be restored exactly"},
        {R"({"schemaVersion":2,"singers":[{"id":1,"name":"Ann"}],"queue":[{"singerId":9,"path":"/gone.mp3"}]})",
         "Saved session protected: queued media could not be restored exactly"},
        {R"({"schemaVersion":2,"singers":[{"id":1,"name":"Ann"}],"current":{"singerId":1,"path":"/gone.mp3"}})",
         "Saved session protected: loaded media could not be restored exactly"},
        {R"({"schemaVersion":2,"history":[{"singerId":0,"songId":3}]})",
         "Saved session protected: history could not be restored exactly"},
    };
    for (const auto &c : cases) {
        state.reset();
        QDir(paths.archivesFolder).removeRecursively();
        write(paths.backupFile, {});
        write(paths.recoveryFile, c.file);
        begin();
        EXPECT_EQ(status(), c.status);
        EXPECT_TRUE(state->recovery->recoveryProtected());
        state->rotation->addSinger("Tonight");
        EXPECT_TRUE(state->recovery->recoveryWarning().startsWith(c.status));
        EXPECT_EQ(state->recovery->recoveryWarning().endsWith("Missing: /gone.mp3"),
                  QByteArray(c.file).contains("gone"));
        state->recovery->saveEventRecovery();
        EXPECT_EQ(contentOf(paths.recoveryFile), c.file) << c.status;
        state->recovery->startNewEvent();
        EXPECT_EQ(singers(), "Tonight") << "the running event is saved nowhere";
    }
    // Both the unreadable event and tonight's go to the archives.
    state->recovery->archiveCurrentSessionAndStartFresh();
    EXPECT_EQ(singers(), "");
    EXPECT_FALSE(state->recovery->recoveryProtected());
    EXPECT_EQ(archived(), "No singer names recorded Tonight");
}

TEST_F(Night, EndShowLeavesTheProtectedStateWhateverLiesOnDisk)
{
    const std::function<void(const QString &)> spoil[] = {
        [](const QString &path) { ASSERT_TRUE(replaceWholeFile(path, {})); },
        [](const QString &path) { ASSERT_EQ(mkfifo(qPrintable(path), 0600), 0); },
        [](const QString &path) { ASSERT_TRUE(QDir().mkpath(path)); },
    };
    for (const auto &put : spoil) {
        state.reset();
        QDir(paths.archivesFolder).removeRecursively();
        write(paths.backupFile, {});
        write(paths.recoveryFile, {});
        put(paths.recoveryFile);
        begin();
        ASSERT_FALSE(state->recovery->recoveryWarning().isEmpty());
        state->rotation->addSinger("Tonight");
        takeDamagedFiles();
        state->recovery->archiveCurrentSessionAndStartFresh();
        EXPECT_EQ(state->recovery->recoveryWarning(), QString()) << status();
        EXPECT_EQ(archived(), "Tonight");
        EXPECT_EQ(takeDamagedFiles().size(), 1);
    }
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
    write(paths.recoveryFile, saved("Ann", R"(,"currentPerformanceCompleted":true,)"
                                           R"("current":{"singerId":7,"path":"/stick/own.mp3","title":"Own"})"));
    begin();
    const EventReader event(state->core.get());
    EXPECT_EQ(singers(), "Ann") << status();
    EXPECT_FALSE(event.loaded());
    ASSERT_EQ(event.historyCount(), 1);
    EXPECT_EQ(event.history().first().song.title + event.history().first().singer.name, "OwnAnn");
}

TEST_F(Night, ThatCannotBeSavedIsArchivedWhenTheProgramQuits)
{
    const QByteArray unplugged = saved("Ann", R"(,"mediaFolder":"/unplugged")"), newer = R"({"schemaVersion":3})";
    const struct
    {
        const char *what;
        QByteArray atStart, atQuit;
        bool savesOnQuit;
        const char *singer, *archives;
    } cases[] = {
        {"the saved event is protected", unplugged, unplugged, true, "Bob", "Bob"},
        {"no autosave stands in for the last save", unplugged, unplugged, false, "Bob", "Bob"},
        {"nothing happened tonight", unplugged, unplugged, true, nullptr, ""},
        {"only the last save finds the file protected", {}, newer, true, "Bob", "Bob"},
        {"an ordinary night", {}, {}, true, "Bob", ""},
    };
    for (const auto &c : cases) {
        state.reset();
        QDir(paths.archivesFolder).removeRecursively();
        write(paths.recoveryFile, c.atStart);
        write(paths.backupFile, {});
        begin();
        state->recovery->settings.saveSessionOnQuit = c.savesOnQuit;
        if (c.singer)
            sing(c.singer, {"One"});
        write(paths.recoveryFile, c.atQuit);
        state.reset();
        EXPECT_EQ(archived(), c.archives) << c.what;
        const bool untouched = contentOf(paths.recoveryFile) == c.atQuit && !QFile::exists(paths.backupFile);
        EXPECT_EQ(untouched, !c.atQuit.isEmpty()) << c.what;
    }
}

TEST_F(Night, ThatRanBesideAProtectedOneSurvivesACrash)
{
    const QString unsaved = QFileInfo(paths.recoveryFile).dir().filePath("event-recovery.unsaved.json");
    const QByteArray unplugged = saved("Ann", R"(,"mediaFolder":"/unplugged")");
    state.reset();
    write(paths.recoveryFile, unplugged);
    begin();
    sing("Bob", {"One"});
    ASSERT_TRUE(QTest::qWaitFor([&] { return contentOf(unsaved).contains("One"); }));
    const QByteArray tonight = contentOf(unsaved);
    crash();
    EXPECT_FALSE(QFile::exists(unsaved)) << "the archives have it";
    write(unsaved, tonight);
    QDir(paths.archivesFolder).removeRecursively();

    begin();
    EXPECT_EQ(archived(), "Bob");
    EXPECT_FALSE(QFile::exists(unsaved));
    EXPECT_TRUE(state->recovery->recoveryProtected());
    EXPECT_EQ(contentOf(paths.recoveryFile), unplugged);

    // Once the event is saved in its own place again, nothing is left beside it.
    sing("Cy", {});
    ASSERT_TRUE(QTest::qWaitFor([&] { return QFile::exists(unsaved); }));
    state->recovery->discardEventRecovery();
    ASSERT_TRUE(saveNow()) << status();
    EXPECT_FALSE(QFile::exists(unsaved));
    EXPECT_TRUE(contentOf(paths.recoveryFile).contains("Cy"));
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

TEST_F(Night, IsArchivedBeforeAnotherTakesItsPlace)
{
    const struct
    {
        const char *what;
        bool automaticLoading;
        std::function<void()> replace;
        const char *running, *archives;
    } cases[] = {
        {"the first singer comes while the event is being restored", true,
         [&] {
             EXPECT_TRUE(state->recovery->isPreparingRestore());
             sing("Bob", {});
             saveNow();
         },
         "Bob", "Ann"},
        {"the last event is not wanted and the first singer comes", false,
         [&] {
             sing("Bob", {});
             saveNow();
             saveNow();
         },
         "Bob", "Ann"},
        {"a new event over a running one", true, [&] { awaitRestore(), state->recovery->startNewEvent(); }, "", "Ann"},
        {"the end of the show", true, [&] { awaitRestore(), state->recovery->archiveCurrentSessionAndStartFresh(); },
         "", "Ann"},
        {"the operator brings the last event back by hand", false,
         [&] { state->recovery->restoreEventRecovery(), awaitRestore(); }, "Ann", ""},
        {"the operator brings the last event back by hand over one that was not saved yet", false,
         [&] {
             sing("Bob", {});
             state->recovery->restoreEventRecovery();
             awaitRestore();
         },
         "Ann", "Bob"},
        {"a stored one over the running one", true,
         [&] {
             awaitRestore();
             state->recovery->archiveCurrentSessionAndStartFresh();
             state->session->confirmSessionReady();
             sing("Bob", {});
             EXPECT_TRUE(QTest::qWaitFor([&] { return state->recovery->recoveryArchivePaths().size() == 1; }));
             state->recovery->restoreRecoveryArchive(0);
             awaitRestore();
         },
         "Ann", "Ann Bob"},
        {"a stored one over an event that nobody asked for", false,
         [&] {
             write(paths.archivesFolder + "/recovery-1/event-recovery.json", saved("Cid"));
             state->recovery->refreshRecoveryArchives();
             EXPECT_TRUE(QTest::qWaitFor([&] { return state->recovery->recoveryArchivePaths().size() == 1; }));
             state->recovery->restoreRecoveryArchive(0);
             awaitRestore();
         },
         "Cid", "Ann Cid"},
    };
    for (const auto &c : cases) {
        state->recovery->settings.automaticallyLoadLastSession = c.automaticLoading;
        state.reset();
        QDir(paths.archivesFolder).removeRecursively();
        QDir(paths.sessionHistoryFolder).removeRecursively();
        write(paths.recoveryFile, saved("Ann"));
        write(paths.backupFile, {});
        start();
        ASSERT_EQ(state->recovery->automaticallyLoadLastSession(), c.automaticLoading);
        c.replace();
        EXPECT_EQ(singers(), c.running) << c.what << ": " << status();
        EXPECT_EQ(archived(), c.archives) << c.what << ": " << status();
    }
}

TEST_F(Night, ThatIsProtectedIsArchivedBeforeAStoredOneTakesItsPlace)
{
    state.reset();
    write(paths.recoveryFile, saved("Ann", R"(,"mediaFolder":"/unplugged")"));
    write(paths.archivesFolder + "/recovery-1/event-recovery.json", saved("Cid"));
    begin();
    ASSERT_TRUE(state->recovery->recoveryProtected());
    state->recovery->refreshRecoveryArchives();
    ASSERT_TRUE(QTest::qWaitFor([&] { return state->recovery->recoveryArchivePaths().size() == 1; }));
    state->recovery->restoreRecoveryArchive(0);
    awaitRestore();
    EXPECT_EQ(singers(), "Cid");
    EXPECT_EQ(archived(), "Ann Cid");
}

TEST_F(Night, ThatNobodyAskedForIsProtectedWhenItCannotBeArchived)
{
    state->recovery->settings.automaticallyLoadLastSession = false;
    state.reset();
    write(paths.recoveryFile, saved("Ann"));
    write(paths.archivesFolder, "in the way");
    begin();
    sing("Bob", {});
    EXPECT_TRUE(QTest::qWaitFor([&] { return state->recovery->recoveryProtected(); }));
    state->recovery->settings.automaticallyLoadLastSession = true;
    state.reset();
    EXPECT_EQ(contentOf(paths.recoveryFile), saved("Ann"));
    write(paths.archivesFolder, {});
}

TEST_F(Night, IsNotReplacedWhenItCannotBeArchived)
{
    state.reset();
    write(paths.recoveryFile, saved("Ann"));
    write(paths.backupFile, {});
    write(paths.archivesFolder, "in the way");
    start();
    EXPECT_FALSE(state->rotation->addSinger("Bob"));
    EXPECT_EQ(status(), "Restoring session...");
    awaitRestore();
    for (const auto &replace : {&EventRecovery::startNewEvent, &EventRecovery::archiveCurrentSessionAndStartFresh}) {
        (state->recovery.get()->*replace)();
        EXPECT_EQ(status(), "Could not verify a recovery archive; the current session was kept");
        EXPECT_EQ(singers(), "Ann");
    }
    write(paths.archivesFolder, {});
}
