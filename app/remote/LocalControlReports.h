#pragma once
#include "base/Feature.h"

#include <QJsonObject>

namespace kest::qtquick {

/// The reply to a command that only reads, made of what the operator's window shows; nothing for any other name.
std::optional<QJsonObject> localControlReport(const Features &features, const QString &command);
QJsonObject localControlFailureBundleJson(const Features &features);

} // namespace kest::qtquick
