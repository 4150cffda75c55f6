#include "sound/AudioRoutes.h"

namespace kest::qtquick {

} // namespace kest::qtquick
