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

TEST(LeftSong, CountsAsSungWhenTheSingerHadTheirTurn)
{
    const struct
    {
        const char *name;
        double heardSeconds;
        bool brokeOff, sung;
    } cases[] = {
        {"never heard", 0, false, false},          {"cut by the DJ", 20, false, true},
        {"its file is missing", 0, true, false},   {"the output died early", 20, true, false},
        {"the output died late", 180, true, true},
    };
    for (const auto &c : cases)
        EXPECT_EQ(countsAsSung(c.heardSeconds * 1000, c.brokeOff), c.sung) << c.name;
}

TEST(NextPerformance, UpcomingSingersTakeTurns)
{
    const struct
    {
        const char *name;
        QList<WalkRow> rotation;
        int onStage;
        QList<int> singers;
    } cases[] = {
        {"one round after the other", {{1, 2, "Ready"}, {2, 1, "Ready"}, {3, 2, "Ready"}}, 0, {1, 2, 3, 1, 3}},
        {"the one on stage waits for all others", {{1, 1, "Ready"}, {2, 2, "Ready"}, {3, 1, "Ready"}}, 1, {2, 3, 1, 2}},
        {"skipped once", {{1, 2, "Skipped"}, {2, 2, "Ready"}, {3, 2, "Ready"}}, 0, {2, 3, 1, 2, 3, 1}},
        {"away", {{1, 2, "Away"}, {2, 1, "Ready"}}, 0, {2}},
        {"nobody", {{1, 0, "Ready"}, {2, 1, "Skipped"}}, 1, {}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(upcomingSingers(c.rotation, c.onStage, 6), c.singers) << c.name;
}

TEST(NextPerformance, SingerOnStageComesLastAndSkippedOnesAreNamed)
{
    const QList<WalkRow> rotation{{1, 0, "Ready"}, {2, 1, "Away"}, {3, 1, "Skipped"}, {4, 1, "Ready"}};
    EXPECT_EQ(chooseNextPerformance(rotation, 0).singerId, 4);
    EXPECT_EQ(chooseNextPerformance(rotation, 0).skippedSingerIds, QList<int>{3});
    EXPECT_EQ(chooseNextPerformance({{1, 1, "Ready"}, {2, 1, "Ready"}}, 1).singerId, 2);
    EXPECT_EQ(chooseNextPerformance({{1, 1, "Ready"}, {2, 1, "Away"}}, 1).singerId, 1);
    const auto nobody = chooseNextPerformance({{1, 1, "Skipped"}, {2, 1, "Skipped"}}, 1);
    EXPECT_EQ(nobody.singerId, 0);
    EXPECT_EQ(nobody.skippedSingerIds, (QList<int>{2, 1}));
}

TEST(NextPerformance, WaitsFollowTheTurns)
{
    const QList<TurnRow> rotation{{1, true, 5}, {2, false, 9}, {3, true, 20}, {4, true, 30}};
    const struct
    {
        const char *name;
        int loaded;
        bool begun;
        QList<qint64> waits;
    } cases[] = {
        {"nothing loaded", 0, false, {100, -1, 105, 125}},
        {"loaded", 3, false, {100, -1, 0, 105}},
        {"on stage, and waits for all others", 1, true, {150, -1, 100, 120}},
        {"on stage with the last song", 2, true, {100, -1, 105, 125}},
        {"loaded with the last song", 2, false, {100, 0, 105, 125}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(waitsForTurns(rotation, c.loaded, c.begun, 100), c.waits) << c.name;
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
    } cases[] = {{"  ann   LEE ", true, "Ann Lee"},
                 {"ANN LEE", true, "Ann Lee"},
                 {"  ann   LEE ", false, "ann LEE"},
                 {"mary-jane o'hara", true, "Mary-jane O'hara"},
                 {"DJ Mike", true, "DJ Mike"},
                 {"Karl-Heinz", true, "Karl-Heinz"},
                 {"McCoy", true, "McCoy"},
                 {"ÉLODIE", true, "Élodie"},
                 {"  ", true, ""}};
    for (const auto &c : cases)
        EXPECT_EQ(normalizedNewSingerName(c.typed, c.titleCase), c.name);
}

TEST(SingerNames, HaveTheLettersOfTheDjsLanguage)
{
    const struct
    {
        QLocale::Language language;
        const char *typed, *name;
    } cases[] = {{QLocale::Turkish, "ALİ", "Ali"},
                 {QLocale::Turkish, "ipek IŞIK", "İpek Işık"},
                 {QLocale::Azerbaijani, "ilqar", "İlqar"},
                 {QLocale::German, "ina IRIS", "Ina Iris"},
                 {QLocale::Greek, "άννα ΝΙΚΟΣ", "Άννα Νικος"},
                 {QLocale::Lithuanian, "MARÍA", "María"},
                 {QLocale::Dutch, "ijsbrand", "Ijsbrand"}};
    for (const auto &c : cases) {
        QLocale::setDefault(c.language);
        EXPECT_EQ(normalizedNewSingerName(c.typed, true), c.name);
    }
    QLocale::setDefault(QLocale::system());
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
