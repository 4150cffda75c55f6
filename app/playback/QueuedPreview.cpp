#include "playback/QueuedPreview.h"

#include "playback/CdgRendering.h"
#include "playback/CurrentSong.h"
#include "playback/QueuedMedia.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/NextPerformance.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"

#include <QDateTime>
#include <QFileInfo>

namespace kest::qtquick {

namespace {

constexpr int keptThumbnails = 24;

/// A file that is replaced or edited gets a new key.
QString cdgThumbnailKey(const QString &path)
{
    const QFileInfo file(path);
    return file.exists() ? u"%1\n%2\n%3"_s.arg(file.absoluteFilePath())
                               .arg(file.size())
                               .arg(file.lastModified().toMSecsSinceEpoch())
                         : path;
}

QVariantMap firstRow(const QVariantList &rows, const QString &key, int value)
{
    for (const QVariant &row : rows) {
        const QVariantMap map = row.toMap();
        if (map.value(key).toInt() == value)
            return map;
    }
    return {};
}

} // namespace

void QueuedPreview::refreshNextPerformance()
{
    const QVariantMap entry = nextEntry();
    const QString title = entry.value(u"title"_s).toString();
    const QString singer = entry.value(u"singer"_s).toString();
    const QString cdgPath = entry.value(u"cdgPath"_s).toString();
    const bool sameSong =
        title == m_queuedPreviewTitle && singer == m_queuedPreviewSinger && cdgPath == m_queuedPreviewCdgPath;
    if (sameSong && (cdgPath.isEmpty() || m_thumbnailPending || !m_queuedPreviewCdgFrameDataUrl.isEmpty()))
        return;
    if (m_queuedPreviewCancel)
        *m_queuedPreviewCancel = true;
    m_queuedPreviewTitle = title;
    m_queuedPreviewSinger = singer;
    m_queuedPreviewCdgPath = cdgPath;
    m_queuedPreviewCdgFrameDataUrl.clear();
    m_thumbnailPending = !cdgPath.isEmpty();
    ++m_queuedPreviewGeneration;
    if (m_thumbnailPending)
        renderThumbnail();
}

QVariantMap QueuedPreview::nextEntry() const
{
    const CurrentSong &song = *m_features.currentSong;
    const QVariantList rows = m_features.queue->queueRows();
    if (song.performance.pendingLoadedEntryId > 0)
        return firstRow(rows, u"id"_s, song.performance.pendingLoadedEntryId);
    if (song.performance.loadedPerformancePending && song.hasLoadedPerformance())
        return {{u"title"_s, song.currentTitle()},
                {u"singer"_s, song.currentSinger()},
                {u"cdgPath"_s, song.currentCdgPath()}};
    const int singerId = m_features.nextPerformance->nextPerformanceCandidate().singerId;
    return singerId > 0 ? firstRow(rows, u"singerId"_s, singerId) : QVariantMap();
}

void QueuedPreview::renderThumbnail()
{
    m_queuedPreviewCancel = std::make_shared<std::atomic_bool>(false);
    inBackground(
        [path = m_queuedPreviewCdgPath, cache = m_cdgThumbnailCache] {
            const QString key = cdgThumbnailKey(path);
            const QString known = cache.value(key);
            return QVariantMap{{u"key"_s, key}, {u"frame"_s, known.isEmpty() ? renderCdgThumbnail(path) : known}};
        },
        [this, generation = m_queuedPreviewGeneration](const QVariantMap &result) {
            if (generation != m_queuedPreviewGeneration)
                return;
            m_thumbnailPending = false;
            m_queuedPreviewCdgFrameDataUrl = result.value(u"frame"_s).toString();
            if (!m_queuedPreviewCdgFrameDataUrl.isEmpty()) {
                const QString key = result.value(u"key"_s).toString();
                m_cdgThumbnailCache[key] = m_queuedPreviewCdgFrameDataUrl;
                m_cdgThumbnailOrder.removeOne(key);
                m_cdgThumbnailOrder.append(key);
                while (m_cdgThumbnailOrder.size() > keptThumbnails)
                    m_cdgThumbnailCache.remove(m_cdgThumbnailOrder.takeFirst());
            }
            Q_EMIT m_notify.changed();
        },
        KestMediaWorkQueue::General, m_queuedPreviewCancel);
}

QVariantMap QueuedPreview::selectedSingerPreviewEntry() const
{
    const QVariantList rows = m_features.queue->selectedSingerQueueRows();
    return rows.isEmpty() ? QVariantMap() : rows.first().toMap();
}

bool QueuedPreview::selectedSingerReadyForPlayback() const
{
    const int selected = m_features.rotation->selectedSingerId();
    if (selected <= 0 || !selectedSingerHasQueuedSong())
        return false;
    const bool running = m_features.transport->playbackStatus() != u"stopped";
    return selected == (running ? kest_core_current_singer_id(m_features.core.get())
                                : m_features.nextPerformance->selectedSingerReadyForPlaybackImpl());
}

QString QueuedPreview::selectedSingerPreviewTitle() const
{
    return selectedSingerPreviewEntry().value(u"title"_s).toString();
}

QString QueuedPreview::selectedSingerPreviewSinger() const
{
    return selectedSingerPreviewEntry().value(u"singer"_s).toString();
}

QString QueuedPreview::selectedSingerPreviewCdgPath() const
{
    return selectedSingerPreviewEntry().value(u"cdgPath"_s).toString();
}

double QueuedPreview::selectedSingerPreviewDurationMilliseconds() const
{
    const QVariantMap entry = selectedSingerPreviewEntry();
    if (const double known = entry.value(u"durationMilliseconds"_s).toDouble(); known > 0)
        return known;
    const bool playing = entry.value(u"playing"_s).toBool();
    if (const double reported = m_features.seeking->playbackDurationMilliseconds(); playing && reported > 0)
        return reported;
    return double(m_features.queuedMedia->durationMilliseconds(entry.value(u"path"_s).toString()));
}

} // namespace kest::qtquick
