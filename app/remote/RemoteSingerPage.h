#pragma once
#include <QByteArray>
#include <QJsonObject>

namespace kest::qtquick {

/// The page for the singers' phones (resources/remote/), with its style, its scripts and the venue inside.
QByteArray remoteSingerPage(const QJsonObject &scope);

} // namespace kest::qtquick
