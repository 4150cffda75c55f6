#include "ProfilesFixture.h"

#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/Transport.h"
#include "profiles/StoredSession.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteSingers.h"
#include "reports/SessionHistory.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SingerRotation.h"

#include <QSignalSpy>

#include <functional>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

struct Venues : kest::test::Desk
{
    Venues() { profiles().createDJProfile("Ann", ""); }

    kest_core *core() const { return state->core.get(); }
    QString songFile(const QString &name) const
    {
        write(folder.filePath(name), "sound");
        return folder.filePath(name);
    }
    int song(const QString &title) const
    {
        return kest_core_add_song(core(), songFile(title + ".mp3").toUtf8(), title.toUtf8(), "Artist", "mp3");
    }
    void sing(const char *name, const QString &title) const
    {
        kest_core_enqueue(core(), song(title), kest_core_add_singer(core(), name));
    }
    /// Every singer of the rotation, with the queued songs.
    std::string night() const
    {
        const EventReader event(core());
        QStringList singers;
        for (const Singer &singer : event.singers()) {
            singers.append(singer.name);
            for (const QueueEntry &entry : event.queueOf(singer.id))
                singers.last() += ':' + entry.song.title;
        }
        return singers.join(' ').toStdString();
    }
    void waitForRestore()
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return !state->recovery->isPreparingRestore(); }, 20000));
    }
    void singToTheEnd(const char *name, const QString &title) const
    {
        sing(name, title);
        state->refreshPublishedState();
        state->transport->playPause();
        state->transport->finishCurrentPlayback();
    }
    QVariantMap onlyArchive()
    {
        finishWriting();
        const QVariantList rows = read("recoveryArchiveRows").toList();
        EXPECT_EQ(rows.size(), 1);
        return rows.value(0).toMap();
    }
    /// The default venue Home knows Old; the last run ended at Bar, with Cy or with nobody.
    void endNightAtBar(bool withSinger)
    {
        sing("Old", "Oldie");
        venues().createDJVenue(1, "Home", "");
        venues().setDefaultDJVenue(1, 0, "");
        kest_core_reset_event(core());
        set("jogSeconds", 17);
        venues().createDJVenue(1, "Bar", "");
        if (withSinger)
            sing("Cy", "Tonight");
        state->recovery->saveEventRecovery();
        restart();
    }
};

} // namespace

TEST_F(Venues, SongsComeBackByTheirFilesAndTonightIsArchived)
{
    sing("Bo", "First");
    sing("Cy", "Second");
    venues().createDJVenue(1, "Bar", "");
    state->recovery->startNewEvent();
    restart();
    waitForRestore();
    profiles().completeStartupProfileSelection();
    sing("Dee", "Third"); // takes the id that First had
    state->recovery->refreshRecoveryArchives();
    finishWriting();
    const qsizetype archives = state->recovery->recoveryArchivePaths().size();

    ASSERT_TRUE(venues().loadActiveDJVenue(0));
    EXPECT_EQ(status(), "Venue loaded: Bar");
    EXPECT_EQ(night(), "Bo:First Cy:Second");
    finishWriting();
    EXPECT_EQ(state->recovery->recoveryArchivePaths().size(), archives + 1);
}

/// Most DJs change the venue when the next night begins.
TEST_F(Venues, AnotherVenueBeginsAnEventWithItsOwnDate)
{
    sing("Bo", "First");
    venues().createDJVenue(1, "Bar", "");
    venues().createDJVenue(1, "Home", "");
    kest_core_restore_history_entry_with_song(core(), "/songs/a.mp3", "Song", "Band", 0, "Di", 100); // long ago
    const QDateTime yesterday = QDateTime::currentDateTime().addDays(-1);
    state->session->restore("Birthday", yesterday);

    ASSERT_TRUE(venues().loadActiveDJVenue(0));
    EXPECT_EQ(state->session->sessionCustomName(), "");
    EXPECT_GT(state->session->sessionStartedAt(), yesterday.addSecs(3600));
    EXPECT_EQ(onlyArchive()["date"], QLocale::c().toString(yesterday, "yyyy-MM-dd h:mm AP"));

    // The venue brings the performances of earlier nights along.
    kest_core_restore_history_entry_with_song(core(), "/songs/a.mp3", "Song", "Band", 0, "Di", 100);
    state->refreshPublishedState();
    ASSERT_TRUE(state->sessionHistory->unlockAuditAdmin({}));
    EXPECT_EQ(read("auditSessionRows").toList().first().toMap()["name"],
              QLocale::c().toString(state->session->sessionStartedAt(), "yyyy-MM-dd h:mm AP"));
}

TEST_F(Venues, CrashAfterAChangeOfVenueBringsThatVenuesNightBack)
{
    sing("Bo", "First");
    venues().createDJVenue(1, "Bar", "");
    state->recovery->startNewEvent();
    sing("Cy", "Second");
    ASSERT_TRUE(venues().loadActiveDJVenue(0));
    ASSERT_TRUE(state->recovery->flushRecoveryWriter(true));
    const QJsonArray saved = readEventRecovery(eventRecoveryPaths()).document["singers"].toArray();
    ASSERT_EQ(saved.size(), 1);
    EXPECT_EQ(saved[0]["name"].toString(), "Bo");
}

TEST_F(Venues, RunningRestoreRefusesAVenue)
{
    endNightAtBar(true);
    profiles().completeStartupProfileSelection();
    EXPECT_FALSE(venues().loadActiveDJVenue(0));
    EXPECT_EQ(status(), "Restoring session...");
    EXPECT_EQ(read("activeDJVenueName"), "Bar");
}

TEST_F(Venues, ChooserKeepsTheNightThatComesBack)
{
    endNightAtBar(true);
    for (const bool chosenEarly : {true, false}) {
        if (!chosenEarly)
            waitForRestore();
        ASSERT_TRUE(profiles().loadDJProfile(1, ""));
        waitForRestore();
        EXPECT_FALSE(QTest::qWaitFor([this] { return night() != "Cy:Tonight"; }, 300));
        EXPECT_EQ(read("activeDJVenueName"), "Bar");
        EXPECT_EQ(read("jogSeconds"), 17);
        restart();
    }
}

TEST_F(Venues, ChooserKeepsTheMusicOfTheLastRun)
{
    venues().createDJVenue(1, "Bar", "");
    sing("Cy", "Tonight");
    state->playlists->createFillerPlaylist("Spare");
    state->playlists->createFillerPlaylist("Friday");
    state->playlists->addFillerTrack(songFile("Interlude.mp3"));
    ASSERT_TRUE(QTest::qWaitFor([this] { return state->playlists->fillerTrackCount() == 1; }, 20000));
    state->music->setFillerMode("between");
    state->music->setFillerVolume(0.25);
    state->recovery->saveEventRecovery();
    const auto playlists = state->playlists->settings.fillerPlaylists.keys();
    for (const bool chosenEarly : {true, false}) {
        restart();
        if (!chosenEarly)
            waitForRestore();
        ASSERT_TRUE(profiles().loadDJProfile(1, ""));
        waitForRestore();
        EXPECT_EQ(state->playlists->settings.fillerPlaylists.keys(), playlists) << chosenEarly;
        EXPECT_EQ(read("fillerPlaylistName"), "Friday") << chosenEarly;
        EXPECT_EQ(state->playlists->fillerTrackCount(), 1) << chosenEarly;
        EXPECT_EQ(read("fillerMode"), "between") << chosenEarly;
        EXPECT_EQ(read("fillerVolume"), 0.25) << chosenEarly;
    }
}

TEST_F(Venues, LastSongOfTheNightCountsAsSung)
{
    singToTheEnd("Bo", "First");
    venues().createDJVenue(1, "Bar", "");
    EXPECT_EQ(column("activeDJVenueRows", "historyCount"), QStringList{"1"});
    singToTheEnd("Cy", "Second");
    state->recovery->archiveCurrentSessionAndStartFresh();
    EXPECT_EQ(onlyArchive()["history"], 2);
    ASSERT_TRUE(venues().loadActiveDJVenue(0));
    EXPECT_FALSE(EventReader(core()).loaded());
}

TEST_F(Venues, NightIsArchivedUnderTheDjWhoRanIt)
{
    venues().createDJVenue(1, "Home", "");
    venues().setDefaultDJVenue(1, 0, "");
    profiles().createDJProfile("Max", "");
    sing("Bo", "First");
    ASSERT_TRUE(profiles().loadDJProfile(1, ""));
    EXPECT_EQ(read("profileName"), "Ann");
    EXPECT_EQ(onlyArchive()["profileName"], "Max");
}

TEST_F(Venues, WindowChangesItsModeOnlyWithTheSetting)
{
    venues().createDJVenue(1, "Bar", "");
    QSignalSpy modeChanged(state.get(), &OperatorSignals::operatorWindowOpenModeChanged);
    ASSERT_TRUE(venues().loadActiveDJVenue(0));
    EXPECT_EQ(modeChanged.size(), 0);
    set("operatorWindowOpenMode", "fullscreen");
    ASSERT_TRUE(venues().loadActiveDJVenue(0));
    EXPECT_EQ(modeChanged.size(), 2);
}

TEST_F(Venues, ChooserGoesOnWhereAnEmptyNightEnded)
{
    endNightAtBar(false);
    ASSERT_TRUE(state->recovery->isPreparingRestore());
    ASSERT_TRUE(profiles().loadDJProfile(1, ""));
    waitForRestore();
    EXPECT_FALSE(QTest::qWaitFor([this] { return read("activeDJVenueName") != "Bar"; }, 300));
    EXPECT_EQ(read("jogSeconds"), 17);

    ASSERT_TRUE(venues().loadActiveDJVenue(0));
    state->recovery->archiveCurrentSessionAndStartFresh();
    set("jogSeconds", 19);
    restart();
    ASSERT_TRUE(profiles().loadDJProfile(1, ""));
    EXPECT_TRUE(QTest::qWaitFor([this] { return night() == "Old:Oldie"; }, 20000)) << "the default venue's last night";
    EXPECT_EQ(read("activeDJVenueName"), "Home");
    EXPECT_EQ(read("jogSeconds"), 19);
}

TEST_F(Venues, SavingSaysWhetherTonightWasSaved)
{
    venues().createDJVenue(1, "Bar", "");
    venues().saveDJVenue(1, 0, "", "");
    EXPECT_EQ(status(), "Venue saved: Bar") << "there is no last night either";
    sing("Bo", "First");
    venues().saveDJVenue(1, 0, "", "");
    EXPECT_EQ(status(), "Venue saved: Bar");
    state->recovery->archiveCurrentSessionAndStartFresh();
    venues().saveDJVenue(1, 0, "Pub", "");
    EXPECT_EQ(status(), "Venue saved: Pub. Its last night is kept");
}

/// Only fifty archives are kept, and the nights in them should be real ones.
TEST_F(Venues, NightIsNotArchivedWhileItsVenueHoldsItAsItIs)
{
    sing("Bo", "First");
    venues().createDJVenue(1, "Bar", "");
    sing("Cy", "Second");
    venues().createDJVenue(1, "Home", "");
    ASSERT_TRUE(venues().loadActiveDJVenue(1));
    const auto archives = [this] {
        state->recovery->refreshRecoveryArchives();
        finishWriting();
        return state->recovery->recoveryArchivePaths().size();
    };
    const struct
    {
        const char *name;
        std::function<void()> happens;
        int archived;
    } cases[] = {
        {"nothing", [] {}, 0},
        {"Save Current", [this] { venues().saveDJVenue(1, 0, "", ""); }, 0},
        {"the program starts anew",
         [this] {
             state->recovery->saveEventRecovery();
             restart();
             waitForRestore();
             ASSERT_TRUE(profiles().loadDJProfile(1, ""));
             state->session->confirmSessionReady();
         },
         0},
        {"a singer comes", [this] { sing("Dee", "Third"); }, 1},
        {"a singer goes out for a while", [this] { state->rotation->updateSingerState(0, "Away"); }, 1},
        {"the night gets a name", [this] { state->session->renameSession("Birthday"); }, 1},
        {"a song is sung and the night saved",
         [this] {
             singToTheEnd("Dee", "Third");
             venues().saveDJVenue(1, 0, "", "");
         },
         1},
        {"a song begins",
         [this] {
             state->refreshPublishedState();
             state->transport->playPause();
             state->transport->stopPlayback();
         },
         1},
        {"End Show", [this] { state->recovery->archiveCurrentSessionAndStartFresh(); }, 1},
        {"its venue is deleted", [this] { venues().deleteDJVenue(1, 0, ""); }, 1},
    };
    for (const auto &c : cases) {
        ASSERT_TRUE(venues().loadActiveDJVenue(0));
        const auto before = archives();
        c.happens();
        ASSERT_TRUE(venues().loadActiveDJVenue(column("activeDJVenueRows", "name").indexOf("Home")));
        EXPECT_EQ(archives() - before, c.archived) << c.name;
    }
}

TEST_F(Venues, WhoeverComesWhileAVenueWaitsStays)
{
    const struct
    {
        const char *comes;
        std::string night;
    } cases[] = {{nullptr, "Old:Oldie"}, {"Dee", "Dee"}};
    endNightAtBar(true);
    for (const auto &c : cases) {
        waitForRestore();
        profiles().createDJProfile("Max", "");
        kest_core_reset_event(core());
        sing("Cy", "Tonight");
        state->recovery->saveEventRecovery();
        restart();
        ASSERT_TRUE(profiles().loadDJProfile(1, ""));
        profiles().completeStartupProfileSelection();
        state->session->confirmSessionReady();
        ASSERT_TRUE(state->recovery->isPreparingRestore());
        if (c.comes)
            state->rotation->addSinger(c.comes);
        ASSERT_TRUE(QTest::qWaitFor([this] { return read("activeDJVenueName") == "Home"; }, 20000));
        EXPECT_EQ(night(), c.night);
        EXPECT_EQ(column("activeDJVenueRows", "singerCount"), (QStringList{"1", "0"}));
    }
}

/// One DJ, two venues, three weeks, and what happens between the nights.
TEST_F(Venues, EachVenueBringsBackTheNightThatWasSavedThere)
{
    const struct
    {
        const char *name;
        std::function<void()> happens;
    } between[] = {
        {"Quit", [] {}},
        {"an event with a test singer",
         [this] {
             state->recovery->startNewEvent();
             sing("Test", "Test");
         }},
        {"a test singer who is deleted again",
         [this] {
             state->recovery->archiveCurrentSessionAndStartFresh();
             sing("Test", "Test");
             state->removedSingers->deleteSinger(0);
         }},
        {"an older event from the archives",
         [this] {
             state->recovery->refreshRecoveryArchives();
             finishWriting();
             state->recovery->restoreRecoveryArchive(0);
             waitForRestore();
         }},
        {"Save Current before anybody is there",
         [this] {
             state->recovery->startNewEvent();
             venues().saveDJVenue(1, 1, "The Anchor", "");
             venues().setDJVenueShared(1, 1, true, "");
         }},
        {"a new profile", [this] { profiles().createDJProfile("Max", ""); }},
    };
    venues().createDJVenue(1, "Bar", "");
    venues().createDJVenue(1, "Home", "");
    std::string saved[2];
    int night = 0;
    for (const auto &event : between) {
        const int venue = night++ % 2;
        ASSERT_TRUE(venues().loadActiveDJVenue(venue));
        EXPECT_EQ(this->night(), saved[venue]);
        const QString guest = u"Guest %1"_s.arg(night);
        sing(guest.toUtf8(), guest);
        venues().saveDJVenue(1, venue, "", "");
        saved[venue] = this->night();
        SCOPED_TRACE(event.name);
        event.happens();
        restart();
        waitForRestore();
        ASSERT_TRUE(profiles().loadDJProfile(1, ""));
    }
    for (const int venue : {0, 1}) {
        ASSERT_TRUE(venues().loadActiveDJVenue(venue));
        EXPECT_EQ(this->night(), saved[venue]);
    }
}

TEST_F(Venues, SingerWhoLeavesTakesNothingFromTheLastNight)
{
    state->session->confirmSessionReady();
    sing("Bo", "First");
    venues().createDJVenue(1, "Bar", "");
    for (const bool shared : {false, true}) {
        venues().setDJVenueShared(1, 0, shared, "");
        sing("Cy", "Second");
        state->removedSingers->deleteSinger(1);
        state->removedSingers->deleteSinger(0);
        EXPECT_EQ(state->removedSingers->restorableSingerQueueCount("bo"), 1);
        state->removedSingers->addSingerWithRestore("Bo", true);
        EXPECT_EQ(night(), "Bo:First");
        EXPECT_EQ(state->removedSingers->restorableSingerQueueCount("bo"), 0);
        EXPECT_EQ(state->removedSingers->restorableSingerQueueCount("cy"), 1);
        sing("Dee", "Third");
        ASSERT_TRUE(venues().loadActiveDJVenue(0));
        EXPECT_EQ(night(), "Bo:First");
    }
}

TEST_F(Venues, PhonesStayLoggedInWhenTonightGetsANewVenueOrProfile)
{
    const QJsonObject bo{{"name", "Bo"}, {"code", "123456"}, {"confirmCode", "123456"}};
    ASSERT_EQ(state->remoteSingers->remoteSingerClaimJson(bo, u"10.0.0.2"_s).status, 201);
    sing("Bo", "First");
    venues().createDJVenue(1, "Bar", "");
    EXPECT_TRUE(state->remoteSingers->remoteSingerCodeValid("Bo", "123456"));
    profiles().createDJProfile("Max", "");
    EXPECT_TRUE(state->remoteSingers->remoteSingerCodeValid("Bo", "123456"));
    state->recovery->startNewEvent();
    profiles().createDJProfile("Cy", "");
    EXPECT_FALSE(state->remoteSingers->remoteSingerCodeValid("Bo", "123456")) << "no night, no singers";
}

TEST_F(Venues, LoadedVenueBringsItsNightBackToo)
{
    sing("Bo", "First");
    venues().createDJVenue(1, "Bar", "");
    venues().setDefaultDJVenue(1, 0, "");
    const std::function<bool()> loads[] = {[this] { return venues().loadActiveDJVenue(0); },
                                           [this] { return profiles().loadDJProfile(1, ""); }};
    for (const auto &load : loads) {
        sing("Cy", "Second");
        ASSERT_TRUE(load());
        EXPECT_EQ(night(), "Bo:First");
    }
}

TEST_F(Venues, TwoDjsShareOnePlace)
{
    sing("Bo", "First");
    kest_core_restore_history_entry(core(), song("Sung"), EventReader(core()).singerIdAt(0), "Bo", 5);
    venues().createDJVenue(1, "The Anchor", "");
    venues().setDJVenueShared(1, 0, true, "");
    state->recovery->startNewEvent();
    restart(); // Singers are numbered from the beginning again.
    waitForRestore();
    profiles().createDJProfile("Max", "");
    sing("Cy", "Second");
    venues().createDJVenue(2, "the  anchor!", "");
    venues().setDJVenueShared(2, 0, true, "");

    for (const int dj : {1, 2}) {
        ASSERT_TRUE(venues().loadDJVenue(dj, 0, ""));
        EXPECT_EQ(night(), "Bo Cy:Second");
        venues().saveDJVenue(dj, 0, "", "");
        EXPECT_EQ(column("activeDJVenueRows", "historyCount"), QStringList{"1"});
        EXPECT_EQ(EventReader(core()).history().value(0).singer.id, EventReader(core()).singerIdAt(0));
    }
}

TEST_F(Venues, SharingAnotherVenueLeavesTonightOut)
{
    venues().createDJVenue(1, "Empty", "");
    sing("Bo", "First");
    venues().createDJVenue(1, "Tonight", "");
    venues().setDJVenueShared(1, 0, true, "");
    EXPECT_EQ(column("activeDJVenueRows", "singerCount"), (QStringList{"0", "1"}));
}

TEST_F(Venues, RowNumbersAreTheVenuesDespiteUnusableEntries)
{
    stop();
    QSettings().setValue("profiles/items", QByteArray(R"([{"id": "a", "settings": {}, "defaultVenueId": "bad", "venues":
        [{"id": "bad"}, {"id": "b", "name": "B", "settings": {"jogSeconds": 2}}, {"id": "c", "name": "C", "settings": {"jogSeconds": 3}}]}])"));
    start();
    ASSERT_TRUE(profiles().loadDJProfile(1, "")) << "an unusable default venue keeps nobody out";
    venues().createDJVenue(1, "D", "");
    venues().deleteDJVenue(1, 2, "");
    venues().deleteDJVenue(1, 1, "");
    venues().deleteDJVenue(1, -1, "");
    EXPECT_EQ(column("activeDJVenueRows", "name"), QStringList{"B"});
    EXPECT_EQ(read("activeDJVenueName"), "");
}

TEST_F(Venues, SelectionStaysWithTheSingerOrElseInItsRow)
{
    const auto loadSingers = [this](int first, int second) {
        const QJsonObject session{{"singers", QJsonArray{QJsonObject{{"id", first}, {"name", "Bo"}},
                                                         QJsonObject{{"id", second}, {"name", "Cy"}}}}};
        const QJsonObject settings{{"jogSeconds", 7}};
        const QJsonObject venue{{"id", "v"}, {"settings", settings}, {"repository", session}};
        profiles().replaceProfile(1, {{"id", "a"}, {"settings", settings}, {"venues", QJsonArray{venue}}});
        EXPECT_TRUE(venues().loadDJVenue(1, 0, ""));
        return read("selectedSingerIndex");
    };
    kest_core_add_singer(core(), "Ann");
    state->rotation->selectSinger(0);
    EXPECT_EQ(loadSingers(1001, 1002), 0);
    EXPECT_EQ(loadSingers(1001, state->rotation->selectedSingerId()), 1);
}

TEST_F(Venues, VenueWithoutASavedNightLeavesTheEvent)
{
    const QJsonObject settings{{"jogSeconds", 7}};
    const QJsonArray stored{QJsonObject{{"id", "v"}, {"settings", settings}}};
    profiles().replaceProfile(1, {{"id", "a"}, {"settings", settings}, {"venues", stored}});
    ASSERT_TRUE(venues().loadDJVenue(1, 0, ""));
    sing("Bo", "First");
    sing("Cy", "Second");
    state->removedSingers->deleteSinger(0);
    EXPECT_EQ(state->removedSingers->restorableSingerQueueCount("bo"), 1);
    ASSERT_TRUE(venues().loadDJVenue(1, 0, ""));
    EXPECT_EQ(night(), "Cy:Second");
}

TEST_F(Venues, StrangersSessionLosesOnlyItsBadEntries)
{
    QByteArray session = R"({
        "singers": [{"id": 7, "name": "Ann"}, {"id": 8, "name": "  "}, {"id": 9, "name": "LONG"}, {"id": 10, "name": 3}, 4],
        "queue": [{"singerId": 8, "path": "SONG"}, {"singerId": 7, "path": "SCRIPT", "title": "Script"},
                  {"singerId": 7, "songId": 99}, {"singerId": 7, "path": "SONG", "title": "Good"},
                  {"singerId": 7, "path": "/stick/gone.sh"},
                  {"singerId": 7, "path": "/stick/gone.mp3", "cdgPath": "/stick/gone.cdg", "title": "Gone"}],
        "history": [{"singerId": 7, "singer": "Ann", "path": "/a.mp3", "playedAt": 1},
                    {"singerId": 8, "singer": "Blank", "path": "/a.mp3", "playedAt": 2},
                    {"singerId": 5, "singer": "Left", "path": "/a.mp3", "playedAt": 3},
                    {"singerId": 7, "singer": "Ann", "path": "/a.mp3", "playedAt": -4},
                    {"singerId": 7, "singer": "Ann", "path": "/a.mp3", "playedAt": "5"}]})";
    session.replace("LONG", QByteArray(100'000, 'x'));
    session.replace("SONG", songFile("good.mp3").toUtf8()).replace("SCRIPT", songFile("run.sh").toUtf8());
    const int ann = restoreStoredSession(core(), json(session), 7);
    EXPECT_EQ(night(), "Ann:Good:Gone");
    EXPECT_EQ(EventReader(core()).queue().last().song.cdgPath, "/stick/gone.cdg");
    QList<Singer> sung;
    for (const HistoryEntry &entry : EventReader(core()).history())
        sung.append(entry.singer);
    EXPECT_EQ(sung, (QList<Singer>{{ann, "Ann"}, {0, "Left"}}));
    EXPECT_EQ(EventReader(core()).songCount(), 1) << "no list shows the one that is gone";
}
