#include "playback/MediaPreloads.h"

#include "base/SessionTrace.h"
#include "music/MusicDecks.h"
#include "playback/CurrentSong.h"
#include "playback/MediaFile.h"
#include "playback/QueuedPreview.h"

#include <QFileInfo>
#include <QSet>
#include <QTimer>

namespace kest::qtquick {

namespace {

constexpr int maximumSongs = 10;
constexpr qint64 cacheLimit = 512LL << 20;
constexpr qint64 everythingInMemory = 1280LL << 20;
constexpr auto retryAfter = 5s;

/// The first songs of the queue, as far as they play from memory.
QStringList buildPreloadPlan(const EventReader &event)
{
    QStringList plan;
    int songs = 0;
    for (int index = 0; const auto entry = event.queueEntryAt(index); ++index) {
        const QString &path = entry->song.path;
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
    m_preloadWantedPaths = buildPreloadPlan(event());
    const QSet<QString> wanted(m_preloadWantedPaths.cbegin(), m_preloadWantedPaths.cend());
    std::erase_if(m_preloadInFlight, [&](const auto &read) { return !wanted.contains(read.first); });
    m_retryAt.removeIf([&](const auto &failure) { return !wanted.contains(failure.key()); });
    const QStringList cached = m_preloadOrder;
    for (const QString &path : cached) {
        if (!wanted.contains(path))
            evictPreload(path);
    }
    scheduleQueuedMediaPreloads();
}

void MediaPreloads::scheduleQueuedMediaPreloads()
{
    const MediaBuffer &song = m_features.currentSong->media();
    for (const QString &path : std::as_const(m_preloadWantedPaths)) {
        if (m_preloadCache.contains(path) || m_preloadInFlight.contains(path) || !m_retryAt.value(path).hasExpired())
            continue;
        if (song.holds(path)) {
            storePreload(path, song.bytes());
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
    const qint64 reserved = qint64(m_preloadInFlight.size() + 1) * maximumMediaFile;
    const MediaBuffer &song = m_features.currentSong->media();
    // The song may have been read twice: only the same bytes count once.
    const bool isShared = preloadedBytes(song.path()).constData() == song.bytes().constData();
    const qint64 current = isShared ? 0 : song.bytes().size();
    return m_preloadCacheBytes + reserved <= cacheLimit &&
           m_preloadCacheBytes + current + m_features.music->bytesInMemory() + reserved <= everythingInMemory;
}

void MediaPreloads::startRead(const QString &path)
{
    inBackground<MediaRead>(
        m_preloadInFlight[path], mediaReader(path), [this, path](const MediaRead &file) { applyRead(path, file); },
        [this, path](const QString &) { applyRead(path, MediaRead::abandoned()); }, Lane::Bulk);
}

void MediaPreloads::applyRead(const QString &path, const MediaRead &file)
{
    m_preloadInFlight.erase(path);
    if (file.ok())
        storePreload(path, file.bytes);
    else
        m_retryAt[path] = QDeadlineTimer(retryAfter);
    writeSessionTrace(u"media.preload.result"_s, {{u"path"_s, QFileInfo(path).fileName()},
                                                  {u"ok"_s, file.ok()},
                                                  {u"reason"_s, file.reason},
                                                  {u"cachedBytes"_s, m_preloadCacheBytes}});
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
