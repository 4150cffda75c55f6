#pragma once
#include "remote/RemoteReply.h"

#include "kest_core.h"

#include <QHash>
#include <QList>

#include <chrono>

namespace kest::qtquick {

struct RemoteRateDecision
{
    enum Verdict { Allowed, RateLimited, BanBegins, Banned };

    Verdict verdict = Allowed;
    int retryAfterSeconds = 0;
    qint64 bannedUntil = 0;
};

/// Admits 120 requests of a peer in any minute, and bans it for half an hour at the third refusal in a row. It is all
/// that stands against the guessing of PINs. Times are milliseconds since 1970.
class RemoteRateLimit
{
public:
    struct Rule
    {
        qsizetype requests = kest_remote_limit_120();
        std::chrono::milliseconds window = std::chrono::minutes(1);
        bool bans = true;
    };

    RemoteRateLimit() = default;
    explicit RemoteRateLimit(const Rule &rule) : m_rule(rule) {}

    RemoteRateDecision checkRemoteRateLimit(const QString &peer, qint64 now);
    /// Whether the next request would be admitted; counts nothing.
    bool hasRoom(const QString &peer, qint64 now) const;
    qsizetype rememberedPeers() const { return m_peers.size(); }

private:
    struct Peer
    {
        QList<qint64> admitted; ///< Oldest first.
        int violations = 0;
        qint64 bannedUntil = 0;
    };

    void forgetQuietPeers(qint64 now);

    Rule m_rule;
    QHash<QString, Peer> m_peers;
    qint64 m_nextSweep = 0;
};

JsonReply remoteRateLimitedReply(int seconds);

} // namespace kest::qtquick
