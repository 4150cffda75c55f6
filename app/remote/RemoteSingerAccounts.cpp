// What a phone may do with a singer's login.
#include "base/OneLine.h"
#include "base/SingerNames.h"
#include "library/MediaIndexing.h"
#include "remote/PinGuard.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteSingerFavorites.h"
#include "remote/RemoteSingerRules.h"
#include "remote/RemoteSingers.h"
#include "reports/StatisticsSummary.h"

#include <QDateTime>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString enterName = u"Enter a singer name"_s;

/// Of one place in one night. A whole bar can have the same address.
constexpr qsizetype mostClaims = 200;
constexpr qint64 night = std::chrono::milliseconds(12h).count();

QString takenText(bool hasCode)
{
    return hasCode ? u"That singer name is already taken"_s
                   : u"That singer is already in the DJ list. Ask the DJ to set your 6 digit code."_s;
}

} // namespace

RemoteSingers::RemoteSingerIdentity RemoteSingers::remoteSingerIdentityForName(const QString &name) const
{
    const QJsonObject document = m_store.readRemoteSingerDocument();
    const QString cleaned = sanitizeRemoteText(name, singerNameMaximumLength);
    return {cleaned, isKnownSingerName(document, cleaned), remoteSingerCodeConfigured(document, cleaned),
            activeScopeSingerEntry(document, cleaned)};
}

JsonReply RemoteSingers::accountReply(int status, const QString &message, const QString &name) const
{
    QJsonObject body = commandOkJson(message).body;
    body[u"singer"] = name;
    body[u"scope"] = remoteSingerScopeJson(remoteSingerScope());
    return {status, body};
}

JsonReply RemoteSingers::remoteSingerCheckJson(const QString &name) const
{
    const RemoteSingerIdentity singer = remoteSingerIdentityForName(name);
    if (singer.name.isEmpty())
        return commandErrorJson(enterName, 400);
    JsonReply reply = commandOkJson(singer.exists ? takenText(singer.hasCode) : u"That singer name is available"_s);
    reply.body[u"available"] = !singer.exists;
    reply.body[u"codeConfigured"] = singer.hasCode;
    reply.body[u"name"] = singer.name;
    reply.body[u"scope"] = remoteSingerScopeJson(remoteSingerScope());
    return reply;
}

JsonReply RemoteSingers::remoteSingerClaimJson(const QJsonObject &body, const QString &peer)
{
    const RemoteSingerIdentity singer = remoteSingerIdentityForName(remoteRequestSingerName(body));
    if (singer.name.isEmpty())
        return commandErrorJson(enterName, 400);
    const RemoteSingerCodeCheck pin = checkRemoteSingerCodeConfirmation(
        remoteRequestCode(body), body[u"confirmCode"].toString(body[u"confirm"].toString()));
    if (!pin.ok)
        return commandErrorJson(pin.message, 400);
    if (singer.exists) {
        JsonReply reply = commandErrorJson(takenText(singer.hasCode), 409);
        reply.body[u"available"] = false;
        reply.body[u"codeConfigured"] = singer.hasCode;
        return reply;
    }
    QList<Claim> &claims = m_claims[remotePlace(peer)];
    if (!makeRoomForClaim(claims))
        return commandErrorJson(u"Too many new singers tonight. Ask the DJ to add you."_s, 429);
    const KestRemoteSingerScope scope = remoteSingerScope();
    const QSet<QString> waiting = m_features.remoteRequests->waitingSingerKeys();
    if (!m_store.ensureRemoteSingers(scope, {{singer.name, pin.code, u"remote"_s}}, waiting).all)
        return commandErrorJson(u"Could not save singer login"_s, 500);
    claims.append({scope, normalizedSingerKey(singer.name), QDateTime::currentMSecsSinceEpoch()});
    reloadRecords();
    m_features.remoteRequests->announceSoon();
    return accountReply(201, u"Singer login created"_s, singer.name);
}

/// False when every login of the place has a request that waits, or the DJ knows its singer.
bool RemoteSingers::makeRoomForClaim(QList<Claim> &claims)
{
    if (claims.size() < mostClaims)
        return true;
    const qint64 earliest = QDateTime::currentMSecsSinceEpoch() - night;
    const QJsonObject document = m_store.readRemoteSingerDocument();
    const auto record = [&](const Claim &claim) { return scopeSingers(document, claim.scope)[claim.key].toObject(); };
    claims.removeIf([&](const Claim &claim) { return claim.madeAt < earliest || record(claim).isEmpty(); });
    if (claims.size() < mostClaims)
        return true;
    const QSet<QString> waiting = m_features.remoteRequests->waitingSingerKeys();
    const auto unused = std::ranges::find_if(
        claims, [&](const Claim &claim) { return isNewcomer(record(claim)) && !waiting.contains(claim.key); });
    if (unused == claims.end())
        return false;
    m_store.removeSinger(unused->scope, unused->key);
    claims.erase(unused);
    return true;
}

JsonReply RemoteSingers::remoteSingerLoginJson(const QJsonObject &body) const
{
    const RemoteSingerIdentity singer = remoteSingerIdentityForName(remoteRequestSingerName(body));
    const QString code = remoteRequestCode(body);
    if (singer.name.isEmpty() || code.isEmpty())
        return commandErrorJson(u"Enter your singer name and 6 digit code"_s, 400);
    if (singer.exists && !singer.hasCode)
        return commandErrorJson(u"Your singer code is not set yet. Ask the DJ to set your 6 digit code."_s, 403);
    if (!matchesRemoteSingerCode(singer.record, code))
        return commandErrorJson(u"Singer name or code is not correct. Ask the DJ to reset it."_s, 403);
    return accountReply(200, u"Logged in"_s, singer.name);
}

JsonReply RemoteSingers::remoteSingerChangeCodeJson(const QJsonObject &body)
{
    const QString name = remoteRequestSingerName(body);
    if (!remoteSingerCodeValid(name, remoteRequestCode(body)))
        return commandErrorJson(u"Current singer PIN is not correct"_s, 403);
    const RemoteSingerCodeCheck pin =
        checkRemoteSingerCodeConfirmation(body[u"newPin"].toString(), body[u"confirmPin"].toString());
    if (!pin.ok)
        return commandErrorJson(u"Enter the same 6 digit PIN twice"_s, 400);
    if (!m_store.updateSingerCode(remoteSingerScope(), normalizedSingerKey(name), pin.code))
        return commandErrorJson(u"Could not update singer PIN"_s, 500);
    reloadRecords();
    say(u"Singer PIN changed: %1"_s.arg(oneLine(name)));
    m_features.remoteRequests->announceSoon();
    return accountReply(200, u"Singer PIN changed"_s, name);
}

JsonReply RemoteSingers::remoteSingerFavoritesJson(const QJsonObject &body) const
{
    const QString name = remoteRequestSingerName(body);
    const QJsonObject login = activeScopeSingerEntry(m_store.readRemoteSingerDocument(), name);
    if (!matchesRemoteSingerCode(login, remoteRequestCode(body)))
        return commandErrorJson(u"Log in before loading favorites"_s, 403);

    const QString key = normalizedSingerKey(name);
    QList<HistoryEntry> sung = event().history();
    sung.removeIf([&key](const HistoryEntry &entry) { return normalizedSingerKey(entry.singer.name) != key; });
    HistoryEntryList performances;
    for (const HistoryEntry &entry : std::as_const(sung))
        performances.append({entry.singer.name, entry.song.artist, entry.song.title, entry.playedAt});

    const QJsonArray rows = remoteSingerFavoriteRows(login[u"favorites"].toArray(), sung, event());
    JsonReply reply =
        accountReply(200, rows.isEmpty() ? u"No favorites for this venue yet"_s : u"Favorites loaded"_s, name);
    reply.body[u"favorites"] = rows;
    reply.body[u"libraryRevision"] = double(m_features.mediaIndex->libraryRevision());
    reply.body[u"performanceCalendar"] = buildPerformanceCalendar(performances, key);
    return reply;
}

} // namespace kest::qtquick
