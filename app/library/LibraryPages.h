#pragma once
#include "base/Feature.h"
#include "library/LibraryPagingState.h"
#include "library/RowListModel.h"

#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The library window: pages, filters and what can be done with a song.
class LibraryPages : public Feature
{
public:
    using Feature::Feature;

    QVariantList libraryRows() const { return m_paging.rows(); }
    QObject *rowModel() { return &m_rowModel; }
    /// Changes with the query, a filter or the page, but not when the same page is read again.
    int listingNumber() const { return m_paging.listingNumber(); }
    QString libraryQuery() const { return m_paging.query(); }
    int libraryTotal() const { return m_paging.total(); }
    int libraryPage() const { return m_paging.page(); }
    int libraryPageCount() const { return m_paging.pageCount(); }
    int libraryPageSize() const { return m_paging.pageSize(); }
    void setLibraryPageSize(int value);
    QStringList libraryPageSizeOptions() const { return LibraryPagingState::pageSizeOptions(); }
    QString libraryRangeText() const { return m_paging.rangeText(); }
    bool libraryDialogVisible() const { return m_libraryDialogVisible; }

    void showLibraryDialog();
    void hideLibraryDialog();
    void searchLibraryPage(const QString &query, bool resetPage);
    void goToLibraryPage(int page);
    void loadLibraryPage();

    // What can be done with rows of the page
    void queueLibraryResult(int resultIndex, int singerIndex);
    void queueLibraryResults(const QVariantList &resultIndexes, int singerIndex);
    void playLibraryResultNow(int resultIndex, int singerIndex);
    void copyLibraryResultText(int resultIndex);
    void copyLibraryResultPath(int resultIndex);
    void revealLibraryResult(int resultIndex);

    void closeAfterQueueing() { m_libraryDialogVisible = false; }
    /// Songs joined the library outside an index load.
    void libraryGrew();
    /// Reads the page again without telling the window.
    void refresh();

    /// The library in one word, for the bar of tonight's readiness.
    QString libraryStatusBadge() const;

private:
    void request(const QList<int> &songIds, int singerIndex, bool playNow);
    SongRow songAt(int row) const { return m_paging.songs().value(row); }

    LibraryPagingState m_paging;
    RowListModel m_rowModel;
    bool m_libraryDialogVisible = false;
};

} // namespace kest::qtquick
