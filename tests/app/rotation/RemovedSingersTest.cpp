// Songs of singers who left wait in the venue's saved session.
#include "EventFixture.h"

#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "rotation/RemovedSingers.h"

#include <QJsonDocument>
#include <QSignalSpy>

using namespace kest::qtquick;

namespace {

struct RemovedSingersTest : kest::test::Event
{
    RemovedSingersTest()
    {
        openVenue(R"({"id": "bar"})");
        const int ann = sing("Ann");
        queue(ann, {"One", "Two"});
        sing("Bo");
    }
    void openVenue(const char *venue)
    {
        const QJsonObject profile{{"id", "dj"}, {"venues", QJsonArray{QJsonDocument::fromJson(venue).object()}}};
        state.profiles->settings.djProfiles = {profile};
        state.profiles->settings.selectedDJProfileId = "dj";
        state.venues->settings.selectedVenueId = "bar";
    }
    int waiting(const char *name) const { return state.removedSingers->restorableSingerQueueCount(name); }
};

} // namespace

TEST_F(RemovedSingersTest, SongsReturnWithTheirSinger)
{
    state.removedSingers->deleteSinger(0);
    EXPECT_EQ(singers(), QStringList{"Bo"});
    EXPECT_TRUE(queued().isEmpty());
    EXPECT_EQ(waiting(" ANN "), 2);
    EXPECT_EQ(waiting("Bo"), 0);
    state.removedSingers->addSingerWithRestore("ann", true);
    EXPECT_EQ(queued(), (QStringList{"One", "Two"}));
    EXPECT_EQ(status(), "Restored 2 queued songs for Ann");
    EXPECT_EQ(waiting("Ann"), 0);
}

TEST_F(RemovedSingersTest, InTurkishASingerIsOnePersonToo)
{
    QLocale::setDefault(QLocale::Turkish);
    kest_core_add_singer(core, "irem"); // as a phone does it
    state.timeline->resetTimelineHistory();
    for (const char *typed : {"irem", "ipek", "İPEK", "ALİ", "ali"})
        sing(typed);
    EXPECT_EQ(singers(), (QStringList{"Ann", "Bo", "irem", "İpek", "Ali"}));
    for (const int row : {3, 2}) {
        const QString title = singers().at(row);
        queue(kest_core_singer_id(core, row), {title});
        state.removedSingers->deleteSinger(row);
        const char *typed = row == 3 ? "ipek" : "irem";
        EXPECT_EQ(waiting(typed), 1) << typed;
        state.removedSingers->addSingerWithRestore(typed, true);
        EXPECT_TRUE(queued().contains(title)) << typed;
    }
    QLocale::setDefault(QLocale::system());
}

// A song is queued for whoever is selected.
TEST_F(RemovedSingersTest, WhoeverIsSelectedStaysSo)
{
    sing("Cy");
    state.rotation->setSelectedSingerIndex(1);
    const int bo = state.rotation->selectedSingerId();
    state.removedSingers->deleteSinger(0);
    EXPECT_EQ(state.rotation->selectedSingerId(), bo);
}

TEST_F(RemovedSingersTest, StartingCleanForgetsTheSongs)
{
    state.removedSingers->deleteSinger(0);
    state.removedSingers->addSingerWithRestore("Ann", false);
    EXPECT_EQ(singers(), (QStringList{"Bo", "Ann"}));
    EXPECT_TRUE(queued().isEmpty());
    EXPECT_EQ(waiting("Ann"), 0);
}

// In a shared repository the newer session is merged, which must not bring the songs back for ever.
TEST_F(RemovedSingersTest, SharedVenueForgetsThemToo)
{
    openVenue(R"({"id": "bar", "sharedRepositoryId": "the-bar"})");
    state.removedSingers->deleteSinger(0);
    ASSERT_EQ(waiting("Ann"), 2);
    state.removedSingers->addSingerWithRestore("Ann", true);
    EXPECT_EQ(waiting("Ann"), 0);
}

// Older records name songs by their id only, and a drive may be plugged in elsewhere.
TEST_F(RemovedSingersTest, SavedSongsAreFoundAgain)
{
    const QByteArray venue = R"({"id": "bar", "repository": {"removedSingerQueues": {"cy": {"name": "Cy", "queue": [
        {"songId": %1}, {"songId": 9999}, {"path": "/songs/gone.mp3", "songId": %1}, {"path": "/usb/One.mp3"}]}}}})";
    openVenue(QString::fromUtf8(venue).arg(song("Three")).toUtf8().constData());
    state.removedSingers->addSingerWithRestore("Cy", true);
    EXPECT_EQ(queued(), (QStringList{"One", "Two", "Three", "gone", "One"}));
    EXPECT_EQ(status(), "Restored 3 queued songs for Cy");
}

// The venue's last night may have brought the singer back, and some of the songs with them.
TEST_F(RemovedSingersTest, OnlySongsThatAreNotThereAgainAreRestored)
{
    const QByteArray venue = R"({"id": "bar", "repository": {"removedSingerQueues": {"ann": {"name": "Ann", "queue": [
        {"path": "/songs/One.mp3"}, {"path": "/usb/Two.mp3"}, {"path": "/songs/One.mp3"}, {"path": "/gone/Four.mp3"}]}}}})";
    const struct
    {
        const char *what;
        QStringList queued;
        int waiting;
        QStringList restored;
    } cases[] = {
        {"nothing", {}, 4, {"One", "Two", "One", "Four"}},
        {"one of two", {"One"}, 3, {"One", "Two", "One", "Four"}},
        {"another song", {"Three"}, 4, {"Three", "One", "Two", "One", "Four"}},
        {"all but one", {"Two", "One", "One"}, 1, {"Two", "One", "One", "Four"}},
    };
    for (const auto &c : cases) {
        state.removedSingers->clearSingerQueue(0);
        queue(kest_core_singer_id(core, 0), c.queued);
        openVenue(venue);
        EXPECT_EQ(waiting("ANN"), c.waiting) << c.what;
        state.removedSingers->addSingerWithRestore("ann", true);
        EXPECT_EQ(queued(), c.restored) << c.what;
    }
    kest_core_add_song(core, "/gone/Two.mp3", "Another", "Artist", "mp3");
    openVenue(QByteArray(venue).replace("/usb/", "/gone/"));
    EXPECT_EQ(waiting("Ann"), 1) << "a song of the same file name";
    openVenue(venue);
    EXPECT_EQ(waiting("Ann"), 0) << "a file that is gone counts too";
    state.rotation->addSinger("Ann");
    state.removedSingers->clearSingerQueue(0);
    EXPECT_EQ(waiting("Ann"), 0) << "nothing was left to wait for";
}

TEST_F(RemovedSingersTest, WithoutAVenueTheSingerStillLeaves)
{
    state.venues->settings.selectedVenueId.clear();
    state.removedSingers->deleteSinger(0);
    EXPECT_EQ(singers(), QStringList{"Bo"});
    EXPECT_EQ(waiting("Ann"), 0);
}

TEST_F(RemovedSingersTest, SongsThatCannotBeRestoredKeepWaiting)
{
    openVenue(R"({"id": "bar", "repository": {"removedSingerQueues": {"cy":
        {"name": "Cy", "queue": [{"songId": 9999}]}}}})");
    QSignalSpy picker(&state, &OperatorSignals::songSearchRequested);
    state.removedSingers->addSingerWithRestore("Cy", true);
    EXPECT_EQ(status(), "Restored 0 queued songs for Cy");
    EXPECT_EQ(waiting("Cy"), 1);
    EXPECT_EQ(picker.count(), 0);
}

TEST_F(RemovedSingersTest, ClearedSongsComeBackOnlyByUndo)
{
    state.removedSingers->clearSingerQueue(1);
    EXPECT_EQ(status(), "Singer has no queued songs");
    state.removedSingers->clearSingerQueue(0);
    EXPECT_EQ(status(), "Cleared 2 queued songs");
    EXPECT_TRUE(queued().isEmpty());
    EXPECT_EQ(waiting("Ann"), 0);
    state.timeline->undo();
    EXPECT_EQ(queued(), (QStringList{"One", "Two"}));
}

TEST_F(RemovedSingersTest, UndoneDeletionLeavesNothingToRestore)
{
    state.removedSingers->deleteSinger(0);
    ASSERT_EQ(waiting("Ann"), 2);
    state.timeline->undo();
    EXPECT_EQ(waiting("Ann"), 0);
    state.removedSingers->addSingerWithRestore("Ann", true);
    EXPECT_EQ(queued(), (QStringList{"One", "Two"}));
    state.removedSingers->deleteSinger(0);
    EXPECT_EQ(waiting("Ann"), 2);
}
