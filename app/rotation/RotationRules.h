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

/// Whether a song that Next leaves counts as sung. Otherwise it was not its singer's fault, and the song comes again:
/// nothing was heard of it, or it broke off by itself before it had been heard for a while.
bool countsAsSung(double heardMilliseconds, bool brokeOff);

struct WalkRow
{
    int singerId = 0;
    int queuedSongs = 0;
    QString state;
};

/// Who sings next: the first singer with a song who is neither away nor skipped; the one on stage only when nobody else
/// can.
struct NextPerformanceCandidate
{
    int singerId = 0;
    QList<int> skippedSingerIds; ///< Skipped singers that were passed over, in the order of the walk.
};
NextPerformanceCandidate chooseNextPerformance(const QList<WalkRow> &rotation, int singerOnStage);
/// Who sings the next performances, when nothing changes until then. Those who have sung go to the end.
QList<int> upcomingSingers(QList<WalkRow> rotation, int singerOnStage, int performances);

struct TurnRow
{
    int singerId = 0;
    bool ready = false;
    qint64 songLength = 0; ///< Of the first queued song, in milliseconds; 0 while it is unknown.
};
/// The milliseconds until each singer's turn, or -1 without one. The singer of the loaded song is called now until it
/// has begun, and after everybody else then.
QList<qint64> waitsForTurns(const QList<TurnRow> &rotation, int loadedSinger, bool begun, qint64 restOfSong);

} // namespace kest::qtquick
