#pragma once
#include "base/Literals.h"

#include <QHash>
#include <QObject>
#include <QTimer>

#include <functional>

namespace kest::qtquick {

/// The connections of a server whose one request has not arrived whole, each with the `Frame` that gathers it. There
/// are at most 64, and none lives longer than half a minute, whatever it does.
template <typename Socket, typename Frame>
class WaitingConnections
{
public:
    using Receive = std::function<void(Socket *, Frame &)>;

    /// False when all places are taken. Either way the socket deletes itself once it is closed.
    bool admit(Socket *socket, Receive receive)
    {
        QObject::connect(socket, &Socket::disconnected, socket, &QObject::deleteLater);
        if (m_frames.size() >= maxConnections)
            return false;
        m_frames.insert(socket, {});
        socket->setReadBufferSize(Frame::maxRequestBytes + 1);
        QObject::connect(socket, &Socket::readyRead, &m_context, [this, socket, receive = std::move(receive)] {
            if (const auto frame = m_frames.find(socket); frame != m_frames.end())
                receive(socket, *frame);
        });
        QObject::connect(socket, &QObject::destroyed, &m_context, [this, socket] { release(socket); });
        QTimer::singleShot(connectionTimeout, socket, [socket] { socket->abort(); });
        return true;
    }
    /// Its request is whole or refused; what else it sends is not read. Its frame is gone afterwards.
    void release(Socket *socket) { m_frames.remove(socket); }
    /// Without a reply.
    void closeAll()
    {
        for (Socket *socket : std::exchange(m_frames, {}).keys())
            socket->close();
    }
    int count() const { return int(m_frames.size()); }

private:
    static constexpr qsizetype maxConnections = 64;
    static constexpr auto connectionTimeout = 30s;

    QHash<Socket *, Frame> m_frames;
    QObject m_context; ///< Goes before the table, so that a socket that dies later finds no handler.
};

} // namespace kest::qtquick
