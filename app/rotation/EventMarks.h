#pragma once
#include <QMap>
#include <QString>

namespace kest::qtquick {

/// What the operator's side notes about singers and queued songs, by their ids. Times are milliseconds since 1970.
/// Copies share their contents, so a step of the timeline costs little.
struct EventMarks
{
    QMap<int, QString> singerStates;
    QMap<int, qint64> singerEnteredAt;
    /// Written by the refresh after an edit, and kept when a song leaves the queue, for it may come back.
    QMap<int, qint64> queueEntryQueuedAt;
    /// Whose a phone's login is, by its key, once the DJ has renamed that singer.
    QMap<QString, int> loginSingers;
};

} // namespace kest::qtquick
