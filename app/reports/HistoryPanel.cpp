#include "reports/HistoryPanel.h"

namespace kest::qtquick {

void HistoryPanel::replayHistoryEntry(int, int) {}

void HistoryPanel::reAddHistoryEntry(int, int) {}

void HistoryPanel::revealHistoryEntry(int) {}

void HistoryPanel::showHistoryDialog() {}

void HistoryPanel::hideHistoryDialog() {}

void HistoryPanel::exportHistoryText(const QString &) {}

void HistoryPanel::exportHistoryCsv(const QString &) {}

void HistoryPanel::exportHistoryPdf(const QString &, bool, bool) {}

int HistoryPanel::rebuildHistoryRows()
{
    return 0;
}

} // namespace kest::qtquick
