#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// What the phones asked for.
class NetworkRequestLog : public Feature
{
public:
    using Feature::Feature;

    QVariantList networkRequestRows() const { return m_networkRequestRows; }
    QString networkRequestLogPath() const { return m_networkRequestLogPath; }

    void flushNetworkRequestLog();

private:
    QVariantList m_networkRequestRows;
    QString m_networkRequestLogPath;
};

} // namespace kest::qtquick
