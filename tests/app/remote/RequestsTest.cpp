#include "Venue.h"

#include "base/Feedback.h"
#include "platform/SafeFiles.h"
#include "profiles/DjVenues.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteSelfChecks.h"
#include "rotation/RemovedSingers.h"

#include <QSignalSpy>
#include <QTemporaryDir>

#include <functional>

using namespace kest::qtquick;
using namespace kest::test;

TEST_F(Venue, RequestFindsOneSongOrFails)
{
    const int first = kest_core_add_song(core, "/a/Crazy (Ann).mp3", "Crazy", "Ann", "mp3");
    const int second = kest_core_add_song(core, "/a/Crazy (Bo).mp3", "Crazy", "Bo", "mp3");
    const int other = song("Lonely Road");
    const QString arabic = u"/a/\u202bليلى\u202c.mp3"_s;
    const int turned = kest_core_add_song(core, arabic.toUtf8(), "Layla", "Umm", "mp3");
    const double revision = double(state.mediaIndex->libraryRevision());
    const struct
    {
        QJsonObject body;
        int status, songId;
        QString title;
    } cases[] = {
        {{{"songId", other}, {"libraryRevision", QString::number(revision, 'f', 0)}, {"title", "Its old name"}},
         202,
         other,
         "Lonely Road"},
        {{{"songId", other}, {"title", "Lonely"}}, 409, 0, "Lonely"},
        {{{"songId", other}, {"libraryRevision", revision + 1}, {"song", "x"}}, 409, 0, "x"},
        {{{"songId", 999}, {"libraryRevision", revision}, {"path", "/a/Crazy (Bo).mp3"}}, 202, second, "Crazy"},
        {{{"songId", "1"}, {"query", "lonely"}}, 202, other, "Lonely Road"},
        {{{"title", "CRAZY"}}, 202, first, "Crazy"},
        {{{"title", "crazy"}, {"artist", "bo"}}, 202, second, "Crazy"},
        {{{"title", "crâzy"}}, 202, first, "Crazy"},
        {{{"title", "craz"}}, 422, 0, "craz"},
        {{{"title", " "}, {"song", "Lonely Road"}}, 422, 0, "Lonely Road"},
        {{{"path", "/etc/passwd"}}, 422, 0, "passwd"},
        {{{"path", "/etc/\u202epasswd"}}, 422, 0, "passwd"},
        {{{"path", arabic}}, 202, turned, "Layla"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(compactJson(c.body).toStdString());
        const Answer answer = post("/queue", c.body);
        EXPECT_EQ(answer.status, c.status);
        EXPECT_EQ(row()["id"], answer["requestId"].toString());
        EXPECT_EQ(row()["songId"], c.songId);
        EXPECT_EQ(row()["title"], c.title);
        EXPECT_EQ(row()["state"], c.songId ? "pending" : "failed");
        EXPECT_EQ(row()["singer"], c.songId ? "127.0.0.1" : "Remote");
        EXPECT_EQ(row()["canAdd"], false);
    }
    EXPECT_TRUE(queued().isEmpty());
}

TEST_F(Venue, AcceptQueuesOnceForTheSameSingerInOtherCapitalsAndCannotBeUndone)
{
    const int ann = sing("Ann");
    logins.resetRemoteSingerCode(0, "975310", "975310");
    logins.setRemoteSingerVenueRegular(0, true);
    const Answer answer = request("ANN", "One", "975310");
    EXPECT_TRUE(
        checkRemoteRequestOutcome({answer.status, answer.body}, requests.remoteQueueRequestRows(), queued().size(), 0));
    EXPECT_FALSE(QJsonDocument::fromVariant(requests.remoteQueueRequestRows()).toJson().contains("975310"));

    requests.acceptRemoteQueueRequest(0);
    requests.acceptRemoteQueueRequest(0);
    EXPECT_TRUE(remoteRequestQueuedOnce(requests.remoteQueueRequestRows(), queued(ann).size(), 0));
    EXPECT_EQ(singers(), QStringList{"Ann"});
    EXPECT_EQ(status(), "Queued remote request for ANN");
    EXPECT_EQ(state.timeline->undoCount(), 0);
    EXPECT_FALSE(requests.lists().rows[0].body) << "the PIN is not kept longer than needed";

    logins.setRemoteSingerVenueRegular(0, false);
    EXPECT_TRUE(checkVenueRegularRow(logins.remoteSingerIsVenueRegular("Ann"), state.rotation->singerRows(),
                                     state.queue->queueRows(), requests.remoteQueueRequestRows(), "ann"));
}

TEST_F(Venue, NewcomerJoinsAtTheEndAndShowsInOneLine)
{
    state.rotation->settings.singerRotationInsertMode = "half";
    sing("Ann");
    sing("Bo");
    claim("Cy\n%2");
    request("Cy\n%2", "One");
    EXPECT_EQ(status(), "Remote request from Cy %2 for One");
    EXPECT_EQ(row()["singer"], "Cy %2");
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(state.rotation->singerRows().last().toMap()["name"], "Cy %2");
}

TEST_F(Venue, NameDoesNotTurnTheTextBesideIt)
{
    const QString name = u"Ni\u200cma"_s, marks = u"\u202a\u202b\u202c\u202d\u202e\u2066\u2067\u2068\u2069"_s;
    claim(marks + name);
    request("N" + marks + name.sliced(1), "One");
    EXPECT_EQ(row()["singer"], name);
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(singers(), QStringList{name});
}

TEST_F(Venue, SongReachesItsSingerHoweverTheDjCallsThem)
{
    SingerRotation &rotation = *state.rotation;
    claim("Mike");
    claim("Ann");
    addFromPhone("Mike", "Before");
    const int mike = EventReader(core).singerIdAt(0);
    rotation.renameSinger(0, "Mike T");
    addFromPhone("Mike", "Renamed");
    sing("Mike");
    addFromPhone("Mike", "Another has the name");
    rotation.renameSinger(1, "Mike S");
    addFromPhone("Mike", "Nobody has it");
    EXPECT_EQ(queued(mike), (QStringList{"Before", "Renamed", "Another has the name", "Nobody has it"}));

    const int ann = sing("Ann");
    rotation.renameSinger(2, "Ann B");
    state.timeline->undo();
    addFromPhone("Ann", "Undone");
    rotation.renameSinger(2, "Ann B");
    state.timeline->undo();
    state.timeline->redo();
    sing("Ann");
    addFromPhone("Ann", "Made again");
    EXPECT_EQ(queued(ann), (QStringList{"Undone", "Made again"}));
    EXPECT_EQ(singers(), (QStringList{"Mike T", "Mike S", "Ann B", "Ann"}));

    state.removedSingers->deleteSinger(0);
    addFromPhone("Mike", "Back again");
    rotation.renameSinger(3, "Mike T");
    addFromPhone("Mike", "Renamed again");
    EXPECT_EQ(singers(), (QStringList{"Mike S", "Ann B", "Ann", "Mike T"}));

    logins.deleteRemoteSinger(loginIndex("mike"));
    claim("Mike");
    addFromPhone("Mike", "Somebody else's");
    EXPECT_EQ(singers().last(), "Mike");
}

TEST_F(Venue, SongIsForWhoeverUsesTheLoginNow)
{
    SingerRotation &rotation = *state.rotation;
    claim("Mike"); // last week
    const int another = sing("Mike");
    rotation.renameSinger(0, "Mike N");
    const int regular = sing("Mike");
    addFromPhone("Mike", "The regular's");
    EXPECT_EQ(queued(regular), QStringList{"The regular's"});

    rotation.renameSinger(1, "Mike T");
    const int third = sing("Mike");
    logins.resetRemoteSingerCode(loginIndex("mike"), "654321", "654321");
    state.timeline->undo();
    state.timeline->redo();
    addFromPhone("Mike", "The third one's", "654321");
    EXPECT_EQ(queued(third), QStringList{"The third one's"});

    rotation.renameSinger(2, "Mike S");
    logins.resetRemoteSingerCode(loginIndex("mike"), "123456", "123456");
    addFromPhone("Mike", "After a forgotten PIN");
    EXPECT_EQ(queued(third).size(), 2);

    sing("Ann");
    logins.deleteRemoteSinger(loginIndex("mike"));
    state.timeline->undo();
    claim("Mike");
    addFromPhone("Mike", "A fourth one's");
    EXPECT_EQ(singers(), (QStringList{"Mike N", "Mike T", "Mike S", "Mike"}));
    EXPECT_TRUE(queued(another).isEmpty());
}

TEST_F(Venue, SongReachesTheSingerWhomTheDjHasGivenThePin)
{
    const auto setPin = [&](const QString &login) {
        logins.resetRemoteSingerCode(loginIndex(login), "654321", "654321");
    };
    const int ann = sing("Ann");
    setPin("ann");
    claim("Bo");
    addFromPhone("Bo", "Before");
    const int bo = EventReader(core).singerIdAt(1);
    setPin("bo"); // had been forgotten
    state.rotation->renameSinger(0, "Ann B");
    state.rotation->renameSinger(1, "Bo T");
    addFromPhone("Ann", "Renamed", "654321");
    addFromPhone("Bo", "Renamed", "654321");
    EXPECT_EQ(singers(), (QStringList{"Ann B", "Bo T"}));

    const int cy = sing("Cy");
    setPin("cy");
    state.rotation->renameSinger(2, "Cy S");
    for (const char *namesake : {"Ann", "Bo", "Cy"}) {
        sing(namesake);
        addFromPhone(namesake, "Another has the name", "654321");
    }
    EXPECT_EQ(queued(ann), (QStringList{"Renamed", "Another has the name"}));
    EXPECT_EQ(queued(bo), (QStringList{"Before", "Renamed", "Another has the name"}));
    EXPECT_EQ(queued(cy), QStringList{"Another has the name"});
}

TEST_F(Venue, PinThatTheDjHasSetHoldsThroughUndoAndRedo)
{
    const int ann = sing("Ann");
    state.rotation->renameSinger(0, "Ann B");
    state.timeline->undo();
    logins.resetRemoteSingerCode(loginIndex("ann"), "654321", "654321");
    state.timeline->redo();
    addFromPhone("Ann", "Renamed", "654321");
    EXPECT_EQ(queued(ann), QStringList{"Renamed"});
}

TEST_F(Venue, SingersWhoSwapNamesKeepTheirPhones)
{
    for (const char *name : {"Ann", "Bo"}) {
        claim(name);
        addFromPhone(name, name);
    }
    const int ann = EventReader(core).singerIdAt(0);
    state.rotation->renameSinger(0, "Bo");
    state.rotation->renameSinger(1, "Ann");
    addFromPhone("Ann", "Again");
    EXPECT_EQ(queued(ann), (QStringList{"Ann", "Again"}));
}

TEST_F(Venue, InTurkishSongReachesTheSingerWhomTheDjHasAdded)
{
    QLocale::setDefault(QLocale::Turkish);
    sing("ipek");
    claim("ipek");
    request("ipek", "One");
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(singers(), QStringList{"İpek"});
    EXPECT_EQ(queued(), QStringList{"One"});
    QLocale::setDefault(QLocale::system());
}

TEST_F(Venue, NewEventKnowsNoRenamedSinger)
{
    claim("Mike");
    const std::function<void()> begins[] = {
        [&] { // as a restored one comes, with its singers numbered from 1
            state.core = createSharedCore();
            core = state.core.get();
            state.refreshPublishedState();
        },
        [&] { state.recovery->startNewEvent(); },
    };
    for (const auto &begin : begins) {
        addFromPhone("Mike", "Before");
        state.rotation->renameSinger(0, "Mike T");
        begin();
        state.session->confirmSessionReady();
        sing("Bo");
        addFromPhone("Mike", "One");
        EXPECT_EQ(singers(), (QStringList{"Bo", "Mike"}));
        state.recovery->startNewEvent();
        state.session->confirmSessionReady();
    }
}

TEST_F(Venue, RequestWithoutAnAnswerIsSentAgainAndQueuedOnce)
{
    claim("Ann");
    claim("Bo");
    request("Bo", "One");
    for (const char *title : {"One", "One", "Other", "One"})
        request("Ann", title);
    requests.acceptRemoteQueueRequest(2);
    EXPECT_EQ(queued(), QStringList{"One"});
    QStringList states;
    for (const QVariant &each : requests.remoteQueueRequestRows())
        states.append(each.toMap()["state"].toString());
    EXPECT_EQ(states, (QStringList{"queued", "pending", "queued", "queued", "pending"}));
}

TEST_F(Venue, WaitingRequestComesAlongToANewProfileOrVenue)
{
    claim("Ann");
    request("Ann", "One");
    const std::function<void()> moves[] = {
        [&] { state.profiles->createDJProfile("Max", ""); },
        [&] { state.venues->createDJVenue(1, "Bar", ""); },
    };
    for (const auto &move : moves) {
        const QString before = logins.activeProfileIdOrDefault() + logins.activeVenueIdOrDefault();
        move();
        EXPECT_NE(logins.activeProfileIdOrDefault() + logins.activeVenueIdOrDefault(), before);
        EXPECT_EQ(row()["canAdd"], true);
        EXPECT_EQ(post("/api/singer/login", {{"singer", "Ann"}, {"code", "123456"}}).status, 200);
    }
}

TEST_F(Venue, LoginMadeTonightComesAlongToANewProfileAndVenue)
{
    const auto login = [&](const QString &name) {
        return post("/api/singer/login", {{"singer", name}, {"code", "123456"}}).status;
    };
    claim("Last week's");
    const qint64 lastWeek = QDateTime::currentMSecsSinceEpoch();
    ASSERT_TRUE(QTest::qWaitFor([&] { return QDateTime::currentMSecsSinceEpoch() > lastWeek; }));
    state.recovery->startNewEvent();
    state.profiles->createDJProfile("Max", "");
    EXPECT_EQ(login("Last week's"), 403);
    claim("Ann");
    state.venues->createDJVenue(1, "Bar", "");
    EXPECT_EQ(login("Ann"), 200);
    state.profiles->createDJProfile("Moritz", "");
    EXPECT_EQ(login("Ann"), 200);

    ASSERT_TRUE(state.profiles->loadDJProfile(0, "")); // where Ann is not
    state.profiles->createDJProfile("Bolte", "");
    EXPECT_EQ(login("Last week's"), 403);
}

TEST_F(Venue, WaitingRequestFollowsThePin)
{
    sing("Ann");
    EXPECT_EQ(request("Ann", "One")["canAdd"], false);
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(status(), "Singer login is required");
    logins.resetRemoteSingerCode(0, "123456", "123456");
    EXPECT_EQ(row()["canAdd"], true);

    // Behind the program's back, so that the row still offers Add
    KestRemoteSingerStore(remoteSingerStorePath()).updateSingerCode(logins.remoteSingerScope(), "ann", "000000");
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(row()["state"], "pending");
    EXPECT_TRUE(queued().isEmpty());
    state.refreshPublishedState();
    EXPECT_EQ(row()["canAdd"], false);
}

TEST_F(Venue, RequestKeepsThePinThatItCameWith)
{
    claim("Ann");
    request("Ann", "One");
    EXPECT_EQ(row()["message"], "Waiting for DJ");
    ASSERT_EQ(post("/api/singer/code",
                   {{"singer", "Ann"}, {"code", "123456"}, {"newPin", "222222"}, {"confirmPin", "222222"}})
                  .status,
              200);
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(row()["message"], "Singer login is required");
    EXPECT_EQ(row()["canAdd"], false);
}

TEST_F(Venue, AcceptGoesByThePathOnceTheSongsAreNumberedAnew)
{
    claim("Ann");
    request("Ann", "Gone");
    request("Ann", "Wanted");
    state.core = createSharedCore();
    core = state.core.get();
    for (const char *title : {"Other", "Another", "Wanted"})
        song(title);
    requests.acceptRemoteQueueRequest(0);
    requests.acceptRemoteQueueRequest(1);
    EXPECT_EQ(queued(), QStringList{"Wanted"});
    EXPECT_EQ(row(1)["message"], "Requested song is no longer available");
    post("/queue", {});
    for (const int nothingToSend : {0, 2}) {
        state.feedback->say("");
        requests.retryRemoteQueueRequest(nothingToSend);
        EXPECT_EQ(status(), "Remote request payload is no longer available");
    }
    EXPECT_EQ(requests.remoteQueueRequestRows().size(), 3);
}

TEST_F(Venue, AcceptWaitsUntilTheEventMayBeChanged)
{
    claim("Ann");
    request("Ann", "One");
    state.session->clearEvent();
    const QSignalSpy asked(&state, &OperatorSignals::sessionConfirmationRequested);
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(asked.size(), 1);
    state.session->confirmSessionReady();

    sing("Bo");
    state.queueing->addSongsToSinger({"/nowhere.mp3"}, 0); // holds the event until the file is checked
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(row()["state"], "pending");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !state.queueing->importedMediaCheckInProgress(); }));

    state.timeline->edit("Another edit is open", [&] {
        requests.acceptRemoteQueueRequest(0);
        return false;
    });
    EXPECT_EQ(row()["message"], "Session Timeline History is unavailable");
    const QVariant failed = row()["id"];
    requests.retryRemoteQueueRequest(0);
    EXPECT_NE(row()["id"], failed);
    requests.acceptRemoteQueueRequest(0);
    EXPECT_EQ(queued(), QStringList{"One"});
    EXPECT_EQ(requests.remoteQueueRequestRows().size(), 1);
}

TEST_F(Venue, RequestedSongIsMeasuredThoughTheQueueChanges)
{
    qputenv("KEST_REAL_MEDIA_SMOKE", "1");
    const QTemporaryDir folder;
    const QString path = folder.filePath("Second.wav");
    const QByteArray header = QByteArray::fromHex("52494646641f000057415645666d74201000000001000100401f0000401f0000"
                                                  "0100080064617461401f0000");
    ASSERT_TRUE(replaceWholeFile(path, header + QByteArray(8000, char(0x80))));
    kest_core_add_song(core, path.toUtf8(), "Second", "Band", "wav");
    post("/queue", {{"path", path}});
    EXPECT_EQ(row()["duration"], "--:--");
    queue(sing("Ann"), {"Other"});
    EXPECT_TRUE(QTest::qWaitFor([&] { return row()["duration"] == "0:01"; }, 30'000));
    qunsetenv("KEST_REAL_MEDIA_SMOKE");
}

TEST_F(Venue, WaitingRequestsOutlastAFlood)
{
    song("Tune");
    const auto send = [&](const QString &singer, const QString &address, const QString &title = "Tune") {
        requests.remoteQueueJson({{"singer", singer}, {"singerCode", "123456"}, {"title", title}}, address);
    };
    const auto waiting = [&](const QString &singer) {
        return std::ranges::count_if(requests.lists().rows, [&](const RemoteRequestRow &row) {
            return row.singer == singer && row.state == RemoteRequestRow::State::Pending;
        });
    };
    for (const char *name : {"Ann", "Bo", "Cy", "Known"})
        claim(name);
    sing("Known");
    for (int i = 0; i < 3; ++i) {
        send("Ann", "ann");
        send("Known", "known");
    }
    for (int i = 0; i < 260; ++i)
        send("Stranger", QString::number(i), i % 2 ? "Tune" : "No such song");
    EXPECT_EQ(waiting("Ann"), 3);
    for (int i = 0; i < 260; ++i)
        send(i % 2 ? "Bo" : "Cy", "same");
    EXPECT_EQ(waiting("Ann"), 3);
    EXPECT_EQ(waiting("Bo") + waiting("Cy"), 244);
    for (int i = 0; i < 600; ++i)
        send("Bo", QString::number(i));
    EXPECT_EQ(waiting("Ann"), 3);
    EXPECT_EQ(waiting("Known"), 3);
    EXPECT_EQ(requests.remoteQueueRequestRows().size(), 250);
}

TEST_F(Venue, LateSingerWaitsLikeTheOthersInAFullBar)
{
    song("Tune");
    const auto send = [&](const QString &singer) {
        requests.remoteQueueJson({{"singer", singer}, {"singerCode", "123456"}, {"title", "Tune"}}, singer);
    };
    for (int i = 0; i < 83; ++i)
        claim("Singer " + QByteArray::number(i));
    for (int i = 0; i < 249; ++i)
        send(u"Singer %1"_s.arg(i % 83));
    claim("Late");
    send("Late");
    send("Singer 5");
    const auto waiting = [&](const QString &singer) {
        return std::ranges::count(requests.lists().rows, singer, &RemoteRequestRow::singer);
    };
    EXPECT_EQ(waiting("Late"), 1);
    EXPECT_EQ(waiting("Singer 5"), 3) << "who has most gives way";
}

TEST_F(Venue, ListsKeepTheNewest250)
{
    song("Tune");
    for (int i = 0; i <= 250; ++i)
        requests.remoteQueueJson({{"singer", QString::number(i)}, {"title", "Tune"}}, "127.0.0.1");
    EXPECT_EQ(requests.remoteQueueRequestRows().size(), 250);
    EXPECT_EQ(row(249)["singer"], "1");

    const QSignalSpy changes(&state, &OperatorSignals::changed);
    for (const int outside : {-1, 250}) {
        requests.acceptRemoteQueueRequest(outside);
        requests.denyRemoteQueueRequest(outside);
        requests.retryRemoteQueueRequest(outside);
        requests.removeRemoteQueueRequest(outside);
    }
    EXPECT_TRUE(changes.isEmpty());
    requests.removeRemoteQueueRequest(0);
    requests.denyRemoteQueueRequest(0);
    EXPECT_EQ(row()["state"], "denied");
    EXPECT_EQ(requests.remoteQueueRequests().first(), "Denied remote request for 249");
    EXPECT_EQ(requests.remoteQueueRequests().size(), 250);
    requests.clearRemoteQueueRequests();
    EXPECT_TRUE(isEmptyRowList(requests.remoteQueueRequestRows(), requests.lists()));
}
