#pragma once
#include "base/Literals.h"

#include "kest_core.h"

#include <QHash>
#include <QObject>
#include <QTimer>

#include <algorithm>
#include <functional>

namespace kest::qtquick {

/// The connections of a server whose one request has not arrived whole, each with the `Frame` that gathers it. There
/// are at most 64, and none lives longer than half a minute, unless its answer takes longer.
template <typename Socket, typename Frame>
class WaitingConnections
{
public:
    using Receive = std::function<void(Socket *, Frame &)>;

    /// False when all places are taken. Either way the socket deletes itself once it is closed.
    bool admit(Socket *socket, Receive receive)
    {
        QObject::connect(socket, &Socket::disconnected, socket, &QObject::deleteLater);
        if (isFull())
            return false;
        m_waiting.insert(socket, {{}, ++m_arrivals});
        socket->setReadBufferSize(Frame::maxRequestBytes + 1);
        QObject::connect(socket, &Socket::readyRead, &m_context, [this, socket, receive = std::move(receive)] {
            const auto waiting = m_waiting.find(socket);
            if (waiting == m_waiting.end())
                return;
            waiting->lastHeard = ++m_arrivals;
            receive(socket, waiting->frame);
        });
        QObject::connect(socket, &QObject::destroyed, &m_context, [this, socket] { release(socket); });
        auto *limit = new QTimer(socket);
        limit->setSingleShot(true);
        QObject::connect(limit, &QTimer::timeout, socket, &Socket::abort);
        limit->start(std::chrono::seconds(kest_remote_timeout_seconds()));
        return true;
    }
    /// Its answer takes long. The limit begins anew when the answer is sent.
    static void stopLimit(Socket *socket) { limitOf(socket)->stop(); }
    static void restartLimit(Socket *socket) { limitOf(socket)->start(); }
    /// Its request is whole or refused; what else it sends is not read. Its frame is gone afterwards.
    void release(Socket *socket) { m_waiting.remove(socket); }
    bool isFull() const { return m_waiting.size() >= kest_remote_connection_limit(); }
    /// The one that has said nothing for longest. There must be one.
    Socket *quietest() const
    {
        const auto longerAgo = [](const Waiting &a, const Waiting &b) { return a.lastHeard < b.lastHeard; };
        return std::min_element(m_waiting.begin(), m_waiting.end(), longerAgo).key();
    }
    /// Without a reply.
    void closeAll()
    {
        for (Socket *socket : std::exchange(m_waiting, {}).keys())
            socket->close();
    }
    int count() const { return int(m_waiting.size()); }

private:
    static QTimer *limitOf(Socket *socket)
    {
        return socket->template findChild<QTimer *>(QString(), Qt::FindDirectChildrenOnly);
    }

    struct Waiting
    {
        Frame frame;
        quint64 lastHeard = 0; ///< A place in the order of arrivals.
    };

    QHash<Socket *, Waiting> m_waiting;
    quint64 m_arrivals = 0;
    QObject m_context; ///< Goes before the table, so that a socket that dies later finds no handler.
};

} // namespace kest::qtquick
