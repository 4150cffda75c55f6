#include "rotation/SongQueue.h"

#include "platform/FileReveal.h"
#include "playback/CurrentSong.h"
#include "playback/Transport.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"

#include <QSet>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString cannotMoveSong = u"Could not move queued song"_s;
const QString cannotMoveSongs = u"Could not move queued songs"_s;

bool asksForLoadedSong(const QVariantList &queueIds)
{
    return std::any_of(queueIds.begin(), queueIds.end(), [](const QVariant &id) { return id.toInt() < 0; });
}

} // namespace

// --- Moves -----------------------------------------------------------------------------------------------------------

void SongQueue::moveQueueEntry(int index, int direction)
{
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index) || direction == 0)
        return;
    moveOne(entryIdAt(index), singerIdAt(index), u"Move queued song"_s, u"Moved queued song"_s,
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
    moveOne(entryId, target.singerId, u"Move queued song"_s, u"Moved queued song"_s, [&](int id) {
        return kest_core_move_queued_entry_to_singer_before(m_features.core.get(), id, target.singerId,
                                                            target.beforeEntryId) != 0;
    });
}

void SongQueue::moveQueueEntryToTop(int index)
{
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index))
        return;
    moveOne(entryIdAt(index), singerIdAt(index), u"Move queued song to top"_s, u"Moved queued song to top"_s,
            [&](int id) { return kest_core_move_queued_entry_to_top(m_features.core.get(), id) != 0; });
}

void SongQueue::moveQueueEntryToSinger(int index, int singerIndex)
{
    kest_core *core = m_features.core.get();
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index))
        return;
    const int singerId = event().singerIdAt(singerIndex);
    if (singerId <= 0)
        return;
    moveOne(entryIdAt(index), 0, u"Move queued song to singer"_s,
            u"Moved queued song to %1"_s.arg(event().singer(singerId)->name),
            [&](int id) { return kest_core_move_queued_entry_to_singer_before(core, id, singerId, 0) != 0; });
}

void SongQueue::moveOne(int entryId, int syncedSingerId, const QString &label, const QString &done,
                        const MoveEntry &move)
{
    QHash<int, int> firstEntries;
    if (syncedSingerId > 0)
        firstEntries.insert(syncedSingerId, event().firstQueueEntryId(syncedSingerId));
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
    moveMany(ids, {u"Move queued song"_s, u"Move queued songs"_s, u"Moved queued song"_s, u"Moved %1 queued songs"_s},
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
    moveMany(ids, {u"Move queued song"_s, u"Move queued songs"_s, u"Moved queued song"_s, u"Moved %1 queued songs"_s},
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
             {u"Move queued song to top"_s, u"Move queued songs to top"_s, u"Moved queued song to top"_s,
              u"Moved %1 queued songs to top"_s},
             [&](int id) { return kest_core_move_queued_entry_to_top(m_features.core.get(), id) != 0; });
}

void SongQueue::moveQueueEntriesToBottom(const QVariantList &queueIds)
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    kest_core *core = m_features.core.get();
    moveMany(idsInQueueOrder(queueIds),
             {u"Move queued song to bottom"_s, u"Move queued songs to bottom"_s, u"Moved queued song to bottom"_s,
              u"Moved %1 queued songs to bottom"_s},
             [&](int id) {
                 const int singerId = singerIdAt(event().queueIndex(id));
                 return singerId > 0 && kest_core_move_queued_entry_to_singer_before(core, id, singerId, 0) != 0;
             });
}

void SongQueue::moveMany(const QList<int> &entryIds, const Texts &texts, const MoveEntry &move)
{
    if (entryIds.isEmpty())
        return;
    const QHash<int, int> firstEntries = firstEntriesOfSingers(entryIds);
    qsizetype moved = 0;
    QString label = texts.label;
    const auto result = m_features.timeline->edit(label, [&] {
        moved = std::ranges::count_if(entryIds, move);
        if (moved > 1)
            label = texts.labelMany;
        syncLoadedEntries(firstEntries);
        return moved > 0;
    });
    m_features.timeline->report(result, moved == 1 ? texts.done : texts.doneMany.arg(moved), cannotMoveSongs);
}

/// A loaded song that was not started yet gives way to what now stands first in its singer's queue.
void SongQueue::syncLoadedEntries(const QHash<int, int> &firstEntriesBefore)
{
    const int loadedSinger = event().loadedSingerId();
    const auto before = firstEntriesBefore.constFind(loadedSinger);
    if (before == firstEntriesBefore.cend() || !m_features.currentSong->hasLoadedPerformance() || !event().isStopped())
        return;
    if (const int first = event().firstQueueEntryId(loadedSinger); first != *before)
        m_features.currentSong->giveWayTo(first);
}

// --- Removal ---------------------------------------------------------------------------------------------------------

void SongQueue::removeQueueEntry(int index)
{
    if (!m_features.timeline->ensureEventEditable() || !isQueueIndex(index))
        return;
    const int entryId = entryIdAt(index);
    const auto result = m_features.timeline->edit(u"Remove queued song"_s, [&] { return removeEntry(entryId); });
    m_features.timeline->report(result, u"Removed queued song"_s, u"Could not remove queued song"_s);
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
    qsizetype removed = unload ? 1 : 0;
    QString label = u"Remove queued song"_s;
    const auto result = m_features.timeline->edit(label, [&] {
        if (unload)
            m_features.transport->endSong(Transport::Ending::Dropped);
        removed += std::ranges::count_if(ids, [this](int id) { return removeEntry(id); });
        if (removed > 1)
            label = u"Remove queued songs"_s;
        return removed > 0;
    });
    m_features.timeline->report(result,
                                removed == 1 ? u"Removed queued song"_s : u"Removed %1 queued songs"_s.arg(removed),
                                u"Could not remove queued songs"_s);
}

bool SongQueue::removeEntry(int entryId)
{
    return kest_core_remove_queued_entry(m_features.core.get(), entryId) != 0;
}

void SongQueue::clearQueue()
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    const auto result = m_features.timeline->edit(u"Clear queue"_s, [&] {
        kest_core_clear_queue(m_features.core.get());
        return true;
    });
    m_features.timeline->report(result, u"Queue cleared"_s, {});
}

void SongQueue::setQueueRemovesLoadedSongs(bool value)
{
    change(settings.queueRemovesLoadedSongs, value, &OperatorSignals::changed,
           value ? u"Loaded songs are deleted from the singer queue"_s
                 : u"Loaded songs are retained in the singer queue"_s);
}

// --- Showing files ---------------------------------------------------------------------------------------------------

void SongQueue::revealQueueEntry(int index)
{
    if (!isQueueIndex(index))
        return;
    showFiles({event().queueEntryAt(index)->song.path}, u"Opened queued media location"_s);
}

void SongQueue::revealQueueEntries(const QVariantList &queueIds)
{
    QStringList paths;
    const auto reveal = [&](const QString &path) {
        if (!path.isEmpty())
            paths.append(path);
    };
    if (asksForLoadedSong(queueIds))
        reveal(m_features.currentSong->currentPath());
    const QList<int> ids = idsInQueueOrder(queueIds);
    for (const int id : ids)
        reveal(event().queueEntry(id)->song.path);
    if (paths.isEmpty())
        return;
    const qsizetype places = revealLocations(paths).size();
    showFiles(paths,
              places == 1 ? u"Opened queued media location"_s : u"Opened %1 queued media locations"_s.arg(places));
}

// --- Small reads -----------------------------------------------------------------------------------------------------

bool SongQueue::isQueueIndex(int index) const
{
    return index >= 0 && index < event().queueCount();
}

int SongQueue::entryIdAt(int index) const
{
    return event().queueEntryAt(index).value_or(QueueEntry()).id;
}

int SongQueue::singerIdAt(int index) const
{
    return event().queueEntryAt(index).value_or(QueueEntry()).singer.id;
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
    for (const QueueEntry &entry : event().queue()) {
        if (asked.contains(entry.id))
            ids.append(entry.id);
    }
    return ids;
}

QHash<int, int> SongQueue::firstEntriesOfSingers(const QList<int> &entryIds) const
{
    QHash<int, int> first;
    for (const int id : entryIds) {
        const int singerId = singerIdAt(event().queueIndex(id));
        if (singerId > 0 && !first.contains(singerId))
            first.insert(singerId, event().firstQueueEntryId(singerId));
    }
    return first;
}

} // namespace kest::qtquick
