#include "playback/QueuedPreview.h"

#include "platform/DriveAccess.h"
#include "playback/CdgRendering.h"
#include "playback/CurrentSong.h"
#include "playback/QueuedMedia.h"
#include "playback/Seeking.h"
#include "rotation/NextPerformance.h"
#include "rotation/SingerRotation.h"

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

QString shownTitle(const std::optional<QueueEntry> &entry)
{
    if (!entry)
        return {};
    return entry->song.title.isEmpty() ? u"Untitled"_s : entry->song.title;
}

} // namespace

void QueuedPreview::refreshNextPerformance()
{
    const std::optional<QueueEntry> entry = m_features.nextPerformance->songToStart();
    const QString title = shownTitle(entry);
    const QString singer = entry ? entry->singer.name : QString();
    const QString cdgPath = entry ? entry->song.cdgPath : QString();
    m_queuedPreviewPath = entry ? entry->song.path : QString();
    const bool sameSong =
        title == m_queuedPreviewTitle && singer == m_queuedPreviewSinger && cdgPath == m_queuedPreviewCdgPath;
    if (sameSong && (cdgPath.isEmpty() || m_thumbnail.isRunning() || !m_queuedPreviewCdgFrameDataUrl.isEmpty()))
        return;
    m_thumbnail.cancel();
    m_queuedPreviewTitle = title;
    m_queuedPreviewSinger = singer;
    m_queuedPreviewCdgPath = cdgPath;
    m_queuedPreviewCdgFrameDataUrl.clear();
    if (!cdgPath.isEmpty())
        renderThumbnail();
}

double QueuedPreview::queuedPreviewDurationMilliseconds() const
{
    return double(m_features.queuedMedia->durationMilliseconds(m_queuedPreviewPath));
}

void QueuedPreview::renderThumbnail()
{
    inBackground<Thumbnail>(
        m_thumbnail, askingDrive([path = m_queuedPreviewCdgPath, cache = m_cdgThumbnailCache](const StopSign &) {
            const QString key = cdgThumbnailKey(path);
            const QString known = cache.value(key);
            return Thumbnail{key, known.isEmpty() ? renderCdgThumbnail(path) : known};
        }),
        [this](const Thumbnail &thumbnail) { showThumbnail(thumbnail); },
        [](const QString &) {}); // without a picture, the next refresh asks again
}

void QueuedPreview::showThumbnail(const Thumbnail &thumbnail)
{
    m_queuedPreviewCdgFrameDataUrl = thumbnail.frameDataUrl;
    if (!thumbnail.frameDataUrl.isEmpty()) {
        m_cdgThumbnailCache[thumbnail.key] = thumbnail.frameDataUrl;
        m_cdgThumbnailOrder.removeOne(thumbnail.key);
        m_cdgThumbnailOrder.append(thumbnail.key);
        while (m_cdgThumbnailOrder.size() > keptThumbnails)
            m_cdgThumbnailCache.remove(m_cdgThumbnailOrder.takeFirst());
    }
    Q_EMIT m_notify.changed();
}

std::optional<QueueEntry> QueuedPreview::selectedSingerPreviewEntry() const
{
    const int singerId = m_features.rotation->selectedSingerId();
    if (singerId <= 0)
        return std::nullopt;
    if (const auto next = event().isStopped() ? m_features.nextPerformance->songToStart() : std::nullopt;
        next && next->singer.id == singerId)
        return next;
    if (const auto loaded = event().loaded();
        loaded && loaded->singer.id == singerId && m_features.currentSong->hasLoadedPerformance())
        return QueueEntry{0, loaded->singer, loaded->song};
    return event().queueEntry(event().firstQueueEntryId(singerId));
}

bool QueuedPreview::selectedSingerReadyForPlayback() const
{
    const int selected = m_features.rotation->selectedSingerId();
    return selected > 0 && selectedSingerHasQueuedSong() &&
           selected == m_features.nextPerformance->selectedSingerReadyForPlaybackImpl();
}

QString QueuedPreview::selectedSingerPreviewTitle() const
{
    return shownTitle(selectedSingerPreviewEntry());
}

QString QueuedPreview::selectedSingerPreviewSinger() const
{
    return selectedSingerPreviewEntry().value_or(QueueEntry()).singer.name;
}

QString QueuedPreview::selectedSingerPreviewCdgPath() const
{
    return selectedSingerPreviewEntry().value_or(QueueEntry()).song.cdgPath;
}

double QueuedPreview::selectedSingerPreviewDurationMilliseconds() const
{
    const std::optional<QueueEntry> entry = selectedSingerPreviewEntry();
    if (!entry)
        return 0;
    if (const double reported = m_features.seeking->playbackDurationMilliseconds(); entry->id == 0 && reported > 0)
        return reported;
    return double(m_features.queuedMedia->durationMilliseconds(entry->song.path));
}

} // namespace kest::qtquick
