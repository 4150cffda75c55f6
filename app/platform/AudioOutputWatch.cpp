#include "platform/AudioOutputWatch.h"

#include "platform/PulseOutputs.h"

namespace kest::qtquick {

AudioOutputWatch::AudioOutputWatch(QObject *parent) : QObject(parent), m_devices(this)
{
    connect(&m_devices, &QMediaDevices::audioOutputsChanged, this, &AudioOutputWatch::changed);
    connect(&PulseOutputs::instance(), &PulseOutputs::removed, this, &AudioOutputWatch::changed);
    connect(&PulseOutputs::instance(), &PulseOutputs::serverChanged, this, &AudioOutputWatch::changed);
}

QList<QAudioDevice> AudioOutputWatch::outputs()
{
    QList<QAudioDevice> devices = QMediaDevices::audioOutputs();
    devices.removeIf([](const QAudioDevice &device) { return PulseOutputs::instance().isGone(device.id()); });
    return devices;
}

QAudioDevice AudioOutputWatch::defaultOutput()
{
    const QAudioDevice device = QMediaDevices::defaultAudioOutput();
    // For a moment after the default went, nobody has named the next one.
    return PulseOutputs::instance().isGone(device.id()) ? outputs().value(0) : device;
}

bool AudioOutputWatch::outputsNeedRestart()
{
    return QMediaDevices::audioOutputs().isEmpty() && PulseOutputs::instance().serverHasOutputs();
}

void AudioOutputWatch::catchUp()
{
    PulseOutputs::instance().catchUp();
}

} // namespace kest::qtquick
