#pragma once
#include <QString>

namespace kest::qtquick {

/// "03:05"; an hour and five minutes are "65:00". A dash when the length is unknown.
QString paddedMinutes(qint64 milliseconds);
/// "3:05", "1:02:05"; "--:--" when the length is unknown.
QString shortDuration(qint64 milliseconds);
/// "01:02:05".
QString longDuration(double seconds);

} // namespace kest::qtquick
