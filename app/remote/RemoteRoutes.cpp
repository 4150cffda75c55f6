#include "remote/RemoteRoutes.h"

#include "base/Literals.h"
#include "base/Tokens.h"

namespace kest::qtquick {

namespace {

enum class Access { Open, RateLimited, Token, TokenAndJson };

struct RouteRow
{
    RemoteRoute route;
    const char *method;
    const char *path;
    const char *name;
    Access access;
};

constexpr RouteRow routes[] = {
    {RemoteRoute::Index, "GET", "/", "index", Access::Open},
    {RemoteRoute::Health, "GET", "/health", "health", Access::Open},
    {RemoteRoute::State, "GET", "/api/state", "state", Access::RateLimited},
    {RemoteRoute::SingerCheck, "GET", "/api/singer/check", "singer-check", Access::RateLimited},
    {RemoteRoute::SingerClaim, "POST", "/api/singer", "singer-claim", Access::RateLimited},
    {RemoteRoute::SingerLogin, "POST", "/api/singer/login", "singer-login", Access::RateLimited},
    {RemoteRoute::SingerCode, "POST", "/api/singer/code", "singer-code", Access::RateLimited},
    {RemoteRoute::SingerFavorites, "POST", "/api/singer/favorites", "singer-favorites", Access::RateLimited},
    {RemoteRoute::Operations, "GET", "/api/operations", "operations", Access::Token},
    {RemoteRoute::Search, "GET", "/api/search", "search", Access::RateLimited},
    {RemoteRoute::Queue, "POST", "/queue", "queue", Access::RateLimited},
    {RemoteRoute::Queue, "POST", "/remote/queue", "queue", Access::RateLimited},
    {RemoteRoute::Queue, "POST", "/api/queue", "queue", Access::RateLimited},
    {RemoteRoute::Operation, "POST", "/api/operation", "operation", Access::TokenAndJson},
    {RemoteRoute::Jobs, "POST", "/api/jobs", "jobs", Access::TokenAndJson},
    {RemoteRoute::JobStatus, "GET", remoteJobPathPrefix.data(), "job-status", Access::Token},
    {RemoteRoute::JobStatus, "DELETE", remoteJobPathPrefix.data(), "job-status", Access::Token},
    {RemoteRoute::NotFound, "", "", "not-found", Access::Open},
};

const RouteRow &rowOf(RemoteRoute route)
{
    return *std::ranges::find(routes, route, &RouteRow::route);
}

bool hasRemoteOperatorToken(const RemoteHttpRequest &request, const QString &operatorToken)
{
    constexpr QByteArrayView scheme = "Bearer ";
    const QByteArray header = request.headers.value("authorization");
    return header.startsWith(scheme) && isOperatorToken(header.sliced(scheme.size()).trimmed(), operatorToken);
}

bool hasJsonContentType(const RemoteHttpRequest &request)
{
    const QByteArray type = request.headers.value("content-type").toLower();
    return type == "application/json" || type.startsWith("application/json;");
}

/// A browser says so of every request that a page of another site makes.
bool isFromAnotherSite(const RemoteHttpRequest &request)
{
    const QByteArray origin = request.headers.value("origin");
    const qsizetype host = origin.indexOf("://");
    return !origin.isEmpty() &&
           (host < 0 || origin.sliced(host + 3).compare(request.headers.value("host"), Qt::CaseInsensitive) != 0);
}

} // namespace

RemoteRoute remoteRouteFor(const QByteArray &method, const QString &path)
{
    for (const RouteRow &row : routes) {
        const QLatin1StringView wanted(row.path);
        if (method == row.method && (row.route == RemoteRoute::JobStatus ? path.startsWith(wanted) : path == wanted))
            return row.route;
    }
    return RemoteRoute::NotFound;
}

QString remoteRouteName(RemoteRoute route)
{
    return QString::fromLatin1(rowOf(route).name);
}

bool remoteRouteRateLimited(RemoteRoute route)
{
    return rowOf(route).access == Access::RateLimited;
}

std::optional<JsonReply> authorizeRemoteRequest(const RemoteHttpRequest &request, RemoteRoute route,
                                                const QString &operatorToken)
{
    const Access access = rowOf(route).access;
    if (access == Access::RateLimited && isFromAnotherSite(request))
        return commandErrorJson(u"Requests from other sites are refused"_s, 403);
    if (access != Access::Token && access != Access::TokenAndJson)
        return std::nullopt;
    if (!hasRemoteOperatorToken(request, operatorToken))
        return commandErrorJson(u"Remote operator token required"_s, 401);
    if (access == Access::TokenAndJson && !hasJsonContentType(request))
        return commandErrorJson(u"Remote operator requests require application/json"_s, 415);
    return std::nullopt;
}

bool isOperatorToken(const QByteArray &offered, const QString &operatorToken)
{
    return isSameSecret(operatorToken.toUtf8(), offered);
}

} // namespace kest::qtquick
