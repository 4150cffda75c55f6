#include "base/Clock.h"

#include <QDateTime>

namespace kest::qtquick {

QString utcStamp()
{
    return QDateTime::currentDateTimeUtc().toString(Qt::ISODateWithMs);
}

qint64 steadyMilliseconds()
{
    static const qint64 begin = QDateTime::currentMSecsSinceEpoch();
    static const Stopwatch passed;
    return begin + qint64(passed.elapsedMilliseconds());
}

} // namespace kest::qtquick
