#pragma once
#include "library/SongRows.h"

#include "kest_core.h"

#include <QStringList>

#include <functional>

namespace kest::qtquick {

struct LibraryPageOutcome
{
    bool ok = false;
    QString status;
    QString error;
    int rows = 0;
    int page = 1;
    double elapsedMilliseconds = 0;
};

int pageCountFor(int total, int pageSize);
/// "501-750 of 1234"
QString formatLibraryRange(int total, int page, int pageSize, int rows);

/// The page of the library that its window shows, and the query and size it was made with.
class LibraryPagingState
{
public:
    /// What the library window says about a song's files.
    using RowStatus = std::function<QString(int songId, const QString &cdgPath)>;

    static constexpr int defaultPageSize = 250;
    static QStringList pageSizeOptions();

    void setQuery(const QString &text, bool resetPage);
    int goToPage(int requested);
    /// A size that is not offered counts as the default. False when it is the present one.
    bool choosePageSize(int value);

    LibraryPageOutcome loadPage(kest_core *core, const SongSearchFilters &filters, const RowStatus &rowStatus);

    const QString &query() const { return m_query; }
    const QVariantList &rows() const { return m_rows; }
    const QList<SongRow> &songs() const { return m_songs; }
    int listingNumber() const { return m_listingNumber; }
    int total() const { return m_total; }
    int page() const { return m_page; }
    int pageSize() const { return m_pageSize; }
    int pageCount() const { return pageCountFor(m_total, m_pageSize); }
    QString rangeText() const { return formatLibraryRange(m_total, m_page, m_pageSize, int(m_rows.size())); }

private:
    struct Listing
    {
        QString query;
        SongSearchFilters filters;
        int page = 0;
        int pageSize = 0;

        bool operator==(const Listing &) const = default;
    };

    int offset() const { return (m_page - 1) * m_pageSize; }
    void readRows(kest_core *core, const RowStatus &rowStatus);

    Listing m_listing; ///< What was loaded last.
    int m_listingNumber = 0;
    QVariantList m_rows;
    QList<SongRow> m_songs; ///< One for each row.
    int m_total = 0;
    int m_page = 1;
    int m_pageSize = defaultPageSize;
    QString m_query;
};

} // namespace kest::qtquick
