#pragma once
#include <QJsonObject>

namespace kest::qtquick {

/// The machine at this moment: sections "audio" and "video" with their counts and device names. Needs the GUI
/// application; never fails.
QJsonObject buildHardwareInventory();

} // namespace kest::qtquick
