// From the bytes of a request to its reply.
#include "library/MediaIndexing.h"
#include "remote/LocalControl.h"
#include "remote/NetworkRequestLog.h"
#include "remote/RemoteOperations.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingerPage.h"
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
        refusal = admit(record);
    const RemoteHttpReply reply = route == RemoteRoute::Index
                                      ? RemoteHttpReply{200, "text/html; charset=utf-8", remoteSingerPage()}
                                      : remoteJsonReply(refusal ? *refusal : dispatchRemoteRoute(request, route, peer));
    log.appendNetworkRequestRow(record, reply);
    return reply;
}

/// The refusal of a peer that asks too often. The record then says why.
std::optional<JsonReply> RemoteService::admit(NetworkRequestRecord &record)
{
    const RemoteRateDecision decision =
        m_rateLimit.checkRemoteRateLimit(record.peer, QDateTime::currentMSecsSinceEpoch());
    if (decision.verdict == RemoteRateDecision::Allowed)
        return std::nullopt;
    record.note = decision.verdict == RemoteRateDecision::Banned      ? u"banned"_s
                  : decision.verdict == RemoteRateDecision::BanBegins ? u"rate-limit-ban"_s
                                                                      : u"rate-limited"_s;
    record.bannedUntil = decision.bannedUntil;
    return remoteRateLimitedReply(decision.retryAfterSeconds);
}

JsonReply RemoteService::dispatchRemoteRoute(const RemoteHttpRequest &request, RemoteRoute route, const QString &peer)
{
    RemoteSingers *singers = m_features.remoteSingers.get();
    RemoteOperations *operations = m_features.remoteOperations.get();
    const MediaIndexing &index = *m_features.mediaIndex;
    if (index.mediaIndexing() && (route == RemoteRoute::Search || route == RemoteRoute::Queue))
        return {503, remoteBusyJson(index.mediaIndexProgressText())};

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
        return withPayload(request, std::bind_front(&RemoteSingers::remoteSingerClaimJson, singers));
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
