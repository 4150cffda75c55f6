#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The keys of the actions, and the action keys that stand for function keys.
SettingsTable hotkeySettings(Features &features);

} // namespace kest::qtquick
