// The phones' service, asked as its routes ask it, and its server.
#include "selftest/startup/UiSmokeChecks.h"

#include "base/EventReader.h"
#include "base/SingerNames.h"
#include "desk/SessionIdentity.h"
#include "library/MediaIndexing.h"
#include "platform/DataLocations.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteSelfChecks.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingers.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "selftest/DemoEvent.h"

#include <QTcpServer>
#include <QUuid>

namespace kest::qtquick {

namespace {

/// The promise that was broken; null when none was.
using Failure = const char *;

class RemoteScenes
{
public:
    explicit RemoteScenes(KestQtQuickOperatorState &state) : show(state) {}

    Failure run()
    {
        prepareUiSmokeFixture(show);
        if (!show.session->sessionReadyConfirmed())
            show.session->confirmSessionReady();
        requests.setLists({});
        show.rotation->addSinger(m_name);
        m_queued = queueCount();
        m_songId = EventReader(show.core.get()).songAt(0).value_or(Song()).id;
        if (m_songId <= 0)
            return "fixture did not load a valid song id";
        for (const auto phase :
             {&RemoteScenes::remoteQueueSmokeIdentityCheck, &RemoteScenes::remoteQueueSmokeFailedRequestCheck,
              &RemoteScenes::remoteQueueSmokeModerationCheck, &RemoteScenes::remoteQueueSmokeServerCheck}) {
            if (const Failure failure = (this->*phase)())
                return failure;
        }
        return nullptr;
    }

private:
    Failure remoteQueueSmokeIdentityCheck()
    {
        const bool reserved =
            singerRow() >= 0 && !rowField(singers.remoteSingerRows(), singerRow(), "hasCode").toBool();
        const JsonReply known = singers.remoteSingerCheckJson(m_name);
        if (!reserved || known.status != 200 || known.body["available"].toBool(true))
            return "live singer identity was not reserved in the remote singer repo";
        const JsonReply login = singers.remoteSingerLoginJson({{"singer", m_name}, {"code", m_code}});
        if (login.status != 403 || !login.body["message"].toString().contains("not set", Qt::CaseInsensitive))
            return "unset singer code did not tell the singer to ask the DJ";

        const auto stored = [] { return KestRemoteSingerStore(remoteSingerStorePath()).readRemoteSingerDocument(); };
        singers.resetRemoteSingerCode(singerRow(), m_code, m_code);
        if (!singers.remoteSingerCodeConfigured(stored(), m_name))
            return "DJ code reset did not enable remote singer login";
        singers.setRemoteSingerVenueRegular(singerRow(), true);
        if (!singers.remoteSingerVenueRegular(stored(), m_name))
            return "venue regular flag did not persist on singer identity";
        return nullptr;
    }

    Failure remoteQueueSmokeFailedRequestCheck()
    {
        const auto failsWith = [this](int status, const QJsonObject &body) {
            const JsonReply reply = send(body);
            return reply.status == status && reply.body["status"] == "error" && newestIs("failed");
        };
        if (!failsWith(409, {{"singer", "Remote Smoke"}, {"songId", m_songId}, {"libraryRevision", revision() + 1}}))
            return "stale revision request was not recorded as failed";
        requests.retryRemoteQueueRequest(0);
        if (!newestIs("failed"))
            return "retry of stale request was not recorded as failed";
        requests.removeRemoteQueueRequest(0);
        if (!rows().isEmpty())
            return "removing failed request left request rows behind";
        if (!failsWith(422, {{"singer", "Remote Smoke"}, {"query", "No Such Remote Smoke Song"}}))
            return "missing song request was not recorded as failed";
        return nullptr;
    }

    Failure remoteQueueSmokeModerationCheck()
    {
        const QJsonObject request{
            {"singer", m_name}, {"singerCode", m_code}, {"songId", m_songId}, {"libraryRevision", revision()}};
        const JsonReply reply = send(request);
        if (!checkRemoteRequestOutcome(reply, rows(), queueCount(), m_queued))
            return "accepted request was not recorded as addable pending";
        requests.acceptRemoteQueueRequest(0);
        if (!remoteRequestQueuedOnce(rows(), queueCount(), m_queued))
            return "adding pending request did not enter the queue";
        if (!findRemoteSingerRow(show.queue->queueRows(), m_key, true))
            return "queued singer row did not inherit venue regular status";
        singers.setRemoteSingerVenueRegular(singerRow(), false);
        if (!checkVenueRegularRow(singers.remoteSingerIsVenueRegular(m_name), show.rotation->singerRows(),
                                  show.queue->queueRows(), rows(), m_key))
            return "venue regular update did not propagate across singer projections";
        send(request);
        requests.denyRemoteQueueRequest(0);
        if (!newestIs("denied"))
            return "denying request did not retain processed history";
        requests.clearRemoteQueueRequests();
        return isEmptyRowList(rows(), requests.lists()) ? nullptr : "clearing request log left data behind";
    }

    Failure remoteQueueSmokeServerCheck()
    {
        RemoteService &service = *show.remote;
        const RemoteService::Settings before = service.settings;
        const auto startsOn = [&](int port, const auto &judge) {
            service.stopRemoteQueue();
            service.settings.remoteQueuePort = port;
            service.startRemoteQueue();
            return judge(service.remoteQueueEnabled(), service.isListening(), service.remoteQueueStatus());
        };
        QTcpServer probe;
        if (!probe.listen(QHostAddress::LocalHost))
            return "could not reserve a loopback probe port";
        const int freePort = probe.serverPort();
        probe.close();
        qputenv("KEST_REMOTE_LOOPBACK", "1");
        const bool started = startsOn(freePort, remoteQueueStatusListening);
        if (!probe.listen(QHostAddress::LocalHost))
            return "could not reserve a collision probe port";
        const bool collisionAccepted = startsOn(probe.serverPort(), remoteQueueStatusFailed);

        service.settings.remoteQueuePort = before.remoteQueuePort;
        service.stopRemoteQueue();
        if (before.remoteQueueEnabled)
            service.startRemoteQueue();
        prepareUiSmokeFixture(show);
        if (!started)
            return "remote queue server did not start on loopback";
        return collisionAccepted ? nullptr : "port collision behavior was not accepted";
    }

    int singerRow() const
    {
        const QVariantList logins = singers.remoteSingerRows();
        const auto found =
            std::ranges::find_if(logins, [this](const QVariant &row) { return row.toMap()["key"] == m_key; });
        return found == logins.end() ? -1 : int(found - logins.begin());
    }
    JsonReply send(const QJsonObject &body) { return requests.remoteQueueJson(body, "127.0.0.1"); }
    QVariantList rows() const { return requests.remoteQueueRequestRows(); }
    bool newestIs(const QString &state) const { return firstRemoteRequestStateIs(rows(), state); }
    qsizetype queueCount() const { return show.queue->queueRows().size(); }
    double revision() const { return double(show.mediaIndex->libraryRevision()); }

    KestQtQuickOperatorState &show;
    RemoteRequests &requests = *show.remoteRequests;
    RemoteSingers &singers = *show.remoteSingers;
    const QString m_name = detailText("Remote Smoke %1", QUuid::createUuid().toString(QUuid::Id128).first(8));
    const QString m_key = normalizedSingerKey(m_name);
    const QString m_code = "580927";
    qsizetype m_queued = 0;
    int m_songId = 0;
};

} // namespace

bool remoteQueueSmokeCheck(KestQtQuickOperatorState &show)
{
    if (!show.core)
        return false;
    const Failure failure = isolatedDataRoot().isEmpty() ? "the run has no data of its own" : RemoteScenes(show).run();
    if (failure)
        qWarning("Remote queue lifecycle smoke failed: %s", failure);
    return !failure;
}

} // namespace kest::qtquick
