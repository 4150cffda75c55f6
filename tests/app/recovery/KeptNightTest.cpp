// A saved night that cannot come back, or has to make way for another, is kept.
#include "SavedNight.h"
#include "platform/DamagedFiles.h"

#include <QDirIterator>

#include <filesystem>
#include <functional>
#include <sys/stat.h>

using namespace kest::qtquick;
using namespace kest::test;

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
        {R"({"schemaVersion":2,"singers":[{"id":1,"name":"Ann"}],"queue":[{"singerId":9,"path":"/gone.mp3"}]})",
         "Saved session protected: queued media could not be restored exactly"},
        {R"({"schemaVersion":2,"singers":[{"id":1,"name":"Ann"}],"current":{"singerId":9,"path":"/gone.mp3"}})",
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
        EXPECT_EQ(state->recovery->recoveryWarning().endsWith("Missing: /unplugged"),
                  QByteArray(c.file).contains("unplugged"));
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

TEST_F(Night, CanBeEndedWhileTheClockIsBehind)
{
    for (int i = 0; i < 50; ++i) {
        const QString folder = u"%1/recovery-%2"_s.arg(paths.archivesFolder).arg(i);
        write(folder + "/event-recovery.json", saved("Bob"));
        std::filesystem::last_write_time(folder.toStdString(), std::filesystem::file_time_type::clock::now() + 1h);
    }
    sing("Ann", {});
    state->recovery->archiveCurrentSessionAndStartFresh();
    EXPECT_EQ(singers(), "") << status();
    EXPECT_EQ(archived(), "Ann" + QString(" Bob").repeated(49).toStdString());
}

TEST_F(Night, IsReadByItsOwnerOnly)
{
    const auto readByOthers = [&] {
        QStringList files;
        QDirIterator all(QFileInfo(paths.recoveryFile).path(), {"*.json"}, QDir::Files, QDirIterator::Subdirectories);
        while (all.hasNext()) {
            if (QFile::permissions(all.next()) & (QFile::ReadGroup | QFile::ReadOther))
                files.append(all.fileName());
        }
        return files;
    };
    sing("Ann", {"One"});
    ASSERT_TRUE(saveNow());
    EXPECT_EQ(readByOthers(), QStringList());
    crash();
    QFile::setPermissions(paths.recoveryFile, QFile::ReadOwner | QFile::WriteOwner | QFile::ReadOther);
    begin();
    EXPECT_EQ(readByOthers(), QStringList()) << "an earlier version left it open";
    state->recovery->archiveCurrentSessionAndStartFresh();
    EXPECT_EQ(archived(), "Ann");
    EXPECT_EQ(readByOthers(), QStringList());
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

TEST_F(Night, IsArchivedWhenItsFolderAppearsOnlyAfterTheStart)
{
    state.reset();
    write(paths.recoveryFile, saved("Ann"));
    write(paths.backupFile, {});
    const QString folder = QFileInfo(paths.recoveryFile).path(), stick = folder + ".stick", drawer = folder + ".drawer";
    ASSERT_TRUE(QFile::rename(folder, drawer) && QFile::link(stick, folder));
    begin();
    sing("Bob", {});
    EXPECT_TRUE(QTest::qWaitFor([&] { return !state->recovery->recoveryWarning().isEmpty(); }, 20s));
    ASSERT_TRUE(QFile::rename(drawer, stick));
    EXPECT_TRUE(QTest::qWaitFor([&] { return contentOf(paths.recoveryFile).contains("Bob"); }, 20s));
    EXPECT_EQ(archived(), "Ann");
    state.reset();
    EXPECT_TRUE(QFile::remove(folder) && QFile::rename(stick, folder));
}

TEST_F(Night, ThatCameBackIsNotArchivedWhenItCanBeSavedOnlyLater)
{
    state.reset();
    write(paths.recoveryFile, saved("Ann"));
    const QString lock = paths.recoveryFile + ".lock";
    ASSERT_TRUE(QDir().mkpath(lock));
    begin();
    EXPECT_EQ(singers(), "Ann");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !state->recovery->recoveryWarning().isEmpty(); }, 20s));
    ASSERT_TRUE(QDir().rmdir(lock));
    sing("Bob", {});
    EXPECT_TRUE(saveNow()) << status();
    EXPECT_TRUE(contentOf(paths.recoveryFile).contains("Bob"));
    EXPECT_EQ(archived(), "");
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
