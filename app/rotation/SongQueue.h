#pragma once
#include "operator/Feature.h"

#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// Edits of the queued songs and the rows that show them.
class SongQueue : public Feature
{
public:
    using Feature::Feature;

    bool queueRemovesLoadedSongs() const { return settings.queueRemovesLoadedSongs; }
    void setQueueRemovesLoadedSongs(bool value);
    QStringList queue() const { return m_queue; }
    QVariantList queueRows() const { return m_queueRows; }
    QVariantList selectedSingerQueueRows() const { return m_selectedSingerQueueRows; }

    void removeQueueEntry(int index);
    void removeQueueEntries(const QVariantList &queueIds);
    void moveQueueEntry(int index, int direction);
    void moveQueueEntries(const QVariantList &queueIds, int direction);
    void moveQueueEntryBefore(int sourceIndex, int targetIndex);
    void moveQueueEntriesBefore(const QVariantList &queueIds, int targetIndex);
    void moveQueueEntryToTop(int index);
    void moveQueueEntriesToTop(const QVariantList &queueIds);
    void moveQueueEntriesToBottom(const QVariantList &queueIds);
    void moveQueueEntryToSinger(int index, int singerIndex);
    void revealQueueEntry(int index);
    void revealQueueEntries(const QVariantList &queueIds);
    void clearQueue();

    /// Reads the queued songs from the event; the rows follow with publishQueueRows.
    void collectEntries();
    void publishQueueRows();

    /// What stays between nights.
    struct Settings
    {
        bool queueRemovesLoadedSongs = true;
    } settings;

private:
    QStringList m_queue;
    QVariantList m_queueRows;
    QVariantList m_selectedSingerQueueRows;
};

} // namespace kest::qtquick
