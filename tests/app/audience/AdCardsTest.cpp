#include "audience/AdCards.h"

#include <QTimeZone>

#include <gtest/gtest.h>

using namespace kest::qtquick;

namespace {

AdCard card(const char *title, const char *from, const char *to, const QList<int> &days = {})
{
    AdCard card;
    card.title = card.text = title;
    card.startTime = from;
    card.endTime = to;
    card.daysOfWeek = days;
    return card;
}

QDateTime utc(const char *text)
{
    return QDateTime(QDate::fromString(QString(text).left(10), Qt::ISODate),
                     QTime::fromString(QString(text).mid(11), Qt::ISODate), QTimeZone::UTC);
}

} // namespace

// 2026-10-09 is a Friday.
TEST(AdCards, WindowsOpenByDayAndOverMidnight)
{
    const AdCard night = card("Late", "22:00", "02:00", {5});
    AdCard off = card("Off", "00:00", "23:59"), blank = off, picture = off;
    off.enabled = false;
    blank.text.clear();
    picture.mediaType = "image";
    const struct
    {
        AdCard card;
        const char *moment;
        bool due;
    } cases[] = {
        {night, "2026-10-09 23:30:00", true},
        {night, "2026-10-10 01:30:00", true},
        {night, "2026-10-09 01:30:00", false},
        {night, "2026-10-10 23:30:00", false},
        {night, "2026-10-10 02:00:00", false},
        {card("Same", "18:00", "18:00"), "2026-10-09 18:00:00", false},
        {card("Mixed", "18:00:30", "19:00"), "2026-10-09 18:00:29", false},
        {card("Mixed", "18:00:30", "19:00"), "2026-10-09 18:00:30", true},
        {card("Typo", "6 pm", "19:00"), "2026-10-09 18:30:00", false},
        {off, "2026-10-09 12:00:00", false},
        {blank, "2026-10-09 12:00:00", false},
        {picture, "2026-10-09 12:00:00", false},
    };
    for (const auto &c : cases)
        EXPECT_EQ(isScheduledAdCardDue(c.card, utc(c.moment)), c.due) << c.card.title.toStdString() << c.moment;
}

TEST(AdCards, TakeTurnsBySlot)
{
    const AdSchedule schedule{{card("A", "00:00", "23:59"), card("B", "00:00", "23:59")}, 120, 20};
    const struct
    {
        const char *moment, *title;
    } cases[] = {
        {"2026-10-09 12:00:00", "A"}, {"2026-10-09 12:00:19", "A"}, {"2026-10-09 12:00:20", ""},
        {"2026-10-09 12:02:00", "B"}, {"2026-10-09 12:04:00", "A"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(selectActiveScheduledAd(schedule, false, utc(c.moment)).card.title, c.title) << c.moment;
    EXPECT_FALSE(selectActiveScheduledAd(schedule, true, utc("2026-10-09 12:00:00")).active);
}

TEST(AdCards, OutlookNamesTheNextShowings)
{
    AdSchedule schedule{{card("Beer", "13:30", "16:00")}, 3600, 20};
    schedule.cards[0].durationSeconds = 600;
    const QVariantList rows = upcomingScheduledAdSlots(schedule, utc("2026-10-09 12:00:30"));
    ASSERT_EQ(rows.size(), 2);
    EXPECT_EQ(rows[0].toMap(), (QVariantMap{{"title", "Beer"},
                                            {"time", "14:00"},
                                            {"timestamp", utc("2026-10-09 14:00:00").toMSecsSinceEpoch()},
                                            {"when", "Fri, Oct 9 · 14:00:00 – 14:10:00"}}));
}

TEST(AdCards, ImpossibleValuesAreReplaced)
{
    const AdCard read = parseScheduledAdCard({{"title", QString(" ") + QString(200, 'x')},
                                              {"placement", " OVERLAY "},
                                              {"mediaType", "image"},
                                              {"mediaPath", "file:///ads/beer%20one.png"},
                                              {"durationSeconds", 2},
                                              {"daysOfWeek", QVariantList{7, 0, 3, 3, 8}}});
    EXPECT_EQ(read.title.size(), 119);
    EXPECT_EQ(read.placement, "overlay");
    EXPECT_EQ(read.mediaPath, "/ads/beer one.png");
    EXPECT_EQ(read.durationSeconds, 5);
    EXPECT_EQ(read.daysOfWeek, (QList<int>{3, 7}));
    EXPECT_EQ(parseScheduledAdCard(scheduledAdCardMap(read)), read);
    EXPECT_EQ(parseScheduledAdCard({{"mediaType", "video"}}).mediaType, "text");
    EXPECT_EQ(parseScheduledAdCards(QVariantList(200, QVariantMap())).size(), 128);
    EXPECT_EQ(parseScheduledAdCards({5, "x", QVariantMap()}).size(), 1);
}
