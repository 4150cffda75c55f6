#include "rotation/RemovedSingers.h"

namespace kest::qtquick {

int RemovedSingers::restorableSingerQueueCount(const QString &)
{
    return {};
}

void RemovedSingers::addSingerWithRestore(const QString &, bool) {}

void RemovedSingers::deleteSinger(int) {}

void RemovedSingers::clearSingerQueue(int) {}

} // namespace kest::qtquick
