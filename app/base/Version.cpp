#include "base/Version.h"

#include "base/Literals.h"

namespace kest::qtquick {

QString appVersion()
{
    return QString::fromUtf8(KEST_VERSION);
}

QString appReleaseDate()
{
    return u"2026-10-07"_s;
}

} // namespace kest::qtquick
