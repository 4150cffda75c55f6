#pragma once
#include "music/MusicState.h"

namespace kest::qtquick {

/// What a step wants of a deck's player.
enum class DeckMedia {
    Follow,   ///< Let go of a track that is no longer the deck's; take the new one if it is in memory.
    Activate, ///< Have the track ready, reading it if need be. One that is held stays where it is.
    Restart,  ///< The same, from its beginning.
};

/// One step of the decks: the state after it, and what else has to happen.
struct KestFillerTransition
{
    explicit KestFillerTransition(KestFillerState before) : state(std::move(before)) {}

    KestFillerState state;
    PerDeck<DeckMedia> media;
    std::optional<DeckId> startFadeIn;
    bool goesBack = false; ///< To a track that was heard before: Previous finds its way from there.
    bool saveSettings = false;
    QString statusText; ///< Empty leaves the status line as it is.
};
/// Nothing when the step does not apply.
using DeckStep = std::optional<KestFillerTransition>;

// By the operator's hand
/// A sounding deck fades the new track in, a silent one only cues it.
DeckStep fillerDeckLoadTransition(const KestFillerState &now, DeckId id, int index);
DeckStep fillerDeckPlayPauseTransition(const KestFillerState &now, DeckId id);
DeckStep fillerDeckStepTransition(const KestFillerState &now, DeckId id, bool forward);
DeckStep fillerDeckStopTransition(const KestFillerState &now, DeckId id);
DeckStep fillerDecksStopTransition(const KestFillerState &now);
DeckStep fillerDeckEjectTransition(const KestFillerState &now, DeckId id);
DeckStep fillerManualCrossfadeTransition(const KestFillerState &now, DeckId from);
DeckStep fillerAutoplayToggleTransition(const KestFillerState &now);
/// After Shuffle was switched: the silent deck gets what now follows the other one.
DeckStep fillerOrderTransition(const KestFillerState &now);

// Around a singer
DeckStep fillerDeckFadeOutTransition(const KestFillerState &now);
DeckStep fillerBetweenSingersTransition(const KestFillerState &now);

// What players and timers report
DeckStep completeFillerFadeIn(const KestFillerState &now, DeckId id);
DeckStep completeFillerFadeOutTransition(const KestFillerState &now, DeckId id);
/// The deck has no output: it stops.
DeckStep fillerDeckErrorReport(const KestFillerState &now, DeckId id, const QString &message);
/// The deck's track cannot be played. While Music plays on by itself, the next one takes its place; else the deck
/// stops.
DeckStep fillerTrackErrorReport(const KestFillerState &now, DeckId id, const QString &message);
/// Applies once the deck's position is within the transition time of its end.
DeckStep fillerAutomaticCrossfadeTransition(const KestFillerState &now, DeckId from);
DeckStep fillerCrossfadeFinishedTransition(const KestFillerState &now);
/// The track has played to its end: in the autoplay modes a cut to the other deck.
DeckStep fillerDeckFinishedTransition(const KestFillerState &now, DeckId id);

} // namespace kest::qtquick
