#include "base/SingerNames.h"
#include "rotation/DurationText.h"
#include "rotation/RotationRules.h"

#include <gtest/gtest.h>

using namespace kest::qtquick;

TEST(InsertPosition, FollowsTheMiddleCandidate)
{
    const struct
    {
        QList<int> singers;
        QHash<int, int> sung;
        bool fair;
        int index;
    } cases[] = {
        {{}, {}, false, 0},
        {{1}, {}, false, 1},
        {{1, 2}, {}, false, 1},
        {{1, 2, 3, 4}, {}, false, 2},
        {{1, 2, 3, 4}, {{1, 2}, {2, 1}, {3, 1}, {4, 1}}, true, 3},
        {{1, 2, 3, 4}, {{2, 1}, {4, 1}}, true, 1},
        {{1, 2}, {{9, 5}}, true, 1},
    };
    for (const auto &c : cases)
        EXPECT_EQ(singerRotationInsertIndex(c.singers, c.sung, c.fair), c.index) << c.singers.size() << c.fair;
}

TEST(NextPerformance, LiveSingerComesLastAndSkippedOnesAreNamed)
{
    const QList<WalkRow> rotation{{1, false, "Ready"}, {2, true, "Away"}, {3, true, "Skipped"}, {4, true, "Ready"}};
    EXPECT_EQ(chooseNextPerformance(rotation, 0).singerId, 4);
    EXPECT_EQ(chooseNextPerformance(rotation, 0).skippedSingerIds, QList<int>{3});
    EXPECT_EQ(chooseNextPerformance({{1, true, "Ready"}, {2, true, "Ready"}}, 1).singerId, 2);
    EXPECT_EQ(chooseNextPerformance({{1, true, "Ready"}, {2, true, "Away"}}, 1).singerId, 1);
    const auto nobody = chooseNextPerformance({{1, true, "Skipped"}, {2, true, "Skipped"}}, 1);
    EXPECT_EQ(nobody.singerId, 0);
    EXPECT_EQ(nobody.skippedSingerIds, (QList<int>{2, 1}));
}

TEST(SingerNames, MatchWhateverTheSpelling)
{
    EXPECT_EQ(normalizedSingerKey(" Ann\tLee\x0b "), normalizedSingerKey("ANN LEE"));
    EXPECT_EQ(normalizedSingerKey(" \x01 "), "");
    const struct
    {
        const char *typed;
        bool titleCase;
        const char *name;
    } cases[] = {
        {"  ann   LEE ", true, "Ann Lee"}, {"  ann   LEE ", false, "ann LEE"}, {"mary-jane", true, "Mary-jane"}};
    for (const auto &c : cases)
        EXPECT_EQ(normalizedNewSingerName(c.typed, c.titleCase), c.name);
}

TEST(DurationText, RoundsBeforeItSplits)
{
    EXPECT_EQ(shortDuration(59600), "1:00");
    EXPECT_EQ(shortDuration(3725000), "1:02:05");
    EXPECT_EQ(shortDuration(0), "--:--");
    EXPECT_EQ(paddedMinutes(65 * 60000), "65:00");
    EXPECT_EQ(longDuration(3725), "01:02:05");
    EXPECT_EQ(longDuration(-1), "00:00:00");
}
