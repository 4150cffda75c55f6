#include "reports/StatisticsSummary.h"

#include <QDateTime>
#include <QJsonArray>

#include <gtest/gtest.h>

#include <cmath>

using namespace kest::qtquick;

namespace {

std::string listed(const QJsonValue &top)
{
    QStringList rows;
    for (const QJsonValue row : top.toArray())
        rows.append(QString("%1=%2").arg(row["name"].toString()).arg(row["count"].toInt()));
    return rows.join("|").toStdString();
}

} // namespace

TEST(StatisticsSummary, CountsSingersByKeyAndSongsByLabel)
{
    const QJsonObject summary = buildStatisticsSummary({{" Ann ", "Zed", "Hit", 30},
                                                        {"ANN", "abe", "Tune", NAN},
                                                        {"", "", "Song", 10.5},
                                                        {"\x01", "Unknown", "Song", -1},
                                                        {"Ann", "", "", INFINITY}});
    EXPECT_EQ(listed(summary["topSingers"]), "Ann=3|Unknown=2");
    EXPECT_EQ(summary["topSingers"][0]["singerKey"], "ann");
    EXPECT_EQ(listed(summary["topSongs"]), "Song=2|abe - Tune=1|Unknown=1|Zed - Hit=1");
    EXPECT_EQ(listed(summary["topArtists"]), "Unknown=3|abe=1|Zed=1");
    const std::pair<const char *, double> numbers[] = {{"historyCount", 5},     {"uniqueSingers", 2},
                                                       {"uniqueSongs", 4},      {"uniqueArtists", 2},
                                                       {"firstPlayedAt", 10.5}, {"lastPlayedAt", 30}};
    for (const auto &[key, value] : numbers)
        EXPECT_EQ(summary[key].toDouble(), value) << key;
}

TEST(StatisticsSummary, TopListEndsAfterTen)
{
    HistoryEntryList entries{{"l", "", "", 0}};
    for (const QChar name : QString("lkjihgfedcba"))
        entries.append({name, "", "", 0});
    EXPECT_EQ(listed(buildStatisticsSummary(entries)["topSingers"]), "l=2|a=1|b=1|c=1|d=1|e=1|f=1|g=1|h=1|i=1");
}

TEST(StatisticsSummary, CalendarCoversAYearInWholeWeeks)
{
    const struct
    {
        QDate today;
        int firstInRange;
    } cases[] = {{QDate(2024, 5, 4), 6}, {QDate(2024, 5, 5), 0}}; // a Saturday, a Sunday
    for (const auto &c : cases) {
        HistoryEntryList entries{{"Ann", "", "", 1e300}};
        const auto sung = [&](const char *singer, int daysAgo, int times) {
            const double lastSecond = double(c.today.addDays(-daysAgo).endOfDay().toMSecsSinceEpoch()) / 1000;
            entries += HistoryEntryList(times, {singer, "", "", lastSecond});
        };
        sung("Ann", 365, 1);
        sung("Ann", 364, 5);
        sung("Bo", 363, 6);
        sung("Bo", 0, 10);
        sung("Bo", -1, 1);
        const QJsonObject calendar = buildPerformanceCalendar(entries, "", c.today);
        const QJsonArray days = calendar["days"].toArray();
        ASSERT_EQ(days.size(), 371);
        EXPECT_EQ(calendar["total"], 21);
        EXPECT_EQ(days[c.firstInRange]["date"], calendar["startDate"]);
        EXPECT_EQ(days[c.firstInRange]["level"], 2);
        EXPECT_EQ(days[c.firstInRange + 1]["level"], 3);
        EXPECT_EQ(days[c.firstInRange + 364]["level"], 4);
        EXPECT_EQ(days[c.firstInRange == 0 ? 365 : 5]["inRange"], false);
        EXPECT_EQ(buildPerformanceCalendar(entries, " ANN", c.today)["total"], 5);
    }
}
