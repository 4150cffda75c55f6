#include "playback/MediaPreloads.h"

namespace kest::qtquick {} // namespace kest::qtquick
