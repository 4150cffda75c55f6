#pragma once
#include <QSet>
#include <QString>
#include <QStringList>

#include <array>
#include <optional>

namespace kest::qtquick {

enum class DeckId { A, B };
constexpr std::array bothDecks{DeckId::A, DeckId::B};

/// QML names a deck by a flag.
constexpr DeckId deckFromFlag(bool deckA)
{
    return deckA ? DeckId::A : DeckId::B;
}
constexpr DeckId otherDeck(DeckId id)
{
    return id == DeckId::A ? DeckId::B : DeckId::A;
}
/// Where the crossfader gives this deck alone.
constexpr double crossfaderEnd(DeckId id)
{
    return id == DeckId::A ? -1 : 1;
}
QString deckLetter(DeckId id);

template <typename T>
struct PerDeck
{
    T a{};
    T b{};

    T &operator[](DeckId id) { return id == DeckId::A ? a : b; }
    const T &operator[](DeckId id) const { return id == DeckId::A ? a : b; }
};

enum class DeckStatus { Idle, Paused, Playing, FadingIn, FadingOut };
/// "idle", "paused", "playing", "fadingIn" or "fadingOut", as QML knows it.
QString deckStatusText(DeckStatus status);
/// It sounds and is meant to go on.
bool isFillerDeckActive(DeckStatus status);
/// It sounds, if only until its fade-out ends.
bool isFillerDeckRunning(DeckStatus status);

struct Deck
{
    int index = -1; ///< Into the playlist.
    DeckStatus status = DeckStatus::Idle;
    double positionMilliseconds = 0;
    double durationMilliseconds = 0; ///< Of the track that its player has, which tells it only once.
    bool ended = false;              ///< Its track ran out under a crossfade, and nothing was done about it yet.
    bool failed = false;             ///< Its player has given up, and needs the track anew to try again.

    bool isActive() const { return isFillerDeckActive(status); }
    bool isRunning() const { return isFillerDeckRunning(status); }
    /// Stands at the beginning of that track.
    void cue(int track)
    {
        index = track;
        positionMilliseconds = 0;
    }
};

struct Crossfade
{
    DeckId from = DeckId::A;
    bool automatic = false;
};

/// The random order of Shuffle. A draw stands until something else is heard, so the decks can show and read what comes.
struct Shuffle
{
    bool on = false;
    size_t round = 0; ///< Each has an order of its own.
    QSet<QString> heardInRound;
    QStringList heard; ///< In all rounds, each track where it was heard last.

    /// The smallest comes first; what this round has heard comes in the next.
    size_t rank(const QString &track) const;
};

/// All that decides what the decks do next. The lists are shared, so a copy is cheap.
struct KestFillerState
{
    QStringList tracks;
    PerDeck<QSet<QString>> consumedTracks; ///< What a deck has used up and passes over.
    QSet<QString> failedTracks;            ///< What could not be played since Music was last started.
    Shuffle shuffle;
    PerDeck<Deck> decks;
    std::optional<Crossfade> crossfade;
    double crossfader = 0;
    QString mode;
    bool consumesTracks = false;
    bool autoTransitionEnabled = true;
    PerDeck<bool> autoFadeEnabled{true, true};
    double autoTransitionSeconds = 4;
    double fadeOutSeconds = 0;

    /// Music starts between singers and goes from track to track.
    bool isAutoplay() const;
    bool hasTrack(int index) const { return index >= 0 && index < tracks.size(); }
    /// False for a deck that is wholly behind the crossfader.
    bool isHeard(DeckId id) const { return crossfader != crossfaderEnd(otherDeck(id)); }
    /// The next track that can be played and that this deck has not used up.
    int nextTrack(DeckId id, int from) const;
    /// With Shuffle what was heard before the deck's track, or that track again when there was nothing.
    int previousTrack(DeckId id) const;
    /// The deck begins to sound with its track.
    void noteHeard(DeckId id);
    /// What deck B cues behind deck A; nothing while that has no track.
    int fillerTrackSelection() const;

private:
    QSet<QString> passedOver(DeckId id) const { return consumedTracks[id] | failedTracks; }
};

/// "single", or else "dual".
QString normalizedDeckMode(const QString &mode);
/// "delete", or else "retain".
QString normalizedTrackBehavior(const QString &behavior);

/// The first track after `from` (before it with a step of -1) that is not consumed, going round and trying `from`
/// last. From a negative index the search begins at the list's own beginning or end. -1 when there is none.
int nextUnconsumedFillerTrack(const QStringList &tracks, const QSet<QString> &consumed, int from, int step = 1);
QStringList fillerDeckTrackList(const QStringList &tracks, const QSet<QString> &consumed);
QString fillerDeckTitle(const QStringList &tracks, int index, const QString &fallback);
/// The decks' own tracks, then those that follow: with Shuffle as they are drawn, else after either deck in turns.
QStringList fillerPreloadPaths(const KestFillerState &now, int limit);

} // namespace kest::qtquick
