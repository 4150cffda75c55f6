#include "EventFixture.h"
#include "SongFolder.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/SongSearch.h"

#include <QSignalSpy>
#include <QTest>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

/// The program with the real indexer behind it.
struct CollectionTest : Event
{
    QString indexText() const { return state.property("mediaIndexProgressText").toString(); }

    void collect(const SongFolder &folder, int songs)
    {
        state.mediaFolders->addMediaFolderSource(QUrl::fromLocalFile(folder.path()).toString());
        ASSERT_TRUE(QTest::qWaitFor(
            [&] { return state.mediaIndex->songCount() == songs && !state.mediaIndex->mediaIndexing(); }, 20000))
            << indexText().toStdString();
    }
    QStringList found(const QString &query)
    {
        state.songSearch->searchLibrary(query);
        return state.songSearch->searchResults();
    }
};

} // namespace

TEST_F(CollectionTest, AFolderBecomesSongsThatAreFoundAndQueued)
{
    const SongFolder folder({"The Beetles - Yellow Raft.mp3", "Queens - Radio Gogo.mp3"});
    collect(folder, 2);
    const int ann = sing("Ann");

    EXPECT_EQ(found("yelow raft"), QStringList("The Beetles - Yellow Raft  [MP3]")) << "a wrong letter is forgiven";
    QMetaObject::invokeMethod(state.property("library").value<QObject *>(), "queueSearchResults", QVariantList({0}), 0);
    EXPECT_EQ(queued(ann), QStringList("Yellow Raft")) << status().toStdString();
}
