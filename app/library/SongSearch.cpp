#include "library/SongSearch.h"

#include "library/LibraryPages.h"

#include <QClipboard>
#include <QGuiApplication>

namespace kest::qtquick {

QString SongSearch::songSearchFieldFilter() const
{
    return m_filters.fieldMode == 1 ? u"Title"_s : m_filters.fieldMode == 2 ? u"Artist"_s : u"All"_s;
}

QString SongSearch::songSearchWordFilter() const
{
    return m_filters.anyWord ? u"Any Word"_s : u"All Words"_s;
}

QString SongSearch::songSearchRecentFilter() const
{
    return m_filters.hideRecent ? u"Recently Hide"_s : u"Recently Show"_s;
}

QString SongSearch::songSearchVenueFilter() const
{
    return m_filters.venueFavorites ? u"Venue Favorites"_s : u"All Venues"_s;
}

void SongSearch::searchLibrary(const QString &query)
{
    if (!m_features.core)
        return;
    search(query);
    Q_EMIT m_notify.changed();
}

void SongSearch::search(const QString &query)
{
    m_query = query;
    m_searched = m_features.core;
    const SongSearchOutcome outcome = searchLibraryRows(m_results, m_features.core.get(), query,
                                                        maximumVisibleSongSearchRows(), m_filters, m_index.get());
    // The search is emptied right after songs were queued from it. What became of them matters more than the count.
    if (!std::exchange(m_rowsTaken, false) || !query.isEmpty())
        say(outcome.status);
    if (outcome.ok)
        recordTiming(u"Library.OverlaySearch"_s, outcome.elapsedMilliseconds,
                     u"%1 results, cache %2"_s.arg(outcome.count).arg(outcome.cacheHit ? "hit" : "miss"));
}

void SongSearch::refreshAfterLoad()
{
    if (m_query.trimmed().isEmpty() || m_results.rows.isEmpty() || m_searched.lock() != m_features.core)
        search(m_query);
}

void SongSearch::copySearchResultText(int resultIndex)
{
    if (resultIndex < 0 || resultIndex >= m_results.rows.size())
        return;
    QGuiApplication::clipboard()->setText(songRowText(m_results.rows.at(resultIndex)));
    tell(u"Copied song text"_s);
}

void SongSearch::copySearchResultPath(int resultIndex)
{
    const QString path = m_results.rows.value(resultIndex).path;
    if (path.isEmpty())
        return;
    QGuiApplication::clipboard()->setText(path);
    tell(u"Copied song path"_s);
}

void SongSearch::revealSearchResult(int resultIndex)
{
    const QString path = m_results.rows.value(resultIndex).path;
    if (path.isEmpty())
        return;
    showFiles({path}, u"Opened song location"_s);
}

void SongSearch::cycleSongSearchFieldFilter(const QString &query)
{
    m_filters.fieldMode = (m_filters.fieldMode + 1) % 3;
    searchAgain(query);
}

void SongSearch::cycleSongSearchWordFilter(const QString &query)
{
    m_filters.anyWord = !m_filters.anyWord;
    searchAgain(query);
}

void SongSearch::cycleSongSearchRecentFilter(const QString &query)
{
    m_filters.hideRecent = !m_filters.hideRecent;
    searchAgain(query);
}

void SongSearch::cycleSongSearchVenueFilter(const QString &query)
{
    m_filters.venueFavorites = !m_filters.venueFavorites;
    searchAgain(query);
}

void SongSearch::setSongSearchProviderFilter(const QString &code, const QString &query)
{
    const QString provider = normalizedProviderFilter(code);
    if ((provider.isEmpty() && !code.isEmpty()) || provider == m_filters.provider)
        return;
    m_filters.provider = provider;
    searchAgain(query);
}

void SongSearch::searchAgain(const QString &query)
{
    if (m_features.libraryPages->libraryDialogVisible())
        m_features.libraryPages->searchLibraryPage(query, true);
    else
        searchLibrary(query);
}

QList<int> SongSearch::selectedSearchResultSongIds(const QVariantList &rows)
{
    m_rowsTaken = true;
    return selectedSongIds(m_results.rows, rows);
}

} // namespace kest::qtquick
