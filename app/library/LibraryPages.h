#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The library window: pages, filters and what can be done with a song.
class LibraryPages : public Feature
{
public:
    using Feature::Feature;

    QVariantList libraryRows() const { return m_libraryRows; }
    int libraryTotal() const { return m_libraryTotal; }
    int libraryPage() const { return m_libraryPage; }
    int libraryPageCount() const { return m_libraryPageCount; }
    int libraryPageSize() const { return settings.libraryPageSize; }
    void setLibraryPageSize(int value);
    QStringList libraryPageSizeOptions() const { return m_libraryPageSizeOptions; }
    QString libraryRangeText() const { return m_libraryRangeText; }
    bool libraryDialogVisible() const { return m_libraryDialogVisible; }

    void showLibraryDialog();
    void hideLibraryDialog();
    void searchLibraryPage(const QString &query, bool resetPage);
    void goToLibraryPage(int page);
    void queueLibraryResult(int resultIndex, int singerIndex);
    void queueLibraryResults(const QVariantList &resultIndexes, int singerIndex);
    void playLibraryResultNow(int resultIndex, int singerIndex);
    void copyLibraryResultText(int resultIndex);
    void copyLibraryResultPath(int resultIndex);
    void revealLibraryResult(int resultIndex);

    void closeAfterQueueing() { m_libraryDialogVisible = false; }
    /// Songs joined the library outside an index load.
    void libraryGrew();

    /// What stays between nights.
    struct Settings
    {
        int libraryPageSize = 250;
    } settings;

private:
    QVariantList m_libraryRows;
    int m_libraryTotal = 0;
    int m_libraryPage = 0;
    int m_libraryPageCount = 0;
    QStringList m_libraryPageSizeOptions;
    QString m_libraryRangeText;
    bool m_libraryDialogVisible = false;
};

} // namespace kest::qtquick
