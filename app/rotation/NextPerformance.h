#pragma once
#include "base/Feature.h"
#include "rotation/RotationRules.h"

#include <QDeadlineTimer>

namespace kest::qtquick {

/// Who sings next and what, and the advance of the rotation.
class NextPerformance : public Feature
{
public:
    using Feature::Feature;

    NextPerformanceCandidate nextPerformanceCandidate() const;
    /// What Play starts from a stop, and so what the Start buttons and the preview name; during a song, what comes
    /// next. The entry's id is 0 when it is the loaded song.
    std::optional<QueueEntry> songToStart() const;
    /// Loads the candidate's first song; skipped singers who were passed over are ready again at the end of the
    /// rotation.
    bool advanceRotation();
    /// Ends a performance that played to its end.
    void completeCurrentPerformance(const QString &message);
    /// Restarts the song; pressed again soon after, it goes back in the history.
    void previousPerformance();
    /// The singer whom Play would start now, 0 for nobody.
    int selectedSingerReadyForPlaybackImpl() const;
    /// Once for each song that was started, as a step of that name.
    void moveLiveSingerToEnd(const QString &label);

private:
    bool liveSingerMustMove() const;
    int firstReadySinger() const;
    void endSkippedTurns(const QList<int> &singerIds);

    QDeadlineTimer m_restartWindow; ///< Previous goes into the history while it runs.
};

} // namespace kest::qtquick
