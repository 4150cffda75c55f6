#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The songs sung tonight.
class HistoryPanel : public Feature
{
public:
    using Feature::Feature;

    bool historyDialogVisible() const { return m_historyDialogVisible; }
    QStringList history() const { return m_history; }
    QVariantList historyRows() const { return m_historyRows; }

    void replayHistoryEntry(int historyIndex, int singerIndex);
    void reAddHistoryEntry(int historyIndex, int singerIndex);
    void revealHistoryEntry(int historyIndex);
    void showHistoryDialog();
    void hideHistoryDialog();
    void exportHistoryText(const QString &path);
    void exportHistoryCsv(const QString &path);
    void exportHistoryPdf(const QString &path, bool twoColumns, bool landscape);

    /// Answers how many songs were sung, also those beyond the rows.
    int rebuildHistoryRows();

private:
    bool m_historyDialogVisible = false;
    QStringList m_history;
    QVariantList m_historyRows;
};

} // namespace kest::qtquick
