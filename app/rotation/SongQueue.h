#pragma once
#include "base/Feature.h"

#include <QHash>
#include <QList>
#include <QString>
#include <QStringList>
#include <QVariant>

#include <functional>

namespace kest::qtquick {

/// Edits of the queued songs and the rows that show them. A singer's queue is what the one list of the event holds for
/// that singer, in its order.
class SongQueue : public Feature
{
public:
    using Feature::Feature;

    QStringList queue() const { return m_queue; }
    QVariantList queueRows() const { return m_queueRows; }
    QVariantList selectedSingerQueueRows() const { return m_selectedSingerQueueRows; }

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

    /// For the refresh after an edit: reads the queued songs, then the rows of the selected singer.
    void collectEntries();
    void rebuildSelectedSingerQueueRows();
    /// The queued songs as that refresh read them.
    const QList<QueueEntry> &entries() const { return m_entries; }
    int queueCountForSinger(int singerId) const { return m_countBySinger.value(singerId); }
    int queueRowsRevision() const { return m_queueRowsRevision; }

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
    /// What a row shows beside its entry.
    struct RowMarks
    {
        bool venueRegular = false;
        qint64 queuedAt = 0;
        QString issue;

        bool operator==(const RowMarks &) const = default;
    };
    static QVariantMap queueRow(int index, const QueueEntry &entry, const RowMarks &marks);
    QVariantMap playingRow(int singerId) const;

    QList<QueueEntry> m_entries;
    QList<RowMarks> m_rowMarks;
    QStringList m_queue;
    QVariantList m_queueRows;
    QVariantList m_selectedSingerQueueRows;
    QHash<int, int> m_countBySinger;
    int m_queueRowsRevision = 0;
};

} // namespace kest::qtquick
