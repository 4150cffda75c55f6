#pragma once
#include "base/Features.h"

#include <QJsonObject>

namespace kest::qtquick {

/// The running event as it is saved.
QJsonObject eventRecoveryDocument(const Features &features);

/// Whether anything would be missing if the running event were gone.
bool hasEventContent(kest_core *core);

} // namespace kest::qtquick
