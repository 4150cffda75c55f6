// The monthly files, and when a night adds to them.
#include "EventFixture.h"

#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "recovery/EventRecovery.h"
#include "reports/Statistics.h"
#include "reports/StatisticsSummary.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QTest>

using namespace kest::qtquick;

namespace {

QDir folder()
{
    return statisticsDirectory();
}

StatisticsSnapshot snapshot(const QString &day, int plays, QJsonObject document = {})
{
    document["createdAt"] = day + "T21:04:05.123Z";
    document["historyCount"] = plays;
    return StatisticsSnapshot::of(document);
}

void put(const QString &name, const QByteArray &text, int ageInDays = 0)
{
    ASSERT_TRUE(replaceWholeFile(folder().filePath(name), text));
    QFile file(folder().filePath(name));
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    file.setFileTime(QDateTime::currentDateTime().addDays(-ageInDays), QFile::FileModificationTime);
}

QByteArray month(const QByteArray &snapshots, const QByteArray &version = "1")
{
    return R"({"version":)" + version + R"(,"snapshots":[)" + snapshots + "]}";
}

QList<int> storedPlays(int limit = 500)
{
    QList<int> plays;
    for (const StatisticsSnapshot &stored : readStatisticsSnapshots(folder().path(), limit))
        plays.append(stored.historyCount);
    return plays;
}

/// A run of the program.
struct Program
{
    KestQtQuickOperatorState state;
    Statistics &statistics = *state.statistics;

    void sung(const char *singer, double playedAt)
    {
        kest_core_restore_history_entry_with_song(state.core.get(), "/songs/a.mp3", "Song", "Artist", 1, singer,
                                                  playedAt);
        state.refreshPublishedState();
    }
    void settle()
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return state.mediaWorkInFlight == 0; }, 20000));
    }
};

} // namespace

TEST(SnapshotFiles, OneFileAMonthInTheShorterForm)
{
    put("2024-01.json", month(""));
    put("2024-04.json", month(""));
    const StatisticsSnapshotList list{snapshot("2024-03-31", 1), snapshot("2024-04-01", 2, buildStatisticsSummary({})),
                                      snapshot("2024-04-02", 3)};
    ASSERT_TRUE(writeStatisticsSnapshots(folder().path(), list));
    const QStringList files = folder().entryList(QDir::Files);
    ASSERT_EQ(files.size(), 2);
    EXPECT_TRUE(files[0].startsWith("2024-03."));
    EXPECT_EQ(files[1], "2024-04.gcf");
    EXPECT_EQ(readStatisticsSnapshots(folder().path(), 500).value(1).json, list[1].json);
    EXPECT_EQ(storedPlays(2), (QList<int>{2, 3}));
}

TEST(SnapshotFiles, NewestUnderstoodFileOfAMonthCounts)
{
    const auto one = [](const QByteArray &plays, const QByteArray &day) {
        return R"({"historyCount":)" + plays + R"(,"createdAt":")" + day + R"(T10:00:00Z"})";
    };
    put("2024-05.json", month(one("1", "2024-05-01")), 2);
    put("2024-05.gcf", month(one("2", "2024-05-01")), 1);
    put("2024-06.json", month(one("3", "2024-06-01")), 2);
    put("2024-06.gcf", month(one("4", "2024-06-01"), "2"), 1);
    put("2024-07.json", month(QByteArrayList{one("-1", "2024-07-01"), one("2.5", "2024-07-01"), "7",
                                             one("\"3\"", "2024-07-01"), one("5", "never"), one("6", "2024-07-01")}
                                  .join(',')));
    EXPECT_EQ(storedPlays(), (QList<int>{2, 3, 6}));
}

TEST(SnapshotFiles, FullMonthKeepsItsNewest)
{
    const QJsonObject heavy{{"note", QString(6 << 20, u'x')}};
    ASSERT_TRUE(
        writeStatisticsSnapshots(folder().path(), {snapshot("2024-03-01", 1, heavy), snapshot("2024-03-02", 2, heavy),
                                                   snapshot("2024-03-03", 3, heavy), snapshot("2024-04-01", 4)}));
    EXPECT_EQ(storedPlays(), (QList<int>{2, 3, 4}));
}

TEST(Snapshots, OneForEveryChangeOfTheHistory)
{
    Program run;
    run.sung("Ann", 100); // while the summary of the empty history is still on its way
    EXPECT_EQ(run.statistics.statisticsPlayCount(), 1);
    EXPECT_EQ(run.statistics.statisticsUniqueSingerCount(), 0);
    run.settle();
    EXPECT_EQ(run.statistics.statisticsUniqueSingerCount(), 1);
    run.state.refreshPublishedState();
    run.statistics.settings.statisticsSaveSingers = false;
    run.sung("Bo", 200);
    run.settle();
    EXPECT_EQ(storedPlays(), (QList<int>{1, 2}));
    EXPECT_EQ(run.statistics.statisticsSnapshotRows().value(0).toMap()["singers"], 2);

    const auto newest = QJsonDocument::fromJson(readStatisticsSnapshots(folder().path(), 1).value(0).json);
    EXPECT_EQ(newest["topSingers"], QJsonArray());
    EXPECT_EQ(newest["topSongs"][0]["name"], "Artist - Song");
    EXPECT_EQ(run.statistics.statisticsTopSingerRows().size(), 2);
}

TEST(Snapshots, NewEventIsCountedAnew)
{
    Program run;
    run.sung("Ann", 100);
    run.settle();
    run.state.recovery->startNewEvent();
    run.sung("Bo", 100);
    run.settle();
    EXPECT_EQ(run.statistics.statisticsTopSingerRows().value(0).toMap()["name"], "Bo");
}

TEST(Snapshots, EarlyCaptureLosesNoFile)
{
    ASSERT_TRUE(writeStatisticsSnapshots(folder().path(), {snapshot("2024-03-01", 7)}));
    const QString thisMonth = QDateTime::currentDateTimeUtc().toString("yyyy-MM");
    put(thisMonth + ".gcf", "GCF damaged");
    put("2024-02.json", month("", "2"));
    Program run;
    run.sung("Ann", 100);
    run.statistics.captureStatisticsSnapshotNow();
    run.settle();
    EXPECT_EQ(storedPlays(), (QList<int>{7, 1}));
    EXPECT_EQ(folder().entryList({"*.damaged-*"}).size(), 2);
}

TEST(Snapshots, ClearedOnesDoNotComeBack)
{
    ASSERT_TRUE(writeStatisticsSnapshots(folder().path(), {snapshot("2024-03-01", 7)}));
    Program run;
    run.state.workQueue->waitForDone(); // the load has read them, and not yet delivered
    run.statistics.clearStatisticsSnapshots();
    run.settle();
    EXPECT_TRUE(run.statistics.statisticsSnapshotRows().isEmpty());

    run.sung("Ann", 100);
    for (int i = 0; i < 10; ++i)
        run.statistics.captureStatisticsSnapshotNow();
    run.statistics.clearStatisticsSnapshots();
    run.statistics.settings.statisticsPersistenceEnabled = false;
    run.settle();
    EXPECT_TRUE(folder().isEmpty());
}

TEST(Snapshots, LoadThatFoundNoRoomIsTriedAgain)
{
    ASSERT_TRUE(writeStatisticsSnapshots(folder().path(), {snapshot("2024-03-01", 7)}));
    Program run;
    run.settle();
    for (int i = 0; i < 100; ++i) // finished jobs leave their lane only when the event loop runs
        run.state.workQueue->submit([] { return QVariantMap(); }, [](const QVariantMap &) {});
    const auto late = std::make_unique<Statistics>(run.state, run.state);
    run.state.made.pop_back();
    late->start();
    late->continueLastNight();
    EXPECT_TRUE(QTest::qWaitFor([&] { return late->statisticsSnapshotRows().size() == 1; }, 20000));
    run.settle();
}

TEST(Snapshots, ManySavesLeaveTheLaneToOthers)
{
    Program run;
    run.sung("Ann", 100);
    run.settle();
    for (int i = 0; i < 40; ++i)
        run.statistics.captureStatisticsSnapshotNow();
    QVariantMap other{{"error", "no answer"}};
    run.state.workQueue->submit([] { return QVariantMap(); }, [&](const QVariantMap &result) { other = result; });
    EXPECT_TRUE(QTest::qWaitFor([&] { return other.isEmpty(); })) << other["error"].toString().toStdString();
    run.settle();
    EXPECT_EQ(storedPlays().size(), 41);
}

TEST(Snapshots, LimitAndPersistenceDecideWhatIsStored)
{
    StatisticsSnapshotList forty;
    for (int i = 0; i < 40; ++i)
        forty.append(snapshot(QDate(2024, 3, 1).addDays(i).toString(Qt::ISODate), i));
    ASSERT_TRUE(writeStatisticsSnapshots(folder().path(), forty));
    {
        Program run;
        run.settle();
        run.statistics.setStatisticsPersistenceEnabled(false);
        run.statistics.setStatisticsSnapshotLimit(10);
        EXPECT_EQ(run.state.property("status"), "Statistics snapshot limit set to 25");
        run.sung("Ann", 100);
        run.settle();
        EXPECT_EQ(storedPlays().size(), 40);
        run.statistics.setStatisticsPersistenceEnabled(true);
        run.statistics.captureStatisticsSnapshotNow();
        run.statistics.settings = {};
    } // and quits before the saves are done
    const QList<int> plays = storedPlays();
    ASSERT_EQ(plays.size(), 25);
    EXPECT_EQ(plays.first(), 16);
    EXPECT_EQ(plays.last(), 1);
}

TEST(Snapshots, CaptureThatCannotBeStoredSaysSo)
{
    ASSERT_TRUE(replaceWholeFile(folder().path(), "in the way"));
    Program run;
    run.sung("Ann", 100);
    run.settle();
    run.statistics.captureStatisticsSnapshotNow();
    run.settle();
    EXPECT_EQ(run.state.property("status"), "Statistics snapshot could not be saved");
    QFile::remove(folder().path());
}
