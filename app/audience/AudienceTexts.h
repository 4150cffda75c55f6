#pragma once
#include <QList>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The lines the room reads about the running event.

struct MarqueeSong
{
    QString playbackStatus;
    QString path; ///< Empty when no song is loaded.
    QString singer;
    QString title;
};

/// One queued song.
struct MarqueeRow
{
    int singerId = 0;
    QString singer;
    QString title;
};

/// Who sings and who comes next: the next singer's first song, then the queues as they stand, limit entries at most.
QString composeAudienceMarquee(const MarqueeSong &song, const QList<MarqueeRow> &rows, int nextSingerId, int limit);
QString audienceStatusText(const QString &title, const QString &singer);
/// From the published queue.
QString upNextText(const QVariantList &queueRows);

} // namespace kest::qtquick
