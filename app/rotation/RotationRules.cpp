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

NextPerformanceCandidate chooseNextPerformance(const QList<WalkRow> &rotation, int liveSingerId)
{
    NextPerformanceCandidate result;
    for (const bool livePass : {false, true}) {
        for (const WalkRow &row : rotation) {
            if ((row.singerId == liveSingerId) != livePass || !row.hasQueuedSong || row.state == u"Away")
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

} // namespace kest::qtquick
