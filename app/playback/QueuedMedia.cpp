#include "playback/QueuedMedia.h"

#include "base/CoreAccess.h"
#include "base/SessionTrace.h"
#include "platform/DataLocations.h"
#include "playback/MediaFile.h"
#include "remote/RemoteService.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QFileInfo>
#include <QMediaPlayer>
#include <QTimer>
#include <QUrl>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int probeTimeout = 5000;

bool mediaMayNotPlay()
{
    return !isolatedDataRoot().isEmpty() && !qEnvironmentVariableIsSet("KEST_REAL_MEDIA_SMOKE") &&
           !qEnvironmentVariableIsSet("KEST_WORKFLOW_SMOKE");
}

} // namespace

void QueuedMedia::start()
{
    m_durationProbePlayer = new QMediaPlayer(&m_notify);
    QObject::connect(m_durationProbePlayer, &QMediaPlayer::durationChanged, &m_notify, [this](qint64 duration) {
        if (duration > 0)
            finishSoon(duration, 0);
    });
    QObject::connect(m_durationProbePlayer, &QMediaPlayer::mediaStatusChanged, &m_notify, [this](auto status) {
        if (status == QMediaPlayer::InvalidMedia)
            finishSoon(0, 0);
        else if (status == QMediaPlayer::LoadedMedia && m_durationProbePlayer->duration() <= 0)
            finishSoon(0, 100);
    });
    QObject::connect(m_durationProbePlayer, &QMediaPlayer::errorOccurred, &m_notify, [this](QMediaPlayer::Error error) {
        if (error == QMediaPlayer::NoError)
            return;
        writeSessionTrace(u"duration.error"_s, {{u"code"_s, int(error)}});
        finishSoon(0, 0);
    });
}

void QueuedMedia::refreshQueueDurations()
{
    kest_core *core = m_features.core.get();
    const int count = kest_core_queue_count(core);
    QStringList paths;
    QCryptographicHash hash(QCryptographicHash::Sha256);
    for (int index = 0; index < count; ++index) {
        paths.append(coreText(kest_core_queue_path(core, index)));
        hash.addData(QByteArray::number(kest_core_queue_id(core, index)) + '\0' + paths.last().toUtf8() + '\0');
    }
    if (hash.result() == m_queueSignature)
        return;
    writeSessionTrace(u"duration.queue"_s, {{u"queuedPaths"_s, count}, {u"generation"_s, m_queueDurationGeneration}});
    m_queueSignature = hash.result();
    stopProbe();
    paths.removeDuplicates();
    paths.removeIf([this](const QString &path) { return path.isEmpty() || m_queueDurations.contains(path); });
    m_queueDurationPending = paths;
    sumUp();
    loadNextQueueDuration();
}

void QueuedMedia::loadNextQueueDuration()
{
    if (!m_queueDurationProbePath.isEmpty() || m_queueDurationPending.isEmpty())
        return;
    if (mediaMayNotPlay()) {
        for (const QString &path : std::as_const(m_queueDurationPending)) {
            m_queueDurations.insert(path, 0);
            ++m_queueDurationsRevision;
        }
        m_queueDurationPending.clear();
        return;
    }
    const QString path = m_queueDurationProbePath = m_queueDurationPending.takeFirst();
    const qint64 generation = ++m_queueDurationGeneration;
    writeSessionTrace(u"duration.begin"_s, {{u"generation"_s, generation},
                                            {u"pending"_s, m_queueDurationPending.size()},
                                            {u"extension"_s, QFileInfo(path).suffix()}});
    const auto cancel = m_durationProbeCancel = std::make_shared<std::atomic_bool>(false);
    inBackground([path, cancel] { return readMediaFile(path, maximumMediaFile, *cancel); },
                 [this, generation](const QVariantMap &file) {
                     if (generation == m_queueDurationGeneration)
                         probe(file);
                 },
                 KestMediaWorkQueue::General, cancel);
}

void QueuedMedia::probe(const QVariantMap &file)
{
    if (!file.value(u"ok"_s).toBool()) {
        finishQueueDuration(0);
        return;
    }
    m_durationProbeBuffer = new QBuffer(&m_notify);
    m_durationProbeBuffer->setData(file.value(u"bytes"_s).toByteArray());
    m_durationProbeBuffer->open(QIODevice::ReadOnly);
    m_durationProbePlayer->setSourceDevice(m_durationProbeBuffer, QUrl::fromLocalFile(m_queueDurationProbePath));
    finishSoon(0, probeTimeout);
}

void QueuedMedia::finishSoon(qint64 milliseconds, int delay)
{
    if (m_queueDurationProbePath.isEmpty())
        return;
    QTimer::singleShot(delay, &m_notify, [this, milliseconds, generation = m_queueDurationGeneration] {
        if (generation == m_queueDurationGeneration)
            finishQueueDuration(std::max(milliseconds, m_durationProbePlayer->duration()));
    });
}

void QueuedMedia::finishQueueDuration(qint64 milliseconds)
{
    writeSessionTrace(u"duration.finish"_s,
                      {{u"generation"_s, m_queueDurationGeneration}, {u"milliseconds"_s, milliseconds}});
    m_queueDurations[m_queueDurationProbePath] = std::max<qint64>(milliseconds, 0);
    ++m_queueDurationsRevision;
    stopProbe();
    sumUp();
    m_features.remote->rebuildRequestRows();
    Q_EMIT m_notify.changed();
    loadNextQueueDuration();
}

void QueuedMedia::stopProbe()
{
    ++m_queueDurationGeneration;
    m_queueDurationProbePath.clear();
    if (m_durationProbeCancel)
        *m_durationProbeCancel = true; // or a burst of edits fills the lane with reads that nobody waits for
    if (!m_durationProbeBuffer)
        return;
    m_durationProbePlayer->setSource({});
    QTimer::singleShot(3000, std::exchange(m_durationProbeBuffer, nullptr), &QObject::deleteLater);
}

void QueuedMedia::sumUp()
{
    kest_core *core = m_features.core.get();
    qint64 total = 0;
    for (int index = kest_core_queue_count(core) - 1; index >= 0; --index)
        total += m_queueDurations.value(coreText(kest_core_queue_path(core, index)));
    m_rotationQueueDurationSeconds = double(total) / 1000;
}

} // namespace kest::qtquick
