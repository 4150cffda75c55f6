#include "sound/AudioRoutes.h"

namespace kest::qtquick {

void AudioRoutes::activateEqualizerContext() {}

} // namespace kest::qtquick
