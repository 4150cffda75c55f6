#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The theme, its colours and the chrome.
SettingsTable appearanceSettings(Features &features);

} // namespace kest::qtquick
