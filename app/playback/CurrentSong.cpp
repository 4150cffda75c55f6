#include "playback/CurrentSong.h"

namespace kest::qtquick {
void CurrentSong::refreshCurrentPlayback() {}

} // namespace kest::qtquick
