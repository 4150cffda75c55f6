#include "audience/AudienceTexts.h"

#include "base/Literals.h"
#include "base/TextChoice.h"

#include <QStringList>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString separator = u"  |  "_s;

QString nowSinging(const MarqueeSong &song)
{
    if (!song.path.isEmpty() && song.status == PlaybackStatus::Playing)
        return u"Now singing: %1 - %2"_s.arg(song.singer, song.title);
    if (!song.path.isEmpty() && song.status == PlaybackStatus::Paused)
        return u"Paused: %1 - %2"_s.arg(song.singer, song.title);
    return u"Welcome"_s;
}

} // namespace

QString composeAudienceMarquee(const MarqueeSong &song, const QList<MarqueeRow> &rows, int nextSingerId, int limit)
{
    QStringList upcoming;
    const auto add = [&](const MarqueeRow &row) { upcoming.append(u"%1: %2"_s.arg(row.singer, row.title)); };
    const auto next = std::ranges::find(rows, nextSingerId, &MarqueeRow::singerId);
    if (next != rows.end() && limit > 0)
        add(*next);
    for (auto row = rows.begin(); row != rows.end() && upcoming.size() < limit; ++row) {
        if (row != next)
            add(*row);
    }
    return nowSinging(song) + separator +
           (upcoming.isEmpty() ? u"Up next: add singers to the queue"_s : u"Up next: "_s + upcoming.join(separator));
}

QString audienceStatusText(const QString &title, const QString &singer)
{
    if (title.isEmpty())
        return u"Ready for the next singer"_s;
    return singer.isEmpty() ? title : title + u" - "_s + singer;
}

QString upNextText(const std::optional<QueueEntry> &first)
{
    if (!first)
        return u"No queued songs"_s;
    return u"Up next: %1 - %2"_s.arg(orElse(first->singer.name, u"Singer"_s), orElse(first->song.title, u"Untitled"_s));
}

} // namespace kest::qtquick
