#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// Sizes of controls, how windows open and what buttons show.
SettingsTable interfaceSettings(Features &features);

} // namespace kest::qtquick
