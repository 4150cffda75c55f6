#include "playback/MediaPreloads.h"

#include "base/SessionTrace.h"
#include "music/MusicDecks.h"
#include "playback/CurrentSong.h"
#include "playback/MediaFile.h"
#include "playback/QueuedPreview.h"
#include "rotation/SongQueue.h"

#include <QDateTime>
#include <QFileInfo>
#include <QSet>
#include <QTimer>

namespace kest::qtquick {

namespace {

constexpr int maximumSongs = 10;
constexpr qint64 cacheLimit = 512LL << 20;
constexpr qint64 everythingInMemory = 1280LL << 20;
constexpr qint64 retryAfter = 5000;

/// The first songs of the queue, as far as they play from memory.
QStringList buildPreloadPlan(const QVariantList &queueRows)
{
    QStringList plan;
    int songs = 0;
    for (const QVariant &row : queueRows) {
        const QString path = row.toMap().value(u"path"_s).toString();
        if (path.isEmpty())
            continue;
        if (++songs > maximumSongs)
            break;
        const QString absolute = QFileInfo(path).absoluteFilePath();
        if (!isVideoMediaPath(path) && !plan.contains(absolute))
            plan.append(absolute);
    }
    return plan;
}

} // namespace

void MediaPreloads::refreshQueuedMediaPreloads()
{
    m_features.queuedPreview->refreshNextPerformance();
    m_preloadWantedPaths = buildPreloadPlan(m_features.queue->queueRows());
    const QSet<QString> wanted(m_preloadWantedPaths.cbegin(), m_preloadWantedPaths.cend());
    m_preloadInFlight.removeIf([&](const auto &read) {
        if (wanted.contains(read.key()))
            return false;
        *read.value() = true;
        return true;
    });
    m_preloadFailedAt.removeIf([&](const auto &failure) { return !wanted.contains(failure.key()); });
    const QStringList cached = m_preloadOrder;
    for (const QString &path : cached) {
        if (!wanted.contains(path))
            evictPreload(path);
    }
    scheduleQueuedMediaPreloads();
}

void MediaPreloads::scheduleQueuedMediaPreloads()
{
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    const CurrentSong &song = *m_features.currentSong;
    for (const QString &path : std::as_const(m_preloadWantedPaths)) {
        if (m_preloadCache.contains(path) || m_preloadInFlight.contains(path) ||
            now - m_preloadFailedAt.value(path) < retryAfter)
            continue;
        if (path == song.currentMediaBufferPath() && !song.currentMediaBytes().isEmpty()) {
            storePreload(path, song.currentMediaBytes());
            continue;
        }
        if (!preloadBudgetAllows())
            break;
        startRead(path);
    }
    m_features.music->scheduleFillerMediaPreloads();
}

/// A read counts as the largest file it may bring, so the limits hold while it runs.
bool MediaPreloads::preloadBudgetAllows() const
{
    const qint64 reserved = (m_readsRunning + 1) * maximumMediaFile;
    const QByteArray &song = m_features.currentSong->currentMediaBytes();
    // The song may have been read twice: only the same bytes count once.
    const bool isShared =
        preloadedBytes(m_features.currentSong->currentMediaBufferPath()).constData() == song.constData();
    const qint64 current = isShared ? 0 : song.size();
    return m_preloadCacheBytes + reserved <= cacheLimit &&
           m_preloadCacheBytes + current + m_features.music->bytesInMemory() + reserved <= everythingInMemory;
}

void MediaPreloads::startRead(const QString &path)
{
    const auto cancel = std::make_shared<std::atomic_bool>(false);
    m_preloadInFlight.insert(path, cancel);
    ++m_readsRunning;
    inBackground([path, cancel] { return readMediaFile(path, maximumMediaFile, *cancel); },
                 [this, path, cancel](const QVariantMap &result) { applyRead(path, cancel, result); },
                 KestMediaWorkQueue::Bulk, cancel);
}

void MediaPreloads::applyRead(const QString &path, const KestMediaWorkQueue::CancelFlag &cancel,
                              const QVariantMap &result)
{
    --m_readsRunning;
    if (m_preloadInFlight.value(path) == cancel) {
        m_preloadInFlight.remove(path);
        const bool ok = result.value(u"ok"_s).toBool();
        if (ok)
            storePreload(path, result.value(u"bytes"_s).toByteArray());
        else
            m_preloadFailedAt[path] = QDateTime::currentMSecsSinceEpoch();
        writeSessionTrace(u"media.preload.result"_s, {{u"path"_s, QFileInfo(path).fileName()},
                                                      {u"ok"_s, ok},
                                                      {u"reason"_s, result.value(u"reason"_s).toString()},
                                                      {u"cachedBytes"_s, m_preloadCacheBytes}});
    }
    QTimer::singleShot(0, &m_notify, [this] {
        if (!m_features.shuttingDown)
            scheduleQueuedMediaPreloads();
    });
}

void MediaPreloads::storePreload(const QString &path, const QByteArray &bytes)
{
    evictPreload(path);
    m_preloadCache.insert(path, bytes);
    m_preloadOrder.append(path);
    m_preloadCacheBytes += bytes.size();
    while (m_preloadOrder.size() > maximumSongs || m_preloadCacheBytes > cacheLimit)
        evictPreload(QString(m_preloadOrder.first()));
}

void MediaPreloads::evictPreload(const QString &path)
{
    m_preloadCacheBytes -= m_preloadCache.take(path).size();
    m_preloadOrder.removeOne(path);
}

} // namespace kest::qtquick
