#include "KaraokeFile.h"
#include "MusicFixture.h"
#include "TestFiles.h"

#include "playback/MediaPreloads.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "rotation/QueueActivation.h"

#include <QBuffer>
#include <QSignalSpy>

#include <random>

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

TEST_F(Music, CrossfadeBeginsAsLongBeforeTheEndAsItTakes)
{
    startAutoplay("ab", 4);
    decks.updateFillerDeckProgress(deckA, 95999, 100000);
    EXPECT_FALSE(decks.fillerAutomaticTransitionInProgress());
    decks.updateFillerDeckProgress(deckA, 96000, 100000);
    EXPECT_TRUE(decks.fillerAutomaticTransitionInProgress());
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

TEST_F(Music, DeckThatPlaysUnheardIsHeardWhenTheOtherEndsAndMusicPlaysOnByItself)
{
    for (const bool playsOn : {true, false}) {
        for (const bool crossfades : {true, false}) {
            for (const bool first : {deckA, deckB}) {
                playlists.deleteFillerPlaylist();
                add("abcd");
                decks.setFillerMode(playsOn ? "continuous" : "manual");
                decks.setFillerAutoTransitionSeconds(0.02);
                first ? decks.playPauseFillerDeckA() : decks.playPauseFillerDeckB();
                first ? decks.playPauseFillerDeckB() : decks.playPauseFillerDeckA();
                awaitFades();
                const QString plays = decks.trackPath(deckFromFlag(first));
                if (crossfades)
                    nearEnd(!first);
                awaitFades();
                decks.finishFillerDeck(!first);
                EXPECT_TRUE(decks.deck(deckFromFlag(first)).isActive()) << playsOn << crossfades << first;
                EXPECT_EQ(decks.trackPath(deckFromFlag(first)), plays) << "it plays on";
                EXPECT_EQ(decks.fillerCrossfader(), first == playsOn ? -1 : 1) << playsOn << crossfades << first;
            }
        }
    }
}

/// Whatever the operator does, music that is heard never ends in silence by itself while a deck plays.
TEST_F(Music, RandomOperationsNeverLeaveAPlayingDeckUnheard)
{
    add("abcdefg");
    decks.setFillerMode("continuous");
    const auto isHeard = [this] {
        return (decks.deck(DeckId::A).isActive() && decks.fillerCrossfader() < 1) ||
               (decks.deck(DeckId::B).isActive() && decks.fillerCrossfader() > -1);
    };
    std::mt19937 random(39);
    const std::function<void(bool)> byHand[] = {
        [&](bool deck) { deck ? decks.playPauseFillerDeckA() : decks.playPauseFillerDeckB(); },
        [&](bool deck) { decks.nextFillerTrackForDeck(deck); },
        [&](bool deck) { decks.previousFillerTrackForDeck(deck); },
        [&](bool deck) { decks.loadFillerTrackToDeck(int(random() % 7), deck); },
        [&](bool deck) { decks.stopFillerDeck(deck); },
        [&](bool deck) { decks.setFillerShuffle(deck); },
        [&](bool) { singerStarts(); },
        [&](bool) { decks.startBetweenSingers(); },
    };
    const std::function<void(bool)> byItself[] = {
        [&](bool deck) { nearEnd(deck); },
        [&](bool deck) { decks.finishFillerDeck(deck); },
        [&](bool deck) { decks.reportFillerError(deck, "broken"); },
    };
    for (int step = 0; step < 4000; ++step) {
        decks.settings.fillerAutoTransitionSeconds = random() % 2 ? 4 : 0;
        byHand[random() % std::size(byHand)](random() % 2);
        const bool wasHeard = isHeard(), deck = random() % 2;
        if (!decks.deck(deckFromFlag(deck)).isActive())
            continue;
        const std::string before = shown();
        const size_t event = random() % std::size(byItself);
        byItself[event](deck);
        ASSERT_TRUE(!wasHeard || isHeard())
            << step << ": " << before << " -> " << shown() << " after " << event << deck;
    }
}

TEST_F(Music, ShuffleHearsEveryTrackOnceARoundAndFindsItsWayBack)
{
    startAutoplay("abcdefgh");
    decks.setFillerShuffle(true);
    QStringList heard{playlists.fillerTracks().first()};
    const auto playing = [this] { return decks.deck(DeckId::A).isActive() ? DeckId::A : DeckId::B; };
    while (heard.size() < 24) {
        const DeckId deck = playing();
        const QString cued = decks.trackPath(otherDeck(deck));
        heard.size() % 2 ? nearEnd(deck == DeckId::A) : decks.finishFillerDeck(deck == DeckId::A);
        awaitFades();
        heard.append(decks.trackPath(playing()));
        EXPECT_EQ(heard.last(), cued) << "the deck showed another one";
    }
    QSet<std::string> orders;
    for (int round = 0; round < 3; ++round) {
        const QStringList order = heard.mid(8 * round, 8);
        EXPECT_EQ(QSet<QString>(order.begin(), order.end()).size(), 8) << letters(heard);
        orders.insert(letters(order));
    }
    EXPECT_GT(orders.size(), 1) << letters(heard);

    const DeckId deck = playing();
    for (int back = 2; back < 6; ++back) {
        decks.previousFillerTrackForDeck(deck == DeckId::A);
        EXPECT_EQ(letters({decks.trackPath(deck)}), letters({heard[heard.size() - back]})) << letters(heard);
    }

    decks.setFillerShuffle(false);
    const int present = deck == DeckId::A ? decks.fillerDeckAIndex() : decks.fillerDeckBIndex();
    EXPECT_EQ(deck == DeckId::A ? decks.fillerDeckBIndex() : decks.fillerDeckAIndex(), (present + 1) % 8);
}

TEST_F(Music, FillsTheTimeHoweverASongHasLeftTheStage)
{
    const int ann = sing("Ann"), bob = sing("Bob");
    const struct
    {
        const char *name;
        std::function<void()> replace;
    } cases[] = {
        {"another song is loaded",
         [&] {
             state.activation->requestQueueEntryActivation(0, false);
             state.activation->confirmQueueActivation();
         }},
        {"next while paused",
         [&] {
             state.transport->playPause();
             state.transport->nextPerformance();
         }},
    };
    startAutoplay("ab");
    for (const auto &c : cases) {
        queue(ann, {"One", "Two"});
        queue(bob, {"Three", "Four"});
        state.transport->playPause();
        singerStarts();
        ASSERT_EQ(state.transport->playbackStatus(), "playing") << c.name;
        c.replace();
        ASSERT_EQ(state.transport->playbackStatus(), "stopped") << c.name;
        EXPECT_TRUE(QTest::qWaitFor([this] { return decks.isAnyDeckRunning(); })) << c.name;
    }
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

    add("b");
    EXPECT_EQ(status(), "Added Music track");
    EXPECT_EQ(letters(playlists.fillerDeckATracks()), "b");
    EXPECT_EQ(letters(playlists.fillerDeckBTracks()), "ab");
    decks.setFillerTrackBehavior("retain");
    EXPECT_EQ(status(), "Played Music stays in the playlist");
    EXPECT_EQ(letters(playlists.fillerDeckATracks()), "ab");
    decks.setFillerTrackBehavior("delete");
    EXPECT_EQ(letters(playlists.fillerDeckATracks()), "ab");
}

TEST_F(Music, NewEventBeginsByHandAndWithEveryTrack)
{
    startAutoplay("ab");
    decks.setFillerTrackBehavior("delete");
    decks.finishFillerDeck(deckA);
    ASSERT_EQ(letters(playlists.fillerDeckATracks()), "b");
    state.recovery->startNewEvent();
    EXPECT_EQ(decks.fillerMode(), "manual");
    EXPECT_EQ(letters(playlists.fillerDeckATracks()), "ab");
}

TEST_F(Music, AnotherTrackMayBeChosenDuringACrossfade)
{
    startAutoplay("abcd");
    decks.nextFillerTrackForDeck(deckA);
    decks.nextFillerTrackForDeck(deckB);
    awaitFades();
    EXPECT_EQ(shown(), "a paused, c playing");
    EXPECT_EQ(decks.fillerCrossfader(), 1);
    decks.nextFillerTrackForDeck(deckB);
    decks.loadFillerTrackToDeck(3, deckB);
    awaitFades();
    EXPECT_EQ(shown(), "a playing, d paused");
    EXPECT_EQ(decks.fillerCrossfader(), -1);
}

TEST_F(Music, UsedUpTracksDoNotComeBackByThemselves)
{
    startAutoplay("abcd");
    decks.setFillerTrackBehavior("delete");
    decks.finishFillerDeck(deckA);
    EXPECT_EQ(shown(), "c paused, b playing");
    decks.nextFillerTrackForDeck(deckB);
    decks.nextFillerTrackForDeck(deckB); // clicked twice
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

TEST_F(Music, OnlyWhatStartsItNeedsAConfirmedSession)
{
    decks.playPauseFillerDeckA();
    EXPECT_EQ(status(), "Choose Music first");
    state.session->clearEvent();
    QSignalSpy asked(&state, &OperatorSignals::sessionConfirmationRequested);
    add("ab");
    decks.loadFillerTrackToDeck(1, deckB);
    EXPECT_EQ(asked.size(), 0);
    decks.playPauseFillerDeckB();
    EXPECT_EQ(asked.size(), 1);
    decks.toggleFillerAutoplay();
    EXPECT_EQ(asked.size(), 2);
    EXPECT_EQ(shown(), "a idle, b paused");

    state.session->confirmSessionReady();
    decks.toggleFillerAutoplay();
    EXPECT_EQ(shown(), "a fadingIn, b paused");
    EXPECT_EQ(decks.fillerMode(), "between");
    state.session->clearEvent();
    decks.playPauseFillerDeckA();
    EXPECT_EQ(shown(), "a paused, b paused");
    EXPECT_EQ(asked.size(), 2);
}

TEST_F(Music, TrackThatCannotBePlayedIsSkippedWithAWord)
{
    startAutoplay("ab", 12);
    playlists.settings.fillerTracks += {folder.filePath("missing.mp3"), file("empty.mp3", 0), file("e.mp3")};
    playlists.followSettings();
    const QIODevice *playing = decks.fillerDeckAMediaDevice();
    nearEnd(deckA);
    decks.reportFillerError(deckB, " broken ");
    EXPECT_EQ(status(), "Music skipped b.mp3: broken");
    settle();
    EXPECT_EQ(shown(), "a playing, e playing");
    EXPECT_EQ(decks.fillerDeckAMediaDevice(), playing);
    EXPECT_TRUE(decks.fillerAutomaticTransitionInProgress()) << "the other deck still gives way";

    decks.stopFillerDecks();
    decks.loadFillerTrackToDeck(1, deckB);
    settle();
    decks.reportFillerError(deckB, "broken");
    EXPECT_EQ(status(), "Music deck B error: broken") << "nothing plays, so nothing takes its place";
    EXPECT_EQ(shown(), "a idle, b idle");

    decks.setFillerMode("manual");
    decks.playPauseFillerDeckB();
    decks.reportFillerError(deckB, "broken");
    EXPECT_EQ(status(), "Music deck B error: broken") << "the operator chooses the tracks";
    EXPECT_EQ(shown(), "a idle, b idle");
}

TEST_F(Music, StopsOnlyWhenNoTrackCanBePlayed)
{
    startAutoplay("abc");
    for (const char *heard : {"b fadingIn, c idle", "c fadingIn, c idle", "c idle, c idle"}) {
        decks.reportFillerError(deckA, "broken");
        EXPECT_EQ(shown(), heard);
    }
    EXPECT_EQ(status(), "Music deck A error: broken");
    decks.playPauseFillerDeckA();
    decks.reportFillerError(deckA, "still broken");
    EXPECT_EQ(shown(), "a fadingIn, c idle") << "the drive may be back";

    decks.reportOutputError(DeckId::A, "no output");
    EXPECT_EQ(shown(), "a idle, c idle") << "another track would not be heard either";
}

TEST_F(Music, MixTooLargeForMemoryIsRefused)
{
    add("a");
    playlists.addFillerTrack(file("mix.mp3", (256 << 20) + 1));
    settle();
    decks.loadFillerTrackToDeck(1, deckA);
    settle();
    EXPECT_EQ(status(), "Music deck A error: Could not load media without disk streaming: size");
    EXPECT_EQ(decks.fillerDeckAMediaDevice(), nullptr);
    EXPECT_TRUE(decks.fillerDeckAMediaUrl().isEmpty());
}

TEST_F(Music, PlayerMayStillReadTheOldTrackWhenTheDeckGetsAnother)
{
    for (const int seconds : {1, 2}) {
        const QString path = folder.filePath(u"%1.wav"_s.arg(seconds));
        kest::test::write(path, kest::test::waveSound(quint32(seconds)));
        playlists.addFillerTrack(path);
    }
    settle();
    QIODevice *first = decks.fillerDeckAMediaDevice();
    ASSERT_TRUE(first);
    const qint64 length = first->size();
    EXPECT_GT(length, 44100);
    QFile::remove(folder.filePath("2.wav"));
    decks.loadFillerTrackToDeck(1, deckA);
    ASSERT_TRUE(decks.fillerDeckAMediaDevice());
    first->readAll();
    EXPECT_EQ(first->size(), length);
    EXPECT_NEAR(double(decks.fillerDeckAMediaDevice()->size()) / double(length), 2, 0.01);
}

TEST_F(Music, CuedDeckKeepsItsLengthWhenSettingsAreReadAgainAndInANewEvent)
{
    add("ab");
    decks.updateFillerDeckProgress(deckB, 0, 40000);
    playlists.followSettings();
    state.recovery->startNewEvent();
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
            120000);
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
