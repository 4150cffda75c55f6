#include "settings/Settings.h"

namespace kest::qtquick {

void Settings::load() {}

void Settings::saveSoon() {}

void Settings::saveSettings() {}

void Settings::flushControlSettings() {}

} // namespace kest::qtquick
