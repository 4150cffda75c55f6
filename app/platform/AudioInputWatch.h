#pragma once
#include <QAudioDevice>
#include <QMediaDevices>
#include <QObject>

namespace kest::qtquick {

/// The microphones and line inputs that are really there. Qt's own list keeps a PulseAudio input that was unplugged,
/// and opening it never returns; a stream that was open is silently moved to another input.
class AudioInputWatch : public QObject
{
    Q_OBJECT
public:
    explicit AudioInputWatch(QObject *parent);

    /// In the system's order.
    static QList<QAudioDevice> inputs();
    /// Null only when there is no input at all.
    static QAudioDevice defaultInput();
    static bool isGone(const QAudioDevice &input);
    /// To be called before an input is opened: the answers above then hold for this moment. False when the sound system
    /// does not answer, and then nothing may be opened.
    static bool catchUp();
    /// What captures and encodes sound on this system.
    static QString backendName();

Q_SIGNALS:
    /// An input came or went, or another one is the default now.
    void changed();

private:
    QMediaDevices m_devices;
};

} // namespace kest::qtquick
