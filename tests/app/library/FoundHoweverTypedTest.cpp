// What is typed, and the song that must be found: by the DJ in the search and in the library window, by a phone, and by
// the indexer's own search.
#include "EventFixture.h"
#include "SongFolder.h"
#include "library/FilenameCache.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/SongSearch.h"
#include "remote/RemoteService.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QProcess>
#include <QTest>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

const struct
{
    const char *typed, *song;
} cases[] = {
    {"beyonce", "Beyoncé"},
    {"BEYONCÉ", "Beyoncé"},
    {"buble", "Bublé"},
    {"celine dion", "Céline Dion"},
    {"sinead", "Sinéad"},
    {"senorita", "Señorita"},
    {"motorhead", "Motörhead"},
    {"creme brulee", "Crème Brûlée"},
    {"Björk", "Bjo\u0308rk"}, // as some disks store it
    {"bjork", "Bjo\u0308rk"},
    {"Tina O’Dell", "Tina O'Dell"},
    {"strasse", "Straße"},
    {"STRASSE", "Straße"},
    {"москва", "Москва"},
    {"елка", "Ёлка"},
    {"がらす", "ガラス"},
    {"雪", "雪"},
    {"รักครั้งแรก", "รักครั้งแรก"},
    {"사랑", "사랑"},
    {"Mo\u0308torhead", "Motörhead"}, // as a Mac may paste it
};

struct EverySearch : Event
{
    const SongFolder folder;

    EverySearch()
    {
        for (const auto &c : cases)
            folder.add(QString::fromUtf8(c.song) + ".mp3");
        folder.add("Red Sky - Lanterns.mp3");
        state.mediaFolders->addMediaFolderSource(folder.path());
        EXPECT_TRUE(QTest::qWaitFor([&] { return state.mediaIndex->songCount() > 0 && !state.isBusy(); }, 20000))
            << status().toStdString();
    }

    QString inOverlay(const QString &typed)
    {
        state.songSearch->searchLibrary(typed);
        return state.songSearch->searchResults().value(0).section("  [", 0, 0);
    }
    QString inLibraryWindow(const QString &typed)
    {
        state.libraryPages->searchLibraryPage(typed, true);
        return state.libraryPages->libraryRows().value(0).toMap()["title"].toString();
    }
    QString onPhone(const QString &typed)
    {
        const auto reply = state.remote->processRemoteRequest(
            "GET /api/search?q=" + typed.toUtf8().toPercentEncoding() + " HTTP/1.1\r\n\r\n", "127.0.0.1");
        return QJsonDocument::fromJson(reply.body)["results"][0]["title"].toString();
    }
    static QString withIndexer(const QString &typed)
    {
        QProcess search;
        search.start(KEST_INDEXER,
                     {"search", "--index", MediaIndexing::fuzzyIndexDirectory(), "--distance", "0", "--query", typed});
        EXPECT_TRUE(search.waitForFinished());
        const auto answer = QJsonDocument::fromJson(search.readAllStandardOutput());
        return answer["results"][0]["label"].toString().remove(" - ");
    }
};

} // namespace

TEST_F(EverySearch, FindsTheSongHoweverItsNameIsTyped)
{
    for (const bool cached : {false, true}) {
        if (cached)
            state.filenameCache->rebuildCommonSearchCache();
        else
            song("New"); // which puts the cache out of service
        EXPECT_TRUE(QTest::qWaitFor([&] { return kest_common_cache_ready(core) == cached; }));
        for (const auto &c : cases) {
            const QString typed = QString::fromUtf8(c.typed), song = QString::fromUtf8(c.song);
            EXPECT_EQ(inOverlay(typed), song) << c.typed << cached;
            EXPECT_EQ(inLibraryWindow(typed), song) << c.typed << cached;
            EXPECT_EQ(onPhone(typed), song) << c.typed << cached;
            if (!cached) {
                EXPECT_EQ(withIndexer(typed), song) << c.typed;
            }
        }
    }
}

TEST_F(EverySearch, ForgivesTheDjTypingErrors)
{
    EXPECT_EQ(inOverlay("lantrens"), "Red Sky - Lanterns");
}
