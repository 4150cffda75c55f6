#pragma once
#include <QString>

namespace kest::qtquick {

/// The version of this program, as shown to the operator and written into documents.
QString appVersion();

} // namespace kest::qtquick
