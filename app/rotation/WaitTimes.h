#pragma once
#include "operator/Feature.h"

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

    /// Rebuilds the singer rows when something they show moved.
    void rotationProjectionTick();
    /// What an edit of the rotation or a queue must refresh; everything else the window shows stays as it is.
    void refreshRotationProjection();

private:
    QVariantList projectSingerRows() const;

    std::array<int, 5> m_projectedRevisions{-1, -1, -1, -1, -1};
    QVariantList m_projectionSignature;
};

} // namespace kest::qtquick
