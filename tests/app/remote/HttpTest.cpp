#include "Venue.h"

#include "audience/TonightBar.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "recovery/EventRecovery.h"
#include "remote/NetworkRequestLog.h"
#include "remote/RemoteSelfChecks.h"
#include "remote/RemoteSingerRules.h"
#include "settings/Settings.h"

#include <QDir>
#include <QElapsedTimer>
#include <QProcess>

#include <array>

using namespace kest::qtquick;
using namespace kest::test;

namespace {

/// 0 while it waits, 200 for a whole request, else the status of the refusal.
int framed(const QByteArray &bytes, qsizetype piece)
{
    RemoteRequestFrame frame;
    for (qsizetype at = 0; at < bytes.size(); at += piece) {
        const auto result = frame.frameRemoteRequest(bytes.mid(at, piece));
        if (const auto *refusal = std::get_if<RemoteHttpReply>(&result))
            return refusal->status;
        if (std::holds_alternative<QByteArray>(result))
            return 200;
    }
    return 0;
}

QByteArray headerOfSize(qsizetype size, const QByteArray &fields)
{
    return QByteArray("POST / HTTP/1.1\r\n" + fields + "X: ").leftJustified(size - 4, 'x') + "\r\n\r\n";
}

struct RequestLog : Venue
{
    NetworkRequestLog &log = *state.requestLog;
    const QString path = log.networkRequestLogPath();

    RequestLog() { QFile::remove(path); }
    QList<QJsonObject> written()
    {
        log.flushNetworkRequestLogToFile();
        QList<QJsonObject> rows;
        for (const QByteArray &line : readWholeFile(path, 1 << 22).bytes.split('\n')) {
            if (!line.isEmpty())
                rows.append(json(line));
        }
        return rows;
    }
};

} // namespace

TEST(RemoteFraming, SameAnswerHoweverTheBytesArrive)
{
    const QByteArray largestBody(65536, 'b'), length = "Content-Length: 65536\r\n";
    const std::pair<QByteArray, int> cases[] = {
        {"GET / HTTP/1.1\r\n\r\n", 200},
        {"GET / HTTP/1.1\n\n", 0},
        {"POST / HTTP/1.1\r\ncOnTeNt-LeNgTh: 3\r\n\r\nab", 0},
        {"POST / HTTP/1.1\r\nContent-Length: 2\r\nContent-Length: x\r\n\r\nab", 200},
        {"POST / HTTP/1.1\r\nContent-Length : 9\r\n\r\n", 200},
        {"POST / HTTP/1.1\r\nContent-Length: -1\r\n\r\n", 400},
        {"POST / HTTP/1.1\r\nContent-Length:\r\n\r\n", 400},
        {"POST / HTTP/1.1\r\nContent-Length: 65537\r\n\r\n", 413},
        {headerOfSize(65536, length) + largestBody, 200},
        {headerOfSize(65537, length), 413},
        {QByteArray(131073, 'x'), 413},
    };
    for (const auto &[bytes, status] : cases) {
        for (const qsizetype piece : {1, 3, 1 << 20})
            EXPECT_EQ(framed(bytes, piece), status) << bytes.left(70).toStdString() << " in pieces of " << piece;
    }
}

TEST_F(Venue, RoutesAndTheirGuards)
{
    const QByteArray token = state.localControl->operatorToken().toUtf8();
    const QByteArray bearer = "Authorization: Bearer " + token + "  \r\n";
    const struct
    {
        QByteArray line, headers, body;
        int status;
    } cases[] = {
        {"get /health", "", "", 200},
        {"GET /api/%73tate?x=1", "", "", 200},
        {"POST /health", "", "", 404},
        {"GET /health/", "", "", 404},
        {"GET /" + QByteArray(2047, 'a'), "", "", 404},
        {"GET /" + QByteArray(2048, 'a'), "", "", 414},
        {"GET :x/", "", "", 400},
        {"POST /remote/queue", "", "[]", 400},
        {"POST /remote/queue", "Content-Type: text/plain\r\n", "{}", 422},
        {"POST /queue", "Host: 10.0.0.2:8090\r\nOrigin: http://10.0.0.2:8090\r\n", "{}", 422},
        {"POST /queue", "Host: 10.0.0.2:8090\r\nOrigin: http://10.0.0.2\r\n", "{}", 403},
        {"POST /api/singer", "Host: 10.0.0.2:8090\r\nOrigin: null\r\n", "{}", 403},
        {"GET /api/operations", "", "", 401},
        {"GET /api/operations", "Authorization: bearer " + token + "\r\n", "", 401},
        {"GET /api/operations", "Authorization: Bearer " + token.chopped(1) + "x\r\n", "", 401},
        {"DELETE /api/jobs/1", "", "", 401},
        {"POST /api/jobs", "Content-Type: application/json\r\n", "{}", 401},
        {"GET /api/operations", bearer, "", 200},
        {"POST /api/operation", bearer + "Content-Type: text/plain\r\n", R"({"name":"state"})", 415},
        {"POST /api/operation", bearer + "Content-Type: APPLICATION/JSON; charset=utf-8\r\n", R"({"name":"state"})",
         200},
    };
    for (const auto &c : cases)
        EXPECT_EQ(ask(c.line, c.body, c.headers).status, c.status) << (c.line.left(40) + c.headers).toStdString();
    EXPECT_FALSE(isOperatorToken("", ""));
}

TEST(RemoteRateLimit, WindowSlidesAndTheThirdRefusalInARowBans)
{
    RemoteRateLimit limit;
    const auto verdict = [&](qint64 now) { return limit.checkRemoteRateLimit("a", now).verdict; };
    ASSERT_EQ(verdict(0), RemoteRateDecision::Allowed);
    for (int i = 1; i < 120; ++i)
        ASSERT_EQ(verdict(30'000), RemoteRateDecision::Allowed);
    EXPECT_EQ(limit.checkRemoteRateLimit("a", 50'500).retryAfterSeconds, 10);
    EXPECT_EQ(limit.checkRemoteRateLimit("b", 50'500).verdict, RemoteRateDecision::Allowed);
    EXPECT_EQ(verdict(60'000), RemoteRateDecision::Allowed);
    EXPECT_EQ(verdict(60'001), RemoteRateDecision::RateLimited);
    EXPECT_EQ(verdict(60'002), RemoteRateDecision::RateLimited);
    EXPECT_EQ(verdict(60'003), RemoteRateDecision::BanBegins);
    EXPECT_EQ(verdict(1'860'002), RemoteRateDecision::Banned);
    EXPECT_EQ(limit.rememberedPeers(), 1);
    EXPECT_EQ(verdict(1'860'003), RemoteRateDecision::Allowed);
}

TEST_F(Venue, SingerIsServedThoughANeighbourWasBanned)
{
    const QByteArray search = "GET /api/search?q=song";
    claim("Ann");
    while (ask(search).status != 429)
        ;
    EXPECT_EQ(ask(search).status, 429);
    EXPECT_EQ(ask(search)["retryAfterSeconds"], 1800);
    EXPECT_EQ(ask(search)["retryAfterSeconds"], 1800);

    EXPECT_EQ(ask(search, {}, cookie("Ann", "123456")).status, 200);
    EXPECT_EQ(ask(search, {}, cookie("Ann", "123456", "elsewhere")).status, 429);
    EXPECT_EQ(ask(search, {}, cookie("Ann", "000000")).status, 429);
    EXPECT_EQ(request("Ann", "One")["canAdd"], true);
    EXPECT_EQ(request("Ann", "Two", "000000").status, 429);
}

TEST_F(Venue, NobodyFindsAPinByTrying)
{
    claim("Ann");
    int addresses = 0, looked = 0;
    const auto stranger = [&] { return u"127.1.%1.%2"_s.arg(++addresses / 250).arg(addresses % 250); };
    const auto login = [&](const QString &pin, const QString &peer, const QByteArray &headers = {}) {
        return ask("POST /api/singer/login", compactJson({{"singer", "ann"}, {"code", pin}}), headers, peer).status;
    };
    for (int pin = 0; pin < 300; ++pin)
        looked += login(u"%1"_s.arg(pin, 6, 10, QChar('0')), stranger()) == 403;
    EXPECT_EQ(looked, 10);
    EXPECT_EQ(login("123456", stranger()), 429) << "or it would be found";
    EXPECT_EQ(login("123456", "127.0.0.1"), 200) << "she is there";

    // Whatever else compares a PIN tells as little.
    const QByteArray search = "GET /api/search?q=song";
    for (const char *name : {"singer", "requestedBy"}) {
        song("One");
        const QJsonObject body{{name, "Ann"}, {"singerCode", "123456"}, {"title", "One"}};
        const Answer sent = ask("POST /queue", compactJson(body), {}, stranger());
        EXPECT_EQ(sent.status, 202);
        EXPECT_EQ(sent["canAdd"], false);
        EXPECT_EQ(row()["canAdd"], true) << "the DJ may know";
    }
    for (const char *route : {"/api/singer/favorites", "/api/singer/code"}) {
        const QJsonObject body{{"singer", "Ann"}, {"singerCode", "x"}, {"code", "123456"}};
        EXPECT_EQ(ask("POST "_ba + route, compactJson(body), {}, stranger()).status, 429) << route;
    }

    // A neighbour at her address; her phone is known by its cookie.
    const QByteArray hers = cookie("Ann", "123456");
    EXPECT_EQ(ask(search, {}, hers).status, 200);
    for (int pin = 500; pin < 520; ++pin)
        login(u"%1"_s.arg(pin, 6, 10, QChar('0')), "127.0.0.1");
    EXPECT_EQ(login("123456", "127.0.0.1"), 429);
    EXPECT_EQ(login("123456", "127.0.0.1", hers), 200);
}

TEST(PinGuard, WrongPinCountsOnceAMinute)
{
    QJsonObject login;
    setRemoteSingerCode(login, "123456");
    PinGuard guard;
    const auto check = [&](const QString &pin, qint64 now) { return guard.check("ann", login, pin, {"a"}, now); };
    for (int i = 0; i < 20; ++i) // an old PIN, with every letter of a search
        EXPECT_EQ(check("000000", i), PinGuard::Wrong);
    for (int i = 1; i < 10; ++i)
        EXPECT_EQ(check(u"00000%1"_s.arg(i), 30'000), PinGuard::Wrong);
    EXPECT_EQ(check("123456", 59'999), PinGuard::NotLookedAt);
    EXPECT_EQ(check("123456", 60'000), PinGuard::Right);
    setRemoteSingerCode(login, "000001");
    EXPECT_EQ(check("000001", 60'001), PinGuard::Right) << "the DJ has chosen it meanwhile";
    EXPECT_EQ(guard.check("ann", {}, "000001", {"a"}, 0), PinGuard::NoPin);
    EXPECT_EQ(remotePlace("192.168.1.20"), "192.168.1.20");
    EXPECT_EQ(remotePlace("2001:db8::1:2"), remotePlace("2001:db8::ffff:0:3"));
    EXPECT_NE(remotePlace("2001:db8::1"), remotePlace("2001:db8:0:1::1"));
}

TEST_F(Venue, SilentConnectionMakesRoom)
{
    const auto port = quint16(listen());
    std::array<QTcpSocket, 65> phones;
    for (QTcpSocket &phone : phones) {
        phone.connectToHost(QHostAddress::LocalHost, port);
        ASSERT_TRUE(QTest::qWaitFor([&] { return phone.state() == QTcpSocket::ConnectedState; }));
        if (&phone == &phones[0])
            ASSERT_TRUE(QTest::qWaitFor([&] { return service.connectionCount() == 1; }));
        if (&phone == &phones[1]) {
            ASSERT_TRUE(QTest::qWaitFor([&] { return service.connectionCount() == 2; }));
            phones[0].write("GET /health");
            ASSERT_TRUE(QTest::qWaitFor([&] { return phones[0].bytesToWrite() == 0; }));
        }
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return phones[1].readAll().contains("Too many active remote connections"); }));
    for (QTcpSocket *phone : {&phones[0], &phones[64]}) {
        phone->write(phone == &phones[0] ? " HTTP/1.1\r\n\r\n" : "GET /health HTTP/1.1\r\n\r\n");
        EXPECT_TRUE(QTest::qWaitFor([&] { return phone->readAll().contains("200 OK"); }));
    }
}

TEST_F(Venue, SearchDecodesItsQueryAndGivesNoPath)
{
    song("Hello, Again");
    song("A+B 100%");
    const Answer found = ask("GET /api/search?q=%20Hello%2C%20Again");
    EXPECT_EQ(found["query"], "Hello, Again");
    EXPECT_EQ(found["results"][0]["filename"], "Hello, Again.mp3");
    EXPECT_FALSE(compactJson(found.body).contains("/songs"));
    EXPECT_EQ(ask("GET /api/search?q=a+b%2B%25%2F")["query"], "a+b+%/");
    EXPECT_EQ(ask("GET /api/search?q=He")["results"], QJsonArray());
    song("雪");
    EXPECT_EQ(ask("GET /api/search?q=" + QByteArray("雪").toPercentEncoding())["results"].toArray().size(), 1);

    for (int i = 0; i < 260; ++i)
        song(u"Tune %1"_s.arg(i));
    for (const auto &[limit, count] : {std::pair{"0", 1}, {"abc", 25}, {"1000", 250}})
        EXPECT_EQ(ask("GET /api/search?q=tune&limit="_ba + limit)["results"].toArray().size(), count) << limit;
}

TEST_F(Venue, StateShowsTheNightWithoutPaths)
{
    queue(sing("Ann"), {"One", "Two"});
    queue(sing("Bo"), {"Three"});
    const Answer night = ask("GET /api/state");
    EXPECT_EQ(night["singers"][1]["name"], "Bo");
    EXPECT_EQ(night["queue"][2]["singer"], "Bo");
    EXPECT_EQ(night["queue"][2]["title"], "Three");
    EXPECT_EQ(night["scope"]["venueName"], "Default Venue");
    EXPECT_FALSE(compactJson(night.body).contains("/songs"));
}

TEST_F(Venue, ListenerFollowsThePortAndStopClosesWhoIsStillSending)
{
    listen();
    EXPECT_TRUE(remoteQueueStatusListening(service.remoteQueueEnabled(), service.isListening(), status()));
    const int port = freePort();
    service.setRemoteQueuePort(port);
    EXPECT_EQ(status(), u"Remote queue server listening on loopback on port %1"_s.arg(port));
    const auto chip = [this] {
        const QVariantMap row = state.tonightBar->tonightBarRows().at(5).toMap();
        return row["value"].toString() + ' ' + row["state"].toString();
    };
    EXPECT_EQ(chip(), "Live warn") << "no phone can reach it";
    const QByteArray loopback = qgetenv("KEST_REMOTE_LOOPBACK");
    qunsetenv("KEST_REMOTE_LOOPBACK");
    qputenv("KEST_REMOTE_LAN", "1");
    service.startRemoteQueue();
    qunsetenv("KEST_REMOTE_LAN");
    qputenv("KEST_REMOTE_LOOPBACK", loopback);
    EXPECT_EQ(chip(), "Live ok");

    QTcpSocket phone;
    phone.connectToHost(QHostAddress::LocalHost, quint16(port));
    phone.write("GET /hea");
    ASSERT_TRUE(QTest::qWaitFor([&] { return service.connectionCount() == 1; }));
    service.stopRemoteQueue();
    EXPECT_TRUE(QTest::qWaitFor([&] { return phone.state() == QTcpSocket::UnconnectedState; }));
    EXPECT_EQ(phone.readAll(), "");

    service.settings = {true, port}; // as a venue's settings arrive
    service.configureRemoteQueueServer();
    EXPECT_TRUE(service.isListening());
    service.settings.remoteQueueEnabled = false;
    service.configureRemoteQueueServer();
    EXPECT_FALSE(service.isListening());
}

TEST_F(Venue, TakenPortIsStoredAsOffButNotByASecondCopy)
{
    const auto stored = [] {
        return json(readWholeFile(portableSettingsFilePath(), 1 << 22).bytes)["remote"].toObject()["enabled"].toBool();
    };
    listen();
    ASSERT_TRUE(state.settings->saveAndSync());
    {
        KestQtQuickOperatorState second;
        ASSERT_FALSE(second.recovery->ownsEvent());
        EXPECT_FALSE(second.remote->remoteQueueEnabled());
        EXPECT_TRUE(second.remote->remoteQueueStatus().startsWith("Remote queue server failed: "));
        EXPECT_EQ(second.localControl->operatorToken(), "");
        EXPECT_NE(second.mediaIndex->libraryRevision(), state.mediaIndex->libraryRevision());
        second.remote->startRemoteQueue();
    }
    EXPECT_TRUE(stored());

    QTcpServer other;
    ASSERT_TRUE(other.listen(QHostAddress::LocalHost));
    service.setRemoteQueuePort(other.serverPort());
    EXPECT_TRUE(remoteQueueStatusFailed(service.remoteQueueEnabled(), service.isListening(), status()));
    EXPECT_EQ(requests.remoteQueueRequests().first(), u"Server start failed on port %1"_s.arg(other.serverPort()));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !stored(); }));
}

TEST_F(RequestLog, NamesTheSingerAndNeverThePin)
{
    claim("  Ann   Lee", "975310");
    ask("GET /api/search?q=975310", {}, "Cookie: kestRemoteLogin=975310\r\n");
    ask(QByteArray(100'000, 'M') + " /");
    service.processRemoteRequest("nonsense\r\n\r\n", "127.0.0.2");
    EXPECT_TRUE(log.networkRequestRows().isEmpty()) << "the Session History is locked";
    log.flushNetworkRequestLog();
    EXPECT_FALSE(QFile::exists(path));

    const auto rows = written();
    ASSERT_EQ(rows.size(), 4);
    EXPECT_EQ(rows[1]["route"], "search");
    EXPECT_EQ(rows[1]["identityName"], "Ann Lee");
    EXPECT_EQ(rows[2]["method"], QString(16, u'M'));
    EXPECT_EQ(rows[3]["path"], "socket");
    EXPECT_FALSE(rows[3].contains("identityName"));
    EXPECT_FALSE(readWholeFile(path, 1 << 22).bytes.contains("975310"));
    EXPECT_FALSE(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther));
}

TEST_F(RequestLog, RowsWaitOutAFullDiskAndAreWrittenOnce)
{
    ASSERT_TRUE(QDir().mkpath(logsDirectory()) && QFile::link("/dev/full", path));
    ask("GET /first");
    log.flushNetworkRequestLogToFile();
    ASSERT_TRUE(QFile::remove(path));
    EXPECT_EQ(written().size(), 1);

    for (int i = 0; i < 600; ++i)
        ask("GET /" + QByteArray::number(i));
    EXPECT_EQ(written().value(1)["path"], "/100");
    ask("GET /last");
    EXPECT_EQ(written().size(), 502);
}

TEST_F(Venue, FortyPhonesAreServedBesideAThousandStrangers)
{
    song("Long Song");
    QProcess crowd;
    crowd.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    crowd.start("python3", {KEST_TEST_FOLDER "/crowd.py", QString::number(listen())});
    QElapsedTimer clock;
    qint64 longestPause = 0;
    while (crowd.state() != QProcess::NotRunning) {
        clock.start();
        QTest::qWait(5);
        longestPause = std::max(longestPause, clock.elapsed());
    }
    ASSERT_EQ(crowd.exitCode(), 0);
    const QJsonArray sent = QJsonDocument::fromJson(crowd.readAllStandardOutput()).array();
    EXPECT_EQ(sent.size(), 80);
    for (const QJsonValue &id : sent) {
        const auto row = std::ranges::find(requests.lists().rows, id.toString(), &RemoteRequestRow::id);
        EXPECT_TRUE(row != requests.lists().rows.end() && row->canAdd) << id.toString().toStdString();
    }
    EXPECT_LT(longestPause, 1000) << "the window stands still meanwhile";
}
