#pragma once
#include "base/Feature.h"

#include <QString>

#include <optional>

class QTimer;

namespace kest::qtquick {

/// What the operator sees of the probe.
struct PerformanceProbeState
{
    enum class Phase { Idle, Running, Completed, Failed };

    Phase phase = Phase::Idle;
    QString status;
    QString payloadLabel;
    QString writeRate = {};
    QString readRate = {};
    QString totalDuration = {};
    QString exportPath = {};
    std::optional<double> timingMilliseconds = {};
    QString timingDetail = {};
};

/// The state after a job that ran to its end and gave this result.
PerformanceProbeState performanceProbeReport(const QByteArray &resultJson, const QString &payloadLabel);

/// Measures how fast the storage is. The core does the measuring, as a job of the operation queue.
class PerformanceProbe : public Feature
{
public:
    PerformanceProbe(Features &features, OperatorSignals &notify);

    bool performanceProbeRunning() const { return m_state.phase == Phase::Running; }
    QString performanceProbePhase() const;
    QString performanceProbeStatus() const { return m_state.status; }
    QString performanceProbePayloadLabel() const { return m_state.payloadLabel; }
    QString performanceProbeWriteRate() const { return m_state.writeRate; }
    QString performanceProbeReadRate() const { return m_state.readRate; }
    QString performanceProbeTotalDuration() const { return m_state.totalDuration; }
    QString performanceProbeExportPath() const { return m_state.exportPath; }

    /// Does nothing while one runs.
    void runPerformanceProbe();

private:
    using Phase = PerformanceProbeState::Phase;

    void pollPerformanceProbe();
    void enter(PerformanceProbeState state);

    PerformanceProbeState m_state;
    quint64 m_jobId = 0;
    QTimer *const m_performanceProbeTimer;
};

} // namespace kest::qtquick
