#include "reports/Statistics.h"

namespace kest::qtquick {

void Statistics::setStatisticsPersistenceEnabled(bool value)
{
    change(settings.statisticsPersistenceEnabled, value, &OperatorSignals::changed);
}

void Statistics::setStatisticsSaveSingers(bool value)
{
    change(settings.statisticsSaveSingers, value, &OperatorSignals::changed);
}

void Statistics::setStatisticsSaveSongs(bool value)
{
    change(settings.statisticsSaveSongs, value, &OperatorSignals::changed);
}

void Statistics::setStatisticsSaveArtists(bool value)
{
    change(settings.statisticsSaveArtists, value, &OperatorSignals::changed);
}

void Statistics::setStatisticsSnapshotLimit(int value)
{
    change(settings.statisticsSnapshotLimit, value, &OperatorSignals::changed);
}

void Statistics::showStatisticsDialog() {}

void Statistics::hideStatisticsDialog() {}

void Statistics::captureStatisticsSnapshotNow() {}

void Statistics::clearStatisticsSnapshots() {}

void Statistics::exportStatisticsText(const QString &) {}

void Statistics::exportStatisticsCsv(const QString &) {}

void Statistics::exportStatisticsPdf(const QString &, bool, bool) {}

void Statistics::recordStatisticsSnapshotIfChanged() {}

void Statistics::rebuildStatisticsRows() {}

} // namespace kest::qtquick
