#include "operator/PublishedState.h"

#include "appearance/Appearance.h"
#include "audience/AudienceDisplay.h"
#include "base/Clock.h"
#include "base/Feedback.h"
#include "diagnostics/Diagnostics.h"
#include "hotkeys/Hotkeys.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "music/MusicDecks.h"
#include "playback/CurrentSong.h"
#include "playback/MediaPreloads.h"
#include "playback/QueuedMedia.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteSingers.h"
#include "reports/HistoryPanel.h"
#include "reports/Statistics.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/WaitTimes.h"
#include "sound/AudioRoutes.h"
#include "sound/Equalizer.h"
#include "sound/KeyAndTempo.h"

namespace kest::qtquick {

void PublishedState::start()
{
    QObject::connect(&m_notify, &OperatorSignals::changed, &m_notify, [this] { onOperatorStateChanged(); });
    QObject::connect(&m_notify, &OperatorSignals::changed, &m_notify, &OperatorSignals::tonightBarRowsChanged);
    QObject::connect(&m_notify, &OperatorSignals::changed, &m_notify, &OperatorSignals::recoveryStateChanged);
}

void PublishedState::refreshPublishedState()
{
    const Stopwatch clock;
    refreshRotation();
    const int performances = m_features.history->rebuildHistoryRows();
    m_features.statistics->recordStatisticsSnapshotIfChanged();
    m_features.statistics->rebuildStatisticsRows();
    m_features.diagnostics->recordTimingMetric(
        u"Refresh.PublishedState"_s, clock.elapsedMilliseconds(),
        u"%1 singers, %2 queue, %3 history"_s.arg(m_features.rotation->singers().size())
            .arg(m_features.queue->queueRows().size())
            .arg(performances));
    m_features.diagnostics->rebuildRows();
    m_features.equalizer->activateEqualizerContext();
    m_features.recovery->autosaveSoon();
    Q_EMIT m_notify.changed();
}

void PublishedState::refreshRotation()
{
    ++m_features.publishedStateRevision;
    m_features.currentSong->refreshCurrentPlayback();
    m_features.volumes->readFromCore();
    m_features.mediaIndex->readSongCount();
    m_features.timeline->refreshCounts();
    m_features.remoteSingers->registerRotationSingersForRemote();
    m_features.rotation->forgetSingersWhoLeft();
    m_features.queue->collectEntries();
    m_features.mediaFolders->refreshQueueMediaIssues();
    m_features.queue->rebuildSelectedSingerQueueRows();
    m_features.preloads->refreshQueuedMediaPreloads();
    m_features.audience->refreshUpNextLine();
    m_features.seeking->clearProgressWhenStopped();
    m_features.queuedMedia->refreshQueueDurations();
    m_features.rotation->rebuildSingerRows();
    m_features.remoteRequests->refreshRemoteQueueRows();
}

void PublishedState::publishDerivedState()
{
    if (m_playbackSnapshot.isEmpty() || m_playbackSnapshot.first() != m_features.transport->playbackStatus())
        Q_EMIT m_notify.audienceMarqueeChanged();
    if (const QVariantList values = playbackValues(); values != m_playbackSnapshot) {
        m_playbackSnapshot = values;
        Q_EMIT m_notify.tonightBarRowsChanged();
        Q_EMIT m_notify.playbackControlsChanged();
    }
    if (const QVariantList values = equalizerValues(); values != m_equalizerSnapshot) {
        m_equalizerSnapshot = values;
        Q_EMIT m_notify.equalizerChanged();
    }
    m_features.feedback->publishStatus();
}

void PublishedState::onOperatorStateChanged()
{
    publishDerivedState();
    Q_EMIT m_notify.audienceMarqueeChanged();
    Q_EMIT m_notify.audiencePresentationChanged();
    m_features.appearance->publishAppearanceChanged();
    publishHotkeys();
    m_features.waitTimes->rotationProjectionTick();
    if (const int selected = m_features.rotation->selectedSingerIndex(); selected != m_selectedSingerIndex) {
        m_selectedSingerIndex = selected;
        Q_EMIT m_notify.singerSelectionChanged();
    }
    Q_EMIT m_notify.diagnosticsChanged();
}

void PublishedState::publishHotkeys()
{
    const QVariantList rows = m_features.hotkeys->hotkeyRows();
    const QVariantList hotbar = m_features.hotkeys->functionKeyHotbarRows();
    if (rows == m_hotkeyRows && hotbar == m_functionKeyHotbarRows)
        return;
    m_hotkeyRows = rows;
    m_functionKeyHotbarRows = hotbar;
    Q_EMIT m_notify.hotkeysChanged();
}

QVariantList PublishedState::playbackValues() const
{
    const Transport &transport = *m_features.transport;
    const Volumes &volumes = *m_features.volumes;
    const MusicDecks &music = *m_features.music;
    return {transport.playbackStatus(),
            m_features.keyAndTempo->playbackTempo(),
            m_features.keyAndTempo->playbackKeySemitones(),
            volumes.appVolume(),
            volumes.musicVolume(),
            transport.primaryPlaybackButtonTitle(),
            volumes.effectiveMusicVolume(),
            music.fillerDeckAStatus(),
            music.fillerDeckBStatus(),
            music.fillerVolume(),
            music.fillerCrossfader(),
            music.fillerDeckAGain(),
            music.fillerDeckBGain(),
            music.fillerFadeInSeconds(),
            music.fillerFadeOutSeconds(),
            music.fillerAutoTransitionSeconds(),
            music.fillerAutoTransitionEnabled(),
            music.fillerDeckAAutoFadeEnabled(),
            music.fillerDeckBAutoFadeEnabled(),
            music.fillerCrossfaderCurve(),
            music.fillerAutomaticTransitionInProgress(),
            m_features.seeking->jogSeconds(),
            transport.karaokeSkipSeconds(),
            volumes.introFadeSeconds(),
            volumes.outroFadeSeconds()};
}

QVariantList PublishedState::equalizerValues() const
{
    const Equalizer &equalizer = *m_features.equalizer;
    // Each list is one value: appending it plainly would append its elements.
    return {QVariant(equalizer.equalizerGains()), QVariant(equalizer.fillerDeckAEqualizerGains()),
            QVariant(equalizer.fillerDeckBEqualizerGains()), equalizer.equalizerBandsLocked(),
            equalizer.fillerEqualizerRouteEnabled()};
}

} // namespace kest::qtquick
