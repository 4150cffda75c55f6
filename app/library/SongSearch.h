#pragma once
#include "base/Feature.h"
#include "library/SongSearchResults.h"

#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// The search behind every key press, and the filters that it shares with the library window.
class SongSearch : public Feature
{
public:
    using Feature::Feature;

    QStringList searchResults() const { return m_results.displayTexts; }
    QString songSearchFieldFilter() const;
    QString songSearchWordFilter() const;
    QString songSearchRecentFilter() const;
    QString songSearchVenueFilter() const;
    QString libraryProviderFilter() const { return m_filters.provider; }
    const SongSearchFilters &filters() const { return m_filters; }
    int operatorSearchDebounceMilliseconds() const { return 50; }
    int maximumVisibleSongSearchRows() const { return kest_library_max_visible_search_rows(); }

    void searchLibrary(const QString &query);

    void copySearchResultText(int resultIndex);
    void copySearchResultPath(int resultIndex);
    void revealSearchResult(int resultIndex);

    // A changed filter searches again: for the library window while that is open, else here.
    void cycleSongSearchFieldFilter(const QString &query);
    void cycleSongSearchWordFilter(const QString &query);
    void cycleSongSearchRecentFilter(const QString &query);
    void cycleSongSearchVenueFilter(const QString &query);
    void setSongSearchProviderFilter(const QString &code, const QString &query);

    /// The distinct songs behind rows of the search results.
    QList<int> selectedSearchResultSongIds(const QVariantList &rows);

    /// From now on this generation of the index answers. Hands back the one that did so far.
    FuzzyIndexHandle useIndex(FuzzyIndexHandle index) { return std::exchange(m_index, std::move(index)); }
    /// The library was replaced. What the operator is looking at stays; its songs keep their ids.
    void refreshAfterLoad();

private:
    void search(const QString &query);
    void searchAgain(const QString &query);

    SongSearchResults m_results;
    QString m_query;
    std::weak_ptr<kest_core> m_searched; ///< Song ids are those of this event.
    bool m_rowsTaken = false;            ///< Songs were queued from the results that are shown.
    SongSearchFilters m_filters;
    FuzzyIndexHandle m_index;
};

} // namespace kest::qtquick
