#include "sound/Effects.h"

namespace kest::qtquick {

void Effects::setEchoMix(double value)
{
    change(settings.echoMix, value, &OperatorSignals::effectsChanged);
}

void Effects::setEchoDelayMilliseconds(double value)
{
    change(settings.echoDelayMilliseconds, value, &OperatorSignals::effectsChanged);
}

void Effects::setEchoFeedback(double value)
{
    change(settings.echoFeedback, value, &OperatorSignals::effectsChanged);
}

void Effects::setReverbMix(double value)
{
    change(settings.reverbMix, value, &OperatorSignals::effectsChanged);
}

void Effects::setReverbRoomSize(double value)
{
    change(settings.reverbRoomSize, value, &OperatorSignals::effectsChanged);
}

void Effects::setChorusMix(double value)
{
    change(settings.chorusMix, value, &OperatorSignals::effectsChanged);
}

void Effects::setChorusRateHz(double value)
{
    change(settings.chorusRateHz, value, &OperatorSignals::effectsChanged);
}

void Effects::setChorusDepthMilliseconds(double value)
{
    change(settings.chorusDepthMilliseconds, value, &OperatorSignals::effectsChanged);
}

void Effects::tapEffectsTempo() {}

void Effects::startEffectsTapOverride() {}

void Effects::resetEffectsTapTempo() {}

void Effects::armEffectPattern(const QString &) {}

void Effects::finishArmedEffectPattern() {}

void Effects::tapArmedEffectPattern() {}

void Effects::clearEffectPattern() {}

void Effects::resetEffects() {}

} // namespace kest::qtquick
