#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The output devices and the chosen one. A choice stays when its device is unplugged.
class AudioOutputs : public Feature
{
public:
    using Feature::Feature;

    QVariantList audioOutputOptions() const { return m_audioOutputOptions; }
    QString audioOutputDeviceId() const { return settings.audioOutputDeviceId; }
    void setAudioOutputDeviceId(const QString &value);
    QString audioOutputDeviceName() const { return m_audioOutputDeviceName; }

    bool hasOutput() const { return m_hasOutput; }

    /// Renews the rows only: neither the sound nor the window hears of it.
    void listAudioOutputDevices();
    /// Looks at the devices anew and takes all sound to the chosen one.
    void refreshAudioOutputDevices();

    void start() override;

    /// What stays between nights.
    struct Settings
    {
        QString audioOutputDeviceId;
    } settings;

private:
    bool m_hasOutput = false;
    QVariantList m_audioOutputOptions;
    QString m_audioOutputDeviceName = u"System Default"_s;
};

} // namespace kest::qtquick
