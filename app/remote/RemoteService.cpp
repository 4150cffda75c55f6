#include "remote/RemoteService.h"

#include "recovery/EventRecovery.h"
#include "remote/NetworkRequestLog.h"
#include "remote/RemoteRequests.h"

#include <QPointer>

namespace kest::qtquick {

namespace {

QHostAddress wantedAddress()
{
    return remoteQueueLoopbackOnly() ? QHostAddress::LocalHost : QHostAddress::Any;
}

QString listeningText(const QString &form, int port)
{
    return form.arg(remoteQueueLoopbackOnly() ? u" on loopback"_s : QString(), QString::number(port));
}

/// A listener on every address reports an IPv4 phone as ::ffff:a.b.c.d.
QString peerText(const QTcpSocket &socket)
{
    const QHostAddress address = socket.peerAddress();
    bool isIPv4 = false;
    const quint32 ipv4 = address.toIPv4Address(&isIPv4);
    const QString text = (isIPv4 ? QHostAddress(ipv4) : address).toString();
    return text.isEmpty() ? u"local"_s : text;
}

} // namespace

bool remoteQueueLoopbackOnly()
{
    return qEnvironmentVariableIsSet("KEST_REMOTE_LOOPBACK") || !qEnvironmentVariableIsSet("KEST_REMOTE_LAN");
}

// --- Listening -------------------------------------------------------------------------------------------------------

void RemoteService::start()
{
    m_listener.setMaxPendingConnections(kest_remote_connection_limit());
    QObject::connect(&m_listener, &QTcpServer::newConnection, &m_listener, [this] { handleRemoteConnection(); });
    if (!settings.remoteQueueEnabled)
        return;
    listenRemoteQueueServer();
    say(m_remoteQueueStatus);
    if (!settings.remoteQueueEnabled)
        saveSoon();
}

void RemoteService::shutdown()
{
    m_listener.close();
    m_connections.closeAll();
}

void RemoteService::setRemoteQueueEnabled(bool value)
{
    if (value != remoteQueueEnabled())
        value ? startRemoteQueue() : stopRemoteQueue();
}

void RemoteService::setRemoteQueuePort(int value)
{
    const int port = kest_settings_clamp_remote_queue_port(value);
    if (port == settings.remoteQueuePort)
        return;
    m_heldPort.reset();
    settings.remoteQueuePort = port;
    m_remoteQueueStatus = u"Remote queue port set to %1"_s.arg(port);
    if (remoteQueueEnabled())
        listenRemoteQueueServer();
    saveAndTell();
}

void RemoteService::startRemoteQueue()
{
    if (m_features.shuttingDown)
        return;
    listenRemoteQueueServer();
    m_listenFailed ? tell(m_remoteQueueStatus) : saveAndTell();
}

void RemoteService::stopRemoteQueue()
{
    m_heldOpen = false;
    closeRemoteQueueServer();
    m_connections.closeAll();
    saveAndTell();
}

void RemoteService::holdPort(int value)
{
    setRemoteQueuePort(value);
    m_heldPort = settings.remoteQueuePort;
}

void RemoteService::holdOpen()
{
    startRemoteQueue();
    m_heldOpen = true;
}

void RemoteService::configureRemoteQueueServer()
{
    settings.remoteQueuePort = m_heldPort.value_or(settings.remoteQueuePort);
    settings.remoteQueueEnabled |= m_heldOpen;
    const int port = settings.remoteQueuePort;
    if (!settings.remoteQueueEnabled)
        closeRemoteQueueServer();
    else if (isListening() && m_listener.serverPort() == port && m_listener.serverAddress() == wantedAddress())
        m_remoteQueueStatus = u"Remote queue server configured for port %1"_s.arg(port);
    else if (listen())
        m_remoteQueueStatus = listeningText(u"Remote queue listening%1 on port %2"_s, port);
    else
        m_remoteQueueStatus = u"Remote queue failed: %1"_s.arg(m_listener.errorString());
}

/// A second copy of the program finds the port taken by the first. If it stored that, the first would reload the
/// settings and shut the phones out.
bool RemoteService::listen()
{
    m_listener.close();
    const bool listening = m_listener.listen(wantedAddress(), quint16(settings.remoteQueuePort));
    m_listenFailed = !listening && !m_features.recovery->ownsEvent();
    if (!m_listenFailed)
        settings.remoteQueueEnabled = listening;
    return listening;
}

void RemoteService::listenRemoteQueueServer()
{
    const int port = settings.remoteQueuePort;
    if (listen()) {
        m_remoteQueueStatus = listeningText(u"Remote queue server listening%1 on port %2"_s, port);
        m_features.remoteRequests->prependRemoteRequestLog(u"Server started on port %1"_s.arg(port));
    } else {
        m_remoteQueueStatus = u"Remote queue server failed: %1"_s.arg(m_listener.errorString());
        m_features.remoteRequests->prependRemoteRequestLog(u"Server start failed on port %1"_s.arg(port));
    }
}

void RemoteService::closeRemoteQueueServer()
{
    m_listener.close();
    settings.remoteQueueEnabled = m_listenFailed = false;
    m_remoteQueueStatus = u"Remote queue server stopped"_s;
}

void RemoteService::saveAndTell()
{
    saveSoon();
    tell(m_remoteQueueStatus);
}

// --- Connections -----------------------------------------------------------------------------------------------------

void RemoteService::handleRemoteConnection()
{
    while (QTcpSocket *socket = m_listener.nextPendingConnection()) {
        makeRoomForConnection();
        m_connections.admit(socket, std::bind_front(&RemoteService::readRemoteRequestBytes, this));
    }
}

/// A browser keeps a spare connection for each page, and somebody who opens many must not shut the others out.
void RemoteService::makeRoomForConnection()
{
    while (m_connections.isFull()) {
        QTcpSocket *quietest = m_connections.quietest();
        if (quietest->waitForReadyRead(0)) // many can arrive at one moment, and its request lay there unread
            continue;
        m_connections.release(quietest);
        refuse(quietest,
               {503, "application/json", R"({"status":"busy","message":"Too many active remote connections"})"});
    }
}

void RemoteService::readRemoteRequestBytes(QTcpSocket *socket, RemoteRequestFrame &frame)
{
    const RemoteRequestFrame::Result result = frame.frameRemoteRequest(socket->readAll());
    if (std::holds_alternative<RemoteRequestFrame::Incomplete>(result))
        return;
    m_connections.release(socket);
    if (const auto *refusal = std::get_if<RemoteHttpReply>(&result))
        return refuse(socket, *refusal);
    const auto later = [this, socket = QPointer(socket)](const RemoteHttpReply &reply) {
        if (!socket)
            return;
        m_connections.restartLimit(socket);
        sendRemoteReply(socket, reply);
    };
    const RemoteHttpReply reply = processRemoteRequest(std::get<QByteArray>(result), peerText(*socket), later);
    if (reply.status == 0)
        m_connections.stopLimit(socket);
    else
        sendRemoteReply(socket, reply);
}

void RemoteService::refuse(QTcpSocket *socket, const RemoteHttpReply &reply)
{
    m_features.requestLog->appendNetworkRequestRow({.peer = peerText(*socket)}, reply);
    sendRemoteReply(socket, reply);
}

/// Whoever never reads the answer holds a descriptor for half a minute, and a desktop session allows a program 1,024.
void RemoteService::sendRemoteReply(QTcpSocket *socket, const RemoteHttpReply &reply)
{
    constexpr qsizetype mostAnswers = 512;
    if (m_answers.size() >= mostAnswers)
        m_answers.takeFirst()->abort();
    m_answers.append(socket);
    QObject::connect(socket, &QObject::destroyed, &m_listener, [this, socket] { m_answers.removeOne(socket); });
    socket->write(buildRemoteHttpResponse(reply));
    socket->disconnectFromHost();
}

} // namespace kest::qtquick
