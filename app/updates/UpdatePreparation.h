#pragma once
#include <QString>

namespace kest::qtquick {

struct Features;

/// What must be on disk before an update may restart the program. Both wait for the disk, and refuse unless the show
/// is quiet.

/// Saves the settings and the event.
[[nodiscard]] bool prepareForUpdateRestart(Features &features, QString *error = nullptr);
/// Does that, and keeps a verified private copy of both and of the profiles' passwords.
[[nodiscard]] bool prepareUpdateDataSnapshot(Features &features, QString &snapshotPath, QString *error = nullptr);

} // namespace kest::qtquick
