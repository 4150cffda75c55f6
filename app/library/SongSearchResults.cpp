#include "library/SongSearchResults.h"

#include "base/Clock.h"
#include "base/EventReader.h"
#include "base/Literals.h"

#include <QFileInfo>
#include <QSet>

namespace kest::qtquick {

namespace {

/// One wrong letter more is forgiven in words of usual length; short and very long queries would match too much.
uint32_t forgivenLetters(qsizetype queryLength)
{
    return queryLength >= 5 && queryLength <= 16 ? 2 : 1;
}

/// Adds what the index finds beside the songs that are listed already.
struct SimilarSongs
{
    SongSearchResults &results;
    kest_core *core;
    qsizetype limit;
    QSet<int> listed;

    void add(const kest_index_hit &hit)
    {
        // The index knows files, the library songs: what is not in both is no result.
        const int songId = kest_core_song_id_for_path(core, hit.mediaPath);
        if (songId < 1 || results.rows.size() >= limit || listed.contains(songId))
            return;
        listed.insert(songId);
        const QString suffix = QFileInfo(coreText(hit.mediaPath)).suffix();
        const SongRow row{songId,
                          coreText(hit.title),
                          coreText(hit.artist),
                          coreText(hit.mediaPath),
                          coreText(hit.cdgPath),
                          suffix.isEmpty() ? u"MEDIA"_s : suffix.toUpper()};
        results.displayTexts.append(
            searchResultDisplayText(row.artist, row.title, row.format, row.path, coreText(hit.provider)));
        results.rows.append(row);
    }
};

void addSimilarSongs(SongSearchResults &results, kest_core *core, const QString &query, int limit, kest_index *index)
{
    SimilarSongs similar{results, core, limit, {}};
    for (const SongRow &row : std::as_const(results.rows))
        similar.listed.insert(row.songId);
    const auto add = [](const kest_index_hit *hit, void *user) {
        if (hit && user)
            static_cast<SimilarSongs *>(user)->add(*hit);
    };
    kest_index_search(index, query.toUtf8(), forgivenLetters(query.trimmed().size()), size_t(limit), add, &similar);
}

void readCoreResults(SongSearchResults &results, kest_core *core, int count)
{
    results.displayTexts.reserve(count);
    results.rows.reserve(count);
    for (int i = 0; i < count; ++i) {
        const SongRow row{kest_core_search_result_id(core, i),
                          coreText(kest_core_search_result_title(core, i)),
                          coreText(kest_core_search_result_artist(core, i)),
                          coreText(kest_core_search_result_path(core, i)),
                          coreText(kest_core_search_result_cdg_path(core, i)),
                          coreText(kest_core_search_result_format(core, i))};
        const QString provider = coreText(kest_core_search_result_karaoke_provider(core, i));
        results.displayTexts.append(searchResultDisplayText(row.artist, row.title, row.format, row.path, provider));
        results.rows.append(row);
    }
}

/// Two versions of a song are told apart by their discs.
void showDiscsOfTwins(SongSearchResults &results)
{
    const QStringList codes = discCodesOfTwins(results.displayTexts, results.rows);
    for (qsizetype row = 0; row < codes.size(); ++row) {
        if (!codes[row].isEmpty())
            results.displayTexts[row] += u"  ["_s + codes[row] + QLatin1Char(']');
    }
}

SongSearchOutcome search(SongSearchResults &results, kest_core *core, const QString &query, int limit,
                         const SongSearchFilters &filters, kest_index *index)
{
    const QString wanted = query.trimmed();
    if (kest_core_search_filtered(core, wanted.toUtf8(), limit, filters.fieldMode, filters.anyWord, filters.hideRecent,
                                  filters.venueFavorites, filters.provider.toUtf8()) < 0)
        return {false, u"Search failed"_s};
    const int exact = kest_core_search_result_count(core);
    readCoreResults(results, core, exact);
    if (wanted.isEmpty())
        return {true, u"%1 songs indexed"_s.arg(EventReader(core).songCount()), exact};

    if (index && exact < limit && filters == SongSearchFilters())
        addSimilarSongs(results, core, query, limit, index);
    const int count = int(results.rows.size());
    if (count > exact)
        return {true, u"%1 Kest fuzzy results"_s.arg(count), count, true};
    return {true, u"%1 search results"_s.arg(count), count, kest_core_search_results_current(core) == 1};
}

} // namespace

FuzzyIndexHandle openFuzzyIndex(const QString &folder)
{
    return {kest_index_open(folder.toUtf8()), kest_index_close};
}

SongSearchOutcome searchLibraryRows(SongSearchResults &results, kest_core *core, const QString &query, int limit,
                                    const SongSearchFilters &filters, kest_index *index)
{
    const Stopwatch clock;
    results = {};
    if (!core)
        return {false, u"Search failed"_s};
    // A load may put another library in place between two rows; what was read after that are not the songs found.
    SongSearchOutcome outcome;
    for (quint64 library = 0; library != kest_core_library_generation(core);) {
        library = kest_core_library_generation(core);
        results = {};
        outcome = search(results, core, query, limit, filters, index);
    }
    showDiscsOfTwins(results);
    outcome.elapsedMilliseconds = clock.elapsedMilliseconds();
    return outcome;
}

QString searchResultDisplayText(const QString &artist, const QString &title, const QString &format, const QString &path,
                                const QString &provider)
{
    const auto label = [](const QString &text) { return text.isEmpty() ? text : u"  ["_s + text + QLatin1Char(']'); };
    return (artist.isEmpty() ? artist : artist + u" - "_s) + (title.isEmpty() ? u"Untitled"_s : title) +
           label(provider) + label(formatLabel(format, path));
}

} // namespace kest::qtquick
