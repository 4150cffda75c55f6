#pragma once
#include "reports/ExportingFeature.h"

#include <QHash>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The songs sung tonight, newest first, and how one of them is sung again.
class HistoryPanel : public ExportingFeature
{
public:
    using ExportingFeature::ExportingFeature;

    bool historyDialogVisible() const { return m_historyDialogVisible; }
    void showHistoryDialog();
    void hideHistoryDialog();

    /// What was sung tonight, oldest first: the event's history, and the song that has ended, which the history gets
    /// only with the next one. Whatever looks back on the night reads here.
    int performanceCount() const;
    std::optional<HistoryEntry> performanceAt(int index) const;

    QStringList history() const { return m_history; }
    QVariantList historyRows() const { return m_historyRows; }

    // By the row's number
    void replayHistoryEntry(int historyIndex, int singerIndex);
    void reAddHistoryEntry(int historyIndex, int singerIndex);
    void revealHistoryEntry(int historyIndex);

    void exportHistoryText(const QString &path);
    void exportHistoryCsv(const QString &path);
    void exportHistoryPdf(const QString &path, bool twoColumns, bool landscape);

    /// Answers how many songs were sung, also those beyond the rows. Rows that would be the same stay.
    int rebuildHistoryRows();
    /// The newest performance is not the one of the first row, or not as it stands there.
    bool rowsAreBehind() const;
    int historyRowsRevision() const { return m_historyRowsRevision; }
    /// So many rows at the end are the first ones of the revision before: a sung song only pushes them down.
    int historyRowsKept() const { return m_historyRowsKept; }
    /// By singer id, over the published rows.
    const QHash<int, int> &performancesPerSinger() const { return m_performancesPerSinger; }
    const QHash<int, double> &lastPerformances() const { return m_lastPerformances; }

private:
    std::optional<HistoryEntry> entryOfRow(int row) const;
    /// Those of the rows; without a history it says so and answers nothing.
    std::optional<QList<HistoryEntry>> entriesToExport();
    size_t fingerprintOf(int performance, size_t seed) const;
    void countPerformances();

    bool m_historyDialogVisible = false;
    QStringList m_history;
    QVariantList m_historyRows;
    QList<int> m_publishedHistoryOrder;
    QHash<int, int> m_performancesPerSinger;
    QHash<int, double> m_lastPerformances; ///< Seconds since 1970.
    int m_historyRowsRevision = 0;
    int m_historyRowsKept = 0;
    QList<size_t> m_fingerprints; ///< One a row.
};

} // namespace kest::qtquick
