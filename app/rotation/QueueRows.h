#pragma once
#include "base/Feature.h"

#include <QHash>
#include <QList>
#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The queued songs as the windows show them.
class QueueRows : public Feature
{
public:
    using Feature::Feature;

    QStringList queue() const { return m_queue; }
    QVariantList queueRows() const { return m_queueRows; }
    QVariantList selectedSingerQueueRows() const { return m_selectedSingerQueueRows; }

    /// For the refresh after an edit: reads the queued songs, then the rows of the selected singer.
    void collectEntries();
    void rebuildSelectedSingerQueueRows();
    /// The queued songs as that refresh read them.
    const QList<QueueEntry> &entries() const { return m_entries; }
    int queueCountForSinger(int singerId) const { return m_countBySinger.value(singerId); }
    int queueRowsRevision() const { return m_queueRowsRevision; }

private:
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
