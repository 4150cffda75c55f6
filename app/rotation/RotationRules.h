#pragma once
#include <QHash>
#include <QList>
#include <QString>

namespace kest::qtquick {

/// Where a new singer joins a rotation of the given singers: right after the middle one of the candidates. Fair
/// placement takes only those as candidates who have sung least often.
int singerRotationInsertIndex(const QList<int> &singerIds, const QHash<int, int> &performances, bool fair);

QString normalizeSingerRotationInsertMode(const QString &mode);
QString normalizeSingerState(const QString &state);

struct WalkRow
{
    int singerId = 0;
    bool hasQueuedSong = false;
    QString state;
};

/// Who sings next: the first singer with a song who is neither away nor skipped; the live one only when nobody else
/// can.
struct NextPerformanceCandidate
{
    int singerId = 0;
    QList<int> skippedSingerIds; ///< Skipped singers that were passed over, in the order of the walk.
};
NextPerformanceCandidate chooseNextPerformance(const QList<WalkRow> &rotation, int liveSingerId);

} // namespace kest::qtquick
