#include "diagnostics/PerformanceProbe.h"

#include "diagnostics/Diagnostics.h"
#include "library/MediaFolders.h"

#include <QDir>
#include <QTimer>

namespace kest::qtquick {

namespace {

enum JobState { Queued, Running, Succeeded };

QString textOrFallback(const char *text, const QString &fallback)
{
    return text && *text ? coreText(text) : fallback;
}

QString rateText(bool measured, double bytesPerSecond)
{
    return measured ? coreText(kest_format_bytes_per_second(bytesPerSecond)) : u"Unavailable"_s;
}

PerformanceProbeState performanceProbeFailed(const char *message, const QString &payloadLabel)
{
    return {PerformanceProbeState::Phase::Failed, textOrFallback(message, u"Performance probe failed"_s), payloadLabel};
}

} // namespace

PerformanceProbeState performanceProbeReport(const QByteArray &resultJson, const QString &payloadLabel)
{
    if (!kest_performance_probe_parse_result(resultJson.constData()) || !kest_performance_probe_ok())
        return performanceProbeFailed(kest_performance_probe_message(), payloadLabel);
    const double total = kest_performance_probe_total_milliseconds();
    return {.phase = PerformanceProbeState::Phase::Completed,
            .status = coreText(kest_performance_probe_message()),
            .payloadLabel = coreText(kest_performance_probe_payload_label()),
            .writeRate =
                rateText(kest_performance_probe_write_present(), kest_performance_probe_write_bytes_per_second()),
            .readRate = rateText(kest_performance_probe_read_present(), kest_performance_probe_read_bytes_per_second()),
            .totalDuration = coreText(kest_format_milliseconds(total)),
            .exportPath = coreText(kest_performance_probe_exported_path()),
            .timingMilliseconds = total,
            .timingDetail = coreText(kest_performance_probe_identity())};
}

PerformanceProbe::PerformanceProbe(Features &features, OperatorSignals &notify)
    : Feature(features, notify)
    , m_state{Phase::Idle, u"Ready"_s, coreText(kest_format_bytes(kest_performance_probe_default_write_bytes()))}
    , m_performanceProbeTimer(new QTimer(&notify))
{
    m_performanceProbeTimer->setInterval(100ms);
    QObject::connect(m_performanceProbeTimer, &QTimer::timeout, &notify, [this] { pollPerformanceProbe(); });
}

QString PerformanceProbe::performanceProbePhase() const
{
    static const QString words[] = {u"idle"_s, u"running"_s, u"completed"_s, u"failed"_s};
    return words[int(m_state.phase)];
}

void PerformanceProbe::runPerformanceProbe()
{
    kest_operation_job_queue *queue = m_features.operationJobQueue.get();
    if (!queue || performanceProbeRunning())
        return;
    // The probe would make the folder anew where the drive should be, and measure the disk beneath it.
    if (const QString media = m_features.mediaFolders->mediaFolder(); !media.isEmpty() && !QFileInfo(media).isDir())
        return enter({Phase::Failed, u"Media folder unavailable: %1"_s.arg(media), m_state.payloadLabel});
    const QString logs = m_features.diagnostics->diagnosticsFolder();
    QDir().mkpath(logs);
    kest_operation_job_parameters_clear(queue);
    kest_operation_job_parameter_set(queue, "diagnosticsDirectory", logs.toUtf8().constData());
    kest_operation_job_parameter_set(queue, "targetDirectory",
                                     m_features.diagnostics->dataFolder().toUtf8().constData());
    m_jobId = kest_operation_job_submit(queue, "performance_probe");
    if (m_jobId != 0) {
        m_performanceProbeTimer->start();
        enter({Phase::Running, u"Measuring sequential disk write and read performance"_s, m_state.payloadLabel});
        return;
    }
    m_state.phase = Phase::Failed; // The figures of the run before stay.
    m_state.status = textOrFallback(kest_operation_job_queue_last_error(queue), u"Performance probe could not start"_s);
    Q_EMIT m_notify.changed();
}

void PerformanceProbe::pollPerformanceProbe()
{
    kest_operation_job_queue *queue = m_features.operationJobQueue.get();
    PerformanceProbeState outcome{Phase::Failed, u"Performance probe result was not retained"_s, m_state.payloadLabel};
    if (kest_operation_job_status_load(queue, m_jobId)) {
        const int job = kest_operation_job_status_state(queue);
        if (job == Queued || job == Running)
            return;
        outcome = job == Succeeded
                      ? performanceProbeReport(kest_operation_job_status_json(queue), m_state.payloadLabel)
                      : performanceProbeFailed(kest_operation_job_status_message(queue), m_state.payloadLabel);
        kest_operation_job_forget(queue, m_jobId);
    }
    m_jobId = 0;
    m_performanceProbeTimer->stop();
    enter(std::move(outcome));
}

void PerformanceProbe::enter(PerformanceProbeState state)
{
    m_state = std::move(state);
    if (m_state.timingMilliseconds) {
        m_features.diagnostics->recordTimingMetric(u"PerformanceProbe.Total"_s, *m_state.timingMilliseconds,
                                                   m_state.timingDetail);
    }
    m_features.diagnostics->rebuildRows();
    Q_EMIT m_notify.changed();
}

} // namespace kest::qtquick
