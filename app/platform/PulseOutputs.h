#pragma once
#include <QByteArray>
#include <QMap>
#include <QObject>

#include <atomic>
#include <memory>
#include <mutex>

namespace kest::qtquick {

/// Listens to a PulseAudio or PipeWire server for outputs and inputs that go away. Without such a server nothing is
/// ever gone.
class PulseOutputs : public QObject
{
    Q_OBJECT
public:
    static PulseOutputs &instance();
    ~PulseOutputs() override;

    /// Whether an output of that name was there and is no more. All are gone from the moment the server goes until
    /// they can be opened again, and a server that came back may lack some.
    bool isGone(const QByteArray &name) const;
    bool serverHasOutputs() const;
    bool isInputGone(const QByteArray &name) const;

    /// Returns when everything that happened up to now has been heard of. False when the server does not answer within
    /// a second: whoever opened a stream now might wait for ever.
    bool catchUp();

Q_SIGNALS:
    /// Of an output. With the last one, the server ends all that sounds.
    void removed(bool wasLast);
    /// The server went away or came back, or has an output again.
    void serverChanged();
    /// All streams of a lost server end when everybody in this object's thread has heard this.
    void streamsEnding();
    /// An input went, or came back.
    void inputsChanged();

private:
    PulseOutputs();
    void connectToServer();

    friend struct PulseCallbacks;
    struct Devices
    {
        QMap<quint32, QByteArray> present;
        QList<QByteArray> gone;
    };
    /// True when it had been gone.
    bool appeared(Devices &devices, quint32 index, const QByteArray &name);
    /// True when it had been there.
    bool disappeared(Devices &devices, quint32 index);
    void serverCame();
    void serverWent();
    bool isServerOutOfReach() const;

    struct Connection;
    std::unique_ptr<Connection> m_connection;
    std::atomic_bool m_hadServer = false;
    std::atomic_int m_failures = 0; ///< Since the server last answered.
    mutable std::mutex m_mutex;
    Devices m_outputs;
    Devices m_inputs;
};

} // namespace kest::qtquick
