#include "rotation/DurationText.h"

#include "base/Literals.h"

#include <cmath>

namespace kest::qtquick {

namespace {

QString padded(qint64 number)
{
    return u"%1"_s.arg(number, 2, 10, QLatin1Char('0'));
}

} // namespace

QString paddedMinutes(qint64 milliseconds)
{
    if (milliseconds < 1)
        return u"—"_s;
    const qint64 seconds = (milliseconds + 500) / 1000;
    return padded(seconds / 60) + u':' + padded(seconds % 60);
}

QString shortDuration(qint64 milliseconds)
{
    if (milliseconds < 1)
        return u"--:--"_s;
    const qint64 seconds = (milliseconds + 500) / 1000;
    const qint64 minutes = seconds / 60;
    return (minutes < 60 ? QString::number(minutes) : QString::number(minutes / 60) + u':' + padded(minutes % 60)) +
           u':' + padded(seconds % 60);
}

QString longDuration(double seconds)
{
    const qint64 whole = seconds > 0 && std::isfinite(seconds) ? std::llround(seconds) : 0;
    return padded(whole / 3600) + u':' + padded(whole / 60 % 60) + u':' + padded(whole % 60);
}

} // namespace kest::qtquick
