#include "platform/AudioOutputWatch.h"

#include "platform/PulseOutputs.h"

#include <algorithm>

namespace kest::qtquick {

AudioOutputWatch::AudioOutputWatch(QObject *parent) : QObject(parent), m_devices(this)
{
    connect(&m_devices, &QMediaDevices::audioOutputsChanged, this, &AudioOutputWatch::changed);
    connect(&PulseOutputs::instance(), &PulseOutputs::removed, this, [this](bool wasLast) {
        if (wasLast)
            Q_EMIT silenced();
        Q_EMIT changed();
    });
    connect(&PulseOutputs::instance(), &PulseOutputs::streamsEnding, this, &AudioOutputWatch::silenced);
    connect(&PulseOutputs::instance(), &PulseOutputs::serverChanged, this, &AudioOutputWatch::changed);
}

/// After a restart of the server an output may stand twice in Qt's list.
QList<QAudioDevice> AudioOutputWatch::outputs()
{
    QList<QAudioDevice> present;
    for (const QAudioDevice &output : QMediaDevices::audioOutputs()) {
        if (!PulseOutputs::instance().isGone(output.id()) &&
            std::ranges::count(present, output.id(), &QAudioDevice::id) == 0)
            present.append(output);
    }
    return present;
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

bool AudioOutputWatch::catchUp()
{
    return PulseOutputs::instance().catchUp();
}

} // namespace kest::qtquick
