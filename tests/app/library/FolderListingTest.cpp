#include "library/FolderListing.h"
#include "platform/SafeFiles.h"

#include <QTemporaryDir>
#include <QTest>

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <sys/stat.h>
#include <thread>

using namespace kest::qtquick;

static bool comesToList(const FolderListing &listing, const QStringList &wanted)
{
    return QTest::qWaitFor([&] {
        QStringList names;
        for (const QVariant &row : listing.rows())
            names.append(row.toMap()["name"].toString());
        return !listing.loading() && names == wanted;
    });
}

TEST(FolderListing, FollowsItsFolderAndShowsNothingOfAMissingOne)
{
    const QTemporaryDir folder;
    for (const char *file : {"b.MP3", "C.mp3", "a.txt", ".hidden.mp3", "z/inside.mp3"})
        ASSERT_TRUE(replaceWholeFile(folder.filePath(file), "sound"));
    FolderListing listing(nullptr);

    listing.show(folder.path(), {"*"}, false);
    EXPECT_TRUE(comesToList(listing, {"C.mp3", "a.txt", "b.MP3", "z"}));
    listing.show(folder.path(), {"*.mp3"}, true);
    EXPECT_TRUE(comesToList(listing, {"z", "b.MP3", "C.mp3"}));
    QFile::rename(folder.filePath("a.txt"), folder.filePath("a.mp3"));
    EXPECT_TRUE(comesToList(listing, {"z", "a.mp3", "b.MP3", "C.mp3"}));
    listing.show(folder.filePath("unplugged"), {"*"}, false);
    EXPECT_TRUE(comesToList(listing, {}));
}

TEST(FolderListing, FolderThatComesAndGoesIsNeverTakenForAFile)
{
    const QTemporaryDir folder;
    for (int i = 10; i < 70; ++i)
        ASSERT_TRUE(replaceWholeFile(folder.filePath(QString::number(i) + ".mp3"), "sound"));
    const std::jthread drive([place = folder.filePath("40")](const std::stop_token &over) {
        while (!over.stop_requested())
            QDir().mkdir(place) && QDir().rmdir(place);
    });
    FolderListing listing(nullptr);
    for (int i = 0; i < 200; ++i) {
        listing.show(folder.path(), {"*.mp3"}, true);
        ASSERT_TRUE(QTest::qWaitFor([&] { return !listing.loading(); }));
        const QVariantList rows = listing.rows();
        ASSERT_EQ(std::ranges::count(rows, false, [](const QVariant &row) { return row.toMap()["isFolder"].toBool(); }),
                  60);
    }
}

TEST(FolderListing, NamesOfAnotherEncodingHideNoOther)
{
    const QTemporaryDir folder;
    QStringList songs;
    for (int i = 10; i < 60; ++i) {
        songs.append(QString::number(i) + ".mp3");
        ASSERT_TRUE(replaceWholeFile(folder.filePath(songs.last()), "sound"));
        if (i % 10 == 5)
            ASSERT_EQ(mknod(folder.path().toUtf8() + "/caf\xe9" + songs.last().toUtf8(), S_IFREG | 0600, 0), 0);
    }
    ASSERT_EQ(mkfifo(folder.path().toUtf8() + "/pipe.mp3", 0600), 0);
    FolderListing listing(nullptr);
    listing.show(folder.path(), {"*.mp3"}, true);
    EXPECT_TRUE(comesToList(listing, songs));
    std::filesystem::remove_all(folder.path().toStdString()); // Qt finds not all of it
}
