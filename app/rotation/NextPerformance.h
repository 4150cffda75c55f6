#pragma once
#include "base/Feature.h"
#include "rotation/RotationRules.h"

namespace kest::qtquick {

/// Who sings next and what, and the advance of the rotation.
class NextPerformance : public Feature
{
public:
    using Feature::Feature;

    NextPerformanceCandidate nextPerformanceCandidate() const;
    /// Loads the candidate's first song; skipped singers who were passed over are ready again at the end of the
    /// rotation.
    bool advanceRotation();
    /// Ends a performance that played to its end.
    void completeCurrentPerformance(const QString &message);
    /// Restarts the song; pressed again soon after, it goes back in the history.
    void previousPerformance();
    /// The singer whom Play would start now, 0 for nobody.
    int selectedSingerReadyForPlaybackImpl() const;

private:
    void endSkippedTurns(const QList<int> &singerIds);
    void moveCompletedSingerToEnd();

    qint64 m_previousRestartPressedAt = 0;
};

} // namespace kest::qtquick
