#include "playback/CurrentSong.h"

#include "audience/AudienceDisplay.h"
#include "base/CoreAccess.h"
#include "base/SessionTrace.h"
#include "playback/CdgFeed.h"
#include "playback/LyricsDisplay.h"
#include "playback/MediaFile.h"
#include "playback/MediaPreloads.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/SessionTimeline.h"

#include <QBuffer>
#include <QDateTime>
#include <QFileInfo>
#include <QJsonObject>
#include <QTimer>

#include <utility>

namespace kest::qtquick {

namespace {

/// Deletes a device once the player's threads have surely let go of it.
void retire(QBuffer *buffer)
{
    if (buffer)
        QTimer::singleShot(3000, buffer, &QObject::deleteLater);
}

} // namespace
void CurrentSong::refreshCurrentPlayback()
{
    kest_core *core = m_features.core.get();
    m_currentSinger = coreText(kest_core_current_singer_name(core));
    m_currentTitle = coreText(kest_core_current_title(core));
    m_currentArtist = coreText(kest_core_current_artist(core));
    const QString path = coreText(kest_core_current_path(core));
    const QString cdgPath = coreText(kest_core_current_cdg_path(core));
    if (path != m_currentPath || cdgPath != m_currentCdgPath || performance.currentMediaReloadRequested) {
        m_currentPath = path;
        m_currentCdgPath = cdgPath;
        performance.currentMediaReloadRequested = false;
        m_features.lyrics->resetForNewSong();
        activateCurrentMediaBuffer();
    }
    m_features.transport->readStatusFromCore();
    m_features.cdgFeed->prepareCdgRenderer();
    m_features.audience->refreshNowPlayingLine();
}

// --- The media the player reads --------------------------------------------------------------------------------------

QIODevice *CurrentSong::currentMediaDevice() const
{
    return m_currentMediaBuffer;
}

QUrl CurrentSong::currentMediaUrl() const
{
    const bool fromFile = m_currentCdgPath.isEmpty() && isVideoMediaPath(m_currentPath);
    return m_currentMediaBuffer || fromFile ? QUrl::fromLocalFile(m_currentPath) : QUrl();
}

void CurrentSong::activateCurrentMediaBuffer()
{
    cancelRead();
    const QString path = m_currentPath.isEmpty() ? QString() : QFileInfo(m_currentPath).absoluteFilePath();
    if (path.isEmpty() || (m_currentCdgPath.isEmpty() && isVideoMediaPath(path))) {
        releaseBuffer();
    } else if (m_currentMediaBuffer && m_currentMediaBufferPath == path) {
        publishBuffer(path, m_currentMediaBytes, u"active-rewind"_s);
    } else if (const QByteArray preloaded = m_features.preloads->preloadedBytes(path); !preloaded.isEmpty()) {
        publishBuffer(path, preloaded, u"preload"_s);
    } else {
        releaseBuffer();
        readInBackground(path);
    }
}

/// A new device for every song: the player's decoder may still be reading the old one when this one is announced.
void CurrentSong::publishBuffer(const QString &path, const QByteArray &bytes, const QString &source)
{
    QBuffer *old = m_currentMediaBuffer;
    m_currentMediaBufferPath = path;
    m_currentMediaBytes = bytes;
    m_currentMediaBuffer = new QBuffer(&m_notify);
    m_currentMediaBuffer->setData(bytes);
    m_currentMediaBuffer->open(QIODevice::ReadOnly);
    Q_EMIT m_notify.currentMediaSourceChanged();
    retire(old);
    QJsonObject details{{u"path"_s, QFileInfo(path).fileName()}, {u"bytes"_s, bytes.size()}, {u"source"_s, source}};
    if (source == u"preload")
        details.insert(u"cached"_s, m_features.preloads->preloadedSongs());
    writeSessionTrace(u"media.preload.activate"_s, details);
}

void CurrentSong::releaseBuffer()
{
    QBuffer *old = std::exchange(m_currentMediaBuffer, nullptr);
    m_currentMediaBufferPath.clear();
    m_currentMediaBytes.clear();
    Q_EMIT m_notify.currentMediaSourceChanged();
    retire(old);
}

void CurrentSong::readInBackground(const QString &path)
{
    writeSessionTrace(u"media.preload.miss"_s, {{u"path"_s, QFileInfo(path).fileName()}});
    const auto cancel = std::make_shared<std::atomic_bool>(false);
    m_activeLoadCancel = cancel;
    inBackground([path, cancel] { return readMediaFile(path, maximumMediaFile, *cancel); },
                 [this, path, cancel](const QVariantMap &result) { applyRead(path, cancel, result); },
                 KestMediaWorkQueue::Playback, cancel);
}

void CurrentSong::applyRead(const QString &path, const KestMediaWorkQueue::CancelFlag &cancel,
                            const QVariantMap &result)
{
    if (cancel != m_activeLoadCancel)
        return;
    m_activeLoadCancel.reset();
    if (result.value(u"ok"_s).toBool()) {
        publishBuffer(path, result.value(u"bytes"_s).toByteArray(), u"active-load"_s);
        return;
    }
    say(u"Could not load media without disk streaming: %1"_s.arg(result.value(u"reason"_s, u"read"_s).toString()));
    Q_EMIT m_notify.currentMediaSourceChanged();
    Q_EMIT m_notify.changed();
}

void CurrentSong::cancelRead()
{
    if (const auto cancel = std::exchange(m_activeLoadCancel, nullptr))
        *cancel = true;
}

// --- The performance -------------------------------------------------------------------------------------------------

bool CurrentSong::hasLoadedPerformance() const
{
    return kest_core_current_song_id(m_features.core.get()) > 0 && !m_currentPath.isEmpty() &&
           !performance.currentPerformanceCompleted;
}

void CurrentSong::performanceLoaded()
{
    performance = {.loadedPerformancePending = true, .currentMediaReloadRequested = true};
    m_features.seeking->resetProgress();
}

void CurrentSong::performanceUnloaded()
{
    performance = {.currentMediaReloadRequested = true};
    m_features.seeking->resetProgress();
}

void CurrentSong::fileCompletedPerformance()
{
    takeCompletedPerformance()();
}

bool CurrentSong::previousFromHistory()
{
    // Written only afterwards, or the song just sung would be the newest to go back to.
    const auto record = takeCompletedPerformance();
    const bool loaded = kest_core_previous(m_features.core.get()) != 0;
    record();
    return loaded;
}

/// Unloads a completed song; the answer writes it into the history.
std::function<void()> CurrentSong::takeCompletedPerformance()
{
    kest_core *core = m_features.core.get();
    if (!performance.currentPerformanceCompleted || kest_core_current_song_id(core) <= 0)
        return [] {};
    // The core's texts last until its next call, so they are copied.
    const QByteArray path = kest_core_current_path(core);
    const QByteArray title = kest_core_current_title(core);
    const QByteArray artist = kest_core_current_artist(core);
    const QByteArray singer = kest_core_current_singer_name(core);
    const int singerId = kest_core_current_singer_id(core);
    kest_core_clear_current(core);
    m_features.timeline->resetTimelineHistory();
    performanceUnloaded();
    return [=] {
        kest_core_restore_history_entry_with_song(core, path, title, artist, singerId, singer,
                                                  double(QDateTime::currentMSecsSinceEpoch()) / 1000);
    };
}

} // namespace kest::qtquick
