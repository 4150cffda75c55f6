#pragma once
#include <QDateTime>
#include <QString>

namespace kest::qtquick {

/// The time of day as this system writes it, without seconds.
QString shownTime(const QTime &time);
QString shownDateAndTime(const QDateTime &time);

} // namespace kest::qtquick
