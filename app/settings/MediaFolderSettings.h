#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The folders the songs come from.
SettingsTable mediaFolderSettings(Features &features);

} // namespace kest::qtquick
