#include "rotation/RotationRules.h"

#include "base/Literals.h"

#include <algorithm>
#include <limits>

namespace kest::qtquick {

int singerRotationInsertIndex(const QList<int> &singerIds, const QHash<int, int> &performances, bool fair)
{
    int fewest = std::numeric_limits<int>::max();
    for (const int id : singerIds)
        fewest = std::min(fewest, performances.value(id));
    QList<int> candidates;
    for (int index = 0; index < singerIds.size(); ++index) {
        if (!fair || performances.value(singerIds[index]) == fewest)
            candidates.append(index);
    }
    return candidates.isEmpty() ? 0 : candidates[(candidates.size() + 1) / 2 - 1] + 1;
}

QString normalizeSingerRotationInsertMode(const QString &mode)
{
    const QString trimmed = mode.trimmed();
    return trimmed == u"fair" || trimmed == u"alwaysLast" ? trimmed : u"half"_s;
}

QString normalizeSingerState(const QString &state)
{
    const QString word = state.trimmed();
    for (const QString &known : {u"Away"_s, u"Skipped"_s}) {
        if (word.compare(known, Qt::CaseInsensitive) == 0)
            return known;
    }
    return u"Ready"_s;
}

bool countsAsSung(double heardMilliseconds, bool brokeOff)
{
    constexpr double aWhile = 60000;
    return brokeOff ? heardMilliseconds >= aWhile : heardMilliseconds > 0;
}

NextPerformanceCandidate chooseNextPerformance(const QList<WalkRow> &rotation, int singerOnStage)
{
    NextPerformanceCandidate result;
    for (const bool stagePass : {false, true}) {
        for (const WalkRow &row : rotation) {
            if ((row.singerId == singerOnStage) != stagePass || row.queuedSongs == 0 || row.state == u"Away")
                continue;
            if (row.state == u"Skipped") {
                result.skippedSingerIds.append(row.singerId);
                continue;
            }
            result.singerId = row.singerId;
            return result;
        }
    }
    return result;
}

QList<int> upcomingSingers(QList<WalkRow> rotation, int singerOnStage, int performances)
{
    const auto toTheEnd = [&rotation](int singerId) {
        const auto row = std::ranges::find(rotation, singerId, &WalkRow::singerId);
        if (row != rotation.end())
            std::rotate(row, row + 1, rotation.end());
    };
    QList<int> singers;
    while (singers.size() < performances) {
        const auto [next, skipped] = chooseNextPerformance(rotation, singerOnStage);
        if (next == 0)
            break;
        singers.append(next);
        toTheEnd(singerOnStage);
        for (const int singerId : skipped) {
            toTheEnd(singerId);
            rotation.last().state = u"Ready"_s;
        }
        --std::ranges::find(rotation, next, &WalkRow::singerId)->queuedSongs;
        singerOnStage = next;
    }
    return singers;
}

QList<qint64> waitsForTurns(const QList<TurnRow> &rotation, int loadedSinger, bool begun, qint64 restOfSong)
{
    QList<qint64> waits(rotation.size(), -1);
    qint64 wait = restOfSong;
    for (const bool loaded : {false, true}) {
        for (int index = 0; index < rotation.size(); ++index) {
            const TurnRow &row = rotation[index];
            if ((row.singerId == loadedSinger) != loaded)
                continue;
            if (loaded && !begun) {
                waits[index] = 0;
            } else if (row.ready) {
                waits[index] = wait;
                wait += row.songLength;
            }
        }
    }
    return waits;
}

} // namespace kest::qtquick
