#include "remote/NetworkRequestLog.h"

namespace kest::qtquick {

void NetworkRequestLog::flushNetworkRequestLog() {}

} // namespace kest::qtquick
