#pragma once
#include "base/Feature.h"
#include "rotation/RotationRules.h"

#include <QDeadlineTimer>

namespace kest::qtquick {

/// Who sings next and what, and the advance of the rotation. A song whose file is missing keeps its place and is passed
/// over while others can be played.
class NextPerformance : public Feature
{
public:
    using Feature::Feature;

    /// The next performances in the order in which they will be sung, so many at most. Whatever names who comes next
    /// asks here. The first is what Start starts from a stop. An entry's id is 0 when it is the loaded song.
    QList<QueueEntry> comingUp(int performances) const;
    std::optional<QueueEntry> songToStart() const;
    /// Its singer, and the skipped ones who are passed over until then.
    NextPerformanceCandidate nextPerformanceCandidate() const;
    /// The singer whom Start would start, or who is on stage; 0 for nobody.
    int selectedSingerReadyForPlaybackImpl() const;

    /// Loads what `songToStart` names; false when that is nothing.
    bool loadSongToStart();
    /// Leaves the loaded song and loads the next singer's first one. What does not count as sung returns to its
    /// singer's queue, and the turn is over all the same. False when nobody else can sing: then the loaded song stays.
    bool advanceRotation();
    /// The same for this singer's first song; false when there is none that can be played.
    bool advanceTo(int singerId);
    /// Ends a performance that played to its end.
    void completeCurrentPerformance(const QString &message);
    /// Restarts the song; pressed again soon after, it goes back in the history.
    void previousPerformance();
    /// Once for each song, as a step of that name.
    void moveLiveSingerToEnd(const QString &label);

private:
    /// The ids of the queued songs, for each singer who has any.
    using QueuedSongs = QHash<int, QList<int>>;
    enum class Missing { LeftOut, Included };

    QueuedSongs queuedSongs(Missing missing = Missing::LeftOut) const;
    QList<WalkRow> rotationRows(const QueuedSongs &songs) const;
    NextPerformanceCandidate nextCandidate(const QueuedSongs &songs) const;
    std::optional<int> waitingEntryId(const QueuedSongs &songs) const;
    void tellPassedOver(int nextEntryId) const;
    void passTurn();
    void endSkippedTurns(const QList<int> &singerIds);

    QDeadlineTimer m_restartWindow; ///< Previous goes into the history while it runs.
};

} // namespace kest::qtquick
