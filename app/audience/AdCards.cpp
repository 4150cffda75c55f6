#include "audience/AdCards.h"

#include "base/Literals.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QLocale>
#include <QTimeZone>
#include <QUrl>

#include <algorithm>
#include <vector>

namespace kest::qtquick {

namespace {

constexpr qsizetype maximumCards = 128;
constexpr qsizetype maximumUpcoming = 6;
constexpr qint64 dayMilliseconds = 86'400'000;

QString shortText(const QVariantMap &map, const QString &key, qsizetype length)
{
    return map.value(key).toString().left(length).trimmed();
}

QTime timeOfDay(const QString &text)
{
    const QTime exact = QTime::fromString(text, u"HH:mm:ss"_s);
    return exact.isValid() ? exact : QTime::fromString(text, u"HH:mm"_s);
}

/// A card with its times read, so that a day of slots costs no text work.
struct AdWindow
{
    const AdCard *card;
    QTime start, end;

    explicit AdWindow(const AdCard &from) : card(&from), start(timeOfDay(from.startTime)), end(timeOfDay(from.endTime))
    {}

    bool canOpen() const
    {
        const bool needsMedia = card->mediaType != u"text";
        const bool hasContent = !card->mediaPath.isEmpty() || (!needsMedia && !card->text.isEmpty());
        return card->enabled && hasContent && start.isValid() && end.isValid() && start != end;
    }
    bool isOpen(QDate date, QTime time) const
    {
        const bool overMidnight = start > end;
        if (overMidnight ? time < start && time >= end : time < start || time >= end)
            return false;
        const QDate opened = overMidnight && time < end ? date.addDays(-1) : date;
        return card->daysOfWeek.isEmpty() || card->daysOfWeek.contains(opened.dayOfWeek());
    }
};

std::vector<AdWindow> adWindows(const QList<AdCard> &cards)
{
    std::vector<AdWindow> windows;
    for (const AdCard &card : cards) {
        if (const AdWindow window(card); window.canOpen())
            windows.push_back(window);
    }
    return windows;
}

int secondsOnScreen(const AdCard &card, const AdSchedule &schedule)
{
    return card.durationSeconds > 0 ? card.durationSeconds : schedule.durationSeconds;
}

/// Slots are counted from 1970, so the turns go on however often this is asked.
const AdCard *cardOnScreen(const std::vector<AdWindow> &windows, const AdSchedule &schedule, const QDateTime &moment)
{
    const QDate date = moment.date();
    const QTime time = moment.time();
    std::vector<const AdCard *> due;
    for (const AdWindow &window : windows) {
        if (window.isOpen(date, time))
            due.push_back(window.card);
    }
    if (due.empty())
        return nullptr;
    const qint64 slot = std::max<qint64>(qint64(schedule.intervalSeconds) * 1000, 1);
    const qint64 now = std::max<qint64>(moment.toMSecsSinceEpoch(), 0);
    const AdCard *card = due[std::size_t(now / slot) % due.size()];
    const qint64 visible = std::max<qint64>(qint64(secondsOnScreen(*card, schedule)) * 1000, 1);
    return now % slot < visible ? card : nullptr;
}

} // namespace

AdCard parseScheduledAdCard(const QVariantMap &map)
{
    AdCard card;
    card.enabled = map.value(u"enabled"_s, true).toBool();
    card.title = shortText(map, u"title"_s, 120);
    card.placement =
        QString::fromStdString(core::normalizeAdPlacement(map.value(u"placement"_s).toString().toStdString()));
    card.mediaType =
        QString::fromStdString(core::normalizeAdMediaType(map.value(u"mediaType"_s).toString().toStdString()));
    card.startTime = map.value(u"startTime"_s).toString().trimmed().left(8);
    card.endTime = map.value(u"endTime"_s).toString().trimmed().left(8);
    const int duration = map.value(u"durationSeconds"_s).toInt();
    card.durationSeconds = duration == 0 ? 0 : clampScheduledAdDurationSeconds(duration);
    card.text = shortText(map, u"text"_s, 512);
    card.mediaPath = shortText(map, u"mediaPath"_s, 8192);
    if (const QUrl url(card.mediaPath); url.isLocalFile())
        card.mediaPath = url.toLocalFile();
    const QVariantList days = map.value(u"daysOfWeek"_s).toList();
    for (int day = 1; day <= 7; ++day) {
        if (std::any_of(days.begin(), days.end(), [day](const QVariant &listed) { return listed.toInt() == day; }))
            card.daysOfWeek.append(day);
    }
    if (card.mediaPath.isEmpty())
        card.mediaType = u"text"_s;
    return card;
}

QList<AdCard> parseScheduledAdCards(const QVariantList &list)
{
    QList<AdCard> cards;
    for (const QVariant &element : list) {
        if (cards.size() >= maximumCards)
            break;
        if (element.canConvert<QVariantMap>())
            cards.append(parseScheduledAdCard(element.toMap()));
    }
    return cards;
}

QVariantMap scheduledAdCardMap(const AdCard &card)
{
    QVariantList days;
    for (const int day : card.daysOfWeek)
        days.append(day);
    return {{u"enabled"_s, card.enabled},
            {u"title"_s, card.title},
            {u"placement"_s, card.placement},
            {u"mediaType"_s, card.mediaType},
            {u"startTime"_s, card.startTime},
            {u"endTime"_s, card.endTime},
            {u"durationSeconds"_s, card.durationSeconds},
            {u"daysOfWeek"_s, days},
            {u"text"_s, card.text},
            {u"mediaPath"_s, card.mediaPath}};
}

QVariantList scheduledAdCardsVariantList(const QList<AdCard> &cards)
{
    QVariantList list;
    for (const AdCard &card : cards)
        list.append(scheduledAdCardMap(card));
    return list;
}

QByteArray scheduledAdsJsonBytes(const QList<AdCard> &cards, bool indented)
{
    return QJsonDocument(QJsonArray::fromVariantList(scheduledAdCardsVariantList(cards)))
        .toJson(indented ? QJsonDocument::Indented : QJsonDocument::Compact);
}

bool isScheduledAdCardDue(const AdCard &card, const QDateTime &moment)
{
    const AdWindow window(card);
    return window.canOpen() && window.isOpen(moment.date(), moment.time());
}

ActiveAd selectActiveScheduledAd(const AdSchedule &schedule, bool suppressed, const QDateTime &moment)
{
    const AdCard *card = suppressed ? nullptr : cardOnScreen(adWindows(schedule.cards), schedule, moment);
    return card ? ActiveAd{true, *card} : ActiveAd();
}

QVariantList upcomingScheduledAdSlots(const AdSchedule &schedule, const QDateTime &moment)
{
    const std::vector<AdWindow> windows = adWindows(schedule.cards);
    const int interval = clampScheduledAdIntervalSeconds(schedule.intervalSeconds);
    const qint64 slot = qint64(interval) * 1000, now = moment.toMSecsSinceEpoch();
    const QTimeZone zone = moment.timeZone();
    const QLocale english = QLocale::c();
    QVariantList rows;
    if (windows.empty())
        return rows;
    for (qint64 start = (now + slot - 1) / slot * slot; start < now + dayMilliseconds; start += slot) {
        const QDateTime begins = QDateTime::fromMSecsSinceEpoch(start, zone);
        const AdCard *card = cardOnScreen(windows, schedule, begins);
        if (!card)
            continue;
        const QDateTime ends = begins.addSecs(std::min(secondsOnScreen(*card, schedule), interval));
        rows.append(QVariantMap{{u"title"_s, card->title},
                                {u"time"_s, begins.toString(u"HH:mm"_s)},
                                {u"timestamp"_s, start},
                                {u"when"_s, english.toString(begins, u"ddd, MMM d · HH:mm:ss"_s) + u" – "_s +
                                                ends.toString(u"HH:mm:ss"_s)}});
        if (rows.size() == maximumUpcoming)
            break;
    }
    return rows;
}

} // namespace kest::qtquick
