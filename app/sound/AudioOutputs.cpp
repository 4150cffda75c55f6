#include "sound/AudioOutputs.h"

namespace kest::qtquick {

void AudioOutputs::setAudioOutputDeviceId(const QString &value) { change(settings.audioOutputDeviceId, value, &OperatorSignals::changed); }

void AudioOutputs::refreshAudioOutputDevices() {}

} // namespace kest::qtquick
