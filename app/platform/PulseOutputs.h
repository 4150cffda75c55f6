#pragma once
#include <QByteArray>
#include <QMap>
#include <QObject>

#include <atomic>
#include <memory>
#include <mutex>

namespace kest::qtquick {

/// Listens to a PulseAudio or PipeWire server for outputs that go away. Without such a server nothing is ever gone.
class PulseOutputs : public QObject
{
    Q_OBJECT
public:
    static PulseOutputs &instance();
    ~PulseOutputs() override;

    /// Whether an output of that name was there and is no more. While the server is away, all are gone.
    bool isGone(const QByteArray &name) const;
    bool serverHasOutputs() const;

    /// Returns when everything that happened up to now has been heard of, or after a second.
    void catchUp();

Q_SIGNALS:
    void removed();
    /// The server went away or came back.
    void serverChanged();

private:
    PulseOutputs();
    void connectToServer();

    friend struct PulseCallbacks;
    void appeared(quint32 index, const QByteArray &name);
    void disappeared(quint32 index);
    void serverCame();
    void serverWent();

    struct Connection;
    std::unique_ptr<Connection> m_connection;
    std::atomic_bool m_hadServer = false;
    std::atomic_int m_failures = 0; ///< Since the server last answered.
    mutable std::mutex m_mutex;
    QMap<quint32, QByteArray> m_present;
    QList<QByteArray> m_gone;
};

} // namespace kest::qtquick
