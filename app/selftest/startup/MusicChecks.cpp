// The Music decks and the soundboard.
#include "selftest/startup/UiSmokeChecks.h"

#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "recovery/EventRecovery.h"
#include "selftest/DemoEvent.h"
#include "soundboard/Soundboard.h"

namespace kest::qtquick {

namespace {

constexpr bool deckA = true, deckB = false;

bool isDeckAudible(const QString &status)
{
    return status == "playing" || status == "fadingIn";
}

class DeckScenes
{
public:
    explicit DeckScenes(KestQtQuickOperatorState &state) : show(state) {}

    Verdict run()
    {
        const QStringList findings{playByHand(),    browse(),          playOnAndOn(),
                                   consumeTracks(), editThePlaylist(), startNewEvent()};
        const QString finalA = decks.fillerDeckAStatus(), finalB = decks.fillerDeckBStatus();
        return {m_passed && finalA == "idle" && finalB == "idle",
                findings.join(u' ') + detailText(" finalA=%1 finalB=%2 mode=%3 path=%4", finalA, finalB,
                                                 decks.fillerMode(), decks.fillerDeckAPath())};
    }

private:
    QString playByHand()
    {
        prepareUiSmokeFixture(show);
        decks.setFillerMode("manual");
        decks.loadFillerTrackToDeck(0, deckA);
        const QString loadStatus = decks.fillerDeckAStatus();
        const bool loaded = check(loadStatus == "paused" && !decks.fillerDeckAPath().isEmpty());
        decks.playPauseFillerDeckA();
        const QString playStatus = decks.fillerDeckAStatus();
        const bool playing = check(audible(deckA));
        decks.playPauseFillerDeckA();
        if (status(deckA) == "fadingOut")
            decks.completeFillerFadeOut(deckA);
        const QString pauseStatus = decks.fillerDeckAStatus();
        const bool paused = check(pauseStatus == "paused");

        decks.loadFillerTrackToDeck(1, deckB);
        decks.playPauseFillerDeckB();
        const bool secondPlaying = check(audible(deckB));
        decks.stopFillerDeck(deckA);
        return detailText("loaded=%1(%2) playing=%3(%4) paused=%5(%6) secondPlaying=%7 stopIndependent=%8", loaded,
                          loadStatus, playing, playStatus, paused, pauseStatus, secondPlaying,
                          check(status(deckA) == "idle" && audible(deckB)));
    }

    QString browse()
    {
        decks.stopFillerDecks();
        decks.loadFillerTrackToDeck(0, deckA);
        decks.loadFillerTrackToDeck(1, deckB);
        decks.nextFillerTrackForDeck(deckB);
        const bool next = check(decks.fillerDeckAIndex() == 0 && decks.fillerDeckBIndex() == 2);
        decks.previousFillerTrackForDeck(deckB);
        return detailText("nav=%1/%2", next, check(decks.fillerDeckAIndex() == 0 && decks.fillerDeckBIndex() == 1));
    }

    QString playOnAndOn()
    {
        const auto playsAlone = [this](bool deck) { return audible(deck) && status(!deck) == "paused"; };
        decks.setFillerMode("continuous");
        decks.toggleFillerAutoplay();
        const bool started = check(playsAlone(deckA));
        decks.finishFillerDeck(deckA);
        const bool toB = check(playsAlone(deckB));
        decks.finishFillerDeck(deckB);
        return detailText("autoplay=%1/%2/%3", started, toB, check(playsAlone(deckA) && decks.fillerDeckAIndex() == 2));
    }

    QString consumeTracks()
    {
        startOver();
        decks.setFillerMode("continuous");
        decks.setFillerTrackBehavior("delete");
        decks.loadFillerTrackToDeck(0, deckA);
        decks.loadFillerTrackToDeck(2, deckB);
        decks.playPauseFillerDeckA();
        decks.finishFillerDeck(deckA);
        decks.finishFillerDeck(deckB);
        const bool consumed = check(audible(deckA) && decks.fillerDeckAIndex() == 1);
        decks.setFillerTrackBehavior("retain");
        return detailText("consumedAutoplay=%1", consumed);
    }

    QString editThePlaylist()
    {
        startOver();
        decks.loadFillerTrackToDeck(0, deckA);
        decks.playPauseFillerDeckA();
        const auto playsOn = [this, path = decks.fillerDeckAPath()] {
            return check(audible(deckA) && decks.fillerDeckAPath() == path);
        };
        playlists.moveFillerTrack(2, -1);
        const bool afterMove = playsOn();
        playlists.removeFillerTrack(1);
        const bool afterRemove = playsOn();

        startOver();
        const qsizetype tracks = playlists.fillerTracks().size();
        playlists.removeFillerTracks({0, 2});
        return detailText("preserved=%1/%2 batchRemove=%3", afterMove, afterRemove,
                          check(tracks == 3 && playlists.fillerTracks().size() == 1));
    }

    QString startNewEvent()
    {
        prepareUiSmokeFixture(show);
        playlists.createFillerPlaylist("Smoke Reset Playlist");
        playlists.selectFillerPlaylist("Smoke Reset Playlist");
        decks.setFillerMode("continuous");
        decks.setFillerShuffle(true);
        decks.setFillerVolume(0.9);
        show.recovery->startNewEvent();
        return detailText("newEventReset=%1",
                          check(playlists.fillerPlaylistName() == "Default" && !show.session->sessionReadyConfirmed() &&
                                decks.fillerMode() == "manual" && !decks.fillerShuffle() &&
                                std::abs(decks.fillerVolume() - 0.45) < 0.01 &&
                                decks.fillerDeckAIndex() == (playlists.fillerTracks().isEmpty() ? -1 : 0)));
    }

    void startOver()
    {
        decks.stopFillerDecks();
        prepareUiSmokeFixture(show);
    }
    bool check(bool passed)
    {
        m_passed &= passed;
        return passed;
    }
    QString status(bool deck) const { return deck == deckA ? decks.fillerDeckAStatus() : decks.fillerDeckBStatus(); }
    bool audible(bool deck) const { return isDeckAudible(status(deck)); }

    KestQtQuickOperatorState &show;
    MusicDecks &decks = *show.music;
    MusicPlaylists &playlists = *show.playlists;
    bool m_passed = true;
};

/// Unsaved edits keep the set in place until they are discarded; a clip without a file is no edit.
bool guardsItsEdits(Soundboard &board, int set, const QString &file)
{
    board.editSoundboardClip(0, "Unsaved rename", file);
    board.selectSoundboardSet(0);
    const bool stayed = board.soundboardSetIndex() == set;
    board.discardSoundboardChanges();
    board.editSoundboardClip(-1, "Missing", "/missing-sound.mp3");
    return stayed && board.soundboardClips() == QStringList{"Sci-Fi"} && !board.soundboardDirty();
}

} // namespace

Verdict checkMusicDecks(KestQtQuickOperatorState &show)
{
    return DeckScenes(show).run();
}

Verdict checkSoundboard(KestQtQuickOperatorState &show)
{
    Soundboard &board = *show.soundboardClips;
    prepareUiSmokeFixture(show);
    show.session->confirmSessionReady();
    board.refreshSoundboardClips();
    waitForOperatorIdle(show);
    board.selectSoundboardSet(0);
    waitForOperatorIdle(show);
    const qsizetype count = board.soundboardClips().size();
    board.playSoundboardClip(0);
    waitForOperatorIdle(show);
    const bool playing = !board.activeSoundboardClip().isEmpty() && board.soundboardMediaUrl().isValid();
    board.stopSoundboard();
    const bool stopped = count > 19 && playing && board.activeSoundboardClip().isEmpty();

    const QString file = board.soundboardClipPath(0);
    const int set = int(board.soundboardSets().size());
    board.createSoundboardSet();
    board.editSoundboardClip(-1, "Disco Bell", file);
    board.editSoundboardClip(-1, "Audience Cheer", file);
    board.moveSoundboardClip(1, 0);
    const bool reordered = board.soundboardClips().value(0) == "Audience Cheer";
    board.editSoundboardClip(0, "Sci-Fi", file);
    board.deleteSoundboardClip(1);
    const bool saved = board.saveSoundboardSet(detailText("Disco %1", set));
    board.selectSoundboardSet(0);
    board.selectSoundboardSet(set);
    const bool persisted = board.soundboardClips() == QStringList{"Sci-Fi"} && board.soundboardClipPath(0) == file &&
                           !board.saveSoundboardSet("Default");
    const bool guarded = guardsItsEdits(board, set, file);
    board.selectSoundboardSet(0);
    return {stopped && reordered && saved && persisted && guarded,
            detailText("count=%1 playing=%2 reordered=%3 saved=%4 finalSize=%5 dirty=%6 activeEmpty=%7", count, playing,
                       reordered, saved, board.soundboardClips().size(), board.soundboardDirty(),
                       board.activeSoundboardClip().isEmpty())};
}

} // namespace kest::qtquick
