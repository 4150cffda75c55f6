#include "playback/QueuedMedia.h"

#include "base/SessionTrace.h"
#include "platform/DataLocations.h"
#include "playback/MediaFile.h"
#include "remote/RemoteRequests.h"
#include "rotation/SongQueue.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QMediaPlayer>
#include <QTimer>
#include <QUrl>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr auto probeTimeout = 5s;
constexpr auto retryAfter = 1s;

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
            finishSoon(duration, 0ms);
    });
    QObject::connect(m_durationProbePlayer, &QMediaPlayer::mediaStatusChanged, &m_notify, [this](auto status) {
        if (status == QMediaPlayer::InvalidMedia)
            finishSoon(0, 0ms);
        else if (status == QMediaPlayer::LoadedMedia && m_durationProbePlayer->duration() <= 0)
            finishSoon(0, 100ms);
    });
    QObject::connect(m_durationProbePlayer, &QMediaPlayer::errorOccurred, &m_notify, [this](QMediaPlayer::Error error) {
        if (error == QMediaPlayer::NoError)
            return;
        writeSessionTrace(u"duration.error"_s, {{u"code"_s, int(error)}});
        finishSoon(0, 0ms);
    });
}

void QueuedMedia::refreshQueueDurations()
{
    QStringList paths;
    QCryptographicHash hash(QCryptographicHash::Sha256);
    for (const QueueEntry &entry : m_features.queue->entries()) {
        paths.append(entry.song.path);
        hash.addData(QByteArray::number(entry.id) + '\0' + entry.song.path.toUtf8() + '\0');
    }
    if (hash.result() == m_queueSignature)
        return;
    writeSessionTrace(u"duration.queue"_s,
                      {{u"queuedPaths"_s, paths.size()}, {u"generation"_s, m_queueDurationGeneration}});
    m_queueSignature = hash.result();
    paths += m_features.remoteRequests->requestedPaths();
    paths.removeDuplicates();
    paths.removeIf([this](const QString &path) { return path.isEmpty() || m_queueDurations.contains(path); });
    // Reading a large file from a slow drive takes longer than a busy room leaves the queue alone.
    if (!m_probeRead.isRunning() || !paths.removeOne(m_queueDurationProbePath))
        stopProbe();
    m_queueDurationPending = paths;
    sumUp();
    loadNextQueueDuration();
}

void QueuedMedia::askAgain()
{
    m_queueDurations.removeIf([](const auto &file) { return file.value() <= 0; });
    m_queueSignature.clear();
}

void QueuedMedia::requestDuration(const QString &path)
{
    if (path.isEmpty() || m_queueDurations.contains(path) || m_queueDurationPending.contains(path) ||
        path == m_queueDurationProbePath)
        return;
    m_queueDurationPending.append(path);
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
    inBackground<MediaRead>(
        m_probeRead, mediaReader(path), [this](const MediaRead &file) { probe(file); },
        [this](const QString &) { probeLater(); });
}

/// A lane that is full says nothing about the file.
void QueuedMedia::probeLater()
{
    m_queueDurationPending.prepend(m_queueDurationProbePath);
    stopProbe();
    QTimer::singleShot(retryAfter, &m_notify, [this] { loadNextQueueDuration(); });
}

void QueuedMedia::probe(const MediaRead &file)
{
    if (!file.ok()) {
        finishQueueDuration(0);
        return;
    }
    m_probed.hold(m_queueDurationProbePath, file.bytes);
    m_durationProbePlayer->setSourceDevice(m_probed.device(), QUrl::fromLocalFile(m_probed.path()));
    finishSoon(0, probeTimeout);
}

void QueuedMedia::finishSoon(qint64 milliseconds, std::chrono::milliseconds delay)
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
    m_features.remoteRequests->refreshRemoteQueueRows();
    Q_EMIT m_notify.changed();
    loadNextQueueDuration();
}

void QueuedMedia::stopProbe()
{
    ++m_queueDurationGeneration;
    m_queueDurationProbePath.clear();
    m_probeRead.cancel();
    if (!m_probed.device())
        return;
    m_probed.release(); // first, for the player waits until it has read what it needs
    m_durationProbePlayer->setSource({});
}

void QueuedMedia::sumUp()
{
    qint64 total = 0;
    for (const QueueEntry &entry : m_features.queue->entries())
        total += m_queueDurations.value(entry.song.path);
    m_rotationQueueDurationSeconds = double(total) / 1000;
}

} // namespace kest::qtquick
