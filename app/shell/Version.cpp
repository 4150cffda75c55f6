#include "shell/Version.h"

namespace kest::qtquick {

QString appVersion()
{
    return QStringLiteral(KEST_VERSION);
}

QString appReleaseDate()
{
    return QStringLiteral("2026-10-07");
}

} // namespace kest::qtquick
