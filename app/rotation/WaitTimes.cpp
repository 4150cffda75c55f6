#include "rotation/WaitTimes.h"

namespace kest::qtquick {

QString WaitTimes::queueEntryDurationText(const QString &)
{
    return {};
}

void WaitTimes::rotationProjectionTick() {}

} // namespace kest::qtquick
