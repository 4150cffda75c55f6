#include "rotation/SongQueueing.h"

#include "base/SessionTrace.h"
#include "desk/SessionIdentity.h"
#include "library/KaraokeProvider.h"
#include "library/LibraryPages.h"
#include "library/SongSearch.h"
#include "platform/DriveAccess.h"
#include "playback/CurrentSong.h"
#include "rotation/DuplicateGuard.h"
#include "rotation/QueueActivation.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"

#include <QFileInfo>
#include <QSet>
#include <QUrl>

namespace kest::qtquick {

struct CheckedFiles
{
    QList<int> songIds;
    int added = 0; ///< New to the library.
};

namespace {

QString localPath(const QVariant &element)
{
    const QUrl url = element.metaType() == QMetaType::fromType<QUrl>() ? element.toUrl() : QUrl(element.toString());
    return url.isLocalFile() ? url.toLocalFile() : element.toString();
}

/// The library's id of a media file, which joins the library when it is new; 0 for anything else.
int songIdForFile(kest_core *core, const QFileInfo &file, const QSet<QString> &suffixes, int &added)
{
    const QString suffix = file.suffix().toLower();
    if (!file.isFile() || file.isSymLink() || !file.isReadable() || !suffixes.contains(suffix))
        return 0;
    const QString path = file.absoluteFilePath();
    if (const int known = kest_core_song_id_for_path(core, path.toUtf8()); known > 0)
        return known;
    const QByteArray provider = karaokeProviderCodeForFile(path).toUtf8(); // without one, the file's name decides
    const int id = kest_core_add_song_with_metadata(core, path.toUtf8(), "", "", suffix.toUtf8(),
                                                    provider.isEmpty() ? nullptr : provider.constData());
    added += id > 0;
    return id;
}

/// Runs off the GUI thread; the core's own lock keeps the two apart.
CheckedFiles checkFiles(kest_core *core, const QVariantList &paths, const QSet<QString> &suffixes, const StopSign &stop)
{
    CheckedFiles files;
    for (const QVariant &path : paths) {
        if (stop)
            break;
        if (const int id = songIdForFile(core, QFileInfo(localPath(path)), suffixes, files.added); id > 0)
            files.songIds.append(id);
    }
    return files;
}

QSet<QString> queueSuffixes()
{
    QSet<QString> suffixes;
    for (int i = 0; i < kest_media_extension_count(); ++i)
        suffixes.insert(coreText(kest_queue_media_extension(uint64_t(i))).toLower());
    return suffixes;
}

} // namespace

void SongQueueing::queueSearchResult(int resultIndex, int singerIndex)
{
    queueSearchResults({resultIndex}, singerIndex);
}

void SongQueueing::queueSearchResults(const QVariantList &resultIndexes, int singerIndex)
{
    if (!m_features.session->requireSessionReady() || !m_features.timeline->ensureEventEditable())
        return;
    const int singerId = event().singerIdAt(singerIndex);
    if (singerId <= 0)
        return tell(u"Select a singer before queueing"_s);
    const QList<int> songIds = m_features.songSearch->selectedSearchResultSongIds(resultIndexes);
    if (!songIds.isEmpty())
        request({songIds, singerId});
}

void SongQueueing::queueSongById(int songId, int singerIndex)
{
    if (!m_features.session->requireSessionReady() || !m_features.timeline->ensureEventEditable())
        return;
    const int singerId = event().singerIdAt(singerIndex);
    if (singerId <= 0)
        return;
    if (!event().song(songId))
        return tell(u"The song is no longer available"_s);
    request({{songId}, singerId});
}

void SongQueueing::queueSongBefore(int songId, int targetQueueIndex)
{
    if (!m_features.session->requireSessionReady() || !m_features.timeline->ensureEventEditable())
        return;
    const std::optional<QueueEntry> anchor = event().queueEntryAt(targetQueueIndex);
    if (anchor && !m_features.duplicates->deferPlacement(songId, anchor->singer.id, anchor->id))
        queueSongIdBeforeNow(songId, anchor->singer.id, anchor->id);
}

void SongQueueing::request(const QueueRequest &request)
{
    if (!m_features.duplicates->deferDuplicateQueueIfNeeded(request))
        queueSongIdsForSinger(request, false);
}

void SongQueueing::queueSongIdsForSinger(const QueueRequest &request, bool confirmed)
{
    writeSessionTrace(
        u"queue.add.request"_s,
        {{u"songs"_s, request.songIds.size()}, {u"singerId"_s, request.singerId}, {u"playNow"_s, request.playNow}});
    if (!m_features.session->requireSessionReady() || !m_features.timeline->ensureEventEditable() ||
        request.songIds.isEmpty())
        return;
    if (event().singerIndex(request.singerId) < 0)
        return tell(u"The selected singer is no longer available"_s);
    if (request.playNow && !confirmed && m_features.activation->replacesLoadedSong()) {
        m_features.activation->askToPlay(request);
        return;
    }

    int queued = 0;
    int firstEntryId = 0;
    QString label = u"Queue song"_s;
    const auto result = m_features.timeline->edit(label, [&] {
        for (const int songId : request.songIds) {
            const int entryId = kest_core_enqueue(m_features.core.get(), songId, request.singerId);
            queued += entryId > 0;
            firstEntryId = firstEntryId > 0 ? firstEntryId : entryId;
        }
        if (queued == 0)
            return false;
        if (queued > 1)
            label = u"Queue songs"_s;
        m_features.rotation->selectSingerById(request.singerId);
        return true;
    });
    if (result == SessionTimeline::Edit::Done) {
        writeSessionTrace(u"queue.add.result"_s, {{u"queued"_s, queued}, {u"singerId"_s, request.singerId}});
        if (request.closeLibraryDialog)
            m_features.libraryPages->closeAfterQueueing();
        if (request.playNow) {
            const int songId = event().queueEntry(firstEntryId)->song.id; // the core may have refused the first
            m_features.activation->activateQueueEntryNow(firstEntryId, request.singerId, songId, true);
            return;
        }
    }
    m_features.timeline->report(result, u"Queued %1 song%2"_s.arg(queued).arg(queued == 1 ? "" : "s"),
                                u"Could not queue selected songs"_s);
}

void SongQueueing::queueSongIdBeforeNow(int songId, int singerId, int beforeQueueEntryId)
{
    if (!m_features.session->requireSessionReady() || !m_features.timeline->ensureEventEditable())
        return;
    kest_core *core = m_features.core.get();
    if (const auto anchor = event().queueEntry(beforeQueueEntryId); !anchor || anchor->singer.id != singerId)
        return tell(u"The queue changed. No song was added."_s);
    const auto result = m_features.timeline->edit(u"Queue song at position"_s, [&] {
        const int entryId = kest_core_enqueue(core, songId, singerId);
        if (entryId <= 0)
            return false;
        if (!kest_core_move_queued_entry_to_singer_before(core, entryId, singerId, beforeQueueEntryId)) {
            kest_core_remove_queued_entry(core, entryId);
            return false;
        }
        m_features.rotation->selectSingerById(singerId);
        return true;
    });
    m_features.timeline->report(result, u"Queued song at the selected position"_s,
                                u"Could not queue the song at that position"_s);
}

void SongQueueing::addSongsToSinger(const QVariantList &paths, int singerIndex)
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    const int singerId = event().singerIdAt(singerIndex);
    if (singerId <= 0)
        return;
    inBackground<CheckedFiles>(
        m_fileCheck,
        [core = m_features.core, paths, suffixes = queueSuffixes()](const std::atomic_bool &cancelled) {
            const auto check = [=](const StopSign &stop) { return checkFiles(core.get(), paths, suffixes, stop); };
            return askDrive(cancelled, check, drivePatience).value_or(CheckedFiles());
        },
        [this, singerId, core = m_features.core](const CheckedFiles &files) {
            if (core == m_features.core)
                applyCheckedFiles(files, singerId);
            else
                Q_EMIT m_notify.changed();
        },
        [this, singerId](const QString &) { applyCheckedFiles({}, singerId); });
    tell(u"Checking imported media..."_s);
}

void SongQueueing::applyCheckedFiles(const CheckedFiles &files, int singerId)
{
    if (files.added > 0)
        m_features.libraryPages->libraryGrew();
    if (!files.songIds.isEmpty())
        return request({files.songIds, singerId});
    say(u"No supported songs were added"_s);
    refreshPublishedState();
}

void SongQueueing::setCloseSongPickerAfterQueue(bool value)
{
    change(settings.closeSongPickerAfterQueue, value, &OperatorSignals::changed);
}

} // namespace kest::qtquick
