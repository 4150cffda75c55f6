#include "selftest/playback/MeterEvidence.h"
#include "selftest/playback/RotationOptions.h"

#include <gtest/gtest.h>

using namespace kest::qtquick;

TEST(RotationSelfTest, TimeLimitFollowsWhatWasAskedFor)
{
    const struct
    {
        std::map<QByteArray, QByteArray> variables;
        qint64 timeoutMs;
    } cases[] = {
        {{{"ROTATION_COUNT", "2"}}, 120000},
        {{{"ROTATION_COUNT", "10"}, {"DURATION_SECONDS", "soon"}}, 140000},
        {{{"ROTATION_COUNT", "10"}, {"DURATION_SECONDS", "5"}}, 605000},
        {{{"ROTATION_COUNT", "10"}, {"DURATION_SECONDS", "2000000000"}}, 87000000},
        {{{"ROTATION_COUNT", "5000"}, {"FULL_PERFORMANCE", "1"}, {"FILLER_BETWEEN_SECONDS", "999"}}, 420060000},
    };
    for (const auto &c : cases) {
        for (const auto &[name, value] : c.variables)
            qputenv(("KEST_MEDIA_SMOKE_" + name).constData(), value);
        EXPECT_EQ(readRotationOptions().timeoutMs, c.timeoutMs);
        for (const auto &[name, value] : c.variables)
            qunsetenv(("KEST_MEDIA_SMOKE_" + name).constData());
    }
}

TEST(RotationSelfTest, GoesOnWhereItWasKilled)
{
    const auto after = [](int count) { return QJsonObject{{"completedPerformances", count}, {"fillerStarts", count}}; };
    const struct
    {
        const char *when;
        QJsonObject report;
        SungSongs sung;
        RotationCounts counts;
    } cases[] = {
        {"in the first song", {}, {0, false}, {0, 0}},
        {"in the first break", {}, {0, true}, {1, 1}},
        {"as the second break ended", after(2), {1, true}, {2, 2}},
        {"in the third song", after(2), {2, false}, {2, 2}},
        {"in the third break", after(2), {2, true}, {3, 3}},
        {"with the report lost, and no proof of its breaks", {}, {2, false}, {2, 0}},
        {"in a longer run", after(9), {8, true}, {5, 5}},
    };
    for (const auto &c : cases)
        EXPECT_EQ(resumedCounts(c.report, c.sung, 5), c.counts) << c.when;
}

TEST(MeterEvidence, CountsOnlyTheBarsOwnPixels)
{
    QImage picture(40, 40, QImage::Format_RGB32);
    picture.fill(QColor(100, 150, 200));
    const struct
    {
        const char *what;
        QRectF bar;
        double scale;
        QColor expected;
        int pixels;
    } cases[] = {
        {"without its rim", {0, 0, 10, 10}, 1, {117, 133, 200}, 4 * 8},
        {"on a dense screen", {0, 0, 10, 10}, 2, {100, 150, 200}, 8 * 16},
        {"half outside the window", {35, 34, 10, 10}, 1, {100, 150, 200}, 2 * 5},
        {"covered by something else", {0, 0, 10, 10}, 1, {100, 150, 218}, 0},
    };
    for (const auto &c : cases)
        EXPECT_EQ(countBarPixels(picture, c.bar, c.scale, c.expected), c.pixels) << c.what;
}
