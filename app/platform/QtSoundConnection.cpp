#include "platform/QtSoundConnection.h"

#include <QEvent>
#include <QHash>
#include <QTimer>

#include <algorithm>
#include <atomic>
#include <mutex>

using namespace std::chrono_literals;

namespace kest::qtquick {

namespace {

using Clock = std::chrono::steady_clock;

/// Counted from the loss, Qt makes its own attempt between these two.
constexpr auto beforeOwnAttempt = 2500ms;
constexpr auto afterOwnAttempt = 3300ms;

struct Server
{
    bool isAway = false;
    Clock::time_point refusedAt, cameAt;
};

class Reconnection;

struct Shared
{
    std::mutex mutex;
    Server server;
    QHash<QObject *, Reconnection *> connections;
    std::function<void()> reconnected;
};

/// Never destroyed: Qt's connections last until the program's very end.
Shared &shared()
{
    static auto *state = new Shared;
    return *state;
}

/// Brings one connection back, in that connection's thread.
class Reconnection : public QObject
{
public:
    explicit Reconnection(QObject *connection) : QObject(connection), m_connection(connection)
    {
        m_ownAttempt.setSingleShot(true);
        m_ownAttempt.setTimerType(Qt::PreciseTimer);
        m_ownAttempt.callOnTimeout(this, [this] {
            m_attemptOverAt = Clock::now();
            followServer();
        });
    }
    ~Reconnection() override
    {
        const std::lock_guard lock(shared().mutex);
        shared().connections.remove(m_connection);
    }

    bool isDown() const { return m_isDown; }

    void lost()
    {
        m_isDown = true;
        m_changedAt = Clock::now();
        m_ownAttempt.start(afterOwnAttempt);
    }

    /// Connecting one that is connected would strand its streams. So when Qt's own attempt may or may not have met the
    /// server, the connection is told of the loss again, which is slow but always safe.
    void followServer()
    {
        std::unique_lock lock(shared().mutex);
        const Server server = shared().server;
        lock.unlock();
        if (server.isAway || m_ownAttempt.isActive() || (!m_isDown && server.refusedAt < m_changedAt))
            return;
        const bool metServer = server.cameAt < m_changedAt + beforeOwnAttempt;
        const bool missedServer = server.refusedAt > m_attemptOverAt;
        if (m_isDown && (metServer || (missedServer && QMetaObject::invokeMethod(m_connection, "prepare"))))
            return connected();
        m_isDown = true;
        if (!QMetaObject::invokeMethod(m_connection, "onContextFailed"))
            return connected();
        lost();
    }

private:
    void connected()
    {
        m_isDown = false;
        m_changedAt = Clock::now();
        const std::lock_guard lock(shared().mutex);
        if (shared().reconnected)
            shared().reconnected();
    }

    QObject *const m_connection;
    QTimer m_ownAttempt{this};
    std::atomic_bool m_isDown = false;
    Clock::time_point m_changedAt, m_attemptOverAt;
};

/// An event filter would not do: a connection lives in the thread that first made a sound.
bool noteLoss(void **delivery)
{
    auto *receiver = static_cast<QObject *>(delivery[0]);
    const auto *event = static_cast<const QEvent *>(delivery[1]);
    if (event->type() == QEvent::MetaCall && qstrcmp(receiver->metaObject()->className(), "QPulseAudioEngine") == 0) {
        const std::lock_guard lock(shared().mutex);
        Reconnection *&reconnection = shared().connections[receiver];
        if (!reconnection)
            reconnection = new Reconnection(receiver);
        reconnection->lost();
    }
    return false;
}

} // namespace

void watchQtSoundConnections(const std::function<void()> &reconnected)
{
    const std::lock_guard lock(shared().mutex);
    shared().reconnected = reconnected;
    if (reconnected)
        QInternal::registerCallback(QInternal::EventNotifyCallback, noteLoss);
}

bool isQtReconnectingToSoundServer()
{
    const std::lock_guard lock(shared().mutex);
    return std::ranges::any_of(std::as_const(shared().connections), &Reconnection::isDown);
}

void tellQtSoundConnections(SoundServerNews news)
{
    const std::lock_guard lock(shared().mutex);
    Server &server = shared().server;
    server.isAway = news != SoundServerNews::Came;
    if (news == SoundServerNews::StillAway)
        server.refusedAt = Clock::now();
    if (server.isAway)
        return;
    server.cameAt = Clock::now();
    for (Reconnection *connection : std::as_const(shared().connections))
        QMetaObject::invokeMethod(connection, &Reconnection::followServer, Qt::QueuedConnection);
}

} // namespace kest::qtquick
