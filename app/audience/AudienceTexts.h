#pragma once
#include "base/EventReader.h"

#include <QList>
#include <QString>

namespace kest::qtquick {

/// The lines the room reads about the running event.

struct MarqueeSong
{
    PlaybackStatus status = PlaybackStatus::Stopped;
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

/// Who sings and who comes next: the next singer's first song, then the other rows in their order, limit entries at
/// most.
QString composeAudienceMarquee(const MarqueeSong &song, const QList<MarqueeRow> &rows, int nextSingerId, int limit);
QString audienceStatusText(const QString &title, const QString &singer);
QString upNextText(const std::optional<QueueEntry> &first);

} // namespace kest::qtquick
