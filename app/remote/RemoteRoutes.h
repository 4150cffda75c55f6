#pragma once
#include "remote/RemoteHttpRequest.h"

namespace kest::qtquick {

/// Everything the service answers (docs/formats/remote-service.md).
enum class RemoteRoute {
    Index,
    Health,
    State,
    SingerCheck,
    SingerClaim,
    SingerLogin,
    SingerCode,
    SingerFavorites,
    Operations,
    Search,
    Queue,
    Operation,
    Jobs,
    JobStatus,
    NotFound,
};

inline constexpr QLatin1StringView remoteJobPathPrefix("/api/jobs/");

RemoteRoute remoteRouteFor(const QByteArray &method, const QString &path);
/// As the request log calls it.
QString remoteRouteName(RemoteRoute route);
bool remoteRouteRateLimited(RemoteRoute route);

/// The refusal of a request that lacks what its route demands; nothing when it may pass.
std::optional<JsonReply> authorizeRemoteRequest(const RemoteHttpRequest &request, RemoteRoute route,
                                                const QString &operatorToken);
/// Takes the same time however much of it is right. Nothing equals an empty token.
bool isOperatorToken(const QByteArray &offered, const QString &operatorToken);

} // namespace kest::qtquick
