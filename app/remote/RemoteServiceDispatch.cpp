// From the bytes of a request to its reply.
#include "base/Clock.h"
#include "base/SingerNames.h"
#include "library/MediaIndexing.h"
#include "remote/LocalControl.h"
#include "remote/NetworkRequestLog.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteService.h"
#include "remote/RemoteSingerPage.h"
#include "remote/RemoteSingerRules.h"
#include "remote/RemoteSingers.h"
#include "remote/RemoteStateReplies.h"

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

RemoteHttpReply RemoteService::processRemoteRequest(const QByteArray &bytes, const QString &peer, const Answer &later)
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
    const auto logged = [&log, &record](const RemoteHttpReply &reply) {
        log.appendNetworkRequestRow(record, reply);
        return reply;
    };

    if (const auto refusal = authorizeRemoteRequest(request, route, m_features.localControl->operatorToken()))
        return logged(remoteJsonReply(*refusal));
    if (route == RemoteRoute::Index)
        return logged({200, "text/html; charset=utf-8", remoteSingerPage()});
    ProvenLogin login;
    if (remoteRouteRateLimited(route)) {
        login = proveLogin(request, route, peer);
        if (const auto refusal = admit(login, route, record))
            return logged(remoteJsonReply(*refusal));
    }

    RemoteOperations::Answer answer;
    if (later) {
        answer = [&log, record, later](const JsonReply &json) {
            const RemoteHttpReply reply = remoteJsonReply(json);
            log.appendNetworkRequestRow(record, reply);
            later(reply);
        };
    }
    JsonReply reply = dispatchRemoteRoute(request, route, peer, answer);
    if (reply.status == 0)
        return {0};
    if (route == RemoteRoute::SingerClaim && reply.status == 201)
        m_pins.remember(login.singerKey, login.places);
    if (route == RemoteRoute::Queue && login.pin == PinGuard::NotLookedAt && reply.status == 202)
        reply.body[u"canAdd"] = false; // only the DJ learns it, or the guessing would go on here
    return logged(remoteJsonReply(reply));
}

/// A PIN comes with what is posted, else in the cookie that the singers' page has stored.
RemoteService::ProvenLogin RemoteService::proveLogin(const RemoteHttpRequest &request, RemoteRoute route,
                                                     const QString &peer)
{
    const RemoteSingers &singers = *m_features.remoteSingers;
    const QJsonObject cookie = remoteLoginCookie(request.headers.value("cookie"));
    const QJsonObject body = request.payload().value_or(QJsonObject());
    QString name = remoteRequestSingerName(body), code;
    if (route == RemoteRoute::Queue) {
        name = parseRemoteQueueRequest(body, peer).singerName;
        code = remoteQueueRequestCode(body);
    } else if (request.method != "POST") {
        const KestRemoteSingerScope here = singers.remoteSingerScope();
        const bool isFromHere = cookie[u"profileId"] == here.profileId && cookie[u"venueId"] == here.venueId;
        name = cookie[u"singer"].toString();
        code = isFromHere ? cookie[u"code"].toString() : QString();
    } else if (route != RemoteRoute::SingerClaim) {
        code = remoteRequestCode(body);
    }

    ProvenLogin login{normalizedSingerKey(name), {peer}};
    // The moment of its login tells a phone from others at the same address.
    if (const QString loggedInAt = cookie[u"updatedAt"].toString(); !loggedInAt.isEmpty())
        login.places.prepend(loggedInAt.left(remoteTextMaximumLength));
    if (isValidRemoteSingerCode(code))
        login.pin = m_pins.check(login.singerKey, singers.storedRecord(name), code, login.places, steadyMilliseconds());
    return login;
}

/// The refusal of somebody who asks too often. The record then says why. Behind a router a whole bar has one address,
/// so a singer who proves a login is counted alone.
std::optional<JsonReply> RemoteService::admit(const ProvenLogin &login, RemoteRoute route, NetworkRequestRecord &record)
{
    const QString counted = login.pin == PinGuard::Right   ? u"singer "_s + login.singerKey
                            : login.pin == PinGuard::Wrong ? remotePlace(record.peer)
                                                           : record.peer;
    const RemoteRateDecision decision = m_rateLimit.checkRemoteRateLimit(counted, steadyMilliseconds());
    const bool needsPin =
        route == RemoteRoute::SingerLogin || route == RemoteRoute::SingerCode || route == RemoteRoute::SingerFavorites;
    if (decision.verdict == RemoteRateDecision::Allowed) {
        if (login.pin != PinGuard::NotLookedAt || !needsPin)
            return std::nullopt;
        record.note = u"rate-limited"_s;
        return remoteRateLimitedReply(PinGuard::longestWaitSeconds);
    }
    record.note = decision.verdict == RemoteRateDecision::Banned      ? u"banned"_s
                  : decision.verdict == RemoteRateDecision::BanBegins ? u"rate-limit-ban"_s
                                                                      : u"rate-limited"_s;
    record.bannedUntil = decision.bannedUntil;
    return remoteRateLimitedReply(decision.retryAfterSeconds);
}

JsonReply RemoteService::dispatchRemoteRoute(const RemoteHttpRequest &request, RemoteRoute route, const QString &peer,
                                             const RemoteOperations::Answer &later)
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
        return withPayload(
            request, [&](const QJsonObject &body) { return operations->remoteOperationRouteResponse(body, later); },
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
