#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Notes who a request came from, in one line of bounded length. Nothing is noted of a blank name.
void insertRequestIdentityText(QVariantMap &row, const QString &key, const QString &value);

/// What the phones asked for.
class NetworkRequestLog : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override { flushNetworkRequestLog(); }

    /// Empty while the Session History is locked: the rows name people.
    QVariantList networkRequestRows() const;
    QString networkRequestLogPath() const;

    void flushNetworkRequestLog();

private:
    QVariantList m_networkRequestRows;
};

} // namespace kest::qtquick
