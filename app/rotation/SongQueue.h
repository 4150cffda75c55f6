#pragma once
#include "rotation/QueueRows.h"

#include <QHash>
#include <QList>
#include <QString>
#include <QVariant>

#include <functional>

namespace kest::qtquick {

/// Edits of the queued songs, whose rows it has from its base. A singer's queue is what the one list of the event holds
/// for that singer, in its order.
class SongQueue : public QueueRows
{
public:
    using QueueRows::QueueRows;

    // One entry, by its position in the whole queue
    void moveQueueEntry(int index, int direction);
    void moveQueueEntryBefore(int sourceIndex, int targetIndex);
    void moveQueueEntryToTop(int index);
    void moveQueueEntryToSinger(int index, int singerIndex);
    void removeQueueEntry(int index);
    void revealQueueEntry(int index);

    // Several entries, by their ids in any order; a negative id means the loaded song
    void moveQueueEntries(const QVariantList &queueIds, int direction);
    void moveQueueEntriesBefore(const QVariantList &queueIds, int targetIndex);
    void moveQueueEntriesToTop(const QVariantList &queueIds);
    void moveQueueEntriesToBottom(const QVariantList &queueIds);
    void removeQueueEntries(const QVariantList &queueIds);
    void revealQueueEntries(const QVariantList &queueIds);

    void clearQueue();

    bool queueRemovesLoadedSongs() const { return settings.queueRemovesLoadedSongs; }
    void setQueueRemovesLoadedSongs(bool value);

    /// What stays between nights.
    struct Settings
    {
        bool queueRemovesLoadedSongs = true;
    } settings;

private:
    struct Target
    {
        int singerId = 0;
        int beforeEntryId = 0; ///< 0 is the end of the singer's queue.
    };
    struct Texts
    {
        QString label, labelMany, done, doneMany;
    };
    using MoveEntry = std::function<bool(int entryId)>;

    bool isQueueIndex(int index) const;
    int entryIdAt(int index) const;
    int singerIdAt(int index) const;
    Target dropTarget(int targetIndex) const;
    QList<int> idsInQueueOrder(const QVariantList &queueIds) const;
    QHash<int, int> firstEntriesOfSingers(const QList<int> &entryIds) const;
    void syncLoadedEntries(const QHash<int, int> &firstEntriesBefore);
    void moveOne(int entryId, int syncedSingerId, const QString &label, const QString &done, const MoveEntry &move);
    void moveMany(const QList<int> &entryIds, const Texts &texts, const MoveEntry &move);
    bool removeEntry(int entryId);
};

} // namespace kest::qtquick
