#include "library/FolderListing.h"
#include "platform/SafeFiles.h"

#include <QTemporaryDir>
#include <QTest>

#include <gtest/gtest.h>

using namespace kest::qtquick;

TEST(FolderListing, FollowsItsFolderAndShowsNothingOfAMissingOne)
{
    const QTemporaryDir folder;
    for (const char *file : {"b.MP3", "C.mp3", "a.txt", ".hidden.mp3", "z/inside.mp3"})
        ASSERT_TRUE(replaceWholeFile(folder.filePath(file), "sound"));
    FolderListing listing(nullptr);
    const auto comesToList = [&](const QStringList &wanted) {
        return QTest::qWaitFor([&] {
            QStringList names;
            for (const QVariant &row : listing.rows())
                names.append(row.toMap()["name"].toString());
            return !listing.loading() && names == wanted;
        });
    };

    listing.show(folder.path(), {"*"}, false);
    EXPECT_TRUE(comesToList({"C.mp3", "a.txt", "b.MP3", "z"}));
    listing.show(folder.path(), {"*.mp3"}, true);
    EXPECT_TRUE(comesToList({"z", "b.MP3", "C.mp3"}));
    QFile::rename(folder.filePath("a.txt"), folder.filePath("a.mp3"));
    EXPECT_TRUE(comesToList({"z", "a.mp3", "b.MP3", "C.mp3"}));
    listing.show(folder.filePath("unplugged"), {"*"}, false);
    EXPECT_TRUE(comesToList({}));
}
