#pragma once
#include "diagnostics/DiagnosticsRows.h"

namespace kest::qtquick {

struct Features;

/// Copies what the features hold already. It runs after every edit of the event, so it touches no file or device.
DiagnosticsSnapshot takeDiagnosticsSnapshot(const Features &features);

} // namespace kest::qtquick
