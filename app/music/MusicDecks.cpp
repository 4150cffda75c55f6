#include "music/MusicDecks.h"

#include "base/SessionTrace.h"
#include "desk/SessionIdentity.h"
#include "music/MusicPlaylists.h"
#include "recovery/EventRecovery.h"
#include "sound/Equalizer.h"

#include <QRandomGenerator>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

int wholeMilliseconds(double seconds)
{
    return int(std::lround(std::max(0.0, seconds) * 1000));
}

double reportedTime(double milliseconds)
{
    return std::isfinite(milliseconds) && milliseconds > 0 ? milliseconds : 0;
}

} // namespace

void MusicDecks::start()
{
    m_shuffle.round = QRandomGenerator::global()->generate64();
    for (const DeckId id : bothDecks) {
        QTimer *timer = m_fadeInTimers[id];
        timer->setSingleShot(true);
        timer->setTimerType(Qt::PreciseTimer); // an early end would be a step in the level
        QObject::connect(timer, &QTimer::timeout, &m_notify, [this, id] { apply(completeFillerFadeIn(state(), id)); });
    }
    QObject::connect(m_crossfadeAnimation, &QVariantAnimation::valueChanged, &m_notify, [this](const QVariant &value) {
        if (m_crossfadeAnimation->state() != QAbstractAnimation::Running) // it also reports while it is being set up
            return;
        settings.fillerCrossfader = kest_settings_clamp_crossfader(value.toDouble());
        publishDerivedState();
    });
    QObject::connect(m_crossfadeAnimation, &QVariantAnimation::finished, &m_notify,
                     [this] { apply(fillerCrossfadeFinishedTransition(state())); });
}

void MusicDecks::shutdown()
{
    m_crossfadeAnimation->stop();
    for (const DeckId id : bothDecks)
        m_feeds[id].buffer.release(); // the window's players wait until they have read what they need
}

QString MusicDecks::trackPath(DeckId id) const
{
    return m_features.playlists->fillerTracks().value(m_decks[id].index);
}

QString MusicDecks::fillerDeckATitle() const
{
    return fillerDeckTitle(m_features.playlists->fillerTracks(), m_decks.a.index, u"No Music track selected"_s);
}

QString MusicDecks::fillerDeckBTitle() const
{
    return fillerDeckTitle(m_features.playlists->fillerTracks(), m_decks.b.index, u"No queued deck B track"_s);
}

// --- Applying a step -------------------------------------------------------------------------------------------------

KestFillerState MusicDecks::state() const
{
    Shuffle shuffle = m_shuffle;
    shuffle.on = settings.fillerShuffle;
    return {.tracks = m_features.playlists->fillerTracks(),
            .consumedTracks = m_features.playlists->consumedTracks(),
            .failedTracks = m_failedTracks,
            .shuffle = shuffle,
            .decks = m_decks,
            .crossfade = m_crossfade,
            .crossfader = settings.fillerCrossfader,
            .mode = settings.fillerMode,
            .consumesTracks = consumesTracks(),
            .autoTransitionEnabled = settings.fillerAutoTransitionEnabled,
            .autoFadeEnabled = {settings.fillerDeckAAutoFadeEnabled, settings.fillerDeckBAutoFadeEnabled},
            .autoTransitionSeconds = settings.fillerAutoTransitionSeconds,
            .fadeOutSeconds = settings.fillerFadeOutSeconds};
}

void MusicDecks::store(const KestFillerTransition &step)
{
    KestFillerState state = step.state;
    for (const DeckId id : bothDecks) {
        const bool playsOn = m_decks[id].isActive() && m_decks[id].index == state.decks[id].index;
        if (state.decks[id].isActive() && !playsOn && !step.goesBack)
            state.noteHeard(id);
    }
    m_shuffle = state.shuffle;
    m_failedTracks = state.failedTracks;
    if (!state.crossfade)
        stopCrossfade();
    m_crossfade = state.crossfade;
    m_decks = state.decks;
    settings.fillerDeckAIndex = m_decks.a.index;
    settings.fillerCrossfader = state.crossfader;
    settings.fillerMode = state.mode;
    m_features.playlists->setConsumedTracks(state.consumedTracks);
}

/// The whole state is stored first: a player that hears of its new media reads the rest at once.
void MusicDecks::apply(const DeckStep &step)
{
    if (!step)
        return;
    const bool crossfadeBegins = step->state.crossfade && !m_crossfade;
    store(*step);
    if (!step->statusText.isEmpty())
        say(step->statusText);
    for (const DeckId id : bothDecks) {
        if (!m_decks[id].isRunning() || step->media[id] != DeckMedia::Follow)
            m_decks[id].ended = false;
        activateFillerMediaBufferForDeck(id, step->media[id]);
    }
    scheduleFillerMediaPreloads();
    if (step->saveSettings)
        saveDecks();
    Q_EMIT m_notify.fillerProgressChanged();
    Q_EMIT m_notify.changed();
    if (step->startFadeIn)
        startFillerFadeIn(*step->startFadeIn);
    if (crossfadeBegins)
        startCrossfade();
    finishEndedDeck();
}

/// The saved event holds mode and current track too.
void MusicDecks::saveDecks()
{
    saveSoon();
    m_features.recovery->autosaveSoon();
}

void MusicDecks::startFillerFadeIn(DeckId id)
{
    m_fadeInTimers[id]->start(std::max(1, wholeMilliseconds(settings.fillerFadeInSeconds)));
}

void MusicDecks::startCrossfade()
{
    if (!m_crossfade) // a player has failed meanwhile
        return;
    const int fade = wholeMilliseconds(settings.fillerAutoTransitionSeconds);
    const QVariant end = crossfaderEnd(otherDeck(m_crossfade->from));
    m_crossfadeAnimation->setDuration(fade + heardLaterMilliseconds());
    m_crossfadeAnimation->setKeyValues({{0.0, crossfaderEnd(m_crossfade->from)}, {1.0, end}});
    m_crossfadeAnimation->setKeyValueAt(double(fade) / (fade + heardLaterMilliseconds()), end);
    m_crossfadeAnimation->start();
}

void MusicDecks::stopCrossfade()
{
    m_crossfade.reset();
    m_crossfadeAnimation->stop();
}

/// A track that ran out under a crossfade is left to the crossfade's end. When that was cut short, it is due now.
void MusicDecks::finishEndedDeck()
{
    for (const DeckId id : bothDecks) {
        if (!m_crossfade && m_decks[id].ended)
            apply(fillerDeckFinishedTransition(state(), id));
    }
}

// --- By the operator's hand ------------------------------------------------------------------------------------------

void MusicDecks::loadFillerTrackToDeck(int index, bool deckA)
{
    const DeckStep step = fillerDeckLoadTransition(state(), deckFromFlag(deckA), index);
    apply(step);
    if (step)
        m_features.equalizer->activateEqualizerContext();
}

void MusicDecks::loadFillerPlaylistTrackForDeck(int playlistIndex, bool deckA)
{
    const MusicPlaylists &playlists = *m_features.playlists;
    loadFillerTrackToDeck(playlists.fillerTrackRow(playlists.deckTracks(deckFromFlag(deckA)).value(playlistIndex)),
                          deckA);
}

void MusicDecks::playPause(DeckId id)
{
    applyWhenReady(fillerDeckPlayPauseTransition(state(), id));
}

/// Music that was off starts only after the room was confirmed.
void MusicDecks::applyWhenReady(const DeckStep &step)
{
    if (!step || !step->startFadeIn || m_features.session->requireSessionReady())
        apply(step);
}

void MusicDecks::previousFillerTrackForDeck(bool deckA)
{
    apply(fillerDeckStepTransition(state(), deckFromFlag(deckA), false));
    m_features.equalizer->activateEqualizerContext();
}

void MusicDecks::nextFillerTrackForDeck(bool deckA)
{
    const DeckId id = deckFromFlag(deckA);
    if (m_crossfade && m_crossfade->from == id) // a second click: the next track is already coming in
        return;
    const bool handsOver = settings.fillerAutoTransitionEnabled && settings.fillerDeckMode == u"dual";
    const DeckStep crossfade = handsOver ? fillerManualCrossfadeTransition(state(), id) : std::nullopt;
    apply(crossfade ? crossfade : fillerDeckStepTransition(state(), id, true));
    m_features.equalizer->activateEqualizerContext();
}

void MusicDecks::stopFillerDeck(bool deckA)
{
    apply(fillerDeckStopTransition(state(), deckFromFlag(deckA)));
}

void MusicDecks::stopFillerDecks()
{
    apply(fillerDecksStopTransition(state()));
}

void MusicDecks::ejectFillerDeck(bool deckA)
{
    apply(fillerDeckEjectTransition(state(), deckFromFlag(deckA)));
}

void MusicDecks::toggleFillerAutoplay()
{
    applyWhenReady(fillerAutoplayToggleTransition(state()));
}

// --- Around a singer -------------------------------------------------------------------------------------------------

void MusicDecks::fadeOutForKaraoke()
{
    apply(fillerDeckFadeOutTransition(state()));
}

void MusicDecks::startBetweenSingers()
{
    apply(fillerBetweenSingersTransition(state()));
}

// --- What the players report -----------------------------------------------------------------------------------------

void MusicDecks::updateFillerDeckProgress(bool deckA, double positionMilliseconds, double durationMilliseconds)
{
    const DeckId id = deckFromFlag(deckA);
    m_decks[id].positionMilliseconds = reportedTime(positionMilliseconds);
    m_decks[id].durationMilliseconds = reportedTime(durationMilliseconds);
    apply(fillerAutomaticCrossfadeTransition(state(), id));
    Q_EMIT m_notify.fillerProgressChanged();
}

void MusicDecks::finishFillerDeck(bool deckA)
{
    apply(fillerDeckFinishedTransition(state(), deckFromFlag(deckA)));
}

void MusicDecks::completeFillerFadeOut(bool deckA)
{
    apply(completeFillerFadeOutTransition(state(), deckFromFlag(deckA)));
}

void MusicDecks::reportFillerError(bool deckA, const QString &message)
{
    const DeckId id = deckFromFlag(deckA);
    writeSessionTrace(u"filler.error"_s, {{u"deck"_s, deckLetter(id)}});
    apply(fillerTrackErrorReport(state(), id, message));
}

void MusicDecks::reportOutputError(DeckId id, const QString &message)
{
    writeSessionTrace(u"filler.error"_s, {{u"deck"_s, deckLetter(id)}});
    apply(fillerDeckErrorReport(state(), id, message));
}

// --- For edits of the playlist ---------------------------------------------------------------------------------------

void MusicDecks::silence()
{
    stopCrossfade();
    for (const DeckId id : bothDecks)
        silence(id);
}

void MusicDecks::silence(DeckId id)
{
    Deck &deck = m_decks[id];
    deck.cue(deck.index);
    deck.status = DeckStatus::Idle;
    deck.ended = false;
}

void MusicDecks::cueTracks(int deckAIndex, int deckBIndex)
{
    settings.fillerDeckAIndex = m_decks.a.index = deckAIndex;
    m_decks.b.index = deckBIndex;
}

void MusicDecks::cueFillerDeckB()
{
    if (const int next = state().fillerTrackSelection(); !m_decks.b.isRunning() && next != m_decks.b.index)
        m_decks.b.cue(next);
}

void MusicDecks::switchOn(bool forTheFirstTrack)
{
    if (!fillerEnabled())
        settings.fillerMode = forTheFirstTrack ? u"between"_s : u"manual"_s;
}

void MusicDecks::followTracks()
{
    for (const DeckId id : bothDecks)
        activateFillerMediaBufferForDeck(id, DeckMedia::Follow);
    scheduleFillerMediaPreloads();
    Q_EMIT m_notify.fillerProgressChanged();
}

void MusicDecks::followSettings()
{
    const MusicPlaylists &playlists = *m_features.playlists;
    PerDeck<int> rows{std::clamp(settings.fillerDeckAIndex, -1, playlists.fillerTrackCount() - 1),
                      playlists.fillerTrackRow(m_feeds.b.track)};
    const bool isSingle = settings.fillerDeckMode == u"single";
    for (const DeckId id : bothDecks) {
        if (!m_decks[id].isRunning())
            continue;
        const int row = playlists.fillerTrackRow(m_feeds[id].track);
        if (row >= 0 && fillerEnabled() && (id == DeckId::A || !isSingle)) {
            rows[id] = row;
        } else {
            stopCrossfade();
            silence(id);
        }
    }
    if (isSingle && m_decks.a.isRunning())
        settings.fillerCrossfader = crossfaderEnd(DeckId::A);
    cueTracks(rows.a, rows.b);
    cueFillerDeckB();
    followTracks();
}

} // namespace kest::qtquick
