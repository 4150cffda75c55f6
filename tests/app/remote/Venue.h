#pragma once
// A running event that phones and tools talk to.
#include "EventFixture.h"
#include "FreePort.h"
#include "TestFiles.h"

#include "library/MediaIndexing.h"
#include "remote/LocalControl.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingers.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QTest>

namespace kest::test {

struct Answer
{
    int status = 0;
    QJsonObject body;

    QJsonValue operator[](const char *key) const { return body[QLatin1StringView(key)]; }
    std::string message() const { return (*this)["message"].toString().toStdString(); }
};

struct Venue : Event
{
    qtquick::RemoteService &service = *state.remote;
    qtquick::RemoteRequests &requests = *state.remoteRequests;
    qtquick::RemoteSingers &logins = *state.remoteSingers;

    ~Venue() override { service.stopRemoteQueue(); } // or the next test would begin by listening

    /// A whole request, without a socket.
    Answer ask(const QByteArray &line, const QByteArray &body = {},
               const QByteArray &headers = "Content-Type: application/json\r\n", const QString &peer = "127.0.0.1")
    {
        const auto reply = service.processRemoteRequest(line + " HTTP/1.1\r\n" + headers + "\r\n" + body, peer);
        return {reply.status, QJsonDocument::fromJson(reply.body).object()};
    }
    Answer post(const QByteArray &path, const QJsonObject &body)
    {
        return ask("POST " + path, qtquick::compactJson(body));
    }
    Answer askAsTool(const QByteArray &line, const QByteArray &body = {})
    {
        return ask(line, body,
                   "Authorization: Bearer " + state.localControl->operatorToken().toUtf8() +
                       "\r\nContent-Type: application/json\r\n");
    }
    /// What the singers' page stores at a login.
    QByteArray cookie(const QString &singer, const QString &pin, const QString &venueId = "default") const
    {
        const QJsonObject login{{"schema", "kest-remote-login-v1"},
                                {"singer", singer},
                                {"code", pin},
                                {"profileId", "default"},
                                {"venueId", venueId},
                                {"venueName", "Default Venue"},
                                {"updatedAt", "2026-01-02T20:15:16.123Z"}};
        return "Cookie: x=1; kestRemoteLogin=" + qtquick::compactJson(login).toPercentEncoding() + "\r\n";
    }
    void claim(const QString &name, const QString &pin = "123456")
    {
        ASSERT_EQ(post("/api/singer", {{"singer", name}, {"code", pin}, {"confirmCode", pin}}).status, 201);
    }
    Answer request(const QString &name, const QString &title, const QString &pin = "123456")
    {
        return post("/api/queue", {{"singer", name},
                                   {"singerCode", pin},
                                   {"title", title},
                                   {"songId", song(title)},
                                   {"libraryRevision", double(state.mediaIndex->libraryRevision())}});
    }
    /// The DJ adds a song that a singer has asked for.
    void addFromPhone(const QString &name, const QString &title, const QString &pin = "123456")
    {
        request(name, title, pin);
        requests.acceptRemoteQueueRequest(0);
    }
    QVariantMap row(int index = 0) const { return requests.remoteQueueRequestRows().value(index).toMap(); }
    int loginIndex(const QString &key) const
    {
        const QVariantList rows = logins.remoteSingerRows();
        const auto found = std::ranges::find(rows, key, [](const QVariant &r) { return r.toMap()["key"].toString(); });
        return found == rows.end() ? -1 : int(found - rows.begin());
    }
    int listen()
    {
        service.setRemoteQueuePort(freePort());
        service.startRemoteQueue();
        EXPECT_TRUE(service.isListening()) << service.remoteQueueStatus().toStdString();
        return service.remoteQueuePort();
    }
};

} // namespace kest::test
