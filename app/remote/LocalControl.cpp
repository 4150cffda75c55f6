#include "remote/LocalControl.h"

#include "base/Clock.h"
#include "base/SessionTrace.h"
#include "base/Tokens.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "recovery/EventRecovery.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QJsonArray>
#include <QJsonDocument>

namespace kest::qtquick {

namespace {

QJsonObject buildRuntimeControlDescriptor(const QLocalServer &server, const QString &name, const QString &token)
{
    QJsonObject descriptor{{u"status"_s, server.isListening() ? u"listening"_s : u"error"_s},
                           {u"serverName"_s, name},
                           {u"fullServerName"_s, server.isListening() ? server.fullServerName() : u""_s},
                           {u"token"_s, token},
                           {u"pid"_s, QCoreApplication::applicationPid()},
                           {u"createdAt"_s, utcStamp()},
                           {u"scope"_s, u"local-user"_s},
                           {u"commands"_s, QJsonArray::fromStringList(localControlCommandNames())},
                           {u"formats"_s, QJsonArray{u"json"_s, u"gcf"_s, u"auto"_s}},
                           {u"framing"_s, u"KEST-DATA byteLength\nbody"_s}};
    if (!server.isListening())
        descriptor[u"message"] = server.errorString();
    return descriptor;
}

/// Flushed, because the reply to a quit is the last thing that the event loop does.
void replyAndClose(QLocalSocket *socket, const QByteArray &bytes)
{
    socket->write(bytes);
    socket->flush();
    socket->disconnectFromServer();
}

} // namespace

QString localControlServerNameFor(const QString &descriptorPath)
{
    const QByteArray digest = QCryptographicHash::hash(descriptorPath.toUtf8(), QCryptographicHash::Sha256);
    return u"kest-runtime-%1"_s.arg(QString::fromLatin1(digest.toHex().first(20)));
}

void LocalControl::start()
{
    QObject::connect(&m_server, &QLocalServer::newConnection, &m_server, [this] { handleLocalControlConnection(); });
    if (m_features.recovery->ownsEvent())
        startLocalControlServer();
}

void LocalControl::shutdown()
{
    m_server.close();
    m_connections.closeAll();
}

void LocalControl::startLocalControlServer()
{
    const QString path = runtimeControlFilePath();
    const QString name = localControlServerNameFor(path);
    m_operatorToken = newUuid();
    QLocalServer::removeServer(name); // what a crashed run left
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    const bool listening = m_server.listen(name);
    replaceWholeFile(path, QJsonDocument(buildRuntimeControlDescriptor(m_server, name, m_operatorToken)).toJson(),
                     FileReaders::OwnerOnly);
    writeSessionTrace(listening ? u"runtime.control.listen"_s : u"runtime.control.listen.error"_s,
                      {{u"server"_s, name}, {u"descriptor"_s, path}});
}

void LocalControl::handleLocalControlConnection()
{
    while (QLocalSocket *socket = m_server.nextPendingConnection()) {
        if (!m_connections.admit(socket, std::bind_front(&LocalControl::readLocalControlRequest, this)))
            replyAndClose(socket, localControlReplyLine(remoteBusyJson(u"Too many local control connections"_s)));
    }
}

void LocalControl::readLocalControlRequest(QLocalSocket *socket, LocalControlFrame &frame)
{
    const LocalControlFrame::Result result = frame.readLocalControlRequest(socket->readAll());
    if (std::holds_alternative<LocalControlFrame::Incomplete>(result))
        return;
    m_connections.release(socket);
    if (const auto *refusal = std::get_if<QString>(&result))
        return replyAndClose(socket, localControlReplyLine(remoteErrorJson(*refusal)));
    replyAndClose(socket, answerLocalControlMessage(std::get<LocalControlMessage>(result),
                                                    std::bind_front(&LocalControl::handleLocalControlCommand, this)));
}

} // namespace kest::qtquick
