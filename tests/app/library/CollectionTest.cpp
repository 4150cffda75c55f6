#include "Desktop.h"
#include "EventFixture.h"
#include "SongFolder.h"
#include "TestFiles.h"
#include "library/FilenameCache.h"
#include "library/KestFuzzyIndexController.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexFiles.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "library/SongSearch.h"
#include "recovery/EventRecovery.h"
#include "settings/Settings.h"

#include <QClipboard>
#include <QJsonArray>
#include <QJsonDocument>
#include <QProcess>
#include <QSettings>
#include <QTest>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

/// The program with the real indexer behind it.
struct CollectionTest : Event
{
    /// Waits until the indexer's next report has reached the library.
    QJsonObject indexed(const std::function<void()> &start)
    {
        QJsonObject answer;
        start();
        state.mediaIndex->whenRebuilt([&](const QJsonObject &result) { answer = result; });
        EXPECT_TRUE(QTest::qWaitFor([&] { return !answer.isEmpty(); }, 20000)) << status().toStdString();
        return answer;
    }
    QJsonObject add(const SongFolder &folder)
    {
        return indexed(
            [&] { state.mediaFolders->addMediaFolderSource(QUrl::fromLocalFile(folder.path()).toString()); });
    }
    QJsonObject rebuild()
    {
        return indexed([&] { state.mediaFolders->rebuildActiveMediaFolders(true); });
    }
    QStringList found(const QString &query)
    {
        state.songSearch->searchLibrary(query);
        return state.songSearch->searchResults();
    }
    void waitForPreflight()
    {
        EXPECT_TRUE(QTest::qWaitFor([&] {
            return !state.preflight->mediaPreflightInProgress() &&
                   state.preflight->mediaPreflightSummary() != "Media files not checked";
        }));
    }
    QObject *library() const { return state.property("library").value<QObject *>(); }
};

} // namespace

TEST_F(CollectionTest, AFolderBecomesSongsThatAreFoundAndQueued)
{
    const SongFolder folder({"The Beetles - Yellow Raft.mp3", "Queens - Radio Gogo.mp3"});
    EXPECT_EQ(add(folder)["state"], "succeeded");
    EXPECT_EQ(state.mediaIndex->songCount(), 2);
    const int ann = sing("Ann");

    EXPECT_EQ(found("radio gogo"), QStringList("Queens - Radio Gogo  [MP3]"));
    EXPECT_EQ(found("yelow raft"), QStringList("The Beetles - Yellow Raft  [MP3]")) << "a wrong letter is forgiven";
    QMetaObject::invokeMethod(library(), "queueSearchResults", QVariantList{QVariant(0)}, 0);
    EXPECT_EQ(queued(ann), QStringList("Yellow Raft")) << status().toStdString();
}

TEST_F(CollectionTest, AFolderNamedInThePortableSettingsIsIndexed)
{
    const SongFolder folder({"The Beetles - Yellow Raft.mp3"});
    ASSERT_TRUE(state.settings->saveAndSync());
    QFile document(qEnvironmentVariable("KEST_PORTABLE_SETTINGS_PATH"));
    ASSERT_TRUE(document.open(QIODevice::ReadWrite));
    QJsonObject settings = QJsonDocument::fromJson(document.readAll()).object();
    settings["media"] = QJsonObject{{"folder", folder.path()}, {"activeFolders", QJsonArray()}};
    ASSERT_TRUE(document.resize(0) && document.seek(0) && document.write(QJsonDocument(settings).toJson()) > 0);
    document.close();
    EXPECT_TRUE(QTest::qWaitFor([&] { return state.mediaIndex->songCount() == 1; }, 20000)) << status().toStdString();
}

TEST_F(CollectionTest, TwoVersionsOfASongShowTheirDiscs)
{
    const SongFolder folder({"DK-01 - Queens - Radio.mp3", "SC8125-04 - Queens - Radio.mp3",
                             "SC8125-05 - Queens - Radio Gaga.mp3", "Moon/Queens - Hello.mp3",
                             "Sun/Queens - Hello.mp3"});
    add(folder);
    EXPECT_EQ(found("radio"), QStringList({"Queens - Radio  [MP3]  [DK-01]", "Queens - Radio  [MP3]  [SC8125-04]",
                                           "Queens - Radio Gaga  [MP3]"}));
    state.libraryPages->searchLibraryPage("radio", true);
    QStringList discs;
    for (const QVariant &row : state.libraryPages->libraryRows())
        discs.append(row.toMap()["disc"].toString());
    EXPECT_EQ(discs, QStringList({"DK-01", "SC8125-04", ""}));
    EXPECT_EQ(found("hello"), QStringList({"Queens - Hello  [MP3]  [Moon]", "Queens - Hello  [MP3]  [Sun]"}));
}

TEST_F(CollectionTest, ARemovedFolderTakesItsSongsAlong)
{
    const SongFolder first({"A - One.mp3"}), second({"B - Two.mp3", "B - Three.mp3"});
    add(first);
    add(second);
    EXPECT_EQ(state.mediaIndex->songCount(), 3);
    indexed([&] { state.mediaFolders->removeMediaFolderSource(0); });
    EXPECT_EQ(state.mediaIndex->songCount(), 2);
    EXPECT_EQ(found("one"), QStringList());

    const int ann = sing("Ann");
    found("two");
    state.queueing->queueSearchResults({0}, 0);
    EXPECT_EQ(queued(ann), QStringList("Two"));
    song("Mine");
    indexed([&] { state.mediaFolders->setMediaFolderSourceActive(0, false); });
    EXPECT_EQ(status(), "No media folder is in use");
    EXPECT_EQ(queued(ann), QStringList("Two")) << "it can still be sung";
    EXPECT_EQ(found("three"), QStringList());
    EXPECT_EQ(found("mine"), QStringList());

    indexed([&] { state.mediaFolders->setMediaFolderSourceActive(0, true); });
    EXPECT_EQ(state.mediaIndex->songCount(), 2);
}

TEST_F(CollectionTest, ARemovedFolderTakesItsSongsAlongWhenTheOthersAreEmpty)
{
    const SongFolder first({"A - One.mp3"}), second({"B - Two.mp3"});
    add(first);
    add(second);
    second.remove("B - Two.mp3");
    indexed([&] { state.mediaFolders->removeMediaFolderSource(0); });
    EXPECT_EQ(found("one"), QStringList());
    EXPECT_EQ(found("two").size(), 1) << "its drive may be away";
    indexed([&] { state.mediaFolders->addMediaFolderSource(first.path()); });
    EXPECT_EQ(found("one").size(), 1);
}

TEST_F(CollectionTest, AMissingFolderKeepsItsSongsAndTheOthersGetNewOnes)
{
    const SongFolder drive({"songs/A - One.mp3"}), folder({"B - Two.mp3"});
    indexed([&] { state.mediaFolders->addMediaFolderSource(drive.filePath("songs")); });
    add(folder);
    ASSERT_TRUE(QDir(drive.path()).rename("songs", "away"));
    folder.add("B - Three.mp3");
    EXPECT_EQ(rebuild()["state"], "succeeded");
    EXPECT_EQ(state.mediaIndex->songCount(), 3);
    EXPECT_EQ(state.property("toastMessage"), drive.filePath("songs") + " cannot be read");
    EXPECT_EQ(found("a one").size(), 1);
}

TEST_F(CollectionTest, AnUnchangedFolderLeavesLibraryAndSearchAlone)
{
    const SongFolder folder({"A - One.mp3", "A - Two.mp3"});
    add(folder);
    const QStringList shown = found("one");
    const quint64 revision = state.mediaIndex->libraryRevision();

    EXPECT_EQ(rebuild()["state"], "succeeded");
    EXPECT_EQ(state.mediaIndex->libraryRevision(), revision);
    EXPECT_EQ(state.songSearch->searchResults(), shown);

    EXPECT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }));
    indexed([&] { state.mediaIndex->rebuildMediaIndex({}, false); });
    EXPECT_EQ(state.mediaIndex->mediaIndexProgressText(), "Kest media index ready: 2 songs");
    EXPECT_EQ(status(), "Kest media index ready: 2 songs") << "the scan is over";

    folder.add("A - Three.mp3");
    rebuild();
    EXPECT_EQ(state.mediaIndex->libraryRevision(), revision + 1);
    EXPECT_EQ(found("three").size(), 1);
}

TEST_F(CollectionTest, AnEmptyMountPointDoesNotEmptyTheLibrary)
{
    const SongFolder folder({"A - One.mp3"});
    add(folder);
    folder.remove("A - One.mp3");

    const QJsonObject result = rebuild();
    EXPECT_EQ(result["statusCode"], 500);
    EXPECT_EQ(result["message"], "Kest media index load failed: no tracks were imported");
    EXPECT_EQ(state.mediaIndex->songCount(), 1);
    EXPECT_EQ(found("a onee").size(), 1) << "its index stays, too";
}

TEST_F(CollectionTest, QueuedSongsFromElsewhereSurviveAnotherLibrary)
{
    const int ann = sing("Ann");
    queue(ann, {"From a stick"});
    const SongFolder folder({"A - One.mp3"});
    add(folder);

    EXPECT_EQ(queued(ann), QStringList("From a stick"));
    EXPECT_EQ(state.mediaIndex->songCount(), 2);
    state.refreshPublishedState();
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return state.property("queueRows").toList().value(0).toMap()["issue"] == "Missing media"; }));
}

TEST_F(CollectionTest, ARestoredEventGetsItsLibraryBack)
{
    const SongFolder folder({"A - One.mp3", "A - Two.mp3"});
    const SongFolder other({"B - Three.mp3"});
    add(folder);
    const QString index = MediaIndexing::fuzzyIndexDirectory();
    const auto load = [&](const QString &mediaFolder) {
        return importMediaIndexForFolder(createSharedCore().get(), index, mediaFolder);
    };
    EXPECT_EQ(load(folder.path() + "/./"), 2);
    EXPECT_EQ(load(other.path()), 0);

    QFile pointer(index + "/current.txt");
    const QByteArray published = pointer.open(QIODevice::ReadOnly) ? pointer.readAll() : QByteArray();
    pointer.close();
    ASSERT_TRUE(pointer.open(QIODevice::WriteOnly) && pointer.write("../" + published) > 0 && pointer.flush());
    EXPECT_EQ(load(folder.path()), 0) << "a pointer out of the folder";
}

TEST_F(CollectionTest, TheLibraryOfARestoredEventIsNotLoadedAgain)
{
    const SongFolder folder({"A - One.mp3", "A - Two.mp3"});
    add(folder);
    sing("Ann");
    state.recovery->saveEventRecovery();
    ASSERT_TRUE(state.recovery->flushRecoveryWriter(true));
    const SharedCore before = state.core;
    state.recovery->restoreEventRecovery();
    ASSERT_TRUE(QTest::qWaitFor([&] { return state.core != before; })) << status().toStdString();
    EXPECT_TRUE(QTest::qWaitFor([&] { return status() == "Common filename cache ready"; })) << status().toStdString();

    const quint64 revision = state.mediaIndex->libraryRevision();
    EXPECT_EQ(rebuild()["state"], "succeeded");
    EXPECT_EQ(state.mediaIndex->libraryRevision(), revision);
    EXPECT_TRUE(QTest::qWaitFor([&] { return before.use_count() == 1; })) << "nothing keeps the old library";
}

TEST_F(CollectionTest, ALoadForAReplacedEventStillEndsItsRun)
{
    const SongFolder folder({"A - One.mp3"});
    const SharedCore other = createSharedCore();
    QObject::connect(&state, &OperatorSignals::changed, &state, [&] {
        if (!state.mediaIndex->mediaIndexing() || state.core == other)
            return;
        const auto restore = [&] {
            if (state.core != other)
                state.mediaIndex->eventRestored(std::exchange(state.core, other), {});
        };
        QMetaObject::invokeMethod(&state, restore, Qt::QueuedConnection); // ahead of the load's answer
    });
    EXPECT_EQ(add(folder)["state"], "succeeded");
    EXPECT_EQ(state.core, other);
    EXPECT_EQ(state.mediaIndex->mediaIndexProgressText(), "Kest media index ready: 1 songs");
}

TEST_F(CollectionTest, ACheckOfAReplacedLibraryBeginsAgain)
{
    song("One");
    state.preflight->runMediaPreflight();
    const SharedCore other = createSharedCore();
    state.mediaIndex->eventRestored(std::exchange(state.core, other), {});
    waitForPreflight();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }));
    EXPECT_EQ(state.preflight->mediaPreflightSummary(), "No media files to check");
}

TEST_F(CollectionTest, AnIssueOpensItsFolderAndNeverPlaysTheSong)
{
    const SongFolder folder({"A - Loud.mp3"});
    add(folder);
    waitForPreflight();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); })); // or its last word hides the one that is awaited
    {
        const ProgramPath nothing("/none");
        state.preflight->revealMediaPreflightIssue(0);
        const QString failure = "No file manager could open " + folder.path();
        EXPECT_TRUE(QTest::qWaitFor([&] { return status() == failure; }));
    }

    const Desktop desktop;
    state.preflight->revealMediaPreflightIssue(1);
    state.preflight->revealMediaPreflightIssue(0);
    EXPECT_TRUE(QTest::qWaitFor([this] { return status() == "Opened media folder for A - Loud.mp3"; }));
    EXPECT_TRUE(desktop.opens({folder.path()}));
    queue(sing("Ann"), {"Gone", "Lost"});
    state.queue->revealQueueEntries({kest_core_queue_id(core, 0), kest_core_queue_id(core, 1)});
    EXPECT_TRUE(QTest::qWaitFor([this] { return status() == "Opened queued media location"; }));
    EXPECT_TRUE(desktop.opens({folder.path(), "/songs"}));
}

TEST_F(CollectionTest, QueuedSongsGoAndComeBackWithTheirFolder)
{
    const SongFolder drive({"songs/A - One.mp3"});
    indexed([&] { state.mediaFolders->addMediaFolderSource(drive.filePath("songs")); });
    sing("Ann");
    found("one");
    state.queueing->queueSearchResults({0}, 0);
    const auto issueAfter = [&](const char *from, const char *to) {
        EXPECT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }));
        EXPECT_TRUE(QDir(drive.path()).rename(from, to));
        state.mediaFolders->refreshMediaLocationState();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !state.isBusy(); }));
        return state.queue->queueRows().value(0).toMap()["issue"].toString();
    };
    EXPECT_EQ(issueAfter("songs", "away"), "Missing media");
    EXPECT_EQ(issueAfter("away", "songs"), "");
}

TEST_F(CollectionTest, MissingFilesAreFoundBeforeTheShow)
{
    const SongFolder folder({"A - Complete.mp3", "A - Loud.mp3", "A - Gone.mp3", "A - Plain.wav"});
    folder.add("A - Complete.CDG", QByteArray(96, '\0'));
    add(folder);
    waitForPreflight();
    EXPECT_EQ(state.preflight->mediaPreflightSummary(), "2 of 4 media files need attention");

    folder.remove("A - Gone.mp3");
    state.libraryPages->showLibraryDialog();
    state.preflight->runMediaPreflight();
    const auto words = [&] {
        QMap<QString, QString> byTitle;
        for (const QVariant &row : state.libraryPages->libraryRows())
            byTitle[row.toMap()["title"].toString()] = row.toMap()["preflight"].toString();
        return byTitle;
    };
    EXPECT_EQ(words()["Plain"], "Checking");
    waitForPreflight();
    EXPECT_EQ(words(),
              (QMap<QString, QString>{
                  {"Complete", "Ready"}, {"Loud", "Missing CDG"}, {"Gone", "Missing media"}, {"Plain", "Audio OK"}}));
}

TEST_F(CollectionTest, OnlyTheFirstIssuesAreListed)
{
    for (const char *title : {"One", "Two", "Three"})
        song(title);
    const PreflightResult result = checkMediaForPreflight(core, 2, [] { return false; });
    EXPECT_EQ(result.issues.size(), 2);
    EXPECT_EQ(result.issueBySongId.value(song("Three")), "Missing media") << "not listed, but not ready either";
    EXPECT_EQ(mediaPreflightSummaryText(result), "At least 3 of 3 media files need attention");
    EXPECT_EQ(mediaPreflightSummaryText({}), "No media files to check");
}

TEST_F(CollectionTest, TheLibraryWindowShowsPagesAndQueuesTheirSongs)
{
    for (int i = 1; i <= 251; ++i)
        song(QString::number(i));
    state.libraryPages->showLibraryDialog();
    EXPECT_EQ(state.libraryPages->libraryRangeText(), "1-250 of 251");
    state.libraryPages->goToLibraryPage(99);
    EXPECT_EQ(state.libraryPages->libraryRangeText(), "251-251 of 251");

    state.libraryPages->searchLibraryPage(" 25 ", false); // fewer pages than before
    EXPECT_EQ(state.libraryPages->libraryPage(), 1);
    EXPECT_EQ(state.libraryPages->libraryRows().value(0).toMap()["number"], 1);

    state.libraryPages->queueLibraryResult(0, -1);
    EXPECT_EQ(status(), "Select a singer before queueing");
    const int ann = sing("Ann");
    const auto title = [&](int row) {
        return state.libraryPages->libraryRows().value(row).toMap()["title"].toString();
    };
    state.libraryPages->queueLibraryResults({2, 0, 2, 900, -1}, 0);
    EXPECT_EQ(queued(ann), QStringList({title(0), title(2)}));
    EXPECT_FALSE(state.libraryPages->libraryDialogVisible()) << "the picker closes after queueing";

    state.libraryPages->copyLibraryResultText(0);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Artist - " + title(0));
}

TEST_F(CollectionTest, FiltersAskTheOpenWindowAgain)
{
    song("Bridge");
    EXPECT_EQ(found("artist").size(), 1);
    state.songSearch->cycleSongSearchFieldFilter("artist");
    EXPECT_EQ(state.songSearch->searchResults().size(), 0) << state.songSearch->songSearchFieldFilter().toStdString();

    state.libraryPages->showLibraryDialog();
    state.songSearch->cycleSongSearchFieldFilter("artist");
    EXPECT_EQ(state.libraryPages->libraryTotal(), 1);
    EXPECT_EQ(state.songSearch->searchResults().size(), 0);

    const struct
    {
        const char *code, *filter;
    } providers[] = {{"sc", "SC"}, {"?!", "SC"}, {"?", "?"}, {"", ""}};
    for (const auto &[code, filter] : providers) {
        QMetaObject::invokeMethod(library(), "setProviderFilter", QString(code), QString());
        EXPECT_EQ(library()->property("providerFilter"), filter) << code;
    }
}

TEST_F(CollectionTest, TheFilenameCacheFollowsTheWordLimit)
{
    song("Amber");
    state.mediaIndex->readSongCount();
    state.filenameCache->rebuildCommonSearchCache();
    state.filenameCache->setCommonSearchCacheWordLimit(20); // while the first one is built
    EXPECT_EQ(state.filenameCache->commonSearchCacheWordLimit(), 100);
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return state.filenameCache->commonSearchCacheStatus().startsWith("Ready: 1/100 words") && !state.isBusy();
    })) << state.filenameCache->commonSearchCacheStatus().toStdString();
    EXPECT_EQ(status(), "Common filename cache ready");
}

TEST_F(CollectionTest, AFolderAddedDuringALoadIsIndexedAfterIt)
{
    const SongFolder first({"A - One.mp3"});
    const SongFolder second({"B - Two.mp3"});
    bool added = false;
    QObject::connect(&state, &OperatorSignals::changed, &state, [&] {
        if (state.mediaIndex->mediaIndexing() && !std::exchange(added, true))
            state.mediaFolders->addMediaFolderSource(second.path());
    });
    state.mediaFolders->addMediaFolderSource(first.path());
    EXPECT_TRUE(QTest::qWaitFor([&] { return state.mediaIndex->songCount() == 2; }, 20000)) << status().toStdString();
    EXPECT_TRUE(added);
}

TEST(LibraryAtTheStart, IsScannedAndCheckedAsTheOperatorChose)
{
    enum Index { Whole, Missing, Damaged };
    const struct
    {
        const char *name;
        bool skip, rebuild;
        Index index;
        int songs;
        bool checked;
    } cases[] = {
        {"as usual", false, false, Whole, 2, false},
        {"rebuilt", false, true, Whole, 2, true},
        {"skipped", true, true, Whole, 1, false},
        {"skipped without an index", true, false, Missing, 2, false},
        {"skipped with a damaged index", true, false, Damaged, 2, false},
    };
    const QString index = MediaIndexing::fuzzyIndexDirectory();
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        const SongFolder folder({"A - One.mp3"});
        QDir(index).removeRecursively();
        if (c.index != Missing) {
            const QString last = index + "/generations/1";
            ASSERT_EQ(QProcess::execute(KEST_INDEXER, {"build", "--out", last, "--media-root", folder.path()}), 0);
            write(index + "/current.txt", "generations/1\n");
            ASSERT_TRUE(c.index == Whole || QFile::resize(last + "/keys.fst", 1));
        }
        folder.add("B - Two.mp3");
        QFile::remove(qEnvironmentVariable("KEST_PORTABLE_SETTINGS_PATH"));
        QSettings().clear();
        QSettings().setValue("library/mediaFolder", folder.path());
        QSettings().setValue("library/skipStartupIndex", c.skip);
        QSettings().setValue("library/fullRefreshAtStartup", c.rebuild);
        QSettings().setValue("recovery/saveSessionOnQuit", false);

        KestQtQuickOperatorState state;
        const auto isChecked = [&] { return state.preflight->mediaPreflightSummary() != "Media files not checked"; };
        EXPECT_TRUE(QTest::qWaitFor([&] { return state.mediaIndex->songCount() == c.songs; }, 20000));
        EXPECT_EQ(state.findChild<KestFuzzyIndexController *>()->isRunning(), c.songs == 2);
        QCoreApplication::processEvents(); // a check begins in the turn after the load
        EXPECT_TRUE(QTest::qWaitFor([&] { return isChecked() == c.checked; }));
    }
}
