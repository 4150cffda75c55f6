#pragma once
#include "base/Feature.h"
#include "playback/MediaBuffer.h"

#include <QHash>
#include <QString>
#include <QStringList>

class QMediaPlayer;

namespace kest::qtquick {

struct MediaRead;

/// How long the queued songs are. Each file is asked once in a run, one at a time, by a player that only looks.
class QueuedMedia : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override { stopProbe(); }

    /// The known length of a queued file, 0 while it is unknown.
    qint64 durationMilliseconds(const QString &path) const { return m_queueDurations.value(path); }
    double totalDurationSeconds() const { return m_rotationQueueDurationSeconds; }
    int queueDurationsRevision() const { return m_queueDurationsRevision; }

    void refreshQueueDurations();
    /// Files that were away are back: the next refresh asks those whose length is unknown once more.
    void askAgain();
    /// Also for a song that a singer has asked for.
    void requestDuration(const QString &path);

private:
    void loadNextQueueDuration();
    void probe(const MediaRead &file);
    void probeLater();
    void finishSoon(qint64 milliseconds, std::chrono::milliseconds delay);
    void finishQueueDuration(qint64 milliseconds);
    void stopProbe();
    void sumUp();

    QHash<QString, qint64> m_queueDurations;
    int m_queueDurationsRevision = 0;
    double m_rotationQueueDurationSeconds = 0;
    QByteArray m_queueSignature;
    QStringList m_queueDurationPending;
    QString m_queueDurationProbePath;
    qint64 m_queueDurationGeneration = 0; ///< Answers of an older probe are not for this one.
    QMediaPlayer *m_durationProbePlayer = nullptr;
    MediaBuffer m_probed{m_notify};
    LatestJob m_probeRead;
};

} // namespace kest::qtquick
