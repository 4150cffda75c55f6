#include "playback/MediaPreloads.h"

namespace kest::qtquick {
void MediaPreloads::refreshQueuedMediaPreloads() {}

} // namespace kest::qtquick
