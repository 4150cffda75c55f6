#include "rotation/WaitTimes.h"

namespace kest::qtquick {

QString WaitTimes::queueEntryDurationText(const QString &)
{
    return {};
}

} // namespace kest::qtquick
