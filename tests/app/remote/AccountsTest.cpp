#include "Venue.h"

#include "profiles/DjVenues.h"
#include "remote/RemoteSingerFavorites.h"

#include <QDateTime>
#include <QDir>
#include <QScopeGuard>
#include <QSignalSpy>

using namespace kest::qtquick;
using namespace kest::test;

TEST_F(Venue, AccountRoutesAnswerInTheirOrder)
{
    sing("Listed");
    claim("Ann Lee");
    const struct
    {
        const char *path, *body;
        int status;
        const char *begins;
    } cases[] = {
        {"/api/singer", R"({"singer":" \u0001","code":"123456"})", 400, "Enter a singer name"},
        {"/api/singer", R"({"singer":"Bo","code":123456,"confirmCode":"123456"})", 400, "Use a 6 digit code"},
        {"/api/singer", R"({"singer":"Ann Lee","code":"111111","confirmCode":"111112"})", 400, "The confirmation"},
        {"/api/singer", R"({"singer":"ANN  lee","code":"111111","confirm":"111111"})", 409, "That singer name is al"},
        {"/api/singer", R"({"name":"listed","code":"111111","confirm":"111111"})", 409, "That singer is already"},
        {"/api/singer/login", R"({"singer":"Ann Lee"})", 400, "Enter your singer name"},
        {"/api/singer/login", R"({"singer":"Listed","code":"111111"})", 403, "Your singer code is not set"},
        {"/api/singer/login", R"({"singer":"Nobody","code":"123456"})", 403, "Singer name or code"},
        {"/api/singer/login", R"({"singer":"Ann Lee","code":"111111"})", 403, "Singer name or code"},
        {"/api/singer/login", R"({"singer":"ann lee","code":"1234567"})", 200, "Logged in"},
        {"/api/singer/favorites", R"({"singer":"Ann Lee","code":"111111"})", 403, "Log in before"},
        {"/api/singer/code", R"({"singer":"Listed","newPin":"222222","confirmPin":"222222"})", 403, "Current singer"},
        {"/api/singer/code", R"({"singer":"Ann Lee","code":"123456","newPin":"222222"})", 400, "Enter the same"},
        {"/api/singer/code", R"({"singer":"Ann Lee","code":"123456","newPin":"222222","confirmPin":"222222"})", 200,
         "Singer PIN changed"},
        {"/api/singer/login", R"({"singer":"Ann Lee","code":"123456"})", 403, "Singer name or code"},
        {"/api/singer/login", R"({"singer":"Ann Lee","code":"222222"})", 200, "Logged in"},
    };
    for (const auto &c : cases) {
        const Answer answer = ask("POST "_ba + c.path, c.body);
        EXPECT_EQ(answer.status, c.status) << c.body;
        EXPECT_TRUE(answer.message().starts_with(c.begins)) << c.body << answer.message();
    }
    state.venues->settings.selectedVenueId = "elsewhere";
    EXPECT_EQ(post("/api/singer/login", {{"singer", "Ann Lee"}, {"code", "222222"}}).status, 403);
    state.venues->settings.selectedVenueId.clear();
}

TEST_F(Venue, NameCheckTestsTheNameThatAClaimStoresAndOpenListsHearOfIt)
{
    const QSignalSpy changes(&state, &OperatorSignals::changed);
    EXPECT_EQ(ask("GET /api/singer/check?name=AC%2FDC%2C%20%2B1")["available"], true);
    claim("AC/DC, +1");
    EXPECT_EQ(ask("GET /api/singer/check?name=AC%2FDC%2C%20%2B1")["available"], false);
    EXPECT_EQ(changes.size(), 1);
    EXPECT_EQ(loginIndex("ac/dc, +1"), 0);
}

TEST_F(Venue, ClaimThatCannotBeStoredIsNoSuccess)
{
    ASSERT_TRUE(QDir().mkpath(remoteSingerStorePath())); // nothing can be written in its place
    const auto remove = qScopeGuard([] { QDir().rmdir(remoteSingerStorePath()); });
    EXPECT_EQ(post("/api/singer", {{"singer", "Bo"}, {"code", "123456"}, {"confirm", "123456"}}).status, 500);
}

TEST_F(Venue, OldestNewcomerMakesRoomForTheNextOfItsPlace)
{
    int phone = 0;
    const auto claimFrom = [&](const QString &place, const QString &name) {
        const QString address = place + QString::number(++phone, 16);
        return logins.remoteSingerClaimJson({{"singer", name}, {"code", "123456"}, {"confirm", "123456"}}, address)
            .status;
    };
    const auto changePin = [&](const QString &name) {
        return post("/api/singer/code",
                    {{"singer", name}, {"code", "123456"}, {"newPin", "222222"}, {"confirmPin", "222222"}});
    };
    const QString bar = "2001:db8::", pub = "2001:db8:0:1::"; // somebody there has any number of addresses
    for (const char *name : {"Ann", "Looks around", "Sings"})
        EXPECT_EQ(claimFrom(bar, name), 201);
    request("Ann", "One");
    sing("Sings");
    EXPECT_EQ(changePin("Looks around").status, 200);
    for (int i = 0; i < 197; ++i)
        ASSERT_EQ(claimFrom(bar, u"Nobody %1"_s.arg(i)), 201);
    EXPECT_EQ(logins.remoteSingerRows().size(), 200);
    EXPECT_EQ(claimFrom(bar, "Bo"), 201);
    EXPECT_EQ(logins.remoteSingerRows().size(), 200);
    EXPECT_EQ(loginIndex("looks around"), -1);
    EXPECT_NE(loginIndex("ann"), -1);
    EXPECT_NE(loginIndex("sings"), -1);

    const KestRemoteSingerStore store(remoteSingerStorePath());
    for (const QVariant &row : logins.remoteSingerRows())
        store.updateSinger(logins.remoteSingerScope(), row.toMap()["key"].toString(), welcome);
    EXPECT_EQ(claimFrom(bar, "Cy"), 429);
    EXPECT_EQ(claimFrom(pub, "Cy"), 201);
    sing("Di");
    EXPECT_NE(loginIndex("di"), -1);
}

TEST_F(Venue, FavoritesAreTheSavedOnesThenTheMostSung)
{
    const int ann = sing("Ann");
    logins.resetRemoteSingerCode(0, "123456", "123456");
    double when = double(QDateTime::currentSecsSinceEpoch()) - 100;
    for (const char *title : {"Often", "Saved", "Earlier", "Often", "Later"})
        kest_core_restore_history_entry(core, song(title), ann, "ANN", ++when);
    kest_core_restore_history_entry(core, song("Not hers"), sing("Bo"), "Bo", when);
    const int notThisOne = song("Often"); // a saved favourite has the id of another night
    const QJsonArray saved{QJsonObject{{"songId", notThisOne}, {"path", "/songs/Saved.mp3"}, {"plays", -4}}, 1, "two"};
    ASSERT_TRUE(KestRemoteSingerStore(remoteSingerStorePath())
                    .updateSinger(logins.remoteSingerScope(), "ann", [&](QJsonObject &r) { r["favorites"] = saved; }));

    const Answer answer = post("/api/singer/favorites", {{"singer", "ann"}, {"code", "123456"}});
    QStringList rows;
    for (const QJsonValue &row : answer["favorites"].toArray())
        rows << u"%1 %2 %3"_s.arg(row["title"].toString()).arg(row["plays"].toInt()).arg(row["available"].toBool());
    EXPECT_EQ(rows.join(", ").toStdString(), "Saved 0 1, Saved favorite 0 0, Often 2 1, Later 1 1, Earlier 1 1");
    EXPECT_EQ(answer["performanceCalendar"]["total"], 5);

    const QString arabic = u"/songs/\u202bليلى\u202c.mp3"_s; // its path is asked for, so it stays whole
    const Song layla{kest_core_add_song(core, arabic.toUtf8(), "Layla", "", "mp3"), arabic, "Layla", {}, {}, {}};
    EXPECT_EQ(remoteSingerFavoriteRows({}, {{1, {ann, "Ann"}, layla, when}}, EventReader(core)).first()["path"],
              arabic);

    QJsonArray many;
    for (int i = 0; i < 30; ++i)
        many.append(QJsonObject{{"title", QString::number(i)}});
    EXPECT_EQ(remoteSingerFavoriteRows(many, {}, EventReader(core)).size(), 25);
}

TEST_F(Venue, DjKeepsTheLogins)
{
    sing("Zoe %2");
    claim("Ann");
    logins.showRemoteSingerManagement();
    EXPECT_EQ(logins.remoteSingerManagementFocusKey(), "zoe %2");
    logins.resetRemoteSingerCode(1, "654321", "654322");
    EXPECT_EQ(status(), "The confirmation code does not match");
    logins.resetRemoteSingerCode(1, "654321", "654321");
    EXPECT_EQ(post("/api/singer/login", {{"singer", "Zoe %2"}, {"code", "654321"}}).status, 200);
    logins.setRemoteSingerVenueRegular(1, true);
    EXPECT_EQ(status(), "Zoe %2 is now a venue regular");
    EXPECT_TRUE(state.rotation->singerRows()[0].toMap()["venueRegular"].toBool());
    EXPECT_EQ(state.rotation->singers()[0], "Zoe %2  (0 queued)");
    logins.deleteRemoteSinger(2);
    logins.deleteRemoteSinger(-1);
    EXPECT_EQ(logins.remoteSingerRows().size(), 2);

    logins.deleteRemoteSinger(1);
    EXPECT_EQ(loginIndex("zoe %2"), -1);
    state.refreshPublishedState();
    EXPECT_EQ(logins.remoteSingerRows().value(1).toMap()["hasCode"], false) << "back, as she is in the rotation";

    const int revision = logins.remoteSingerRowsRevision();
    queue(state.rotation->selectedSingerId(), {"One"});
    EXPECT_EQ(logins.remoteSingerRowsRevision(), revision);
    sing("Ann");
    EXPECT_EQ(logins.remoteSingerRows()[0].toMap()["inRotation"], true);
}
