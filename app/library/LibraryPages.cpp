#include "library/LibraryPages.h"

#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "library/SongSearch.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SongQueueing.h"

#include <QClipboard>
#include <QGuiApplication>

namespace kest::qtquick {

void LibraryPages::setLibraryPageSize(int value)
{
    if (m_paging.choosePageSize(value))
        loadLibraryPage();
}

void LibraryPages::showLibraryDialog()
{
    m_libraryDialogVisible = true;
    say(u"Library visible"_s);
    loadLibraryPage();
}

void LibraryPages::hideLibraryDialog()
{
    m_libraryDialogVisible = false;
    tell(u"Library hidden"_s);
}

void LibraryPages::searchLibraryPage(const QString &query, bool resetPage)
{
    m_paging.setQuery(query, resetPage);
    loadLibraryPage();
}

void LibraryPages::goToLibraryPage(int page)
{
    m_paging.goToPage(page);
    loadLibraryPage();
}

void LibraryPages::loadLibraryPage()
{
    if (!m_features.core)
        return;
    refresh();
    Q_EMIT m_notify.changed();
}

void LibraryPages::refresh()
{
    const auto rowStatus = [this](int songId, const QString &cdgPath) {
        return m_features.preflight->mediaStatusForSong(songId, cdgPath);
    };
    const LibraryPageOutcome outcome =
        m_paging.loadPage(m_features.core.get(), m_features.songSearch->filters(), rowStatus);
    m_rowModel.replace(m_paging.rows());
    say(outcome.status);
    if (outcome.ok)
        recordTiming(u"Library.PageQuery"_s, outcome.elapsedMilliseconds,
                     u"%1 rows, page %2"_s.arg(outcome.rows).arg(outcome.page));
}

void LibraryPages::libraryGrew()
{
    m_features.mediaIndex->raiseLibraryRevision();
    loadLibraryPage();
}

void LibraryPages::queueLibraryResult(int resultIndex, int singerIndex)
{
    queueLibraryResults({resultIndex}, singerIndex);
}

void LibraryPages::queueLibraryResults(const QVariantList &resultIndexes, int singerIndex)
{
    if (m_features.timeline->ensureEventEditable())
        request(selectedSongIds(m_paging.songs(), resultIndexes), singerIndex, false);
}

void LibraryPages::playLibraryResultNow(int resultIndex, int singerIndex)
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    if (const int songId = songAt(resultIndex).songId; songId > 0)
        request({songId}, singerIndex, true);
}

void LibraryPages::request(const QList<int> &songIds, int singerIndex, bool playNow)
{
    const int singerId = event().singerIdAt(singerIndex);
    if (singerId <= 0) {
        tell(playNow ? u"Select a singer before playing"_s : u"Select a singer before queueing"_s);
    } else if (!songIds.isEmpty()) {
        m_features.queueing->request({songIds, singerId, playNow, m_features.queueing->closeSongPickerAfterQueue()});
    }
}

void LibraryPages::copyLibraryResultText(int resultIndex)
{
    const SongRow song = songAt(resultIndex);
    if (song.songId <= 0)
        return;
    QGuiApplication::clipboard()->setText(songRowText(song));
    tell(u"Copied song text"_s);
}

void LibraryPages::copyLibraryResultPath(int resultIndex)
{
    const QString path = songAt(resultIndex).path;
    if (path.isEmpty())
        return;
    QGuiApplication::clipboard()->setText(path);
    tell(u"Copied song path"_s);
}

void LibraryPages::revealLibraryResult(int resultIndex)
{
    const QString path = songAt(resultIndex).path;
    if (path.isEmpty())
        return;
    showFiles({path}, u"Opened song location"_s);
}

QString LibraryPages::libraryStatusBadge() const
{
    if (m_features.mediaIndex->mediaIndexing())
        return u"Indexing"_s;
    if (m_features.preflight->mediaPreflightInProgress())
        return u"Checking"_s;
    if (const int issues = m_features.preflight->mediaPreflightIssueCount(); issues > 0)
        return u"%1 issues"_s.arg(issues);
    if (m_features.mediaIndex->songCount() > 0)
        return u"Ready"_s;
    return m_features.mediaFolders->activeFolders().isEmpty() ? u"Needs folder"_s : u"No songs"_s;
}

} // namespace kest::qtquick
