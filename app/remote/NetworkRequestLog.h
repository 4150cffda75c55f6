#pragma once
#include "base/Feature.h"
#include "remote/RemoteRoutes.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Notes who a request came from, in one line of bounded length. Nothing is noted of a blank name.
void insertRequestIdentityText(QVariantMap &row, const QString &key, const QString &value);

/// What is noted of a request. Of its query and its body nothing but who it says it is: they may hold a PIN.
struct NetworkRequestRecord
{
    QString peer;
    QString method = u"unknown"_s;
    QString path = u"socket"_s;
    QString route = u"socket"_s;
    QVariantMap identity = {};
    QString note = {};
    qint64 bannedUntil = 0; ///< Milliseconds since 1970.
};
NetworkRequestRecord recordRemoteRequestForLog(const QString &peer, const RemoteHttpRequest &request,
                                               RemoteRoute route);

/// A row for every reply of the service: the newest 500 in memory, all in a file (docs/formats/network-requests.md).
class NetworkRequestLog : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override { flushNetworkRequestLogToFile(); }

    /// Oldest first. Empty while the Session History is locked: the rows name people.
    QVariantList networkRequestRows() const;
    QString networkRequestLogPath() const;
    /// Does nothing while the Session History is locked.
    void flushNetworkRequestLog();

    void appendNetworkRequestRow(const NetworkRequestRecord &record, const RemoteHttpReply &reply);
    /// What cannot be written now is tried again the next time.
    void flushNetworkRequestLogToFile();

private:
    QVariantList m_networkRequestRows;
    qsizetype m_flushedCount = 0; ///< The rows at the front that the file has.
    QHash<QString, QVariantMap> m_identityByPeer;
};

} // namespace kest::qtquick
