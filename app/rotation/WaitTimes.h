#pragma once
#include "operator/Feature.h"

#include <QString>

namespace kest::qtquick {

/// How long each singer still waits.
class WaitTimes : public Feature
{
public:
    using Feature::Feature;

    double rotationQueueDurationSeconds() const { return m_rotationQueueDurationSeconds; }
    QString rotationQueueDurationText() const { return m_rotationQueueDurationText; }

    QString queueEntryDurationText(const QString &path);

    void rotationProjectionTick();

private:
    double m_rotationQueueDurationSeconds = 0;
    QString m_rotationQueueDurationText;
};

} // namespace kest::qtquick
