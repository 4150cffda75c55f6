#include "music/DeckRules.h"

#include "base/Literals.h"
#include "kest_core.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

using enum DeckId;
using enum DeckStatus;

/// Begins a step that a running crossfade does not survive; the crossfader stays where it has got to.
KestFillerTransition interrupting(const KestFillerState &now)
{
    KestFillerTransition step(now);
    step.state.crossfade.reset();
    return step;
}

KestFillerTransition askingForMusic(const KestFillerState &now)
{
    KestFillerTransition step(now);
    step.statusText = u"Choose Music first"_s;
    return step;
}

void cueFromStart(KestFillerTransition &step, DeckId id, int index)
{
    step.state.decks[id].cue(index);
    step.media[id] = DeckMedia::Restart;
}

void stop(KestFillerTransition &step, DeckId id)
{
    cueFromStart(step, id, step.state.decks[id].index);
    step.state.decks[id].status = Idle;
    step.state.decks[id].durationMilliseconds = 0; // until its player has the track anew
}

void fadeInAlone(KestFillerTransition &step, DeckId id)
{
    step.state.decks[id].status = FadingIn;
    step.state.crossfader = crossfaderEnd(id);
    step.startFadeIn = id;
}

/// The deck leaves its track, which is used up by that where the operator wants it so.
void markFillerTrackConsumed(KestFillerTransition &step, DeckId id)
{
    KestFillerState &state = step.state;
    const QString track = state.tracks.value(state.decks[id].index);
    if (!state.consumesTracks || track.isEmpty() || state.consumedTracks[id].contains(track))
        return;
    state.consumedTracks[id].insert(track);
    step.saveSettings = true;
}

/// What a deck without a track begins with. A playlist that is all used up starts over.
int firstTrack(const KestFillerState &now, DeckId id)
{
    return std::max(0, id == A ? now.nextTrack(A, -1) : now.fillerTrackSelection());
}

/// Autoplay always begins on deck A, with the next track waiting on deck B.
KestFillerTransition autoplayStart(const KestFillerState &now, DeckStatus deckBStatus, DeckMedia media)
{
    KestFillerTransition step = interrupting(now);
    step.state.failedTracks.clear();
    PerDeck<Deck> &decks = step.state.decks;
    if (!now.hasTrack(decks.a.index))
        decks.a.cue(firstTrack(step.state, A));
    decks.b.cue(step.state.fillerTrackSelection());
    decks.b.status = deckBStatus;
    fadeInAlone(step, A);
    step.media = {media, media};
    return step;
}

/// The incoming deck plays at full level from the start: it is the crossfader that brings it in.
KestFillerTransition crossfadeStart(const KestFillerState &now, Crossfade crossfade, const QString &verb)
{
    KestFillerTransition step(now);
    const DeckId to = otherDeck(crossfade.from);
    step.state.crossfade = crossfade;
    step.state.crossfader = crossfaderEnd(crossfade.from);
    step.state.decks[to].status = Playing;
    step.statusText = u"%1 from Music deck %2 to %3"_s.arg(verb, deckLetter(crossfade.from), deckLetter(to));
    return step;
}

void cutTo(KestFillerTransition &step, DeckId id)
{
    step.state.crossfader = crossfaderEnd(id);
    step.state.decks[id].status = Playing;
    step.media[id] = DeckMedia::Activate;
}

void handOverFromA(KestFillerTransition &step)
{
    KestFillerState &state = step.state;
    if (!state.hasTrack(state.decks.b.index))
        return;
    cutTo(step, B);
    state.decks.a.cue(state.nextTrack(A, state.decks.b.index));
}

void handOverFromB(KestFillerTransition &step)
{
    KestFillerState &state = step.state;
    if (!state.hasTrack(state.decks.b.index))
        return;
    state.decks.a.cue(state.nextTrack(A, state.decks.b.index));
    state.decks.b.cue(state.fillerTrackSelection());
    if (state.decks.a.index >= 0)
        cutTo(step, A);
    else
        state.decks.a.status = Paused;
}

/// Ends a crossfade in favour of the other deck: two tracks must not stay mixed.
void letOtherPlayOn(KestFillerTransition &step, DeckId id)
{
    step.state.crossfade.reset();
    step.state.crossfader = crossfaderEnd(otherDeck(id));
    step.state.decks[id].status = Paused;
}

DeckStep statusChange(const KestFillerState &now, DeckId id, DeckStatus from, DeckStatus to)
{
    if (now.decks[id].status != from)
        return std::nullopt;
    KestFillerTransition step(now);
    step.state.decks[id].status = to;
    return step;
}

} // namespace

// --- By the operator's hand ------------------------------------------------------------------------------------------

DeckStep fillerDeckLoadTransition(const KestFillerState &now, DeckId id, int index)
{
    if (!now.hasTrack(index))
        return std::nullopt;
    KestFillerTransition step(now);
    step.state.failedTracks.clear();
    cueFromStart(step, id, index);
    const bool comesIn = now.crossfade && now.crossfade->from != id; // the crossfade brings in the new track instead
    if (now.crossfade && !comesIn) {
        letOtherPlayOn(step, id);
    } else if (!comesIn) {
        step.state.decks[id].status = now.decks[id].isActive() ? FadingIn : Paused;
        if (now.decks[id].isActive())
            step.startFadeIn = id;
    }
    step.saveSettings = true;
    step.statusText = u"Loaded %1 on Music deck %2"_s.arg(fillerDeckTitle(now.tracks, index, {}), deckLetter(id));
    return step;
}

DeckStep fillerDeckPlayPauseTransition(const KestFillerState &now, DeckId id)
{
    if (now.tracks.isEmpty())
        return askingForMusic(now);
    if (now.decks[id].isActive()) {
        KestFillerTransition step(now);
        if (now.crossfade && now.crossfade->from != id) { // the other deck plays on after all
            step.state.crossfade.reset();
            step.state.crossfader = crossfaderEnd(otherDeck(id));
        }
        step.state.decks[id].status = now.fadeOutSeconds > 0 ? FadingOut : Paused;
        step.statusText = u"Music deck %1 pausing"_s.arg(deckLetter(id));
        return step;
    }
    KestFillerTransition step = interrupting(now);
    step.state.failedTracks.clear();
    if (!now.hasTrack(now.decks[id].index))
        step.state.decks[id].cue(firstTrack(step.state, id));
    fadeInAlone(step, id);
    step.media[id] = DeckMedia::Activate;
    step.statusText = u"Music deck %1 playing"_s.arg(deckLetter(id));
    return step;
}

DeckStep fillerDeckStepTransition(const KestFillerState &now, DeckId id, bool forward)
{
    if (now.tracks.isEmpty())
        return std::nullopt;
    KestFillerTransition left(now);
    markFillerTrackConsumed(left, id);
    Deck &deck = left.state.decks[id];
    const int index = forward ? left.state.nextTrack(id, deck.index) : left.state.previousTrack(id);
    if (DeckStep step = fillerDeckLoadTransition(left.state, id, index)) {
        step->goesBack = !forward;
        Deck &other = step->state.decks[otherDeck(id)];
        if (now.shuffle.on && !other.isRunning() && other.index == index) // it would come again at once
            other.cue(step->state.nextTrack(otherDeck(id), index));
        step->statusText =
            u"Selected %1 track for Music deck %2"_s.arg(forward ? u"next"_s : u"previous"_s, deckLetter(id));
        return step;
    }
    deck.cue(-1);
    if (now.crossfade)
        letOtherPlayOn(left, id);
    else if (deck.isRunning())
        deck.status = Paused;
    return left;
}

DeckStep fillerDeckStopTransition(const KestFillerState &now, DeckId id)
{
    KestFillerTransition step = interrupting(now);
    stop(step, id);
    step.saveSettings = true;
    step.statusText = u"Music deck %1 stopped"_s.arg(deckLetter(id));
    return step;
}

DeckStep fillerDecksStopTransition(const KestFillerState &now)
{
    KestFillerTransition step = interrupting(now);
    for (const DeckId id : bothDecks)
        stop(step, id);
    step.statusText = u"Music decks stopped"_s;
    return step;
}

DeckStep fillerDeckEjectTransition(const KestFillerState &now, DeckId id)
{
    KestFillerTransition step = interrupting(now);
    step.state.decks[id] = {};
    step.saveSettings = true;
    step.statusText = u"Music deck %1 ejected"_s.arg(deckLetter(id));
    return step;
}

DeckStep fillerManualCrossfadeTransition(const KestFillerState &now, DeckId from)
{
    const DeckId to = otherDeck(from);
    if (now.crossfade || !now.decks[from].isActive())
        return std::nullopt;
    int target = now.decks[to].index;
    if (!now.hasTrack(target))
        target = to == B ? now.fillerTrackSelection() : now.nextTrack(A, now.decks.b.index);
    if (target < 0 || target == now.decks[from].index)
        return std::nullopt;
    KestFillerTransition step = crossfadeStart(now, {from, false}, u"Manually transitioning"_s);
    cueFromStart(step, to, target);
    markFillerTrackConsumed(step, from);
    return step;
}

DeckStep fillerAutoplayToggleTransition(const KestFillerState &now)
{
    if (now.decks.a.isRunning() || now.decks.b.isRunning()) {
        KestFillerTransition step = interrupting(now);
        for (const DeckId id : bothDecks) {
            if (now.decks[id].status != Idle)
                step.state.decks[id].status = Paused;
        }
        step.statusText = u"Music autoplay paused"_s;
        return step;
    }
    if (now.tracks.isEmpty())
        return askingForMusic(now);
    KestFillerTransition step = autoplayStart(now, Paused, DeckMedia::Restart);
    if (now.mode == u"off" || now.mode == u"manual")
        step.state.mode = u"between"_s;
    step.saveSettings = true;
    step.statusText = u"Music autoplay playing"_s;
    return step;
}

DeckStep fillerOrderTransition(const KestFillerState &now)
{
    const DeckId present = now.decks.b.isActive() && !now.decks.a.isActive() ? B : A, other = otherDeck(present);
    KestFillerTransition step(now);
    if (!now.decks[other].isRunning() && now.hasTrack(now.decks[present].index))
        step.state.decks[other].cue(now.nextTrack(other, now.decks[present].index));
    return step;
}

// --- Around a singer -------------------------------------------------------------------------------------------------

DeckStep fillerDeckFadeOutTransition(const KestFillerState &now)
{
    if (!now.crossfade && !now.decks.a.isActive() && !now.decks.b.isActive())
        return std::nullopt;
    KestFillerTransition step = interrupting(now);
    for (const DeckId id : bothDecks) {
        if (now.decks[id].isRunning())
            step.state.decks[id].status = FadingOut;
    }
    return step;
}

DeckStep fillerBetweenSingersTransition(const KestFillerState &now)
{
    if (now.tracks.isEmpty() || !now.isAutoplay() || now.decks.a.isActive() || now.decks.b.isActive())
        return std::nullopt;
    KestFillerTransition step = autoplayStart(now, Idle, DeckMedia::Activate);
    step.statusText = u"Music playing between singers: %1"_s.arg(
        fillerDeckTitle(now.tracks, step.state.decks.a.index, u"No Music track selected"_s));
    return step;
}

// --- What players and timers report ----------------------------------------------------------------------------------

DeckStep completeFillerFadeIn(const KestFillerState &now, DeckId id)
{
    return statusChange(now, id, FadingIn, Playing);
}

DeckStep completeFillerFadeOutTransition(const KestFillerState &now, DeckId id)
{
    return statusChange(now, id, FadingOut, Paused);
}

DeckStep fillerDeckErrorReport(const KestFillerState &now, DeckId id, const QString &message)
{
    KestFillerTransition step = interrupting(now);
    Deck &deck = step.state.decks[id];
    deck.status = Idle;
    deck.positionMilliseconds = 0;
    deck.failed = true;
    if (now.crossfade ||
        (now.isAutoplay() && now.decks[otherDeck(id)].isActive())) // or that would play on too quietly, or unheard
        step.state.crossfader = crossfaderEnd(otherDeck(id));
    const QString reason = message.trimmed();
    step.statusText = u"Music deck %1 error%2"_s.arg(deckLetter(id), reason.isEmpty() ? QString() : u": "_s + reason);
    return step;
}

DeckStep fillerTrackErrorReport(const KestFillerState &now, DeckId id, const QString &message)
{
    KestFillerTransition step(now);
    KestFillerState &state = step.state;
    Deck &deck = state.decks[id], &other = state.decks[otherDeck(id)];
    const QString skipped = fillerDeckTitle(now.tracks, deck.index, {});
    state.failedTracks.insert(now.tracks.value(deck.index));
    const bool comesIn = now.crossfade && now.crossfade->from != id, goesOut = now.crossfade && !comesIn;
    const bool playsOn = now.isAutoplay() && (deck.isActive() || other.isActive());
    const int next = playsOn ? state.nextTrack(id, deck.index) : -1;
    // The operator's own crossfade was to lead to another track.
    if (next < 0 || (comesIn && !now.crossfade->automatic && next == other.index))
        return fillerDeckErrorReport(state, id, message);

    deck.failed = true;
    cueFromStart(step, id, next);
    if (goesOut) {
        state.crossfade.reset();
        state.crossfader = crossfaderEnd(otherDeck(id));
    }
    const bool isHeard = !goesOut && (!other.isActive() || now.isHeard(id));
    if (!deck.isActive() || !(comesIn || isHeard)) {
        deck.status = Paused;
    } else if (!comesIn) {
        deck.status = FadingIn;
        step.startFadeIn = id;
        if (!other.isRunning() && other.index == next) // it would come again at once
            other.cue(state.nextTrack(otherDeck(id), next));
    }
    const QString reason = message.trimmed();
    step.statusText = u"Music skipped %1%2"_s.arg(skipped, reason.isEmpty() ? QString() : u": "_s + reason);
    return step;
}

DeckStep fillerAutomaticCrossfadeTransition(const KestFillerState &now, DeckId from)
{
    const DeckId to = otherDeck(from);
    const Deck &outgoing = now.decks[from], &incoming = now.decks[to];
    // With both decks playing, one of them is behind the crossfader, and must not pull it over.
    if (now.crossfade || outgoing.status != Playing || incoming.isActive() || !now.hasTrack(outgoing.index) ||
        !kest_filler_should_auto_transition(now.autoTransitionEnabled, now.autoFadeEnabled[from], now.isAutoplay(),
                                            outgoing.positionMilliseconds, outgoing.durationMilliseconds,
                                            now.autoTransitionSeconds))
        return std::nullopt;
    const bool isCued = now.hasTrack(incoming.index) && !now.failedTracks.contains(now.tracks[incoming.index]);
    const int target = to == B && isCued ? incoming.index : now.nextTrack(to, outgoing.index);
    if (target < 0)
        return std::nullopt;
    KestFillerTransition step = crossfadeStart(now, {from, true}, u"Crossfading"_s);
    step.state.decks[to].cue(target);
    step.media[to] = DeckMedia::Activate;
    return step;
}

DeckStep fillerCrossfadeFinishedTransition(const KestFillerState &now)
{
    if (!now.crossfade)
        return std::nullopt;
    const DeckId from = now.crossfade->from, to = otherDeck(from);
    KestFillerTransition step = interrupting(now);
    step.state.crossfader = crossfaderEnd(to);
    step.state.decks[from].status = Paused;
    // After the operator's own crossfade deck A keeps its track, so that Next on deck B leads back to it: unless the
    // track is used up, or the next one is drawn.
    if (from == B || now.crossfade->automatic || now.consumesTracks || now.shuffle.on)
        cueFromStart(step, from, now.nextTrack(from, now.decks[to].index));
    step.saveSettings = true;
    return step;
}

DeckStep fillerDeckFinishedTransition(const KestFillerState &now, DeckId id)
{
    const Deck &ended = now.decks[id];
    if (now.crossfade && now.crossfade->from == id) {
        KestFillerTransition step(now);
        step.state.decks[id].ended = true;
        return step;
    }
    KestFillerTransition step = interrupting(now);
    markFillerTrackConsumed(step, id);
    cueFromStart(step, id, ended.index);
    step.state.decks[id].status = Paused;
    step.saveSettings = true;

    const bool otherPlaysOn = now.decks[otherDeck(id)].isActive() && !now.crossfade;
    if (otherPlaysOn && now.isAutoplay() && now.isHeard(id)) // or that would play unheard
        step.state.crossfader = crossfaderEnd(otherDeck(id));
    const bool advance = now.autoTransitionEnabled && now.isAutoplay() && ended.isActive() && !otherPlaysOn;
    if (advance && id == A)
        handOverFromA(step);
    else if (advance)
        handOverFromB(step);
    else if (now.isAutoplay() && !ended.isActive() && !step.state.decks.a.isRunning()) // for the next break
        cueFromStart(step, A, step.state.nextTrack(A, otherPlaysOn ? now.decks.b.index : ended.index));
    const bool playsOn = step.state.decks.a.isActive() || step.state.decks.b.isActive();
    step.statusText = !advance  ? u"Music deck finished"_s
                      : playsOn ? u"Music autoplay advanced"_s
                                : u"No Music track is left to play"_s;
    return step;
}

} // namespace kest::qtquick
