#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// What the second screen shows, and in which colours.
SettingsTable audienceSettings(Features &features);

} // namespace kest::qtquick
