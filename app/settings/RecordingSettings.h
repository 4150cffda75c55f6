#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// Where takes go and what they hold.
SettingsTable recordingSettings(Features &features);

} // namespace kest::qtquick
