#include "remote/RemoteRateLimit.h"

#include "base/Literals.h"
#include "kest_core.h"

namespace kest::qtquick {

namespace {

constexpr qint64 window = std::chrono::milliseconds(1min).count();
constexpr qint64 banLength = std::chrono::milliseconds(30min).count();

int secondsRoundedUp(qint64 milliseconds)
{
    return int((std::max<qint64>(milliseconds, 1) + 999) / 1000);
}

} // namespace

RemoteRateDecision RemoteRateLimit::checkRemoteRateLimit(const QString &peerAddress, qint64 now)
{
    forgetQuietPeers(now);
    Peer &peer = m_peers[peerAddress];
    if (now < peer.bannedUntil)
        return {RemoteRateDecision::Banned, secondsRoundedUp(peer.bannedUntil - now), peer.bannedUntil};
    while (!peer.admitted.isEmpty() && peer.admitted.first() <= now - window)
        peer.admitted.removeFirst();
    if (peer.admitted.size() < kest_remote_limit_120()) {
        peer.admitted.append(now);
        peer.violations = 0;
        return {};
    }
    if (++peer.violations < kest_remote_limit_3())
        return {RemoteRateDecision::RateLimited, secondsRoundedUp(peer.admitted.first() + window - now)};
    peer.bannedUntil = now + banLength;
    return {RemoteRateDecision::BanBegins, secondsRoundedUp(banLength), peer.bannedUntil};
}

void RemoteRateLimit::forgetQuietPeers(qint64 now)
{
    if (now < m_nextSweep)
        return;
    m_nextSweep = now + window;
    m_peers.removeIf([now](QHash<QString, Peer>::iterator peer) {
        return now >= peer->bannedUntil && (peer->admitted.isEmpty() || peer->admitted.last() <= now - window);
    });
}

JsonReply remoteRateLimitedReply(int seconds)
{
    JsonReply reply = commandErrorJson(u"Too many remote requests"_s, 429);
    reply.body[u"retryAfterSeconds"] = std::max(seconds, 1);
    return reply;
}

} // namespace kest::qtquick
