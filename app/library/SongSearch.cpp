#include "library/SongSearch.h"

namespace kest::qtquick {

void SongSearch::copySearchResultText(int) {}

void SongSearch::copySearchResultPath(int) {}

void SongSearch::revealSearchResult(int) {}

void SongSearch::searchLibrary(const QString &) {}

void SongSearch::cycleSongSearchFieldFilter(const QString &) {}

void SongSearch::cycleSongSearchWordFilter(const QString &) {}

void SongSearch::cycleSongSearchRecentFilter(const QString &) {}

void SongSearch::cycleSongSearchVenueFilter(const QString &) {}

QList<int> SongSearch::selectedSearchResultSongIds(const QVariantList &) const
{
    return {};
}

} // namespace kest::qtquick
