#pragma once
#include "selftest/playback/PlaybackRun.h"
#include "selftest/playback/RotationOptions.h"

#include <QJsonArray>

#include <optional>

namespace kest::qtquick {

/// Returns once the first song is started; the run ends the program.
void startPlaybackRotationSmoke(KestQtQuickApp &app, const QString &reportPath);

/// A show that runs unattended: a performance, a Music break, the next performance.
class RotationSmoke : public PlaybackRun
{
public:
    RotationSmoke(KestQtQuickApp &app, const QString &reportPath, const RotationOptions &options);

    void start();

private:
    enum class Phase { Performance, Break };

    /// The performance under way.
    struct Performance
    {
        QString title;
        int mainBuffersAtStart = 0;
        int musicBuffersAtStart = 0;
        FrameCadence cadence;
        qint64 lastPositionMs = 0;
        qint64 durationMs = 0;
        bool stressDone = false;
    };
    /// Where a Music deck stood at a time of the run.
    struct MusicMoment
    {
        qint64 elapsedMs = 0;
        qint64 positionMs = 0;
        WatchedDeck deck = WatchedDeck::MusicA;
    };
    /// When each sign of life was last seen.
    struct LastSeen
    {
        qint64 mainBuffer = 0;
        qint64 musicBuffer = 0;
        qint64 cdgFrame = 0;
        qint64 completedPerformance = 0;
        qint64 queueAdvance = 0;
    };

    void resume();
    void tick() override;
    void beginRotationPerformance();
    void watchPerformance(const QMediaPlayer &player);
    void stressPerformance();
    std::optional<MusicMoment> soundingMusic();
    bool breakIsOver();
    bool targetReached() const;
    bool hasStalled() const;
    void finish();
    void giveUp(const char *check, const QString &reason);

    // RotationReports.cpp
    void addPerformanceEntry();
    void addBreakToEntry(const MusicMoment &end);
    QJsonObject report(const QString &exitReason) const;
    void writeRotationProgressReport();
    void writeRotationReport(const QString &exitReason);

    const RotationOptions m_options;
    Phase m_phase = Phase::Performance;
    Performance m_performance;
    std::optional<MusicMoment> m_musicFirstHeard; ///< In the break under way.
    RotationCounts m_counts;
    int m_initialCompletedPerformances = 0;
    bool m_sessionRestored = true;
    qint64 m_maxCdgGapMs = 0;
    int m_syncStressChanges = 0;
    int m_adjustmentStressChanges = 0;
    LastSeen m_lastSeen;
    std::optional<qsizetype> m_queueCount;
    QJsonArray m_performances;
};

} // namespace kest::qtquick
