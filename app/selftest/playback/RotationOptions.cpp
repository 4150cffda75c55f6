#include "selftest/playback/RotationOptions.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

/// What is no number counts as the least.
int boundedVariable(const char *name, int least, int most)
{
    return std::clamp(qEnvironmentVariableIntValue(name), least, most);
}

qint64 timeLimit(const RotationOptions &options)
{
    const qint64 performance = (options.fullPerformance ? 300000 : 8000) + options.fillerBetweenMs;
    const qint64 limit =
        options.targetDurationMs > 0 ? options.targetDurationMs + 600000 : options.rotationCount * performance + 60000;
    return std::max<qint64>(limit, 120000);
}

} // namespace

bool asksForRotation()
{
    return qEnvironmentVariableIntValue("KEST_MEDIA_SMOKE_ROTATION_COUNT") >= 2;
}

int syncStressRounds()
{
    return boundedVariable("KEST_MEDIA_SMOKE_SYNC_STRESS_ROUNDS", 1, 20);
}

RotationOptions readRotationOptions()
{
    RotationOptions options{
        .rotationCount = boundedVariable("KEST_MEDIA_SMOKE_ROTATION_COUNT", 2, 1000),
        .syncStressRounds = syncStressRounds(),
        .expectedSingerCount = boundedVariable("KEST_MEDIA_SMOKE_SINGER_COUNT", 1, 100),
        .fillerBetweenMs = 1000LL * boundedVariable("KEST_MEDIA_SMOKE_FILLER_BETWEEN_SECONDS", 0, 120),
        .targetDurationMs = 1000LL * boundedVariable("KEST_MEDIA_SMOKE_DURATION_SECONDS", 0, 86400),
        .stallMs = 1000LL * boundedVariable("KEST_MEDIA_SMOKE_STALL_SECONDS", 60, 1800),
        .fullPerformance = qEnvironmentVariableIsSet("KEST_MEDIA_SMOKE_FULL_PERFORMANCE"),
        .adjustmentStress = qEnvironmentVariableIsSet("KEST_MEDIA_SMOKE_ADJUSTMENT_STRESS"),
        .resumeExisting = qEnvironmentVariableIsSet("KEST_MEDIA_SMOKE_RESUME_EXISTING"),
    };
    options.timeoutMs = timeLimit(options);
    return options;
}

RotationCounts resumedCounts(const QJsonObject &earlierReport, SungSongs sung, int rotationCount)
{
    const int atLeast = std::min(sung.count(), rotationCount);
    if (earlierReport.isEmpty())
        return {atLeast, sung.loadedIsCompleted};
    const int performances = std::clamp(earlierReport[u"completedPerformances"].toInt(), atLeast, rotationCount);
    return {performances, std::clamp(earlierReport[u"fillerStarts"].toInt(performances), atLeast, rotationCount)};
}

} // namespace kest::qtquick
