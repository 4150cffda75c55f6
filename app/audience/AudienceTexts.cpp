#include "audience/AudienceTexts.h"

#include <QStringList>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString separator = QStringLiteral("  |  ");

QString nowSinging(const MarqueeSong &song)
{
    if (!song.path.isEmpty() && song.playbackStatus == u"playing")
        return QStringLiteral("Now singing: %1 - %2").arg(song.singer, song.title);
    if (!song.path.isEmpty() && song.playbackStatus == u"paused")
        return QStringLiteral("Paused: %1 - %2").arg(song.singer, song.title);
    return QStringLiteral("Welcome");
}

QString textOr(const QVariant &value, const QString &fallback)
{
    const QString text = value.toString();
    return text.isEmpty() ? fallback : text;
}

} // namespace

QString composeAudienceMarquee(const MarqueeSong &song, const QList<MarqueeRow> &rows, int nextSingerId, int limit)
{
    QStringList upcoming;
    const auto add = [&](const MarqueeRow &row) {
        upcoming.append(QStringLiteral("%1: %2").arg(row.singer, row.title));
    };
    const auto next = std::find_if(rows.begin(), rows.end(),
                                   [nextSingerId](const MarqueeRow &row) { return row.singerId == nextSingerId; });
    if (next != rows.end() && limit > 0)
        add(*next);
    for (auto row = rows.begin(); row != rows.end() && upcoming.size() < limit; ++row) {
        if (row != next)
            add(*row);
    }
    return nowSinging(song) + separator +
           (upcoming.isEmpty() ? QStringLiteral("Up next: add singers to the queue")
                               : QStringLiteral("Up next: ") + upcoming.join(separator));
}

QString audienceStatusText(const QString &title, const QString &singer)
{
    if (title.isEmpty())
        return QStringLiteral("Ready for the next singer");
    return singer.isEmpty() ? title : title + QStringLiteral(" - ") + singer;
}

QString upNextText(const QVariantList &queueRows)
{
    if (queueRows.isEmpty())
        return QStringLiteral("No queued songs");
    const QVariantMap first = queueRows.first().toMap();
    return QStringLiteral("Up next: %1 - %2")
        .arg(textOr(first.value(QStringLiteral("singer")), QStringLiteral("Singer")),
             textOr(first.value(QStringLiteral("title")), QStringLiteral("Untitled")));
}

} // namespace kest::qtquick
