#pragma once
#include <QString>

namespace kest::qtquick {

/// Control characters and line separators become blanks.
QString oneLine(QString text);

} // namespace kest::qtquick
