#include "sound/Equalizer.h"

namespace kest::qtquick {

void Equalizer::setEqualizerBandsLocked(bool value)
{
    change(settings.equalizerBandsLocked, value, &OperatorSignals::equalizerChanged);
}

void Equalizer::setEqualizerAppliesToFiller(bool value)
{
    change(m_equalizerAppliesToFiller, value, &OperatorSignals::equalizerChanged);
}

void Equalizer::setEqualizerProfilesPersist(bool value)
{
    change(settings.equalizerProfilesPersist, value, &OperatorSignals::changed);
}

void Equalizer::setEqualizerResetOnProfileChange(bool value)
{
    change(settings.equalizerResetOnProfileChange, value, &OperatorSignals::changed);
}

void Equalizer::setEqualizerBandGain(int, double) {}

void Equalizer::resetEqualizer() {}

void Equalizer::saveCurrentEqualizerAsSingerDefault() {}

void Equalizer::loadSingerDefaultEqualizer() {}

void Equalizer::resetSingerDefaultEqualizer() {}

} // namespace kest::qtquick
