#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// The search behind every key press.
class SongSearch : public Feature
{
public:
    using Feature::Feature;

    QStringList searchResults() const { return m_searchResults; }
    QString songSearchFieldFilter() const { return m_songSearchFieldFilter; }
    QString songSearchWordFilter() const { return m_songSearchWordFilter; }
    QString songSearchRecentFilter() const { return m_songSearchRecentFilter; }
    QString songSearchVenueFilter() const { return m_songSearchVenueFilter; }
    int operatorSearchDebounceMilliseconds() const { return 50; }
    int maximumVisibleSongSearchRows() const { return 250; }

    void copySearchResultText(int resultIndex);
    void copySearchResultPath(int resultIndex);
    void revealSearchResult(int resultIndex);
    void searchLibrary(const QString &query);
    void cycleSongSearchFieldFilter(const QString &query);
    void cycleSongSearchWordFilter(const QString &query);
    void cycleSongSearchRecentFilter(const QString &query);
    void cycleSongSearchVenueFilter(const QString &query);

    /// The distinct songs behind rows of the search results.
    QList<int> selectedSearchResultSongIds(const QVariantList &rows) const;

private:
    QStringList m_searchResults;
    QString m_songSearchFieldFilter;
    QString m_songSearchWordFilter;
    QString m_songSearchRecentFilter;
    QString m_songSearchVenueFilter;
};

} // namespace kest::qtquick
