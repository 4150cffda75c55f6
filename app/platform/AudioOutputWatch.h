#pragma once
#include <QAudioDevice>
#include <QMediaDevices>
#include <QObject>

namespace kest::qtquick {

/// The sound outputs that are really there, on any thread. Qt's own list keeps a PulseAudio output that was unplugged,
/// tells nobody, and opening such an output never returns.
class AudioOutputWatch : public QObject
{
    Q_OBJECT
public:
    explicit AudioOutputWatch(QObject *parent);

    /// The devices to choose from, in the system's order.
    static QList<QAudioDevice> outputs();
    /// Null only when there is no output at all.
    static QAudioDevice defaultOutput();
    /// The sound server came up after the program. Qt never finds such a one.
    static bool outputsNeedRestart();
    /// To be called before an output is opened: the two lists above then hold what is there at this moment. False when
    /// the sound system does not answer, and then nothing may be opened.
    static bool catchUp();

Q_SIGNALS:
    /// An output came or went, or another one is the default now.
    void changed();
    /// Nothing that was open is heard any more: the last output went, or the sound server. Qt's own players have to
    /// stop within this call.
    void silenced();

private:
    QMediaDevices m_devices;
};

} // namespace kest::qtquick
