#include "rotation/SongQueue.h"

namespace kest::qtquick {

void SongQueue::setQueueRemovesLoadedSongs(bool value)
{
    change(settings.queueRemovesLoadedSongs, value, &OperatorSignals::changed);
}

void SongQueue::removeQueueEntry(int) {}

void SongQueue::removeQueueEntries(const QVariantList &) {}

void SongQueue::moveQueueEntry(int, int) {}

void SongQueue::moveQueueEntries(const QVariantList &, int) {}

void SongQueue::moveQueueEntryBefore(int, int) {}

void SongQueue::moveQueueEntriesBefore(const QVariantList &, int) {}

void SongQueue::moveQueueEntryToTop(int) {}

void SongQueue::moveQueueEntriesToTop(const QVariantList &) {}

void SongQueue::moveQueueEntriesToBottom(const QVariantList &) {}

void SongQueue::moveQueueEntryToSinger(int, int) {}

void SongQueue::revealQueueEntry(int) {}

void SongQueue::revealQueueEntries(const QVariantList &) {}

void SongQueue::clearQueue() {}

void SongQueue::collectEntries() {}

void SongQueue::publishQueueRows() {}

} // namespace kest::qtquick
