#pragma once
#include "base/Feature.h"

#include <QList>
#include <QVariant>

namespace kest::qtquick {

/// A wish for songs: whose they are, and what happens once they are queued.
struct QueueRequest
{
    QList<int> songIds;
    int singerId = 0;
    bool playNow = false;
    bool closeLibraryDialog = false;
};

struct CheckedFiles;

/// Putting songs from files, search results and the library into a singer's queue.
class SongQueueing : public Feature
{
public:
    using Feature::Feature;

    void queueSearchResult(int resultIndex, int singerIndex);
    void queueSearchResults(const QVariantList &resultIndexes, int singerIndex);
    void queueSongById(int songId, int singerIndex);
    /// Places the song before a queued one, for the singer of that one.
    void queueSongBefore(int songId, int targetQueueIndex);
    /// Media files or their URLs; new ones join the library. The event cannot be edited until they are checked.
    void addSongsToSinger(const QVariantList &paths, int singerIndex);

    /// Asks about duplicates first, where that is wanted, then queues.
    void request(const QueueRequest &request);
    /// Queues without asking about duplicates. Playing at once still asks when a song is loaded, unless confirmed.
    void queueSongIdsForSinger(const QueueRequest &request, bool confirmed);
    void queueSongIdBeforeNow(int songId, int singerId, int beforeQueueEntryId);

    /// True while files chosen by the operator are checked before they are queued.
    bool importedMediaCheckInProgress() const { return m_fileCheck.isRunning(); }

    bool closeSongPickerAfterQueue() const { return settings.closeSongPickerAfterQueue; }
    void setCloseSongPickerAfterQueue(bool value);

    /// What stays between nights.
    struct Settings
    {
        bool closeSongPickerAfterQueue = true;
    } settings;

private:
    void applyCheckedFiles(const CheckedFiles &files, int singerId);

    LatestJob m_fileCheck;
};

} // namespace kest::qtquick
