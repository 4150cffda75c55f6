#include "platform/QtSoundConnection.h"

#include <QAudioSink>
#include <QEvent>
#include <QHash>
#include <QMediaDevices>
#include <QSemaphore>
#include <QThread>
#include <QTimer>

#include <algorithm>
#include <atomic>
#include <memory>
#include <mutex>
#include <utility>

using namespace std::chrono_literals;

namespace kest::qtquick {

namespace {

using Clock = std::chrono::steady_clock;

/// Counted from the loss, Qt makes its own attempt between these two.
constexpr auto beforeOwnAttempt = 2500ms;
constexpr auto afterOwnAttempt = 3300ms;
/// For a busy machine; a stream closes in a moment.
constexpr auto closingTime = 300ms;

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
    QtSoundWatcher watcher;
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
        m_closing.setSingleShot(true);
        m_closing.callOnTimeout(this, &Reconnection::release);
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

    /// Qt tells its streams of a loss and frees the connection at once, while those of other threads still use it to
    /// close: the program crashed. So they are told first, and Qt hears of the loss when they are done. Before that the
    /// watcher stops what would go on writing to a stream that has ended.
    void lost()
    {
        m_isDown = true;
        const std::lock_guard lock(shared().mutex);
        if (shared().watcher.lost && !std::exchange(m_isWatcherBusy, true))
            shared().watcher.lost(
                [this] { QMetaObject::invokeMethod(this, &Reconnection::endStreams, Qt::QueuedConnection); });
    }

    /// Connecting one that is connected would strand its streams. So when Qt's own attempt may or may not have met the
    /// server, the connection is told of the loss again, which is slow but always safe.
    void followServer()
    {
        std::unique_lock lock(shared().mutex);
        const Server server = shared().server;
        lock.unlock();
        if (server.isAway || m_isWatcherBusy || m_closing.isActive() || m_ownAttempt.isActive() ||
            (!m_isDown && server.refusedAt < m_changedAt))
            return;
        const bool metServer = server.cameAt < m_changedAt + beforeOwnAttempt;
        const bool missedServer = server.refusedAt > m_attemptOverAt;
        if (m_isDown && (metServer || (missedServer && QMetaObject::invokeMethod(m_connection, "prepare"))))
            return connected();
        lost();
    }

private:
    void endStreams()
    {
        m_isWatcherBusy = false;
        m_closing.start(closingTime);
        QMetaObject::invokeMethod(m_connection, "contextFailed");
    }
    void release()
    {
        if (!QMetaObject::invokeMethod(m_connection, "onContextFailed"))
            return connected();
        m_changedAt = Clock::now();
        m_ownAttempt.start(afterOwnAttempt);
    }
    void connected()
    {
        m_isDown = false;
        m_changedAt = Clock::now();
        const std::lock_guard lock(shared().mutex);
        if (shared().watcher.reconnected)
            shared().watcher.reconnected();
    }

    QObject *const m_connection;
    bool m_isWatcherBusy = false;
    QTimer m_closing{this};
    QTimer m_ownAttempt{this};
    std::atomic_bool m_isDown = false;
    Clock::time_point m_changedAt, m_attemptOverAt;
};

/// An event filter would not do: a connection lives in the thread that first made a sound.
bool noteLoss(void **delivery)
{
    auto *receiver = static_cast<QObject *>(delivery[0]);
    const auto *event = static_cast<const QEvent *>(delivery[1]);
    if (event->type() != QEvent::MetaCall || qstrcmp(receiver->metaObject()->className(), "QPulseAudioEngine") != 0)
        return false;
    std::unique_lock lock(shared().mutex);
    Reconnection *&known = shared().connections[receiver];
    if (!known)
        known = new Reconnection(receiver);
    Reconnection *const reconnection = known;
    lock.unlock();
    reconnection->lost();
    return true; // not delivered
}

} // namespace

void watchQtSoundConnections(const QtSoundWatcher &watcher)
{
    const std::lock_guard lock(shared().mutex);
    shared().watcher = watcher;
    if (watcher.lost)
        QInternal::registerCallback(QInternal::EventNotifyCallback, noteLoss);
}

void settleQtSoundConnection(std::chrono::milliseconds longest)
{
    static std::atomic_bool settled = false;
    if (settled)
        return;
    const QAudioDevice output = QMediaDevices::defaultAudioOutput();
    if (output.isNull() || settled.exchange(true))
        return;
    const auto over = std::make_shared<QSemaphore>();
    auto *first = new QAudioSink(output, QAudioFormat()); // without a format it connects and then opens nothing
    auto *home = new QThread;                             // never ends, as the connection does not
    home->setObjectName(u"Qt sound connection");
    first->moveToThread(home);
    home->start();
    QMetaObject::invokeMethod(first, [first, over] {
        first->start();
        first->deleteLater();
        over->release();
    });
    over->tryAcquire(1, longest);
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
