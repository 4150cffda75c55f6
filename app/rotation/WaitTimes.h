#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

#include <array>

namespace kest::qtquick {

/// How long each singer still waits. The rows follow the song second by second, and announce only what changed.
class WaitTimes : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    double rotationQueueDurationSeconds() const;
    QString rotationQueueDurationText() const;
    QString queueEntryDurationText(const QString &path) const;
    /// Stays the same while the singer rows change in their waits alone, which all follow `waitForNextMilliseconds`.
    int singerDetailsRevision() const { return m_singerDetailsRevision; }
    double waitForNextMilliseconds() const { return double(m_waitForNext); }

    /// Rebuilds the singer rows when something they show moved.
    void rotationProjectionTick();
    /// What an edit of the rotation or a queue must refresh; everything else the window shows stays as it is.
    void refreshRotationProjection();

private:
    qint64 loadedSongLength() const;
    QVariantList projectSingerRows() const;

    std::array<int, 5> m_projectedRevisions{-1, -1, -1, -1, -1};
    QVariantList m_projectionSignature;
    qint64 m_projectedSecond = 0;
    qint64 m_waitForNext = 0; ///< What is left of the loaded song.
    int m_singerDetailsRevision = 0;
};

} // namespace kest::qtquick
