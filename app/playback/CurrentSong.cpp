#include "playback/CurrentSong.h"

#include "audience/AudienceDisplay.h"
#include "base/SessionTrace.h"
#include "platform/Heap.h"
#include "playback/CdgFeed.h"
#include "playback/DriveFile.h"
#include "playback/LyricsDisplay.h"
#include "playback/MediaFile.h"
#include "playback/MediaPreloads.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/RotationRules.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "sound/KeyAndTempo.h"

#include <QDateTime>
#include <QFileInfo>
#include <QJsonObject>

namespace kest::qtquick {

namespace {

double secondsSince1970()
{
    return double(QDateTime::currentMSecsSinceEpoch()) / 1000;
}

} // namespace

void CurrentSong::refreshCurrentPlayback()
{
    m_features.transport->readStatusFromCore(); // first, or the player would start a song that was only loaded
    const auto [singer, song] = event().loaded().value_or(LoadedPerformance());
    m_currentSinger = singer.name;
    m_currentTitle = song.title;
    m_currentArtist = song.artist;
    const QString &path = song.path;
    const QString &cdgPath = song.cdgPath;
    if (path != m_currentPath || cdgPath != m_currentCdgPath || m_currentMediaReloadRequested) {
        m_currentPath = path;
        m_currentCdgPath = cdgPath;
        m_currentMediaReloadRequested = false;
        m_features.lyrics->resetForNewSong();
        activateCurrentMediaBuffer();
    }
    m_features.cdgFeed->prepareCdgRenderer();
    m_features.audience->refreshNowPlayingLine();
}

// --- The media the player reads --------------------------------------------------------------------------------------

QUrl CurrentSong::currentMediaUrl() const
{
    return m_media.device() ? QUrl::fromLocalFile(m_currentPath) : QUrl();
}

QIODevice *CurrentSong::openVideo(const QUrl &file)
{
    return new DriveFile(file.toLocalFile(), &m_notify);
}

void CurrentSong::activateCurrentMediaBuffer()
{
    m_mediaRead.cancel();
    const QString path = m_currentPath.isEmpty() ? QString() : QFileInfo(m_currentPath).absoluteFilePath();
    if (path.isEmpty()) {
        releaseBuffer();
    } else if (m_currentCdgPath.isEmpty() && isVideoMediaPath(path)) {
        m_media.playFromDrive(path);
        Q_EMIT m_notify.currentMediaSourceChanged();
    } else if (m_media.holds(path)) {
        publishBuffer(path, m_media.bytes(), u"active-rewind"_s);
    } else if (const QByteArray preloaded = m_features.preloads->preloadedBytes(path); !preloaded.isEmpty()) {
        publishBuffer(path, preloaded, u"preload"_s);
    } else {
        releaseBuffer();
        readInBackground(path);
    }
}

void CurrentSong::publishBuffer(const QString &path, const QByteArray &bytes, const QString &source)
{
    m_media.hold(path, bytes);
    Q_EMIT m_notify.currentMediaSourceChanged();
    QJsonObject details{{u"path"_s, QFileInfo(path).fileName()}, {u"bytes"_s, bytes.size()}, {u"source"_s, source}};
    if (source == u"preload")
        details.insert(u"cached"_s, m_features.preloads->preloadedSongs());
    writeSessionTrace(u"media.preload.activate"_s, details);
}

void CurrentSong::releaseBuffer()
{
    m_media.release();
    Q_EMIT m_notify.currentMediaSourceChanged();
}

void CurrentSong::readInBackground(const QString &path)
{
    writeSessionTrace(u"media.preload.miss"_s, {{u"path"_s, QFileInfo(path).fileName()}});
    inBackground<MediaRead>(
        m_mediaRead, mediaReader(path, drivePatience),
        [this, path](const MediaRead &file) {
            if (file.ok())
                publishBuffer(path, file.bytes, u"active-load"_s);
            else
                reportUnread(file);
        },
        [this](const QString &) { reportUnread(MediaRead::abandoned()); }, Lane::Playback);
}

void CurrentSong::reportUnread(const MediaRead &file)
{
    Q_EMIT m_notify.currentMediaSourceChanged();
    m_features.cdgFeed->putOffLoading();
    m_features.transport->giveUpSong(file.failureText());
}

// --- The performance -------------------------------------------------------------------------------------------------

bool CurrentSong::hasLoadedPerformance() const
{
    return event().loadedSongId() > 0 && !m_currentPath.isEmpty() && !m_performance.currentPerformanceCompleted;
}

std::optional<HistoryEntry> CurrentSong::endedPerformance() const
{
    const std::optional<LoadedPerformance> loaded = event().loaded();
    if (!m_performance.currentPerformanceCompleted || !loaded)
        return std::nullopt;
    return HistoryEntry{kest_core_next_history_id(m_features.core.get()), loaded->singer, loaded->song,
                        m_performance.beganAt};
}

void CurrentSong::performanceLoaded()
{
    performanceUnloaded();
    m_performance.loadedPerformancePending = true;
    m_features.rotation->welcomeBack(event().loadedSingerId());
}

void CurrentSong::performanceUnloaded()
{
    if (m_performance.isOnStage())
        performanceOver();
    m_performance = {};
    m_currentMediaReloadRequested = true;
    m_features.seeking->resetProgress();
}

/// A song that was not sung to its end is still the one that Play starts, and the buttons name it.
void CurrentSong::performanceRestored(bool completed, double heardMilliseconds, double beganAt)
{
    performanceUnloaded();
    const bool began = completed || heardMilliseconds > 0;
    if (began && beganAt <= 0) // an earlier version did not note it
        beganAt = secondsSince1970();
    if (event().loadedSongId() > 0)
        m_performance = {.loadedPerformancePending = !completed,
                         .currentPerformanceCompleted = completed,
                         .singerMoved = completed,
                         .heardMilliseconds = heardMilliseconds,
                         .beganAt = beganAt};
}

void CurrentSong::performanceBegins()
{
    m_currentMediaReloadRequested |= m_performance.failed; // the drive may be back
    refreshCurrentPlayback();
}

void CurrentSong::performanceStarted()
{
    m_performance = {.currentPerformanceStarted = true,
                     .singerMoved = m_performance.singerMoved,
                     .heardMilliseconds = m_performance.heardMilliseconds,
                     .beganAt = m_performance.isUnderWay() ? m_performance.beganAt : secondsSince1970()};
}

void CurrentSong::noteProgress(double milliseconds)
{
    constexpr double longestReport = 1000; // The player reports more often. More at once is a seek.
    if (milliseconds > 0 && milliseconds <= longestReport && event().isPlaying())
        m_performance.heardMilliseconds += milliseconds;
}

void CurrentSong::performanceStopped()
{
    m_performance.loadedPerformancePending = !m_performance.currentPerformanceCompleted;
}

void CurrentSong::performanceFinished()
{
    if (m_performance.currentPerformanceStarted && !m_performance.failed)
        performanceCompleted();
    m_performance.loadedPerformancePending = !m_performance.currentPerformanceCompleted;
}

void CurrentSong::completeIfSung()
{
    if (countsAsSung(m_performance.heardMilliseconds, m_performance.failed))
        performanceCompleted();
}

void CurrentSong::performanceCompleted()
{
    if (!m_performance.isOnStage())
        return;
    m_performance.currentPerformanceCompleted = true;
    performanceOver();
}

void CurrentSong::performanceFailed()
{
    m_performance.failed = !m_performance.currentPerformanceCompleted;
    if (!countsAsSung(m_performance.heardMilliseconds, m_performance.failed))
        m_performance.heardMilliseconds = 0; // that was no turn, also when the next attempt is given up in silence
    m_performance.loadedPerformancePending = !m_performance.currentPerformanceCompleted;
}

void CurrentSong::performanceOver()
{
    m_features.keyAndTempo->returnToNormal();
    returnFreedMemory();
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
    const std::optional<HistoryEntry> sung = endedPerformance();
    if (!sung)
        return [] {};
    kest_core *core = m_features.core.get();
    kest_core_clear_current(core);
    m_features.timeline->resetTimelineHistory();
    performanceUnloaded();
    return [core, sung = *sung] {
        kest_core_restore_history_entry_with_song(core, sung.song.path.toUtf8(), sung.song.title.toUtf8(),
                                                  sung.song.artist.toUtf8(), sung.singer.id, sung.singer.name.toUtf8(),
                                                  sung.playedAt);
    };
}

} // namespace kest::qtquick
