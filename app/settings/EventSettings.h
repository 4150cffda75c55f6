#pragma once
#include "settings/SettingsTable.h"

namespace kest::qtquick {

struct Features;

/// The service for the singers' phones, and who of the running event is away.
SettingsTable eventSettings(Features &features);

} // namespace kest::qtquick
