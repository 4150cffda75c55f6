#include "sound/AudioOutputs.h"

#include "diagnostics/Diagnostics.h"
#include "platform/AudioOutputWatch.h"
#include "sound/AudioOutputRows.h"
#include "sound/AudioRoutes.h"

namespace kest::qtquick {

void AudioOutputs::start()
{
    auto *watch = new AudioOutputWatch(&m_notify);
    QObject::connect(watch, &AudioOutputWatch::changed, &m_notify, [this] { refreshAudioOutputDevices(); });
    refreshAudioOutputDevices();
}

void AudioOutputs::setAudioOutputDeviceId(const QString &value)
{
    const AudioOutputSelection selection = audioOutputSelection(settings.audioOutputDeviceId, value, {});
    if (!selection.changed)
        return;
    settings.audioOutputDeviceId = selection.deviceId;
    refreshAudioOutputDevices();
    saveSoon();
    tell(audioOutputSelection(selection.deviceId, selection.deviceId, m_audioOutputDeviceName).statusText);
}

void AudioOutputs::listAudioOutputDevices()
{
    const AudioOutputRows rows = audioOutputDeviceRows(settings.audioOutputDeviceId);
    settings.audioOutputDeviceId = rows.deviceId;
    m_audioOutputOptions = rows.options;
    m_audioOutputDeviceName = rows.deviceName;
}

void AudioOutputs::refreshAudioOutputDevices()
{
    listAudioOutputDevices();
    m_hasOutput = !AudioOutputWatch::outputs().isEmpty();
    for (KestQtQuickAudioProcessor *processor : m_features.sound->all())
        processor->setOutputDeviceId(settings.audioOutputDeviceId);
    m_features.diagnostics->refreshHardwareInventory();
    Q_EMIT m_notify.changed();
    Q_EMIT m_notify.diagnosticsChanged();
}

} // namespace kest::qtquick
