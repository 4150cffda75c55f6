#include "rotation/DuplicateGuard.h"

namespace kest::qtquick {

void DuplicateGuard::confirmDuplicateQueueAction() {}

void DuplicateGuard::cancelDuplicateQueueAction() {}

} // namespace kest::qtquick
