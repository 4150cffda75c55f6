#include "base/Clock.h"

#include <QDateTime>

namespace kest::qtquick {

QString utcStamp()
{
    return QDateTime::currentDateTimeUtc().toString(Qt::ISODateWithMs);
}

} // namespace kest::qtquick
