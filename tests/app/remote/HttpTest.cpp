#include "Venue.h"

#include "audience/TonightBar.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "recovery/EventRecovery.h"
#include "remote/NetworkRequestLog.h"
#include "remote/RemoteSelfChecks.h"
#include "settings/Settings.h"

#include <QDir>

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
        {"POST /remote/queue", "Content-Type: application/json\r\n", "[]", 400},
        {"POST /remote/queue", "", "{}", 415},
        {"POST /api/singer", "Content-Type: text/plain\r\n", R"({"singer":"Ann","code":"123456"})", 415},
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

TEST_F(Venue, NobodyAtTheSameAddressIsShutOutByANeighbour)
{
    const QByteArray asked = "GET /api/search?q=song";
    const auto login = [&](const QString &name, const QString &pin) {
        return post("/api/singer/login", {{"singer", name}, {"code", pin}});
    };
    claim("Ann");
    claim("Bo");
    const QString pass = login("ann", "123456")["pass"].toString();
    const auto with = [](const QString &singer, const QString &pass) {
        return "Cookie: x=1; kestRemoteLogin=" + compactJson({{"singer", singer}, {"pass", pass}}).toPercentEncoding() +
               "\r\n";
    };
    while (ask(asked).status != 429)
        ;
    for (int refused = 0; refused < 3; ++refused)
        EXPECT_EQ(ask(asked).status, 429);
    EXPECT_GT(ask(asked)["retryAfterSeconds"].toInt(), 1700);

    EXPECT_EQ(ask(asked, {}, with("Ann", pass)).status, 200);
    EXPECT_EQ(ask(asked, {}, with("Bo", pass)).status, 429);
    claim("Cy");
    for (int guess = 0; guess < 20; ++guess)
        EXPECT_EQ(login("Ann", u"0000%1"_s.arg(guess, 2, 10, QChar('0'))).status, 429);
    EXPECT_EQ(login("Ann", "123456").status, 429) << "or the guessing would go on";
    EXPECT_EQ(login("Bo", "123456").status, 200);
    EXPECT_EQ(ask(asked, {}, with("Ann", pass)).status, 200);

    for (int i = 0; i < 122; ++i)
        ask(asked, {}, with("Ann", pass));
    EXPECT_EQ(ask(asked, {}, with("Ann", pass)).status, 429);
    EXPECT_EQ(login("Bo", "123456").status, 200);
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
    EXPECT_EQ(chip(), "This computer only warn");
    const QByteArray loopback = qgetenv("KEST_REMOTE_LOOPBACK");
    qunsetenv("KEST_REMOTE_LOOPBACK");
    qputenv("KEST_REMOTE_LAN", "1");
    service.startRemoteQueue();
    qunsetenv("KEST_REMOTE_LAN");
    qputenv("KEST_REMOTE_LOOPBACK", loopback);
    EXPECT_EQ(chip(), "Live ok");
    post("/queue", {{"title", "One"}});
    EXPECT_EQ(chip(), "Live ok") << "a refused request waits for nobody";
    song("One");
    post("/queue", {{"title", "One"}});
    EXPECT_EQ(chip(), "1 waiting / Live busy");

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
