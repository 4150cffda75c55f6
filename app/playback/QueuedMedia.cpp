#include "playback/QueuedMedia.h"

namespace kest::qtquick {
void QueuedMedia::refreshQueueDurations() {}

} // namespace kest::qtquick
