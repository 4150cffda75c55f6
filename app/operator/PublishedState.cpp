#include "operator/PublishedState.h"

namespace kest::qtquick {} // namespace kest::qtquick
