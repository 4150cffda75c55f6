#include "remote/NetworkRequestLog.h"

#include "operator/SessionIdentity.h"
#include "platform/DataLocations.h"
#include "reports/SessionHistory.h"

#include <QDir>
#include <QTimer>

namespace kest::qtquick {

void insertRequestIdentityText(QVariantMap &row, const QString &key, const QString &value)
{
    if (const QString text = normalizedSessionName(value); !text.isEmpty())
        row.insert(key, text);
}

void NetworkRequestLog::start()
{
    auto *timer = new QTimer(&m_notify);
    QObject::connect(timer, &QTimer::timeout, &m_notify, [this] { flushNetworkRequestLog(); });
    timer->start(30s);
}

QVariantList NetworkRequestLog::networkRequestRows() const
{
    return m_features.sessionHistory->auditAdminUnlocked() ? m_networkRequestRows : QVariantList();
}

QString NetworkRequestLog::networkRequestLogPath() const
{
    return QDir(logsDirectory()).filePath(u"network-requests.jsonl"_s);
}

void NetworkRequestLog::flushNetworkRequestLog() {}

} // namespace kest::qtquick
