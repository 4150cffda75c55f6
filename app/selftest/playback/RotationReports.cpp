// What the rotation self-test writes down.
#include "selftest/playback/RotationSmoke.h"

#include "diagnostics/Diagnostics.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "operator/KestQtQuickOperatorState.h"
#include "playback/CurrentSong.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "reports/HistoryPanel.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "selftest/SelfTestSupport.h"
#include "sound/KestQtQuickAudioProcessor.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

void addOptions(QJsonObject &report, const RotationOptions &options)
{
    report["resumeExistingSession"] = options.resumeExisting;
    report["expectedPerformances"] = options.rotationCount;
    report["fillerBetweenMilliseconds"] = options.fillerBetweenMs;
    report["targetDurationMilliseconds"] = options.targetDurationMs;
    report["fullPerformance"] = options.fullPerformance;
    report["adjustmentStress"] = options.adjustmentStress;
    report["expectedSingerCount"] = options.expectedSingerCount;
    report["timeoutMilliseconds"] = options.timeoutMs;
}

void addShow(QJsonObject &report, const KestQtQuickOperatorState &show)
{
    report["singerCount"] = show.rotation->singerRows().size();
    report["queueCount"] = show.queue->queueRows().size();
    report["historyCount"] = show.history->historyRows().size();
    report["currentPath"] = show.currentSong->currentPath();
    report["currentTitle"] = show.currentSong->currentTitle();
    report["playbackStatus"] = show.transport->playbackStatus();
    report["fillerTrackCount"] = show.playlists->fillerTracks().size();
    report["fillerMode"] = show.music->fillerMode();
    report["recoveryStatus"] = show.recovery->recoveryStatus();
    report["diagnosticsRows"] = QJsonArray::fromStringList(show.diagnostics->diagnosticsRows());
}

} // namespace

void RotationSmoke::addPerformanceEntry()
{
    const Performance &song = m_performance;
    m_performances.append(QJsonObject{
        {"index", m_counts.performances},
        {"title", song.title},
        {"lastPositionMs", song.lastPositionMs},
        {"durationMs", song.durationMs},
        {"cdgFrames", song.cadence.frames},
        {"averageCdgFrameGapMs", song.cadence.averageGap()},
        {"maxCdgFrameGapMs", song.cadence.maxGap},
        {"mainBuffersDuringPerformance", m_decks.buffers(WatchedDeck::Karaoke) - song.mainBuffersAtStart},
        {"syncStressChangesDuringPerformance", m_syncStressChanges},
        {"adjustmentStressChanges", m_adjustmentStressChanges},
    });
}

void RotationSmoke::addBreakToEntry(const MusicMoment &end)
{
    if (m_performances.isEmpty())
        return;
    const MusicMoment start = m_musicFirstHeard.value_or(end);
    QJsonObject entry = m_performances.last().toObject();
    entry["fillerPositionMs"] = end.positionMs;
    entry["fillerStartPositionMs"] = start.positionMs;
    entry["fillerPlayedMs"] = end.positionMs - start.positionMs;
    entry["fillerElapsedMs"] = end.elapsedMs - start.elapsedMs;
    entry["fillerDeck"] = end.deck == WatchedDeck::MusicA ? "A" : "B";
    m_performances.replace(m_performances.size() - 1, entry);
}

QJsonObject RotationSmoke::report(const QString &exitReason) const
{
    const LastSeen &last = m_lastSeen;
    QJsonObject report = stamped({
        {"ok", false},
        {"status", exitReason},
        {"exitReason", exitReason},
        {"initialCompletedPerformances", m_initialCompletedPerformances},
        {"completedPerformances", m_counts.performances},
        {"fillerStarts", m_counts.breaks},
        {"maxCdgFrameGapMs", m_maxCdgGapMs},
        {"syncStressChanges", m_syncStressChanges},
        {"adjustmentStressChanges", m_adjustmentStressChanges},
        {"lastProgressElapsedMs",
         std::max({last.mainBuffer, last.musicBuffer, last.cdgFrame, last.completedPerformance, last.queueAdvance})},
        {"lastMainBufferElapsedMs", last.mainBuffer},
        {"lastFillerBufferElapsedMs", last.musicBuffer},
        {"lastCdgFrameElapsedMs", last.cdgFrame},
        {"lastCompletedPerformanceElapsedMs", last.completedPerformance},
        {"lastQueueAdvanceElapsedMs", last.queueAdvance},
        {"performances", m_performances},
    });
    addOptions(report, m_options);
    addShow(report, m_show);
    addDeckCounts(report);
    return report;
}

/// The event first: a resumed run must find every song that the report counts.
void RotationSmoke::writeRotationProgressReport()
{
    m_show.recovery->autosaveNow();
    m_show.recovery->flushRecoveryWriter(false);
    writeJsonReportFile(m_reportPath, report(u"running"_s));
}

void RotationSmoke::writeRotationReport(const QString &exitReason)
{
    const auto snapshot = [this](WatchedDeck deck) {
        return QJsonObject::fromVariantMap(m_decks.processor(deck).bufferSnapshot());
    };
    QJsonObject last = report(exitReason);
    last["mainBufferSnapshot"] = snapshot(WatchedDeck::Karaoke);
    last["fillerABufferSnapshot"] = snapshot(WatchedDeck::MusicA);
    last["fillerBBufferSnapshot"] = snapshot(WatchedDeck::MusicB);
    endRun(last, failedChecks());
}

} // namespace kest::qtquick
