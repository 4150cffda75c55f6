#pragma once
#include "operator/Feature.h"

#include <QHash>
#include <QString>

namespace kest::qtquick {

/// Durations and missing files of queued songs.
class QueuedMedia : public Feature
{
public:
    using Feature::Feature;

    void refreshQueueDurations();

    /// The known length of a queued file, 0 while it is unknown.
    qint64 durationMilliseconds(const QString &path) const { return m_queueDurations.value(path); }
    double totalDurationSeconds() const { return m_rotationQueueDurationSeconds; }
    int queueDurationsRevision() const { return m_queueDurationsRevision; }

private:
    QHash<QString, qint64> m_queueDurations;
    int m_queueDurationsRevision = 0;
    double m_rotationQueueDurationSeconds = 0;
};

} // namespace kest::qtquick
