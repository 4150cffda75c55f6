#pragma once
#include "base/Feature.h"

#include <QString>

namespace kest::qtquick {

/// Measures how fast the storage is.
class PerformanceProbe : public Feature
{
public:
    using Feature::Feature;

    bool performanceProbeRunning() const { return m_performanceProbeRunning; }
    QString performanceProbePhase() const { return m_performanceProbePhase; }
    QString performanceProbeStatus() const { return m_performanceProbeStatus; }
    QString performanceProbePayloadLabel() const { return m_performanceProbePayloadLabel; }
    QString performanceProbeWriteRate() const { return m_performanceProbeWriteRate; }
    QString performanceProbeReadRate() const { return m_performanceProbeReadRate; }
    QString performanceProbeTotalDuration() const { return m_performanceProbeTotalDuration; }
    QString performanceProbeExportPath() const { return m_performanceProbeExportPath; }

    void runPerformanceProbe();

private:
    bool m_performanceProbeRunning = false;
    QString m_performanceProbePhase;
    QString m_performanceProbeStatus;
    QString m_performanceProbePayloadLabel;
    QString m_performanceProbeWriteRate;
    QString m_performanceProbeReadRate;
    QString m_performanceProbeTotalDuration;
    QString m_performanceProbeExportPath;
};

} // namespace kest::qtquick
