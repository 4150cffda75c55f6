#include "rotation/NextPerformance.h"

namespace kest::qtquick {

void NextPerformance::previousPerformance() {}

} // namespace kest::qtquick
