#include "playback/CurrentSong.h"

#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "rotation/CoreAccess.h"
#include "rotation/SessionTimeline.h"

#include <QDateTime>

namespace kest::qtquick {
void CurrentSong::refreshCurrentPlayback()
{
    kest_core *core = m_features.core.get();
    m_currentSinger = coreText(kest_core_current_singer_name(core));
    m_currentTitle = coreText(kest_core_current_title(core));
    m_currentArtist = coreText(kest_core_current_artist(core));
    m_currentPath = coreText(kest_core_current_path(core));
    m_currentCdgPath = coreText(kest_core_current_cdg_path(core));
    m_features.transport->readStatusFromCore();
}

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
