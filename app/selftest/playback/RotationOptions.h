#pragma once
#include <QJsonObject>

namespace kest::qtquick {

/// What the KEST_MEDIA_SMOKE_* variables ask of a rotation, within bounds.
struct RotationOptions
{
    int rotationCount = 2;
    int syncStressRounds = 1;
    int expectedSingerCount = 1;
    qint64 fillerBetweenMs = 0;
    qint64 targetDurationMs = 0; ///< 0 for none.
    qint64 stallMs = 0;
    qint64 timeoutMs = 0;
    bool fullPerformance = false;
    bool adjustmentStress = false;
    bool resumeExisting = false;
};

bool asksForRotation();
RotationOptions readRotationOptions();
int syncStressRounds();

struct RotationCounts
{
    int performances = 0;
    int breaks = 0;

    bool operator==(const RotationCounts &) const = default;
};

/// What a restored event says was sung.
struct SungSongs
{
    int inHistory = 0;
    bool loadedIsCompleted = false; ///< It reaches the history only with the next song.

    int count() const { return inHistory + loadedIsCompleted; }
};

/// Where a resumed rotation goes on. The earlier report is empty when there is none. A completed song that is still
/// loaded counts with its break, in which the run was cut short.
RotationCounts resumedCounts(const QJsonObject &earlierReport, SungSongs sung, int rotationCount);

} // namespace kest::qtquick
