#include "rotation/SongQueueing.h"

namespace kest::qtquick {

void SongQueueing::setCloseSongPickerAfterQueue(bool value)
{
    change(settings.closeSongPickerAfterQueue, value, &OperatorSignals::changed);
}

void SongQueueing::addSongsToSinger(const QVariantList &, int) {}

void SongQueueing::queueSongById(int, int) {}

void SongQueueing::queueSongBefore(int, int) {}

void SongQueueing::queueSearchResult(int, int) {}

void SongQueueing::queueSearchResults(const QVariantList &, int) {}

} // namespace kest::qtquick
