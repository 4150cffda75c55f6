#pragma once
#include <QString>

namespace kest::qtquick {

/// `QSettings` waits without end for the lock file beside its own, also for one that its last save could not remove.
/// Removes what a living program does not hold. False while a lock stands all the same: a save would never return.
bool freeSettingsLock(const QString &settingsFile);

} // namespace kest::qtquick
