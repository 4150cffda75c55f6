#pragma once
#include "library/SongRows.h"

#include "kest_core.h"
#include "kest_index.h"

#include <QStringList>

#include <memory>

namespace kest::qtquick {

/// An open generation of the media index. It never changes, so it may be opened on one thread and searched on another.
using FuzzyIndexHandle = std::shared_ptr<kest_index>;

/// Opens the index of a generation folder; null when anything is wrong with it.
FuzzyIndexHandle openFuzzyIndex(const QString &folder);

struct SongSearchResults
{
    QStringList displayTexts; ///< One for each row.
    QList<SongRow> rows;
};

struct SongSearchOutcome
{
    bool ok = false;
    QString status;
    int count = 0;
    bool cacheHit = false; ///< The index or the word cache answered, not a walk over the library.
    double elapsedMilliseconds = 0;
};

/// Replaces the results by the songs that match, at most `limit`. Those with the very words come first; without filters
/// the index then adds what resembles them, because it forgives wrong letters.
SongSearchOutcome searchLibraryRows(SongSearchResults &results, kest_core *core, const QString &query, int limit,
                                    const SongSearchFilters &filters, kest_index *index);

/// "Artist - Title  [SC]  [MP3]"
QString searchResultDisplayText(const QString &artist, const QString &title, const QString &format, const QString &path,
                                const QString &provider);

} // namespace kest::qtquick
