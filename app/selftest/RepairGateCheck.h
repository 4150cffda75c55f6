#pragma once

class QQuickWindow;

namespace kest::qtquick {

/// In an isolated run with KEST_UPDATE_REPAIR_SMOKE_PATH: saves a picture of the repair window there, reports on
/// standard output and ends the event loop.
void startRepairGateCheck(QQuickWindow &window);

} // namespace kest::qtquick
