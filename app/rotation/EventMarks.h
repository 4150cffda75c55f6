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
    /// For whom the DJ has last added a song from a phone or set its PIN, by the key of its login. The phone keeps that
    /// name when the DJ renames the singer, and another may get it.
    QMap<QString, int> loginSingers;
};

} // namespace kest::qtquick
