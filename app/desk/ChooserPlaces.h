#pragma once
#include <QVariantList>

namespace kest::qtquick {

/// Where a DJ keeps things: the music folder, home, and the drives that are plugged in. Rows of "name", "path" and
/// "home"; the first is where a chooser starts.
QVariantList placesOfThisMachine();

} // namespace kest::qtquick
