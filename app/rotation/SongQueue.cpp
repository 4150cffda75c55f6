#include "rotation/SongQueue.h"

#include "library/MediaFolders.h"
#include "platform/FileReveal.h"
#include "playback/CurrentSong.h"
#include "playback/QueuedMedia.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "remote/RemoteSingers.h"
#include "rotation/CoreAccess.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerNames.h"
#include "rotation/SingerRotation.h"
#include "rotation/WaitTimes.h"

#include <QSet>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString cannotMoveSong = QStringLiteral("Could not move queued song");
const QString cannotMoveSongs = QStringLiteral("Could not move queued songs");

bool asksForLoadedSong(const QVariantList &queueIds)
{
    return std::any_of(queueIds.begin(), queueIds.end(), [](const QVariant &id) { return id.toInt() < 0; });
}

QString orElse(const QString &text, const QString &fallback)
{
    return text.isEmpty() ? fallback : text;
}

} // namespace

// --- Moves -----------------------------------------------------------------------------------------------------------

void SongQueue::moveQueueEntry(int index, int direction)
{
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index) || direction == 0)
        return;
    moveOne(entryIdAt(index), singerIdAt(index), QStringLiteral("Move queued song"),
            QStringLiteral("Moved queued song"),
            [&](int id) { return kest_core_move_queued_entry(m_features.core.get(), id, direction) != 0; });
}

void SongQueue::moveQueueEntryBefore(int sourceIndex, int targetIndex)
{
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(sourceIndex))
        return;
    const Target target = dropTarget(targetIndex);
    const int entryId = entryIdAt(sourceIndex);
    if (target.singerId <= 0 || target.beforeEntryId == entryId)
        return;
    moveOne(entryId, target.singerId, QStringLiteral("Move queued song"), QStringLiteral("Moved queued song"),
            [&](int id) {
                return kest_core_move_queued_entry_to_singer_before(m_features.core.get(), id, target.singerId,
                                                                    target.beforeEntryId) != 0;
            });
}

void SongQueue::moveQueueEntryToTop(int index)
{
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index))
        return;
    moveOne(entryIdAt(index), singerIdAt(index), QStringLiteral("Move queued song to top"),
            QStringLiteral("Moved queued song to top"),
            [&](int id) { return kest_core_move_queued_entry_to_top(m_features.core.get(), id) != 0; });
}

void SongQueue::moveQueueEntryToSinger(int index, int singerIndex)
{
    kest_core *core = m_features.core.get();
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index))
        return;
    const int singerId = kest_core_singer_id(core, singerIndex);
    if (singerId <= 0)
        return;
    moveOne(entryIdAt(index), 0, QStringLiteral("Move queued song to singer"),
            QStringLiteral("Moved queued song to %1").arg(singerNameForId(core, singerId)),
            [&](int id) { return kest_core_move_queued_entry_to_singer_before(core, id, singerId, 0) != 0; });
}

void SongQueue::moveOne(int entryId, int syncedSingerId, const QString &label, const QString &done,
                        const MoveEntry &move)
{
    QHash<int, int> firstEntries;
    if (syncedSingerId > 0)
        firstEntries.insert(syncedSingerId, firstQueueEntryIdForSinger(m_features.core.get(), syncedSingerId));
    const auto result = m_features.timeline->edit(label, [&] {
        if (!move(entryId))
            return false;
        syncLoadedEntries(firstEntries);
        return true;
    });
    m_features.timeline->report(result, done, cannotMoveSong);
}

void SongQueue::moveQueueEntries(const QVariantList &queueIds, int direction)
{
    if (!m_features.timeline->ensureEventEditable() || direction == 0)
        return;
    // Whoever leads in the direction of the move goes first, so that the songs keep their order.
    QList<int> ids = idsInQueueOrder(queueIds);
    if (direction > 0)
        std::reverse(ids.begin(), ids.end());
    moveMany(ids,
             {QStringLiteral("Move queued song"), QStringLiteral("Move queued songs"),
              QStringLiteral("Moved queued song"), QStringLiteral("Moved %1 queued songs")},
             [&](int id) { return kest_core_move_queued_entry(m_features.core.get(), id, direction) != 0; });
}

void SongQueue::moveQueueEntriesBefore(const QVariantList &queueIds, int targetIndex)
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    const QList<int> ids = idsInQueueOrder(queueIds);
    const Target target = dropTarget(targetIndex);
    if (target.singerId <= 0 || ids.contains(target.beforeEntryId))
        return;
    moveMany(ids,
             {QStringLiteral("Move queued song"), QStringLiteral("Move queued songs"),
              QStringLiteral("Moved queued song"), QStringLiteral("Moved %1 queued songs")},
             [&](int id) {
                 return kest_core_move_queued_entry_to_singer_before(m_features.core.get(), id, target.singerId,
                                                                     target.beforeEntryId) != 0;
             });
}

void SongQueue::moveQueueEntriesToTop(const QVariantList &queueIds)
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    QList<int> ids = idsInQueueOrder(queueIds);
    std::reverse(ids.begin(), ids.end());
    moveMany(ids,
             {QStringLiteral("Move queued song to top"), QStringLiteral("Move queued songs to top"),
              QStringLiteral("Moved queued song to top"), QStringLiteral("Moved %1 queued songs to top")},
             [&](int id) { return kest_core_move_queued_entry_to_top(m_features.core.get(), id) != 0; });
}

void SongQueue::moveQueueEntriesToBottom(const QVariantList &queueIds)
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    kest_core *core = m_features.core.get();
    moveMany(idsInQueueOrder(queueIds),
             {QStringLiteral("Move queued song to bottom"), QStringLiteral("Move queued songs to bottom"),
              QStringLiteral("Moved queued song to bottom"), QStringLiteral("Moved %1 queued songs to bottom")},
             [&](int id) {
                 const int singerId = singerIdAt(queueIndexForEntryId(core, id));
                 return singerId > 0 && kest_core_move_queued_entry_to_singer_before(core, id, singerId, 0) != 0;
             });
}

void SongQueue::moveMany(const QList<int> &entryIds, const Texts &texts, const MoveEntry &move)
{
    if (entryIds.isEmpty())
        return;
    const QHash<int, int> firstEntries = firstEntriesOfSingers(entryIds);
    if (!m_features.timeline->beginTimelineTransaction())
        return m_features.timeline->report(SessionTimeline::Edit::NoTimeline, {}, {});
    const auto moved = std::count_if(entryIds.begin(), entryIds.end(), move);
    if (moved == 0) {
        m_features.timeline->cancelTimelineTransaction();
        return m_features.timeline->report(SessionTimeline::Edit::Refused, {}, cannotMoveSongs);
    }
    syncLoadedEntries(firstEntries);
    m_features.timeline->commitTimelineTransaction(moved == 1 ? texts.label : texts.labelMany);
    m_features.timeline->report(SessionTimeline::Edit::Done, moved == 1 ? texts.done : texts.doneMany.arg(moved), {});
}

/// A loaded song that was not started yet gives way to what now stands first in its singer's queue.
void SongQueue::syncLoadedEntries(const QHash<int, int> &firstEntriesBefore)
{
    kest_core *core = m_features.core.get();
    const int loadedSinger = kest_core_current_singer_id(core);
    const auto before = firstEntriesBefore.constFind(loadedSinger);
    CurrentSong::Performance &performance = m_features.currentSong->performance;
    if (before == firstEntriesBefore.cend() || performance.currentPerformanceCompleted ||
        qstrcmp(kest_core_playback_status(core), "stopped") != 0)
        return;
    if (const int first = firstQueueEntryIdForSinger(core, loadedSinger); first != *before)
        performance.pendingLoadedEntryId = first;
}

// --- Removal ---------------------------------------------------------------------------------------------------------

void SongQueue::removeQueueEntry(int index)
{
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index))
        return;
    const int entryId = entryIdAt(index);
    const auto result =
        m_features.timeline->edit(QStringLiteral("Remove queued song"), [&] { return removeEntry(entryId); });
    m_features.timeline->report(result, QStringLiteral("Removed queued song"),
                                QStringLiteral("Could not remove queued song"));
}

void SongQueue::removeQueueEntries(const QVariantList &queueIds)
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    const QList<int> ids = idsInQueueOrder(queueIds);
    const bool unload = asksForLoadedSong(queueIds) && !m_features.currentSong->currentPath().isEmpty();
    if (ids.isEmpty() && !unload)
        return;
    if (unload)
        m_features.currentSong->fileCompletedPerformance();
    if (!m_features.timeline->beginTimelineTransaction())
        return m_features.timeline->report(SessionTimeline::Edit::NoTimeline, {}, {});
    qsizetype removed = unload && unloadCurrentSong() ? 1 : 0;
    removed += std::count_if(ids.begin(), ids.end(), [this](int id) { return removeEntry(id); });
    if (removed == 0) {
        m_features.timeline->cancelTimelineTransaction();
        return m_features.timeline->report(SessionTimeline::Edit::Refused, {},
                                           QStringLiteral("Could not remove queued songs"));
    }
    m_features.timeline->commitTimelineTransaction(removed == 1 ? QStringLiteral("Remove queued song")
                                                                : QStringLiteral("Remove queued songs"));
    m_features.timeline->report(SessionTimeline::Edit::Done,
                                removed == 1 ? QStringLiteral("Removed queued song")
                                             : QStringLiteral("Removed %1 queued songs").arg(removed),
                                {});
}

bool SongQueue::removeEntry(int entryId)
{
    if (!kest_core_remove_queued_entry(m_features.core.get(), entryId))
        return false;
    m_features.rotation->marks.queueEntryQueuedAt.remove(entryId);
    return true;
}

bool SongQueue::unloadCurrentSong()
{
    kest_core *core = m_features.core.get();
    if (m_features.transport->playbackStatus() != u"stopped")
        kest_core_stop(core);
    kest_core_clear_current(core);
    m_features.currentSong->performanceUnloaded();
    m_features.seeking->cancelPendingSeek();
    return true;
}

void SongQueue::clearQueue()
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    const auto result = m_features.timeline->edit(QStringLiteral("Clear queue"), [&] {
        kest_core_clear_queue(m_features.core.get());
        m_features.rotation->marks.queueEntryQueuedAt.clear();
        return true;
    });
    m_features.timeline->report(result, QStringLiteral("Queue cleared"), {});
}

// --- Showing files ---------------------------------------------------------------------------------------------------

void SongQueue::revealQueueEntry(int index)
{
    if (!isQueueIndex(index))
        return;
    revealMedia(coreText(kest_core_queue_path(m_features.core.get(), index)));
    say(QStringLiteral("Opened queued media location"));
    Q_EMIT m_notify.changed();
}

void SongQueue::revealQueueEntries(const QVariantList &queueIds)
{
    kest_core *core = m_features.core.get();
    QSet<QString> opened;
    const auto reveal = [&opened](const QString &path) {
        const QString location = path.isEmpty() ? QString() : revealLocation(path);
        if (location.isEmpty() || opened.contains(location))
            return;
        opened.insert(location);
        revealMedia(path);
    };
    if (asksForLoadedSong(queueIds))
        reveal(m_features.currentSong->currentPath());
    const QList<int> ids = idsInQueueOrder(queueIds);
    for (const int id : ids)
        reveal(coreText(kest_core_queue_path(core, queueIndexForEntryId(core, id))));
    if (opened.isEmpty())
        return;
    say(opened.size() == 1 ? QStringLiteral("Opened queued media location")
                           : QStringLiteral("Opened %1 queued media locations").arg(opened.size()));
    Q_EMIT m_notify.changed();
}

void SongQueue::setQueueRemovesLoadedSongs(bool value)
{
    if (settings.queueRemovesLoadedSongs == value)
        return;
    say(value ? QStringLiteral("Loaded songs are deleted from the singer queue")
              : QStringLiteral("Loaded songs are retained in the singer queue"));
    change(settings.queueRemovesLoadedSongs, value, &OperatorSignals::changed);
}

// --- Rows ------------------------------------------------------------------------------------------------------------

void SongQueue::collectEntries()
{
    kest_core *core = m_features.core.get();
    const int count = kest_core_queue_count(core);
    const QSet<QString> regulars = m_features.remoteSingers->venueRegularKeys();
    m_queue.clear();
    m_queueRows.clear();
    m_queueRows.reserve(count);
    m_countBySinger.clear();
    for (int index = 0; index < count; ++index) {
        const int id = kest_core_queue_id(core, index);
        const int singerId = kest_core_queue_singer_id(core, index);
        const QString singer = coreText(kest_core_queue_singer_name(core, index));
        const QString singerKey = normalizedSingerKey(singer);
        const QString title = orElse(coreText(kest_core_queue_title(core, index)), QStringLiteral("Untitled"));
        const QString artist = coreText(kest_core_queue_artist(core, index));
        const QString path = coreText(kest_core_queue_path(core, index));
        const QString cdgPath = coreText(kest_core_queue_cdg_path(core, index));
        ++m_countBySinger[singerId];
        m_queue.append(QStringLiteral("%1. %2 - %3%4")
                           .arg(QString::number(index + 1), singer, title,
                                artist.isEmpty() ? QString() : QStringLiteral(" / ") + artist));
        m_queueRows.append(QVariantMap{
            {QStringLiteral("number"), index + 1},
            {QStringLiteral("queueIndex"), index},
            {QStringLiteral("actionQueueIndex"), index},
            {QStringLiteral("id"), id},
            {QStringLiteral("actionQueueId"), id},
            {QStringLiteral("singerId"), singerId},
            {QStringLiteral("songId"), kest_core_queue_song_id(core, index)},
            {QStringLiteral("singerKey"), singerKey},
            {QStringLiteral("venueRegular"), regulars.contains(singerKey)},
            {QStringLiteral("singer"), singer},
            {QStringLiteral("title"), title},
            {QStringLiteral("artist"), orElse(artist, QStringLiteral("Unknown artist"))},
            {QStringLiteral("provider"), coreText(kest_core_queue_karaoke_provider(core, index))},
            {QStringLiteral("queuedAt"), double(m_features.rotation->marks.queueEntryQueuedAt.value(id))},
            {QStringLiteral("path"), path},
            {QStringLiteral("cdgPath"), cdgPath},
            {QStringLiteral("issue"), m_features.mediaFolders->queueMediaIssue(path, cdgPath)},
        });
    }
    ++m_queueRowsRevision;
}

void SongQueue::rebuildSelectedSingerQueueRows()
{
    m_selectedSingerQueueRows.clear();
    const int singerId = m_features.rotation->selectedSingerId();
    if (singerId <= 0)
        return;
    if (singerId == kest_core_current_singer_id(m_features.core.get()) &&
        m_features.currentSong->hasLoadedPerformance())
        m_selectedSingerQueueRows.append(playingRow(singerId));
    for (const QVariant &value : std::as_const(m_queueRows)) {
        QVariantMap row = value.toMap();
        if (row.value(QStringLiteral("singerId")).toInt() != singerId)
            continue;
        row[QStringLiteral("number")] = int(m_selectedSingerQueueRows.size()) + 1;
        row[QStringLiteral("playing")] = false;
        m_selectedSingerQueueRows.append(row);
    }
}

QVariantMap SongQueue::playingRow(int singerId) const
{
    kest_core *core = m_features.core.get();
    const CurrentSong &song = *m_features.currentSong;
    const int songId = kest_core_current_song_id(core);
    const int actionId = m_features.transport->loadedPerformanceQueueEntryId(singerId);
    const double duration = m_features.seeking->playbackDurationMilliseconds();
    const QString singerKey = normalizedSingerKey(song.currentSinger());
    return {
        {QStringLiteral("number"), 1},
        {QStringLiteral("queueIndex"), -1},
        {QStringLiteral("actionQueueIndex"), queueIndexForEntryId(core, actionId)},
        {QStringLiteral("actionQueueId"), actionId},
        {QStringLiteral("id"), -songId},
        {QStringLiteral("singerId"), singerId},
        {QStringLiteral("songId"), songId},
        {QStringLiteral("singerKey"), singerKey},
        {QStringLiteral("venueRegular"), m_features.remoteSingers->venueRegularKeys().contains(singerKey)},
        {QStringLiteral("singer"), song.currentSinger()},
        {QStringLiteral("title"), orElse(song.currentTitle(), QStringLiteral("Untitled"))},
        {QStringLiteral("artist"), orElse(song.currentArtist(), QStringLiteral("Unknown artist"))},
        {QStringLiteral("path"), song.currentPath()},
        {QStringLiteral("cdgPath"), song.currentCdgPath()},
        {QStringLiteral("duration"), m_features.waitTimes->queueEntryDurationText(song.currentPath())},
        {QStringLiteral("durationMilliseconds"),
         duration > 0 ? qint64(duration + 0.5) : m_features.queuedMedia->durationMilliseconds(song.currentPath())},
        {QStringLiteral("issue"), QString()},
        {QStringLiteral("playing"), true},
    };
}

// --- Small reads -----------------------------------------------------------------------------------------------------

bool SongQueue::isQueueIndex(int index) const
{
    return index >= 0 && index < kest_core_queue_count(m_features.core.get());
}

int SongQueue::entryIdAt(int index) const
{
    return kest_core_queue_id(m_features.core.get(), index);
}

int SongQueue::singerIdAt(int index) const
{
    return kest_core_queue_singer_id(m_features.core.get(), index);
}

/// A drop past the last song means the end of the selected singer's queue.
SongQueue::Target SongQueue::dropTarget(int targetIndex) const
{
    if (isQueueIndex(targetIndex))
        return {singerIdAt(targetIndex), entryIdAt(targetIndex)};
    return {m_features.rotation->selectedSingerId(), 0};
}

QList<int> SongQueue::idsInQueueOrder(const QVariantList &queueIds) const
{
    QSet<int> asked;
    for (const QVariant &id : queueIds)
        asked.insert(id.toInt());
    QList<int> ids;
    const int count = kest_core_queue_count(m_features.core.get());
    for (int index = 0; index < count; ++index) {
        if (const int id = entryIdAt(index); asked.contains(id))
            ids.append(id);
    }
    return ids;
}

QHash<int, int> SongQueue::firstEntriesOfSingers(const QList<int> &entryIds) const
{
    kest_core *core = m_features.core.get();
    QHash<int, int> first;
    for (const int id : entryIds) {
        const int singerId = singerIdAt(queueIndexForEntryId(core, id));
        if (singerId > 0 && !first.contains(singerId))
            first.insert(singerId, firstQueueEntryIdForSinger(core, singerId));
    }
    return first;
}

} // namespace kest::qtquick
