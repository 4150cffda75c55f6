#include "remote/RemoteSelfChecks.h"

#include "base/Literals.h"

namespace kest::qtquick {

namespace {

QVariant newest(const QVariantList &requestRows, const QString &key)
{
    return requestRows.value(0).toMap().value(key);
}

} // namespace

bool firstRemoteRequestStateIs(const QVariantList &requestRows, const QString &state)
{
    return newest(requestRows, u"state"_s) == state;
}

bool checkRemoteRequestOutcome(const JsonReply &reply, const QVariantList &requestRows, qsizetype queueCount,
                               qsizetype queueCountBefore)
{
    return reply.status == 202 && reply.body[u"status"] == u"pending"_s && queueCount == queueCountBefore &&
           firstRemoteRequestStateIs(requestRows, u"pending"_s) && newest(requestRows, u"venueRegular"_s).toBool() &&
           newest(requestRows, u"canAdd"_s).toBool();
}

bool remoteRequestQueuedOnce(const QVariantList &requestRows, qsizetype queueCount, qsizetype queueCountBefore)
{
    return queueCount == queueCountBefore + 1 && firstRemoteRequestStateIs(requestRows, u"queued"_s);
}

bool findRemoteSingerRow(const QVariantList &rows, const QString &singerKey, bool expected)
{
    for (const QVariant &entry : rows) {
        if (const QVariantMap row = entry.toMap(); row[u"singerKey"_s] == singerKey)
            return row[u"venueRegular"_s].toBool() == expected;
    }
    return false;
}

bool checkVenueRegularRow(bool stored, const QVariantList &singerRows, const QVariantList &queueRows,
                          const QVariantList &requestRows, const QString &singerKey)
{
    return !stored && findRemoteSingerRow(singerRows, singerKey, false) &&
           findRemoteSingerRow(queueRows, singerKey, false) && !requestRows.isEmpty() &&
           !newest(requestRows, u"venueRegular"_s).toBool();
}

bool isEmptyRowList(const QVariantList &requestRows, const RemoteRequestLists &lists)
{
    return requestRows.isEmpty() && lists.rows.isEmpty();
}

bool remoteQueueStatusListening(bool enabled, bool listening, const QString &statusText)
{
    return enabled && listening && statusText.contains(u"listening", Qt::CaseInsensitive);
}

bool remoteQueueStatusFailed(bool enabled, bool listening, const QString &statusText)
{
    return enabled ? listening : statusText.contains(u"failed", Qt::CaseInsensitive);
}

} // namespace kest::qtquick
