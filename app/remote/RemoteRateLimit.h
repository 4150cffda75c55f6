#pragma once
#include "remote/RemoteReply.h"

#include <QHash>
#include <QList>

namespace kest::qtquick {

struct RemoteRateDecision
{
    enum Verdict { Allowed, RateLimited, BanBegins, Banned };

    Verdict verdict = Allowed;
    int retryAfterSeconds = 0;
    qint64 bannedUntil = 0;
};

/// Admits 120 requests of a peer in any minute, and bans it for half an hour at the third refusal in a row. Times are
/// milliseconds since 1970.
class RemoteRateLimit
{
public:
    RemoteRateDecision checkRemoteRateLimit(const QString &peer, qint64 now);
    qsizetype rememberedPeers() const { return m_peers.size(); }

private:
    struct Peer
    {
        QList<qint64> admitted; ///< Oldest first.
        int violations = 0;
        qint64 bannedUntil = 0;
    };

    void forgetQuietPeers(qint64 now);

    QHash<QString, Peer> m_peers;
    qint64 m_nextSweep = 0;
};

JsonReply remoteRateLimitedReply(int seconds);

} // namespace kest::qtquick
