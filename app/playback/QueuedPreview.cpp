#include "playback/QueuedPreview.h"

namespace kest::qtquick {} // namespace kest::qtquick
