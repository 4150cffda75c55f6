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

/// Who sings, and who comes next.
QString composeAudienceMarquee(const MarqueeSong &song, const QList<QueueEntry> &comingUp);
QString audienceStatusText(const QString &title, const QString &singer);
QString upNextText(const std::optional<QueueEntry> &first);

} // namespace kest::qtquick
