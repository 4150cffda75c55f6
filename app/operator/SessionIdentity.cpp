#include "operator/SessionIdentity.h"

namespace kest::qtquick {

void SessionIdentity::confirmSessionReady() {}

bool SessionIdentity::renameSession(const QString &)
{
    return {};
}

void SessionIdentity::showSessionDialog() {}

void SessionIdentity::hideSessionDialog() {}

} // namespace kest::qtquick
