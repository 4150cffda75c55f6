#include "playback/QueuedMedia.h"

namespace kest::qtquick {} // namespace kest::qtquick
