#include "EventFixture.h"
#include "SongFolder.h"
#include "library/KestFuzzyIndexController.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"

#include <QSignalSpy>
#include <QTest>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct FoldersTest : Event
{
    MediaFolders &folders = *state.mediaFolders;

    /// Like "a *b +c": b is the first folder, + and * are active.
    QString sources() const
    {
        QStringList texts;
        for (const QVariant &value : folders.mediaFolderSources()) {
            const QVariantMap row = value.toMap();
            const QString mark = row["active"].toBool() ? "+" : "";
            texts.append((row["primary"].toBool() ? "*" : "") + mark + row["name"].toString());
        }
        return texts.join(' ');
    }
};

} // namespace

TEST(FolderRules, PathsAreStoredInOneForm)
{
    const struct
    {
        const char *given, *stored;
    } cases[] = {
        {" /media/songs/ ", "/media/songs"},
        {"file:///media/My%20Songs/", "/media/My Songs"},
        {"/media//songs/../karaoke/.", "/media/karaoke"},
        {"/", "/"},
        {"  ", ""},
    };
    for (const auto &[given, stored] : cases)
        EXPECT_EQ(normalizedMediaFolderPath(given), stored) << given;
    EXPECT_EQ(normalizedMediaFolderList({"/a/", "", "/b", "file:///a"}), QStringList({"/a", "/b"}));
}

TEST_F(FoldersTest, TheFirstActiveFolderLeads)
{
    folders.addMediaFolderSource("/none/a");
    folders.addMediaFolderSource("/none/b");
    EXPECT_EQ(sources(), "*+a +b");
    folders.setMediaFolderSourceActive(0, false);
    EXPECT_EQ(sources(), "a *+b");
    folders.setMediaFolderSourceActive(0, true);
    EXPECT_EQ(sources(), "+a *+b");
    folders.updateMediaFolderSource(1, "/none/c");
    EXPECT_EQ(sources(), "+a *+c");
    folders.updateMediaFolderSource(1, "/none/a");
    EXPECT_EQ(state.property("toastMessage"), "Media source already exists");
    folders.removeMediaFolderSource(1);
    EXPECT_EQ(sources(), "*+a");
    folders.setMediaFolderSourceActive(0, false);
    EXPECT_EQ(sources(), "*a");
    EXPECT_TRUE(QTest::qWaitFor([&] { return status() == "No media folder is in use"; })) << status().toStdString();
    folders.updateMediaFolderSource(0, "/none/d");
    EXPECT_EQ(sources(), "d") << "no folder is active";
    folders.removeMediaFolderSource(0);
    EXPECT_EQ(sources(), "");
    EXPECT_EQ(folders.mediaFolder(), "");
}

TEST_F(FoldersTest, ADroppedSongIsNoFolder)
{
    const SongFolder folder({"A - One.mp3"});
    folders.addMediaFolderSource(folder.filePath("A - One.mp3"));
    EXPECT_EQ(sources(), "");
    EXPECT_EQ(state.property("toastMessage"), "Choose an existing media folder");
}

TEST_F(FoldersTest, AFolderThatGoesAwayIsNoticed)
{
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return folders.mediaFolderAttentionText() == "Choose a media folder in Settings > Media"; }));
    const SongFolder folder({"songs/A - One.mp3"});
    folders.addMediaFolderSource(folder.filePath("songs"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return folders.mediaFolderAvailable(); }));
    EXPECT_EQ(folders.mediaFolderAttentionText(), "");
    QTest::qWait(100); // the watcher stands
    EXPECT_TRUE(QDir(folder.filePath("songs")).removeRecursively());
    EXPECT_TRUE(QTest::qWaitFor([&] { return !folders.mediaFolderAvailable(); }, 3000))
        << "before the next regular look";
    EXPECT_EQ(folders.mediaFolderAttentionText(), "Media folder unavailable - open Settings > Media");
}

TEST_F(FoldersTest, AMissingIndexerIsTold)
{
    const SongFolder folder({"A - One.mp3"});
    const QByteArray indexer = qgetenv("KEST_INDEXER_BIN");
    qputenv("KEST_INDEXER_BIN", "/bin/false");
    folders.addMediaFolderSource(folder.path());
    EXPECT_TRUE(QTest::qWaitFor([&] { return status() == "Kest fuzzy index stopped"; })) << status().toStdString();
    EXPECT_EQ(state.property("toastMessage"), "Kest fuzzy index stopped");
    EXPECT_FALSE(state.mediaIndex->mediaIndexing());
    qputenv("KEST_INDEXER_BIN", indexer);
}

TEST(IndexProgress, TellsWhatIsKnown)
{
    const struct
    {
        bool indexing;
        quint64 processed, total;
        const char *status, *text;
    } cases[] = {
        {false, 4, 5, "Ready", "Ready"},
        {true, 4, 5, "Ready", "Loading Kest index: 4 of 5 tracks"},
        {true, 5, 4, "Loading", "Loading"},
        {true, 5, 0, "", "Kest indexer scanning media folders..."},
    };
    for (const auto &c : cases)
        EXPECT_EQ(indexProgressText(c.indexing, c.processed, c.total, c.status), c.text);
}

TEST(IndexerProcess, ItsLinesAreReadWholeAndItsEndIsTold)
{
    const SongFolder folder;
    folder.add("index/generations/7/keys.fst", "-");
    folder.add("index/generations/7/manifest.json", R"({"tracks": 3, "keys": 9})");
    folder.add("index/current.txt", "generations/7\n");
    folder.add("indexer", R"sh(#!/bin/sh
cd "$(dirname "$0")"
echo "$@" > arguments
printf 'kest-indexer: /a cannot be read\nother\n' >&2
printf 'hello\nUPD'; sleep 0.2; printf 'ATED\ttracks=3\n FAILED \r\nFAILED later\n'; sleep 0.2
echo ../7 > index/current.txt; echo UPDATED; exit 3
)sh");
    QFile::setPermissions(folder.filePath("indexer"), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    const QByteArray real = qgetenv("KEST_INDEXER_BIN");
    qputenv("KEST_INDEXER_BIN", folder.filePath("indexer").toUtf8());

    KestFuzzyIndexController controller;
    QStringList told;
    const auto tell = [&](const QString &status) { told.append(status); };
    QObject::connect(&controller, &KestFuzzyIndexController::updated, tell);
    QObject::connect(&controller, &KestFuzzyIndexController::unavailable, tell);
    QStringList leftOut;
    controller.whenFoldersAreLeftOut([&](const QString &folders) { leftOut.append(folders); });
    controller.start({" ", ""}, folder.filePath("index"), 300);
    EXPECT_FALSE(controller.isRunning()) << "no folder to look at";
    controller.start({"/songs/"}, folder.filePath("index"), 10);
    EXPECT_TRUE(QTest::qWaitFor([&] { return told.size() >= 3 && !controller.isRunning(); }));
    qputenv("KEST_INDEXER_BIN", real);

    EXPECT_EQ(told, QStringList({"Kest fuzzy index updated! 3 tracks, 9 keys", "Kest fuzzy index sweep failed",
                                 "Kest fuzzy index stopped"}));
    EXPECT_EQ(leftOut, QStringList("/a cannot be read"));
    EXPECT_EQ(controller.liveGenerationPath(), folder.filePath("index/generations/7"));
    QFile arguments(folder.filePath("arguments"));
    EXPECT_TRUE(arguments.open(QIODevice::ReadOnly));
    EXPECT_EQ(arguments.readAll().trimmed(),
              "watch --out " + folder.filePath("index").toUtf8() + " --interval-seconds 30 --media-root /songs");
}

TEST(IndexerProcess, ARestartDoesNotWaitForTheOneBefore)
{
    const SongFolder folder;
    // The first one is slow to go and complains; the second finds it gone.
    folder.add("indexer", R"sh(#!/bin/sh
cd "$(dirname "$0")"
if [ "$7" = /second ]; then mv gone second; exit 0; fi
trap 'until [ -e go ]; do sleep 0.05; done; echo FAILED; touch gone; exit 1' TERM
touch first
while :; do sleep 0.05; done
)sh");
    QFile::setPermissions(folder.filePath("indexer"), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    const QByteArray real = qgetenv("KEST_INDEXER_BIN");
    qputenv("KEST_INDEXER_BIN", folder.filePath("indexer").toUtf8());

    KestFuzzyIndexController controller;
    const QSignalSpy failures(&controller, &KestFuzzyIndexController::unavailable);
    controller.start({"/first"}, folder.filePath("index"), 300);
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(folder.filePath("first")); }));
    controller.start({"/overtaken"}, folder.filePath("index"), 300);
    controller.start({"/second"}, folder.filePath("index"), 300);
    qputenv("KEST_INDEXER_BIN", real);
    EXPECT_TRUE(controller.isRunning());
    folder.add("go");

    EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(folder.filePath("second")) && !controller.isRunning(); }));
    EXPECT_EQ(failures.size(), 0);
}
