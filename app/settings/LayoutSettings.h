#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The shell layout and the switches that are saved with it: start-up, diagnostics, recovery and statistics.
SettingsTable layoutSettings(Features &features);

} // namespace kest::qtquick
