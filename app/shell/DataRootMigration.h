#pragma once
#include <QString>

namespace kest::qtquick {

/// Copies a data folder of the earlier maker to its new place, whole and checked, or not at all. A new folder that
/// holds anything already stays as it is. The earlier folder is never changed. False with a sentence in error when it
/// failed.
bool migrateLegacyDataRoot(const QString &legacyRoot, const QString &newRoot, QString *error = nullptr);

} // namespace kest::qtquick
