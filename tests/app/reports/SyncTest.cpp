// The performance sync: its document, and its way to a real server.
#include "HttpsServer.h"
#include "ReportsFixture.h"

#include "reports/KestPerformanceSyncController.h"
#include "reports/PerformanceSyncDocument.h"
#include "reports/Statistics.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <sys/stat.h>

using namespace kest::qtquick;
using kest::test::HttpsServer;

namespace {

const QDate today(2025, 6, 10);

double daysAgo(int days)
{
    return double(QDateTime(today.addDays(-days), {21, 0}).toSecsSinceEpoch());
}

TEST(SyncDocument, CountsSingersByDayOverTheLastYear)
{
    const HistoryEntryList entries{{"Zoe", {}, {}, daysAgo(0)},       {" ann  LEE ", {}, {}, daysAgo(0) + 60},
                                   {"Ann Lee", {}, {}, daysAgo(0)},   {"", {}, {}, daysAgo(364)},
                                   {"Too old", {}, {}, daysAgo(365)}, {"No time", {}, {}, 0},
                                   {"No time", {}, {}, 1e300}};
    const QJsonObject document = buildPerformanceSyncDocument(entries, {"dj", "DJ", "bar", "Bar", "1"}, today);
    QStringList days;
    for (const QJsonValue day : document["singerDays"].toArray())
        days.append(u"%1 %2 %3"_s.arg(day["date"].toString(), day["singer"].toString()).arg(day["count"].toInt()));
    EXPECT_EQ(days.join('|').toStdString(), "2024-06-11 Unknown 1|2025-06-10 ann LEE 2|2025-06-10 Zoe 1");
    EXPECT_EQ(document["venueDays"][1], (QJsonObject{{"date", "2025-06-10"}, {"count", 3}}));
    EXPECT_EQ(document["historyCount"], 7);
    EXPECT_EQ(document["trailingYearCount"], 4);
    EXPECT_EQ(document["firstPlayedAt"], daysAgo(365));
    EXPECT_EQ(document["lastPlayedAt"], daysAgo(0) + 60);
    EXPECT_EQ(document["venueKey"], "dj:bar");
}

TEST(SyncDocument, KeepsTheOldestOfTooManyDays)
{
    HistoryEntryList entries{{"Newest", {}, {}, daysAgo(0)}};
    for (int i = 0; i < 5000; ++i)
        entries.append({QString::number(i), {}, {}, daysAgo(1)});
    const QJsonObject document = buildPerformanceSyncDocument(entries, {}, today);
    EXPECT_EQ(document["singerDays"].toArray().size(), 5000);
    EXPECT_EQ(document["singerDays"][4999]["date"], "2025-06-09");
    EXPECT_EQ(document["singerDaysTruncated"], true);
}

struct Sync : kest::test::Reports
{
    HttpsServer server;

    Sync()
    {
        qputenv("KEST_PERFORMANCE_SYNC_TOKEN", " secret ");
        qputenv("KEST_PERFORMANCE_SYNC_URL", server.url("/snapshots").toUtf8());
        qunsetenv("KEST_PERFORMANCE_SYNC_TOKEN_FILE");
    }
    void start(KestPerformanceSyncController &sync)
    {
        sync.start([this] { return state.statistics->performanceSyncPayload(); });
    }
    static std::string attempt(KestPerformanceSyncController &sync)
    {
        sync.syncNow();
        EXPECT_TRUE(QTest::qWaitFor([&] { return sync.status() != "Syncing performance data"; }, 30000));
        return sync.status().toStdString();
    }
};

TEST_F(Sync, PostsTheNightOnceThereIsOne)
{
    KestPerformanceSyncController sync;
    start(sync);
    EXPECT_EQ(attempt(sync), "Performance sync skipped: no history yet");
    performed("Ann", "A", "One", double(QDateTime::currentSecsSinceEpoch()));
    sync.syncNow(); // the next attempt finds this one under way
    EXPECT_EQ(attempt(sync), "Performance data synced");
    ASSERT_EQ(server.requests.size(), 1);
    const HttpsServer::Request &request = server.requests.first();
    EXPECT_EQ(request.method + ' ' + request.path, "POST /snapshots");
    EXPECT_EQ(request.headers["authorization"], "Bearer secret");
    const QJsonDocument sent = QJsonDocument::fromJson(request.body);
    EXPECT_EQ(sent["singerDays"][0]["singer"], "Ann");
    EXPECT_EQ(sent["venueName"], "Default Venue");

    server.handle = [](const auto &, QTcpSocket &socket) { HttpsServer::respond(socket, 500); };
    EXPECT_EQ(attempt(sync), "Performance sync failed with HTTP 500");
}

TEST_F(Sync, HandsTheTokenToNobodyElse)
{
    performed("Ann", "A", "One", 100);
    HttpsServer other;
    server.handle = [&](const auto &, QTcpSocket &socket) {
        HttpsServer::respond(socket, 307, {}, "Location: " + other.url().toUtf8() + "\r\n");
    };
    KestPerformanceSyncController sync;
    start(sync);
    EXPECT_TRUE(attempt(sync).starts_with("Performance sync failed"));
    EXPECT_EQ(other.connections, 0);
    qputenv("KEST_PERFORMANCE_SYNC_URL", other.url().replace("https", "http").toUtf8());
    EXPECT_EQ(attempt(sync), "Performance sync endpoint must be HTTPS");
}

TEST_F(Sync, GivesUpOnASilentServerAndTriesAgain)
{
    performed("Ann", "A", "One", 100);
    server.handle = [](const auto &, QTcpSocket &) {};
    KestPerformanceSyncController sync(nullptr, 200ms);
    start(sync);
    EXPECT_TRUE(attempt(sync).starts_with("Performance sync failed: "));
    sync.syncNow();
    EXPECT_EQ(sync.status(), "Syncing performance data");
    sync.stop();
    EXPECT_TRUE(sync.status().startsWith("Performance sync failed: "));
}

TEST_F(Sync, TakesOnlyATokenThatCanStandInAHeader)
{
    qunsetenv("KEST_PERFORMANCE_SYNC_TOKEN");
    ASSERT_EQ(mkfifo(QFile::encodeName(at("pipe")), 0600), 0);
    const struct
    {
        QString file;
        const char *token;
    } cases[] = {{put("good", "secret\r\n"), "secret"},
                 {put("two lines", "secret\r\nX-Evil: 1"), ""},
                 {put("large", QByteArray((64 << 10) + 1, 'x')), ""},
                 {at("missing"), ""},
                 {at("pipe"), ""}};
    for (const auto &c : cases) {
        qputenv("KEST_PERFORMANCE_SYNC_TOKEN_FILE", QFile::encodeName(c.file));
        EXPECT_EQ(performanceSyncToken().toStdString(), c.token) << qPrintable(c.file);
    }
    performed("Ann", "A", "One", 100);
    KestPerformanceSyncController sync;
    start(sync);
    EXPECT_EQ(attempt(sync), "Performance sync token is not configured");
}

} // namespace
