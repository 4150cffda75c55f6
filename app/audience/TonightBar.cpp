#include "audience/TonightBar.h"

namespace kest::qtquick {} // namespace kest::qtquick
