#pragma once
#include <QString>

namespace kest::qtquick {

/// Takes a file or folder from an earlier version out of other users' sight. What a link leads to may be shared on
/// purpose, and stays so.
void closeToOthers(const QString &path);

} // namespace kest::qtquick
