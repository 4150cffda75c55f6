#pragma once
#include <QByteArray>

namespace kest::qtquick {

/// The page for the singers' phones (resources/remote/), with its style and its scripts inside.
QByteArray remoteSingerPage();

} // namespace kest::qtquick
