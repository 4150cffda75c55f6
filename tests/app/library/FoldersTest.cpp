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
    EXPECT_EQ(status(), "Choose existing media folders before rebuilding the Kest index");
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
