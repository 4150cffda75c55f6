#include "shell/Version.h"

namespace kest::qtquick {

QString appVersion() { return QStringLiteral(KEST_VERSION); }

} // namespace kest::qtquick
