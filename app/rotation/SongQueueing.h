#pragma once
#include "operator/Feature.h"

#include <QVariant>

namespace kest::qtquick {

/// Putting songs from files, search results and the library into a singer's queue.
class SongQueueing : public Feature
{
public:
    using Feature::Feature;

    bool closeSongPickerAfterQueue() const { return settings.closeSongPickerAfterQueue; }
    void setCloseSongPickerAfterQueue(bool value);

    void addSongsToSinger(const QVariantList &paths, int singerIndex);
    void queueSongById(int songId, int singerIndex);
    void queueSongBefore(int songId, int targetQueueIndex);
    void queueSearchResult(int resultIndex, int singerIndex);
    void queueSearchResults(const QVariantList &resultIndexes, int singerIndex);

    /// True while files chosen by the operator are checked before they are queued.
    bool importedMediaCheckInProgress() const { return false; }

    /// What stays between nights.
    struct Settings
    {
        bool closeSongPickerAfterQueue = true;
    } settings;
};

} // namespace kest::qtquick
