// From the bytes of a request to its reply.
#include "base/SingerNames.h"
#include "base/Tokens.h"
#include "library/MediaIndexing.h"
#include "remote/LocalControl.h"
#include "remote/NetworkRequestLog.h"
#include "remote/RemoteOperations.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingerPage.h"
#include "remote/RemoteSingerRules.h"
#include "remote/RemoteSingers.h"
#include "remote/RemoteStateReplies.h"

#include <QDateTime>

namespace kest::qtquick {

namespace {

constexpr int defaultSearchLimit = 25;

template <typename Handler>
JsonReply withPayload(const RemoteHttpRequest &request, Handler handler,
                      const QString &refusal = u"Payload must be a JSON object"_s)
{
    const std::optional<QJsonObject> payload = request.payload();
    return payload ? handler(*payload) : commandErrorJson(refusal, 400);
}

int searchLimit(const RemoteHttpRequest &request)
{
    bool isNumber = false;
    const int limit = request.queryValue(u"limit"_s).toInt(&isNumber);
    return isNumber ? limit : defaultSearchLimit;
}

} // namespace

RemoteHttpReply RemoteService::processRemoteRequest(const QByteArray &bytes, const QString &peer)
{
    NetworkRequestLog &log = *m_features.requestLog;
    const auto parsed = parseRemoteRequest(bytes);
    if (const auto *refusal = std::get_if<RemoteHttpReply>(&parsed)) {
        log.appendNetworkRequestRow({.peer = peer}, *refusal);
        return *refusal;
    }
    const auto &request = std::get<RemoteHttpRequest>(parsed);
    const RemoteRoute route = remoteRouteFor(request.method, request.path);
    NetworkRequestRecord record = recordRemoteRequestForLog(peer, request, route);

    std::optional<JsonReply> refusal = authorizeRemoteRequest(request, route, m_features.localControl->operatorToken());
    if (!refusal && remoteRouteRateLimited(route))
        refusal = admit(request, route, record);
    const auto page = [this] {
        return remoteSingerPage(remoteSingerScopeJson(m_features.remoteSingers->remoteSingerScope()));
    };
    const RemoteHttpReply reply = route == RemoteRoute::Index
                                      ? RemoteHttpReply{200, "text/html; charset=utf-8", page()}
                                      : remoteJsonReply(refusal ? *refusal : dispatchRemoteRoute(request, route, peer));
    log.appendNetworkRequestRow(record, reply);
    return reply;
}

/// The refusal of somebody who asks too often. The record then says why.
std::optional<JsonReply> RemoteService::admit(const RemoteHttpRequest &request, RemoteRoute route,
                                              NetworkRequestRecord &record)
{
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    const RemoteRateDecision decision =
        route == RemoteRoute::SingerClaim
            ? m_newLogins.checkRemoteRateLimit(record.peer, now)
            : m_rateLimit.checkRemoteRateLimit(countedFor(request, record.peer, now), now);
    if (decision.verdict == RemoteRateDecision::Allowed)
        return std::nullopt;
    record.note = decision.verdict == RemoteRateDecision::Banned      ? u"banned"_s
                  : decision.verdict == RemoteRateDecision::BanBegins ? u"rate-limit-ban"_s
                                                                      : u"rate-limited"_s;
    record.bannedUntil = decision.bannedUntil;
    return remoteRateLimitedReply(decision.retryAfterSeconds);
}

/// The singer whose login the request proves, else the address. Behind a router a whole bar has one address, and nobody
/// there may shut the others out. A PIN is looked at only while few wrong ones have come for its singer, or a banned
/// address could go on guessing; the pass in a phone's cookie always counts.
QString RemoteService::countedFor(const RemoteHttpRequest &request, const QString &peer, qint64 now)
{
    RemoteSingers &singers = *m_features.remoteSingers;
    const auto singer = [&](const QString &name) {
        const QString key = normalizedSingerKey(name);
        singers.loginUsed(key);
        return u"singer "_s + key;
    };
    const RemoteLoginCookie cookie = remoteLoginCookie(request.headers.value("cookie"));
    if (isSameSecret(remoteSingerPass(singers.record(cookie.singer)).toLatin1(), cookie.pass.toUtf8()))
        return singer(cookie.singer);

    const QJsonObject body = request.payload().value_or(QJsonObject());
    const QString name = remoteRequestSingerName(body);
    const QString code = remoteQueueRequestCode(body);
    const QJsonObject login = singers.record(name);
    if (isValidRemoteSingerCode(code) && hasRemoteSingerCode(login) &&
        m_wrongPins.hasRoom(normalizedSingerKey(name), now)) {
        if (matchesRemoteSingerCode(login, code))
            return singer(name);
        m_wrongPins.checkRemoteRateLimit(normalizedSingerKey(name), now);
    }
    return peer;
}

JsonReply RemoteService::dispatchRemoteRoute(const RemoteHttpRequest &request, RemoteRoute route, const QString &peer)
{
    RemoteSingers *singers = m_features.remoteSingers.get();
    RemoteOperations *operations = m_features.remoteOperations.get();
    const MediaIndexing &index = *m_features.mediaIndex;
    if (route == RemoteRoute::Search || route == RemoteRoute::Queue) {
        if (index.mediaIndexing())
            return {503, remoteBusyJson(index.mediaIndexProgressText())};
        if (operations->readsFolder())
            return {503, remoteBusyJson(u"The song library is being renewed"_s)};
    }

    switch (route) {
    case RemoteRoute::Health:
        return {200, remoteHealthJson(settings.remoteQueuePort)};
    case RemoteRoute::State:
        return {200, index.mediaIndexing() ? remoteStateIndexingJson(m_features) : remoteStateJson(m_features)};
    case RemoteRoute::Search:
        return {200, remoteSearchJson(m_features, request.queryValue(u"q"_s), searchLimit(request))};
    case RemoteRoute::SingerCheck:
        return singers->remoteSingerCheckJson(request.queryValue(u"name"_s));
    case RemoteRoute::SingerClaim:
        return withPayload(request,
                           [&](const QJsonObject &body) { return singers->remoteSingerClaimJson(body, peer); });
    case RemoteRoute::SingerLogin:
        return withPayload(request, std::bind_front(&RemoteSingers::remoteSingerLoginJson, singers));
    case RemoteRoute::SingerCode:
        return withPayload(request, std::bind_front(&RemoteSingers::remoteSingerChangeCodeJson, singers));
    case RemoteRoute::SingerFavorites:
        return withPayload(request, std::bind_front(&RemoteSingers::remoteSingerFavoritesJson, singers));
    case RemoteRoute::Queue:
        return withPayload(
            request, [&](const QJsonObject &body) { return m_features.remoteRequests->remoteQueueJson(body, peer); });
    case RemoteRoute::Operations:
        return operations->remoteOperationRouteResponse({{u"operation"_s, u"operations"_s}});
    case RemoteRoute::Operation:
        return withPayload(request, std::bind_front(&RemoteOperations::remoteOperationRouteResponse, operations),
                           u"Operation payload must be a JSON object"_s);
    case RemoteRoute::Jobs:
        return withPayload(request, std::bind_front(&RemoteOperations::remoteJobsRouteResponse, operations),
                           u"Job payload must be a JSON object"_s);
    case RemoteRoute::JobStatus:
        return operations->remoteJobStatusRouteResponse(request.path.sliced(remoteJobPathPrefix.size()),
                                                        request.method == "DELETE");
    case RemoteRoute::Index:
    case RemoteRoute::NotFound:
        break;
    }
    return commandErrorJson(u"Route not found"_s, 404);
}

} // namespace kest::qtquick
