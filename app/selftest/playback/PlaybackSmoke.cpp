#include "selftest/playback/PlaybackSmoke.h"

#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "platform/DataLocations.h"
#include "playback/CdgFeed.h"
#include "playback/CurrentSong.h"
#include "playback/LyricsDisplay.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "reports/HistoryPanel.h"
#include "rotation/QueueActivation.h"
#include "selftest/DemoEvent.h"
#include "selftest/SelfTestSupport.h"
#include "selftest/playback/MeterEvidence.h"
#include "selftest/playback/OperatorView.h"
#include "selftest/playback/PlaybackRun.h"
#include "selftest/playback/RotationOptions.h"
#include "selftest/playback/RotationSmoke.h"
#include "settings/ShellLayout.h"
#include "shell/KestQtQuickApp.h"
#include "sound/AudioRoutes.h"
#include "sound/Equalizer.h"
#include "sound/KeyAndTempo.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QMediaPlayer>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

enum class Stage { Start, Pause, Seek, Completion, MusicB, MusicA };
constexpr const char *stageNames[] = {"Start karaoke audio and CDG",     "Pause freezes output",
                                      "Seek with tempo and key changes", "Natural completion",
                                      "Advance to background music B",   "Return to background music A"};

constexpr qint64 timeLimit = 45000;
constexpr qint64 seekTarget = 4000;
constexpr double seekTempo = 1.25;

class PlaybackSmoke : public PlaybackRun
{
public:
    PlaybackSmoke(KestQtQuickApp &app, const QString &reportPath, bool judgesLyrics);

    void start();

private:
    void tick() override;
    void advance();
    void pauseSong(const QMediaPlayer &player);
    void checkPause(const QMediaPlayer &player);
    void checkLyricsSync();
    void checkDoubleClickResets();
    void checkSeek(const QMediaPlayer &player);
    void awaitCompletion(const QMediaPlayer &player);
    bool musicPlayerRuns(WatchedDeck deck);
    void writePlaybackStageReport();
    void finish();

    quint64 karaokeFrames() const { return m_decks.processor(WatchedDeck::Karaoke).renderedFrames(); }

    const bool m_judgesLyrics;
    const bool m_realSong = qEnvironmentVariableIsSet("KEST_MEDIA_SMOKE_AUDIO");
    OperatorView m_view;
    MeterWatch m_meters{m_show, m_decks, m_view, m_reportPath};
    Stage m_stage = Stage::Start;
    bool m_complete = false;
    FrameCadence m_cadence;
    int m_syncStressChanges = 0;
    bool m_playerHasMoved = false; ///< With the seek, at once.

    /// How things stood when the song was paused.
    struct
    {
        qint64 position = 0;
        quint64 renderedFrames = 0; ///< A moment later, when the output has heard of it.
        QDeadlineTimer watchedUntil = QDeadlineTimer::Forever;
        QString cdgFrameUrl;
    } m_pause;
};

PlaybackSmoke::PlaybackSmoke(KestQtQuickApp &app, const QString &reportPath, bool judgesLyrics)
    : PlaybackRun(app, reportPath)
    , m_judgesLyrics(judgesLyrics)
    , m_view(app)
{
    connect(&m_show, &OperatorSignals::cdgFrameSampled, this, [this] {
        if (m_stage == Stage::Completion)
            m_cadence.addFrame(elapsed());
    });
}

void PlaybackSmoke::start()
{
    writePlaybackStageReport();
    startTicking(100ms);
    m_show.transport->playPause();
}

void PlaybackSmoke::tick()
{
    const Stage before = m_stage;
    m_meters.sample();
    advance();
    if (m_stage != before)
        writePlaybackStageReport();
    if (m_complete || elapsed() >= timeLimit)
        finish();
}

/// One stage at most. A stage whose player is missing waits.
void PlaybackSmoke::advance()
{
    const QMediaPlayer *player = m_decks.player(WatchedDeck::Karaoke);
    switch (m_stage) {
    case Stage::Start:
        // The player runs on by itself; on a busy machine the program, and its lyrics, hear of that later.
        if (player && player->position() > 700 && m_show.seeking->playbackPositionMilliseconds() > 700)
            pauseSong(*player);
        break;
    case Stage::Pause:
        if (player && m_pause.watchedUntil.hasExpired())
            checkPause(*player);
        break;
    case Stage::Seek:
        if (player && player->position() >= seekTarget)
            checkSeek(*player);
        break;
    case Stage::Completion:
        if (player)
            awaitCompletion(*player);
        break;
    case Stage::MusicB:
        if (!musicPlayerRuns(WatchedDeck::MusicB))
            break;
        m_checks["nativeFillerBPlaying"] = true;
        m_checks["fillerAdvancedToB"] = m_decks.isPlaying(WatchedDeck::MusicB);
        m_stage = Stage::MusicA;
        break;
    case Stage::MusicA:
        m_complete = m_show.music->fillerDeckAIndex() == 2 && m_decks.isPlaying(WatchedDeck::MusicA) &&
                     musicPlayerRuns(WatchedDeck::MusicA);
        if (m_complete)
            m_checks["fillerReturnedToA"] = true;
        break;
    }
}

void PlaybackSmoke::pauseSong(const QMediaPlayer &player)
{
    m_pause.cdgFrameUrl = m_show.cdgFeed->cdgFrameDataUrl();
    m_checks["mainPositionAdvanced"] = true;
    m_checks["nativePlayerStarted"] = player.isPlaying();
    m_checks["cdgLoaded"] = !m_show.currentSong->currentCdgPath().isEmpty() && !m_pause.cdgFrameUrl.isEmpty();
    m_show.transport->playPause();
    // On a busy machine this comes late, and the next tick must not overtake it.
    QTimer::singleShot(50ms, Qt::PreciseTimer, this, [this] {
        m_pause.renderedFrames = karaokeFrames();
        m_pause.watchedUntil.setRemainingTime(351ms);
    });
    m_pause.position = player.position();
    m_stage = Stage::Pause;
}

void PlaybackSmoke::checkPause(const QMediaPlayer &player)
{
    const qint64 position = player.position();
    m_checks["pauseStable"] =
        player.playbackState() == QMediaPlayer::PausedState && std::abs(position - m_pause.position) < 150;
    m_checks["processedOutputPaused"] = karaokeFrames() == m_pause.renderedFrames;
    checkLyricsSync();
    checkDoubleClickResets();
    m_checks["cdgSyncAudioUnchanged"] = player.position() == position;

    m_show.keyAndTempo->setPlaybackKeySemitones(3);
    m_show.keyAndTempo->setPlaybackTempo(seekTempo);
    m_show.seeking->seekPlayback(seekTarget);
    m_playerHasMoved = player.position() >= seekTarget; // playing on, it would get there too
    m_show.transport->playPause();
    m_stage = Stage::Seek;
}

/// Leaves the lyrics at their limit, for the double click to bring back.
void PlaybackSmoke::checkLyricsSync()
{
    LyricsDisplay &lyrics = *m_show.lyrics;
    const QImage before = m_view.grabCdgFrame();
    lyrics.setLyricsSyncMilliseconds(5000);
    const QImage after = m_view.grabCdgFrame();
    m_checks["cdgSyncAdvance"] = !before.isNull() && !after.isNull() && before != after;
    lyrics.setLyricsSyncMilliseconds(-5000);
    lyrics.setLyricsSyncMilliseconds(0);
    m_checks["cdgSyncRewind"] = !before.isNull() && m_view.grabCdgFrame() == before;
    lyrics.setLyricsSyncMilliseconds(99999);
    m_checks["cdgSyncBounded"] = lyrics.lyricsSyncMilliseconds() == lyrics.lyricsSyncLimit();
}

void PlaybackSmoke::checkDoubleClickResets()
{
    KeyAndTempo &sound = *m_show.keyAndTempo;
    sound.setPlaybackTempo(1.15);
    sound.setPlaybackKeySemitones(2);
    m_checks["tempoDoubleClickReset"] = m_view.doubleClickNamedItem(u"tempoResetValue"_s) && sound.playbackTempo() == 1;
    m_checks["keyDoubleClickReset"] =
        m_view.doubleClickNamedItem(u"keyResetValue"_s) && sound.playbackKeySemitones() == 0;
    m_checks["cdgSyncDoubleClickReset"] =
        m_view.doubleClickNamedItem(u"syncResetValue"_s) && m_show.lyrics->lyricsSyncMilliseconds() == 0;
}

void PlaybackSmoke::checkSeek(const QMediaPlayer &player)
{
    const QString frameUrl = m_show.cdgFeed->cdgFrameDataUrl();
    m_checks["seekAndResume"] = player.isPlaying() && m_playerHasMoved;
    m_checks["tempoApplied"] =
        std::abs(player.playbackRate() - seekTempo * m_show.sound->karaoke().decodingPace()) < 0.001;
    m_checks["cdgChangedAfterSeek"] = !frameUrl.isEmpty() && frameUrl != m_pause.cdgFrameUrl;
    if (m_realSong) {
        for (int round = syncStressRounds(); round > 0; --round)
            sweepLyricsSync(m_syncStressChanges);
        m_show.lyrics->setLyricsSyncMilliseconds(0);
        ++m_syncStressChanges;
    }
    m_stage = Stage::Completion;
}

void PlaybackSmoke::awaitCompletion(const QMediaPlayer &player)
{
    if (m_realSong && player.position() >= 10000) {
        m_checks["realSongShortRun"] = player.isPlaying();
        m_checks["cdgFrameCadenceObserved"] =
            m_cadence.frames >= 20 && m_cadence.maxGap <= FrameCadence::longestSteadyGap;
        m_complete = true;
    } else if (EventReader(m_show.core.get()).isStopped()) {
        m_checks["naturalCompletion"] = player.error() == QMediaPlayer::NoError;
        m_show.transport->nextPerformance();
        m_checks["historyRecordedOnNextLoad"] = m_show.history->historyRows().size() == 1;
        m_show.music->setFillerMode(u"continuous"_s);
        m_show.session->confirmSessionReady(); // Music asks for it
        m_show.music->toggleFillerAutoplay();
        m_stage = Stage::MusicB;
    }
}

bool PlaybackSmoke::musicPlayerRuns(WatchedDeck deck)
{
    const QMediaPlayer *player = m_decks.player(deck);
    return player && player->isPlaying() && player->position() > 100;
}

void PlaybackSmoke::writePlaybackStageReport()
{
    const int stage = int(m_stage);
    writeJsonReportFile(m_reportPath, stamped({{"ok", false},
                                               {"status", "running"},
                                               {"stage", stage},
                                               {"currentStep", stageNames[stage]},
                                               {"checks", m_checks}}));
    writeSessionTrace(u"workflow.playback.stage"_s, {{"stage", stage}, {"name", stageNames[stage]}});
    m_view.takePicture(m_reportPath + u".png"_s);
}

void PlaybackSmoke::finish()
{
    const auto everyPlayedDeck = [this](const auto &holds) {
        return m_realSong ? holds(WatchedDeck::Karaoke) : std::ranges::all_of(watchedDecks, holds);
    };
    m_checks["decodedAudioOnAllDecks"] =
        everyPlayedDeck([this](WatchedDeck deck) { return m_decks.buffers(deck) > 0; });
    m_checks["processedAudioOnAllDecks"] =
        everyPlayedDeck([this](WatchedDeck deck) { return m_decks.processor(deck).renderedFrames() != 0; });
    m_checks["noAudioRouteErrors"] = m_decks.audioRouteErrors().isEmpty();
    m_meters.addChecks(m_checks, m_realSong);

    QJsonObject report = stamped({
        {"stage", int(m_stage)},
        {"cdgFrameCount", m_cadence.frames},
        {"averageCdgFrameGapMs", m_cadence.averageGap()},
        {"maxCdgFrameGapMs", m_cadence.maxGap},
        {"syncStressChanges", m_syncStressChanges},
        {"decodedBufferObservationAvailable", m_decks.buffers(WatchedDeck::Karaoke) > 0},
        {"status", m_show.feedback->status()},
        {"scope", "Real QML player state/position; decoded and processed audio required; no acoustic loopback or "
                  "sync-tolerance measurement"},
    });
    addDeckCounts(report);
    m_meters.addEvidence(report);
    m_show.transport->stopPlayback();
    m_show.music->stopFillerDecks();
    m_view.waitForPictures();
    QStringList failures = failedChecks(m_judgesLyrics ? QString() : u"cdg"_s);
    if (!m_complete)
        failures.prepend(detailText("\"%1\" did not end", stageNames[int(m_stage)]));
    endRun(report, failures);
}

/// The built-in song lies beside the first Music track, unless that is the user's own: nothing is written there.
bool giveDemoSongLyrics(KestQtQuickOperatorState &show, const QString &cdgPath)
{
    const QString root = isolatedDataRoot();
    const QString target =
        QDir::cleanPath(QFileInfo(show.music->fillerDeckAPath()).absolutePath() + u"/applause.cdg"_s);
    if (root.isEmpty() || !target.startsWith(QDir::cleanPath(root) + u'/')) {
        qCritical("The playback self-test will not write %s: it is outside its own data", qPrintable(target));
        return false;
    }
    QFile::remove(target);
    QFile::copy(cdgPath, target);
    prepareUiSmokeFixture(show);
    return true;
}

void stageFirstSong(KestQtQuickOperatorState &show)
{
    show.transport->setKaraokeSkipSeconds(0); // or the song would be "under way" before anything has played
    show.music->setFillerMode(u"off"_s);
    show.volumes->setMusicVolume(0.05);
    show.music->setFillerVolume(0.05);
    show.activation->activateQueueEntry(0);
    show.shellLayout->setKaraokePanelCollapsed(false);
    show.shellLayout->setFillerPanelCollapsed(false);
    show.music->setFillerDeckMode(u"dual"_s);
    show.equalizer->setEqualizerAppliesToFiller(false);
    show.music->setShowFillerDeckEqualizer(false);
}

} // namespace

void clearPlaybackSmokeOutputs(const QString &reportPath)
{
    if (reportPath.isEmpty())
        return;
    if (!asksForRotation() || !readRotationOptions().resumeExisting)
        clearOutput(reportPath);
    clearOutput(reportPath + u".png"_s);
    for (const WatchedDeck deck : watchedDecks)
        clearOutput(meterPicturePath(reportPath, deck));
}

void startPlaybackSmoke(KestQtQuickApp &app, const QString &reportPath, const QString &cdgPath)
{
    if (asksForRotation())
        return startPlaybackRotationSmoke(app, reportPath);
    KestQtQuickOperatorState &show = app.operatorState();
    show.profiles->completeStartupProfileSelection();
    prepareUiSmokeFixture(show);
    if (!cdgPath.isEmpty() && !giveDemoSongLyrics(show, cdgPath))
        return app.finishStartupSelfTest(selfTestFailed);
    stageFirstSong(show);
    if (waitForStartToSettle(app))
        (new PlaybackSmoke(app, reportPath, !cdgPath.isEmpty()))->start();
}

} // namespace kest::qtquick
