#include "diagnostics/PerformanceProbe.h"

namespace kest::qtquick {

void PerformanceProbe::runPerformanceProbe() {}

} // namespace kest::qtquick
