#pragma once
#include "base/Literals.h"
#include "kest_settings_rules.h"

#include <QDateTime>
#include <QList>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// An announcement of the venue: when it may show, how, and for how long.
struct AdCard
{
    bool enabled = true;
    QString title;
    QString placement = u"fullscreen"_s; ///< Or "overlay", "marquee".
    QString mediaType = u"text"_s;       ///< Or "image", "video".
    QString startTime;                   ///< "HH:mm" or "HH:mm:ss"; a window may run over midnight.
    QString endTime;
    QList<int> daysOfWeek; ///< 1 is Monday; none means every day. A night belongs to the day on which it began.
    QString text;
    QString mediaPath;
    int durationSeconds = 0; ///< 0 takes the duration of all cards.

    bool operator==(const AdCard &) const = default;
};

/// Cards as the editor and the settings hand them over. Values that cannot be are replaced, what is no card is skipped,
/// and the list ends at 128.
AdCard parseScheduledAdCard(const QVariantMap &map);
QList<AdCard> parseScheduledAdCards(const QVariantList &list);
QVariantMap scheduledAdCardMap(const AdCard &card);
QVariantList scheduledAdCardsVariantList(const QList<AdCard> &cards);
QByteArray scheduledAdsJsonBytes(const QList<AdCard> &cards, bool indented);

using core::clampScheduledAdDurationSeconds;
using core::clampScheduledAdIntervalSeconds;

struct AdSchedule
{
    QList<AdCard> cards;
    int intervalSeconds = 120; ///< Time is cut into slots of this length; the cards that are due take turns.
    int durationSeconds = 20;
};

bool isScheduledAdCardDue(const AdCard &card, const QDateTime &moment);
struct ActiveAd
{
    bool active = false;
    AdCard card;

    bool operator==(const ActiveAd &) const = default;
};
/// The card on screen at a moment. While a song plays, none is.
ActiveAd selectActiveScheduledAd(const AdSchedule &schedule, bool suppressed, const QDateTime &moment);
/// The next showings within a day, six at most: "title", "time", "timestamp" and "when".
QVariantList upcomingScheduledAdSlots(const AdSchedule &schedule, const QDateTime &moment);

} // namespace kest::qtquick
