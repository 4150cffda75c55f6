#include "MusicFixture.h"

#include "playback/Transport.h"

#include "playback/MediaPreloads.h"

#include <QBuffer>
#include <QSignalSpy>

using namespace kest::test;

TEST_F(Music, GoesThroughThePlaylistInOrder)
{
    const struct
    {
        const char *tracks;
        bool crossfades, singers;
        const char *heard;
    } cases[] = {
        {"abcde", true, false, "abcdeab"}, {"abcde", false, false, "abcdeab"}, {"abcde", true, true, "abcdeab"},
        {"abcde", false, true, "abcdeab"}, {"ab", true, false, "abababa"},     {"a", true, false, "aaaaaaa"},
    };
    for (const auto &c : cases) {
        playlists.deleteFillerPlaylist();
        startAutoplay(c.tracks);
        QStringList heard;
        while (heard.size() < 7) {
            const bool deck = decks.deck(DeckId::A).isActive();
            ASSERT_EQ(decks.fillerCrossfader(), deck ? -1 : 1);
            heard.append(decks.trackPath(deckFromFlag(deck)));
            if (c.singers && !deck) { // deck B is left for deck A's next track
                singerStarts();
                decks.startBetweenSingers();
            } else {
                const QIODevice *played = decks.media(deckFromFlag(deck)).device();
                c.crossfades ? nearEnd(deck) : decks.finishFillerDeck(deck);
                awaitFades();
                EXPECT_NE(decks.media(deckFromFlag(deck)).device(), played) << "the finished track is still loaded";
            }
            awaitFades();
        }
        EXPECT_EQ(letters(heard), c.heard) << c.tracks << c.crossfades << c.singers;
    }
}

TEST_F(Music, TrackThatEndsUnderASingerOnlyCuesTheNext)
{
    startAutoplay("abcd");
    decks.fadeOutForKaraoke();
    nearEnd(deckA);
    decks.finishFillerDeck(deckA);
    EXPECT_EQ(shown(), "b paused, b idle");
    decks.startBetweenSingers();
    EXPECT_EQ(shown(), "b fadingIn, c idle");
    EXPECT_EQ(status(), "Music playing between singers: b.mp3");
}

TEST_F(Music, ComesBackWhenTheSongItGaveWayToFails)
{
    startAutoplay("ab");
    queue(sing("Ann"), {"Broken"});
    state.transport->playPause();
    ASSERT_FALSE(decks.deck(DeckId::A).isActive());
    state.transport->reportPlaybackError("broken");
    EXPECT_TRUE(decks.deck(DeckId::A).isActive());
    EXPECT_EQ(status(), "Playback error: broken");

    decks.stopFillerDecks();
    state.transport->reportPlaybackError("broken");
    EXPECT_FALSE(decks.deck(DeckId::A).isActive()) << "no song was playing";
}

TEST_F(Music, TrackThatRanOutUnderACrossfadeIsFinishedWhenThatIsCutShort)
{
    startAutoplay("abc", 12);
    nearEnd(deckA);
    decks.finishFillerDeck(deckA);
    EXPECT_EQ(shown(), "a playing, b playing");
    decks.setFillerCrossfader(1);
    EXPECT_FALSE(decks.fillerAutomaticTransitionInProgress());
    EXPECT_EQ(shown(), "a paused, b playing");
    nearEnd(deckB);
    EXPECT_EQ(shown(), "c playing, b playing");
}

TEST_F(Music, DeckBehindTheCrossfaderJustEnds)
{
    startAutoplay("abcd");
    decks.playPauseFillerDeckB();
    awaitFades();
    decks.startBetweenSingers();
    nearEnd(deckA);
    EXPECT_EQ(shown(), "a playing, b playing");
    EXPECT_EQ(decks.fillerCrossfader(), 1);

    decks.setFillerCrossfader(-1);
    nearEnd(deckB);
    decks.finishFillerDeck(deckB);
    EXPECT_EQ(shown(), "a playing, b paused");
    EXPECT_EQ(decks.fillerCrossfader(), -1);
}

TEST_F(Music, EarlierFadeInDoesNotEndALaterOne)
{
    add("ab");
    decks.setFillerFadeInSeconds(0.01);
    decks.playPauseFillerDeckA();
    decks.setFillerFadeInSeconds(12);
    decks.loadFillerTrackToDeck(1, deckA);
    decks.setFillerFadeInSeconds(0.05); // deck B is the clock
    decks.playPauseFillerDeckB();
    ASSERT_TRUE(QTest::qWaitFor([this] { return decks.fillerDeckBStatus() == "playing"; }));
    EXPECT_EQ(shown(), "b fadingIn, b playing");
}

TEST_F(Music, UsedUpTracksLeaveADeckUntilTheyAreAddedAnew)
{
    startAutoplay("ab");
    decks.setFillerTrackBehavior("DELETE");
    decks.setFillerAutoTransitionEnabled(false);
    decks.nextFillerTrack();
    EXPECT_EQ(status(), "Selected next track for Music deck A");
    EXPECT_EQ(letters(playlists.fillerDeckATracks()), "b");
    EXPECT_EQ(letters(playlists.fillerDeckBTracks()), "ab");
    decks.previousFillerTrack();
    EXPECT_EQ(shown(), "- paused, b idle");

    decks.setFillerAutoTransitionEnabled(true);
    decks.playPauseFillerDeckB();
    decks.finishFillerDeck(deckB);
    EXPECT_EQ(shown(), "- paused, - paused");

    playlists.removeFillerTrack(1);
    add("b");
    EXPECT_EQ(letters(playlists.fillerDeckATracks()), "b");
    EXPECT_EQ(letters(playlists.fillerDeckBTracks()), "ab");
}

TEST_F(Music, UsedUpTracksDoNotComeBackByThemselves)
{
    startAutoplay("abcd");
    decks.setFillerTrackBehavior("delete");
    decks.finishFillerDeck(deckA);
    EXPECT_EQ(shown(), "c paused, b playing");
    decks.nextFillerTrackForDeck(deckB);
    awaitFades();
    EXPECT_EQ(shown(), "c playing, d paused");
    decks.nextFillerTrackForDeck(deckA);
    awaitFades();
    EXPECT_EQ(shown(), "b paused, d playing");

    playlists.settings.deckAConsumedTracks = {playlists.fillerTracks().first()};
    decks.ejectFillerDeck(deckA);
    decks.stopFillerDecks();
    decks.startBetweenSingers();
    EXPECT_EQ(shown(), "b fadingIn, c idle");
}

TEST_F(Music, OnlyStartingADeckByHandNeedsAConfirmedSession)
{
    decks.playPauseFillerDeckA();
    EXPECT_EQ(status(), "Choose Music first");
    add("ab");
    state.session->clearEvent();
    QSignalSpy asked(&state, &OperatorSignals::sessionConfirmationRequested);
    decks.playPauseFillerDeckB();
    EXPECT_EQ(shown(), "a idle, b idle");
    decks.toggleFillerAutoplay();
    EXPECT_EQ(shown(), "a fadingIn, b paused");
    EXPECT_EQ(decks.fillerMode(), "between");
    decks.playPauseFillerDeckA();
    EXPECT_EQ(shown(), "a paused, b paused");
    EXPECT_EQ(asked.size(), 1);
}

TEST_F(Music, TrackThatCannotBeReadStopsItsOwnDeckOnly)
{
    const struct
    {
        qint64 size;
        const char *reason;
    } cases[] = {{0, "size"}, {300 << 20, "size"}, {-1, "unreadable"}};
    for (const auto &c : cases) {
        playlists.deleteFillerPlaylist();
        startAutoplay("a", 12);
        playlists.settings.fillerTracks.append(c.size < 0 ? folder.filePath("x/b.mp3") : file("b.mp3", c.size));
        playlists.followSettings();
        const QIODevice *playing = decks.fillerDeckAMediaDevice();
        nearEnd(deckA);
        settle();
        EXPECT_EQ(status(), u"Music deck B error: Could not load media without disk streaming: "_s + c.reason);
        nearEnd(deckA); // and it is not tried ten times a second
        EXPECT_EQ(shown(), "a playing, b idle");
        EXPECT_EQ(decks.fillerCrossfader(), -1);
        EXPECT_EQ(decks.fillerDeckAMediaDevice(), playing);
    }
}

TEST_F(Music, PlayerKeepsItsBytesWhenTheDeckGetsAnotherTrack)
{
    playlists.addFillerTrack(file("a.mp3", 10));
    playlists.addFillerTrack(file("b.mp3", 20));
    settle();
    QIODevice *first = decks.fillerDeckAMediaDevice();
    QFile::remove(folder.filePath("b.mp3"));
    decks.loadFillerTrackToDeck(1, deckA);
    ASSERT_TRUE(first && decks.fillerDeckAMediaDevice());
    EXPECT_EQ(decks.fillerDeckAMediaDevice()->size(), 20);
    EXPECT_EQ(first->readAll().size(), 10);
}

TEST_F(Music, CuedDeckKeepsItsLengthWhenTheSettingsAreReadAgain)
{
    add("ab");
    decks.updateFillerDeckProgress(deckB, 0, 40000);
    playlists.followSettings();
    EXPECT_EQ(shown(), "a idle, b idle");
    EXPECT_EQ(decks.fillerDeckBDurationMilliseconds(), 40000);
}

TEST_F(Music, LargeTracksAndSongsStayWithinTheMemoryLimit)
{
    constexpr qint64 size = 200 << 20;
    qint64 most = 0;
    const auto settleAndWatch = [&] {
        return QTest::qWaitFor(
            [&] {
                most = std::max(most, state.preloads->bytesInMemory());
                return state.mediaWorkInFlight == 0;
            },
            60000);
    };
    const int singer = sing("Ann");
    for (const QChar name : u"abcdef"_s) {
        playlists.addFillerTrack(file(name + u".mp3"_s, size));
        const QByteArray song = file(u"songs/%1.mp3"_s.arg(name), size).toUtf8();
        kest_core_enqueue(core, kest_core_add_song(core, song, song, "Artist", "mp3"), singer);
    }
    state.refreshPublishedState();
    ASSERT_TRUE(settleAndWatch());
    EXPECT_EQ(state.preloads->preloadedMusicTracks(), 3);
    decks.loadFillerTrackToDeck(5, deckA);
    decks.loadFillerTrackToDeck(4, deckB);
    ASSERT_TRUE(settleAndWatch());
    EXPECT_TRUE(decks.fillerDeckAMediaDevice() && decks.fillerDeckBMediaDevice());
    EXPECT_LE(most, 1280LL << 20);
}

TEST_F(Music, SettingsAreBoundedAndReported)
{
    const struct
    {
        const char *property;
        QVariant asked, stored;
        const char *status;
    } cases[] = {
        {"fillerVolume", -3, 0.0, "Music volume 0%"},
        {"fillerVolume", qQNaN(), 0.45, "Music volume 45%"},
        {"fillerCrossfader", 0.5, 0.5, "Music crossfader 75%"},
        {"fillerFadeInSeconds", 20, 12.0, "Music crossfader 75%"},
        {"fillerMode", "BETWEEN SINGERS", "between", "Music mode: between"},
        {"fillerMode", "loud", "off", "Music mode: off"},
        {"fillerDeckMode", "SINGLE", "single", "Music mode: off"},
    };
    startAutoplay("ab");
    decks.setFillerMode("manual");
    for (const auto &c : cases) {
        state.setProperty(c.property, c.asked);
        EXPECT_EQ(state.property(c.property), c.stored) << c.property;
        EXPECT_EQ(status(), c.status) << c.property;
    }
    EXPECT_EQ(shown(), "a idle, b idle");
    for (const char *view : {"A+EQ", "EQ+B", "A+B", "A+EQ"}) {
        decks.cycleFillerDeckView();
        EXPECT_EQ(status(), u"Music view: "_s + view);
    }
}
