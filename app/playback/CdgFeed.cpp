#include "playback/CdgFeed.h"

#include "base/Clock.h"
#include "base/SessionTrace.h"
#include "platform/DriveAccess.h"
#include "playback/CurrentSong.h"
#include "playback/KestCdgImageProvider.h"
#include "playback/LyricsDisplay.h"
#include "playback/PlaybackRules.h"
#include "playback/Seeking.h"

#include <QDateTime>
#include <QFileInfo>

#include <algorithm>
#include <atomic>
#include <utility>

namespace kest::qtquick {

namespace {

/// The renderer remembers the screens it passes. Afterwards no seek takes long, however long and busy the lyrics are.
bool walkThrough(kest_cdg_renderer *renderer, const QString &path, const StopSign &stop)
{
    constexpr qint64 bytesPerSecond = 300 * 24;
    constexpr qint64 step = 60;
    const qint64 end = QFileInfo(path).size() / bytesPerSecond + step;
    for (qint64 second = step; second <= end && !stop; second += step)
        kest_cdg_renderer_render(renderer, double(second));
    return !stop;
}

/// The whole file: the drive is not needed any more.
CdgRenderer readLyrics(const QString &path, const std::atomic_bool &cancel)
{
    auto lyrics = askDrive(
        cancel,
        [path](const StopSign &stop) {
            CdgRenderer renderer(kest_cdg_renderer_create());
            if (kest_cdg_renderer_load(renderer.get(), path.toUtf8()) != 1 || !walkThrough(renderer.get(), path, stop))
                renderer.reset();
            return renderer;
        },
        drivePatience);
    return lyrics ? std::move(*lyrics) : nullptr;
}

} // namespace

/// The lyrics may have been read before there was a window to show them.
void CdgFeed::setCdgImageProvider(KestCdgImageProvider *provider)
{
    m_cdgImageProvider = provider;
    m_cdgPublishedFrameSerial = ~0ULL;
    redrawNext();
    if (provider)
        redrawShownPosition();
}

void CdgFeed::prepareCdgRenderer()
{
    const QString path = m_features.currentSong->currentCdgPath();
    if (m_features.shuttingDown ||
        path == (m_cdgRendererPendingPath.isEmpty() ? m_cdgRendererPath : m_cdgRendererPendingPath))
        return;
    m_cdgLoad.cancel();
    if (m_cdgRenderer)
        m_ready[m_cdgRendererPath] = std::move(m_cdgRenderer);
    m_cdgRendererPath.clear();
    m_cdgRendererPendingPath = path;
    m_cdgFrameDataUrl.clear();
    m_cdgFrameIndex = -1;
    m_cdgPublishedFrameSerial = ~0ULL;
    statistics = {};
    if (m_cdgImageProvider)
        m_cdgImageProvider->clearFrame();
    Q_EMIT m_notify.cdgFrameChanged();

    ++m_songSerial;
    if (path.isEmpty())
        return;
    if (auto ready = m_ready.extract(path)) {
        adopt(std::move(ready.mapped()), path);
        return;
    }
    inBackground<CdgRenderer>(
        m_cdgLoad, [path](const std::atomic_bool &cancel) { return readLyrics(path, cancel); },
        [this, path](CdgRenderer renderer) { adopt(std::move(renderer), path); },
        [this](const QString &) { m_cdgRendererPendingPath.clear(); }, // the next refresh asks again
        Lane::Playback);
}

void CdgFeed::putOffLoading()
{
    m_cdgLoad.cancel();
    m_cdgRendererPendingPath.clear();
}

void CdgFeed::preloadLyrics(QStringList paths)
{
    paths.removeIf(
        [this](const QString &path) { return path == m_cdgRendererPath || path == m_cdgRendererPendingPath; });
    const auto isUnwanted = [&](const auto &lyrics) { return !paths.contains(lyrics.first); };
    std::erase_if(m_ready, isUnwanted);
    std::erase_if(m_preloads, isUnwanted);
    for (const QString &path : paths) {
        if (m_ready.contains(path) || m_preloads.contains(path))
            continue;
        inBackground<CdgRenderer>(
            m_preloads[path], [path](const std::atomic_bool &cancel) { return readLyrics(path, cancel); },
            [this, path](CdgRenderer renderer) {
                m_preloads.erase(path);
                if (renderer)
                    m_ready[path] = std::move(renderer);
            },
            [this, path](const QString &) { m_preloads.erase(path); }, Lane::Bulk);
    }
}

void CdgFeed::adopt(CdgRenderer renderer, const QString &path)
{
    constexpr double firstPicture = 250;
    m_cdgRendererPendingPath.clear();
    if (!renderer)
        return;
    m_cdgRenderer = std::move(renderer);
    m_cdgRendererPath = path;
    renderCdgFrame(std::max(m_features.seeking->playbackPositionMilliseconds(), firstPicture));
}

bool CdgFeed::renderCdgFrame(double positionMilliseconds)
{
    if (!m_cdgRenderer)
        return false;
    const CdgFrameTime frame = cdgFrameForPosition(positionMilliseconds, m_features.lyrics->lyricsSyncMilliseconds());
    if (frame.index == m_cdgFrameIndex)
        return false;
    const Stopwatch clock;
    if (kest_cdg_renderer_render(m_cdgRenderer.get(), frame.milliseconds / 1000) != 1)
        return false;
    m_shownPosition = positionMilliseconds;
    const bool wentBack = frame.index < std::exchange(m_cdgFrameIndex, frame.index);
    const bool published = publishPicture();
    measure(clock.elapsedMilliseconds(), wentBack);
    Q_EMIT m_notify.cdgFrameSampled();
    if (published)
        Q_EMIT m_notify.cdgFrameChanged();
    return published;
}

bool CdgFeed::publishPicture()
{
    const quint64 serial = kest_cdg_renderer_changed_frames(m_cdgRenderer.get());
    if (serial == std::exchange(m_cdgPublishedFrameSerial, serial) || !m_cdgImageProvider)
        return false;
    const QImage picture = cdgPicture(m_cdgRenderer.get());
    if (picture.isNull())
        return false;
    m_cdgImageProvider->setFrame(picture);
    m_cdgFrameDataUrl = u"image://kest-cdg/live/%1/%2"_s.arg(m_songSerial).arg(serial);
    return true;
}

void CdgFeed::measure(double milliseconds, bool wentBack)
{
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    const qint64 gap = wentBack || statistics.lastRenderAt < 0 ? -1 : now - statistics.lastRenderAt;
    ++statistics.renders;
    statistics.totalMilliseconds += milliseconds;
    statistics.maxMilliseconds = std::max(statistics.maxMilliseconds, milliseconds);
    statistics.gapTotal += std::max<qint64>(gap, 0);
    statistics.gapMax = std::max(statistics.gapMax, gap);
    statistics.lastRenderAt = now;
    recordTiming(u"Playback.CDGRender"_s, milliseconds, u"300x216"_s);
    if (!qEnvironmentVariableIsSet("KEST_SESSION_TRACE_STDOUT") ||
        (statistics.renders % 30 != 0 && milliseconds <= 12 && gap <= 250))
        return;
    writeSessionTrace(u"cdg.frame.sample"_s, {{u"frames"_s, qint64(statistics.renders)},
                                              {u"bucket"_s, m_cdgFrameIndex},
                                              {u"renderMs"_s, milliseconds},
                                              {u"gapMs"_s, gap},
                                              {u"maxRenderMs"_s, statistics.maxMilliseconds},
                                              {u"maxGapMs"_s, statistics.gapMax},
                                              {u"syncChanges"_s, statistics.syncChanges}});
}

} // namespace kest::qtquick
