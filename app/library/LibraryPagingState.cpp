#include "library/LibraryPagingState.h"

#include "base/Clock.h"
#include "base/EventReader.h"
#include "base/Literals.h"
#include "base/TextChoice.h"

#include <QFileInfo>

#include <algorithm>

namespace kest::qtquick {

int pageCountFor(int total, int pageSize)
{
    const int size = std::max(1, pageSize);
    return total <= 0 ? 1 : (total - 1) / size + 1;
}

QString formatLibraryRange(int total, int page, int pageSize, int rows)
{
    if (total < 1 || rows < 1)
        return u"0 of %1"_s.arg(std::max(0, total));
    const int first = std::max(0, page - 1) * std::max(1, pageSize) + 1;
    return u"%1-%2 of %3"_s.arg(first).arg(first + rows - 1).arg(total);
}

QStringList LibraryPagingState::pageSizeOptions()
{
    QStringList options;
    for (int i = 0; i < kest_library_page_size_option_count(); ++i)
        options.append(QString::number(kest_library_page_size_option(uint64_t(i))));
    return options;
}

void LibraryPagingState::setQuery(const QString &text, bool resetPage)
{
    m_query = text.trimmed().left(kest_core_limit_256());
    if (resetPage)
        m_page = 1;
}

int LibraryPagingState::goToPage(int requested)
{
    m_page = std::clamp(requested, 1, pageCount());
    return m_page;
}

bool LibraryPagingState::choosePageSize(int value)
{
    const int size = pageSizeOptions().contains(QString::number(value)) ? value : defaultPageSize;
    if (size == m_pageSize)
        return false;
    m_pageSize = size;
    m_page = 1;
    return true;
}

LibraryPageOutcome LibraryPagingState::loadPage(kest_core *core, const SongSearchFilters &filters,
                                                const RowStatus &rowStatus)
{
    const Stopwatch clock;
    m_rows.clear();
    m_songs.clear();
    if (!core) {
        const QString reason = u"Library unavailable"_s;
        return {false, reason, reason, 0, m_page};
    }
    const auto query = [&] {
        return kest_core_library_page_search(core, m_query.toUtf8(), offset(), m_pageSize, filters.fieldMode,
                                             filters.anyWord, filters.hideRecent, filters.venueFavorites,
                                             filters.provider.toUtf8());
    };
    m_total = query();
    if (const int last = pageCount(); m_total >= 0 && m_page > last) {
        m_page = last; // fewer songs than before
        m_total = query();
    }
    if (const Listing asked{m_query, filters, m_page, m_pageSize}; asked != m_listing) {
        m_listing = asked;
        ++m_listingNumber;
    }
    if (m_total < 0) {
        m_total = 0;
        const QString error = coreText(kest_core_last_error(core));
        return {false, u"Library query failed: %1"_s.arg(error), error, 0, m_page};
    }

    readRows(core, rowStatus);
    const QString status = m_query.isEmpty() ? u"%1 songs indexed"_s : u"%1 library matches"_s;
    return {true, status.arg(m_total), {}, int(m_rows.size()), m_page, clock.elapsedMilliseconds()};
}

void LibraryPagingState::readRows(kest_core *core, const RowStatus &rowStatus)
{
    const int count = kest_core_library_page_count(core);
    m_rows.reserve(count);
    m_songs.reserve(count);
    QStringList providers, shown;
    for (int i = 0; i < count; ++i) {
        const SongRow song{kest_core_library_page_id(core, i),
                           coreText(kest_core_library_page_title(core, i)),
                           coreText(kest_core_library_page_artist(core, i)),
                           coreText(kest_core_library_page_path(core, i)),
                           coreText(kest_core_library_page_cdg_path(core, i)),
                           coreText(kest_core_library_page_format(core, i))};
        m_songs.append(song);
        providers.append(coreText(kest_core_library_page_karaoke_provider(core, i)));
        shown.append(QStringList{song.title, song.artist, providers.last(), formatLabel(song.format, song.path)}.join(
            QChar::Null));
    }
    const QStringList discs = discCodesOfTwins(shown, m_songs);
    for (int i = 0; i < count; ++i) {
        const SongRow &song = m_songs[i];
        m_rows.append(QVariantMap{{u"id"_s, song.songId},
                                  {u"number"_s, offset() + i + 1},
                                  {u"title"_s, orElse(song.title, u"Untitled"_s)},
                                  {u"artist"_s, orElse(song.artist, u"Unknown"_s)},
                                  {u"format"_s, formatLabel(song.format, song.path)},
                                  {u"provider"_s, providers[i]},
                                  {u"disc"_s, discs[i]},
                                  {u"preflight"_s, rowStatus ? rowStatus(song.songId, song.cdgPath) : QString()},
                                  {u"filename"_s, QFileInfo(song.path).fileName()},
                                  {u"path"_s, song.path}});
    }
}

} // namespace kest::qtquick
