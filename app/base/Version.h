#pragma once
#include <QString>

namespace kest::qtquick {

QString appVersion();
QString appReleaseDate();

} // namespace kest::qtquick
