#include "rotation/QueueActivation.h"

namespace kest::qtquick {

void QueueActivation::activateQueueEntry(int) {}

void QueueActivation::confirmQueueActivation() {}

void QueueActivation::cancelQueueActivation() {}

} // namespace kest::qtquick
