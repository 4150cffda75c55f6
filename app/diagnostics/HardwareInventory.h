#pragma once
#include <QJsonObject>

namespace kest::qtquick {

/// The machine at this moment: "audio", "video" and a section under the platform's key
/// (docs/formats/diagnostic-reports.md). Needs the GUI application; never fails.
QJsonObject buildHardwareInventory();

} // namespace kest::qtquick
