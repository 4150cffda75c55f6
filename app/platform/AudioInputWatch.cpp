#include "platform/AudioInputWatch.h"

#include "platform/PulseOutputs.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace kest::qtquick {

AudioInputWatch::AudioInputWatch(QObject *parent) : QObject(parent), m_devices(this)
{
    connect(&m_devices, &QMediaDevices::audioInputsChanged, this, &AudioInputWatch::changed);
    connect(&PulseOutputs::instance(), &PulseOutputs::inputsChanged, this, &AudioInputWatch::changed);
    connect(&PulseOutputs::instance(), &PulseOutputs::serverChanged, this, &AudioInputWatch::changed);
}

/// An input that was plugged in again stands twice in Qt's list.
QList<QAudioDevice> AudioInputWatch::inputs()
{
    QList<QAudioDevice> present;
    for (const QAudioDevice &input : QMediaDevices::audioInputs()) {
        if (!isGone(input) && std::ranges::count(present, input.id(), &QAudioDevice::id) == 0)
            present.append(input);
    }
    return present;
}

QAudioDevice AudioInputWatch::defaultInput()
{
    const QAudioDevice input = QMediaDevices::defaultAudioInput();
    return isGone(input) ? inputs().value(0) : input;
}

bool AudioInputWatch::isGone(const QAudioDevice &input)
{
    return PulseOutputs::instance().isInputGone(input.id());
}

bool AudioInputWatch::catchUp()
{
    return PulseOutputs::instance().catchUp();
}

QString AudioInputWatch::backendName()
{
#ifdef Q_OS_WIN
    return u"WASAPI/Media Foundation"_s;
#else
    return u"PulseAudio/FFmpeg"_s;
#endif
}

} // namespace kest::qtquick
