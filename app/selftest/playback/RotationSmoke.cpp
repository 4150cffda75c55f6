#include "selftest/playback/RotationSmoke.h"

#include "base/SessionTrace.h"
#include "diagnostics/Diagnostics.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/CurrentSong.h"
#include "playback/LyricsDisplay.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "reports/HistoryPanel.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "selftest/DemoEvent.h"
#include "selftest/SelfTestSupport.h"
#include "shell/KestQtQuickApp.h"
#include "sound/KeyAndTempo.h"

#include <QMediaPlayer>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

void restoreShow(KestQtQuickOperatorState &show)
{
    const auto waitForRestore = [&show] { waitUntil([&show] { return show.shuttingDown || !show.isBusy(); }, 30s); };
    waitForRestore(); // the start-up's own, beside which another would be refused
    if (show.shuttingDown)
        return;
    show.recovery->restoreEventRecovery();
    waitForRestore();
}

} // namespace

void startPlaybackRotationSmoke(KestQtQuickApp &app, const QString &reportPath)
{
    KestQtQuickOperatorState &show = app.operatorState();
    const RotationOptions options = readRotationOptions();
    show.profiles->completeStartupProfileSelection();
    if (options.resumeExisting)
        restoreShow(show);
    else
        prepareUiSmokeFixture(show);
    if (!waitForStartToSettle(app))
        return;
    show.transport->setKaraokeSkipSeconds(0); // or a song would be long enough before anything has played
    show.diagnostics->setDiagnosticsEnabled(true);
    show.music->setFillerMode(u"between"_s);
    show.volumes->setMusicVolume(0.04);
    show.music->setFillerVolume(0.04);
    (new RotationSmoke(app, reportPath, options))->start();
}

RotationSmoke::RotationSmoke(KestQtQuickApp &app, const QString &reportPath, const RotationOptions &options)
    : PlaybackRun(app, reportPath)
    , m_options(options)
{
    m_decks.onBuffer = [this](WatchedDeck deck) {
        (deck == WatchedDeck::Karaoke ? m_lastSeen.mainBuffer : m_lastSeen.musicBuffer) = elapsed();
    };
    connect(&m_show, &OperatorSignals::cdgFrameSampled, this, [this] {
        if (m_phase != Phase::Performance)
            return;
        m_lastSeen.cdgFrame = elapsed();
        m_performance.cadence.addFrame(m_lastSeen.cdgFrame);
        m_maxCdgGapMs = std::max(m_maxCdgGapMs, m_performance.cadence.maxGap);
    });
}

void RotationSmoke::start()
{
    if (m_options.resumeExisting)
        resume();
    writeSessionTrace(u"workflow.playback.rotation.start"_s,
                      {{"performances", m_options.rotationCount}, {"syncStressRounds", m_options.syncStressRounds}});
    startTicking(50ms);
    m_phase = Phase::Break;
    if (m_counts.performances < m_options.rotationCount) {
        m_show.transport->playPause();
        beginRotationPerformance();
    } else { // nobody is left to sing, so the last break is played again
        m_counts.breaks = std::max(0, m_counts.breaks - 1);
        m_show.music->startBetweenSingers();
    }
}

void RotationSmoke::resume()
{
    const SungSongs sung{EventReader(m_show.core.get()).historyCount(),
                         m_show.currentSong->performance().currentPerformanceCompleted};
    m_counts = resumedCounts(readJsonReportFile(m_reportPath), sung, m_options.rotationCount);
    m_initialCompletedPerformances = m_counts.performances;
    m_sessionRestored = sung.count() >= m_counts.performances;
}

void RotationSmoke::tick()
{
    const qsizetype queued = m_show.queue->queueRows().size();
    if (std::exchange(m_queueCount, queued).value_or(queued) != queued)
        m_lastSeen.queueAdvance = elapsed();
    const QMediaPlayer *player = m_decks.player(WatchedDeck::Karaoke);
    if (!player)
        return giveUp("nativePlayerFound", u"missing karaoke media player"_s);

    if (m_phase == Phase::Performance) {
        watchPerformance(*player);
    } else if (breakIsOver()) {
        ++m_counts.breaks;
        writeRotationProgressReport();
        if (targetReached() || m_counts.performances >= m_options.rotationCount)
            return finish();
        m_show.transport->nextPerformance();
        m_show.transport->playPause();
        beginRotationPerformance();
    } else if (elapsed() > m_options.timeoutMs) {
        return giveUp("timedOut", u"timed out waiting for background music"_s);
    }

    if (hasStalled())
        giveUp("karaokeProgressedRecently", u"stalled waiting for next karaoke performance"_s);
    else if (elapsed() > m_options.timeoutMs)
        giveUp("timedOut", u"timed out"_s);
}

// --- A performance ---------------------------------------------------------------------------------------------------

void RotationSmoke::beginRotationPerformance()
{
    m_performance = {};
    m_performance.title = m_show.currentSong->currentTitle();
    m_performance.mainBuffersAtStart = m_decks.buffers(WatchedDeck::Karaoke);
    m_performance.musicBuffersAtStart = m_decks.musicBuffers();
    m_musicFirstHeard.reset();
    m_phase = Phase::Performance;
}

void RotationSmoke::watchPerformance(const QMediaPlayer &player)
{
    Performance &song = m_performance;
    const bool full = m_options.fullPerformance;
    const qint64 position = player.position();
    song.lastPositionMs = std::max(song.lastPositionMs, position);
    song.durationMs = std::max(song.durationMs, player.duration());
    if (position > 650 && !std::exchange(song.stressDone, true))
        stressPerformance();

    const bool mediaSeen =
        song.cadence.frames >= (full ? 20 : 8) && m_decks.buffers(WatchedDeck::Karaoke) > song.mainBuffersAtStart;
    const bool done = full ? EventReader(m_show.core.get()).isStopped() && song.lastPositionMs >= song.durationMs - 1500
                           : position > 1800 && player.isPlaying();
    if (!mediaSeen || !done)
        return;
    ++m_counts.performances;
    addPerformanceEntry();
    m_lastSeen.completedPerformance = elapsed();
    m_phase = Phase::Break;
    if (!full)
        m_show.transport->finishCurrentPlayback();
}

void RotationSmoke::stressPerformance()
{
    const auto adjust = [this](std::initializer_list<double> tempos, std::initializer_list<int> keys) {
        if (!m_options.adjustmentStress)
            return;
        for (const double tempo : tempos)
            m_show.keyAndTempo->setPlaybackTempo(tempo);
        for (const int key : keys)
            m_show.keyAndTempo->setPlaybackKeySemitones(key);
        m_adjustmentStressChanges += int(tempos.size() + keys.size());
    };
    for (int round = 0; round < m_options.syncStressRounds; ++round) {
        adjust({0.85, 1.0, 1.15, 1.25}, {-3, 0, 3, -1, 1});
        sweepLyricsSync(m_syncStressChanges);
    }
    adjust({1.0}, {0});
    m_show.lyrics->setLyricsSyncMilliseconds(0);
    ++m_syncStressChanges;
}

// --- A break ---------------------------------------------------------------------------------------------------------

/// Nothing until a deck is audible and has decoded something.
std::optional<RotationSmoke::MusicMoment> RotationSmoke::soundingMusic()
{
    if (m_decks.musicBuffers() <= m_performance.musicBuffersAtStart)
        return std::nullopt;
    for (const DeckId id : bothDecks) {
        if (!m_show.music->deck(id).isActive())
            continue;
        const WatchedDeck deck = id == DeckId::A ? WatchedDeck::MusicA : WatchedDeck::MusicB;
        const QMediaPlayer *player = m_decks.player(deck);
        return MusicMoment{elapsed(), player ? player->position() : 0, deck};
    }
    return std::nullopt;
}

bool RotationSmoke::breakIsOver()
{
    const std::optional<MusicMoment> now = soundingMusic();
    if (!now)
        return false;
    if (!m_musicFirstHeard)
        m_musicFirstHeard = now;
    // The clock decides when a deck began another track meanwhile.
    const qint64 wanted = m_options.fillerBetweenMs;
    const bool enough = wanted < 1 || now->positionMs - m_musicFirstHeard->positionMs >= wanted ||
                        now->elapsedMs - m_musicFirstHeard->elapsedMs >= wanted + 500;
    if (enough)
        addBreakToEntry(*now);
    return enough;
}

// --- The end ---------------------------------------------------------------------------------------------------------

bool RotationSmoke::targetReached() const
{
    return m_options.targetDurationMs > 0 && elapsed() >= m_options.targetDurationMs;
}

/// Music plays on, and no karaoke follows.
bool RotationSmoke::hasStalled() const
{
    const qint64 longAgo = elapsed() - m_options.stallMs;
    return m_counts.performances > 0 && m_counts.performances < m_options.rotationCount && m_queueCount > 0 &&
           std::max({m_lastSeen.completedPerformance, m_lastSeen.mainBuffer, m_lastSeen.cdgFrame}) < longAgo &&
           m_lastSeen.musicBuffer > longAgo;
}

void RotationSmoke::finish()
{
    const bool onTarget = targetReached();
    m_show.transport->nextPerformance();
    m_show.transport->stopPlayback();
    m_show.music->stopFillerDecks();
    const int performances = m_counts.performances;
    m_checks = {
        {"completedExpectedPerformances", onTarget || performances == m_options.rotationCount},
        {"metTargetDuration", elapsed() >= m_options.targetDurationMs},
        {"resumedSessionRestored", m_sessionRestored},
        {"singerCountMatched", m_show.rotation->singerRows().size() == m_options.expectedSingerCount},
        {"queueDrained", onTarget || m_show.queue->queueRows().isEmpty()},
        {"historyRecorded", m_show.history->historyRows().size() >= performances - 1},
        {"fillerBetweenEveryPerformance", m_counts.breaks == performances},
        {"fillerTracksLoaded", m_show.playlists->fillerTracks().size() >= 20},
        {"mainAudioDecoded", performances - m_initialCompletedPerformances <= m_decks.buffers(WatchedDeck::Karaoke)},
        {"fillerAudioDecoded", m_decks.musicBuffers() > 0},
        {"cdgCadence", m_maxCdgGapMs <= FrameCadence::longestSteadyGap},
        {"noAudioRouteErrors", m_decks.audioRouteErrors().isEmpty()},
    };
    writeRotationReport(failedChecks().isEmpty() ? u"passed"_s : u"failed"_s);
}

void RotationSmoke::giveUp(const char *check, const QString &reason)
{
    m_checks[QLatin1StringView(check)] = false;
    writeRotationReport(reason);
}

} // namespace kest::qtquick
