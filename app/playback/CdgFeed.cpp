#include "playback/CdgFeed.h"

namespace kest::qtquick {} // namespace kest::qtquick
