#include "base/ShownTime.h"

#include "base/Literals.h"

#include <QLocale>
#include <QRegularExpression>

namespace kest::qtquick {

QString shownTime(const QTime &time)
{
    static const QRegularExpression seconds(u"[:.]ss?"_s);
    const QLocale system;
    return system.toString(time, system.timeFormat(QLocale::ShortFormat).remove(seconds));
}

QString shownDateAndTime(const QDateTime &time)
{
    const QLocale system;
    return system.toString(time.date(), QLocale::ShortFormat) + u' ' + shownTime(time.time());
}

} // namespace kest::qtquick
