#include "playback/CurrentSong.h"

namespace kest::qtquick {} // namespace kest::qtquick
