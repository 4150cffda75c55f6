#include "remote/NetworkRequestLog.h"

#include "base/Clock.h"
#include "desk/SessionIdentity.h"
#include "platform/DataLocations.h"
#include "platform/OwnerOnly.h"
#include "reports/SessionHistory.h"

#include <QDateTime>
#include <QDir>
#include <QTimeZone>
#include <QTimer>

namespace kest::qtquick {

namespace {

constexpr qsizetype rowsInMemory = 500;
constexpr qsizetype methodMaximumLength = 16;
constexpr auto flushInterval = 30s;

QVariantMap requestLogIdentity(const RemoteHttpRequest &request, RemoteRoute route)
{
    QVariantMap identity;
    if (route == RemoteRoute::SingerCheck) {
        insertRequestIdentityText(identity, u"identityName"_s, request.queryValue(u"name"_s));
        return identity;
    }
    const QJsonObject body = request.payload().value_or(QJsonObject());
    insertRequestIdentityText(identity, u"identityName"_s,
                              body[u"name"].toString(body[u"singer"].toString(body[u"requestedBy"].toString())));
    insertRequestIdentityText(identity, u"identityEmail"_s, body[u"email"].toString());
    return identity;
}

/// All or nothing: half a line from a full disk would spoil the line that follows it.
bool appendToFile(const QString &path, const QByteArray &lines)
{
    QFile file(path);
    if (!file.open(QIODevice::Append | QIODevice::Text | QIODevice::Unbuffered))
        return false;
    closeToOthers(path);
    const qint64 before = file.size();
    if (file.write(lines) == lines.size() && file.flush())
        return true;
    file.resize(before);
    return false;
}

} // namespace

void insertRequestIdentityText(QVariantMap &row, const QString &key, const QString &value)
{
    if (const QString text = normalizedSessionName(value); !text.isEmpty())
        row.insert(key, text);
}

NetworkRequestRecord recordRemoteRequestForLog(const QString &peer, const RemoteHttpRequest &request, RemoteRoute route)
{
    return {peer, QString::fromUtf8(request.method).left(methodMaximumLength), request.path, remoteRouteName(route),
            requestLogIdentity(request, route)};
}

void NetworkRequestLog::start()
{
    auto *timer = new QTimer(&m_notify);
    QObject::connect(timer, &QTimer::timeout, &m_notify, [this] { flushNetworkRequestLogToFile(); });
    timer->start(flushInterval);
}

QVariantList NetworkRequestLog::networkRequestRows() const
{
    return m_features.sessionHistory->auditAdminUnlocked() ? m_networkRequestRows : QVariantList();
}

QString NetworkRequestLog::networkRequestLogPath() const
{
    return QDir(logsDirectory()).filePath(u"network-requests.jsonl"_s);
}

void NetworkRequestLog::flushNetworkRequestLog()
{
    if (!m_features.sessionHistory->auditAdminUnlocked())
        return;
    flushNetworkRequestLogToFile();
    Q_EMIT m_notify.networkRequestLogChanged();
}

void NetworkRequestLog::appendNetworkRequestRow(const NetworkRequestRecord &record, const RemoteHttpReply &reply)
{
    if (!record.identity.isEmpty())
        m_identityByPeer.insert(record.peer, record.identity);
    QVariantMap row = m_identityByPeer.value(record.peer);
    row.insert({{u"when"_s, utcStamp()},
                {u"peer"_s, record.peer},
                {u"method"_s, record.method},
                {u"path"_s, record.path},
                {u"route"_s, record.route},
                {u"status"_s, reply.status},
                {u"bytes"_s, int(std::min<qsizetype>(reply.body.size(), std::numeric_limits<int>::max()))},
                {u"contentType"_s, QString::fromUtf8(reply.contentType)}});
    if (!record.note.isEmpty())
        row.insert(u"note"_s, record.note);
    if (record.bannedUntil > 0)
        row.insert(u"bannedUntil"_s,
                   QDateTime::fromMSecsSinceEpoch(record.bannedUntil, QTimeZone::UTC).toString(Qt::ISODateWithMs));

    m_networkRequestRows.append(row);
    if (m_networkRequestRows.size() > rowsInMemory) {
        m_networkRequestRows.removeFirst();
        m_flushedCount = std::max<qsizetype>(0, m_flushedCount - 1);
    }
    Q_EMIT m_notify.networkRequestLogChanged();
}

void NetworkRequestLog::flushNetworkRequestLogToFile()
{
    if (m_flushedCount >= m_networkRequestRows.size() || logsDirectory().isEmpty())
        return;
    QByteArray lines;
    for (const QVariant &row : m_networkRequestRows.sliced(m_flushedCount))
        lines += compactJson(QJsonObject::fromVariantMap(row.toMap())) + '\n';
    QDir().mkpath(logsDirectory());
    if (appendToFile(networkRequestLogPath(), lines))
        m_flushedCount = m_networkRequestRows.size();
}

} // namespace kest::qtquick
