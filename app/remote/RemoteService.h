#pragma once
#include "base/Feature.h"
#include "remote/PinGuard.h"
#include "remote/RemoteOperations.h"
#include "remote/RemoteRateLimit.h"
#include "remote/RemoteRoutes.h"
#include "remote/WaitingConnections.h"

#include <QTcpServer>
#include <QTcpSocket>

namespace kest::qtquick {

struct NetworkRequestRecord;

/// True unless KEST_REMOTE_LAN is set and KEST_REMOTE_LOOPBACK is not.
bool remoteQueueLoopbackOnly();

/// The HTTP service for the singers' phones and for tools. A connection carries one request and its reply.
class RemoteService : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    /// Whether it listens, not merely whether it should.
    bool remoteQueueEnabled() const { return settings.remoteQueueEnabled && !m_listenFailed; }
    void setRemoteQueueEnabled(bool value);
    /// Whether it listens where phones are, and not only on this computer.
    bool remoteQueueReachesPhones() const
    {
        return isListening() && m_listener.serverAddress() != QHostAddress(QHostAddress::LocalHost);
    }
    int remoteQueuePort() const { return settings.remoteQueuePort; }
    void setRemoteQueuePort(int value);
    QString remoteQueueStatus() const { return m_remoteQueueStatus; }
    void startRemoteQueue();
    void stopRemoteQueue();
    /// Follows the settings after those of a profile or venue were put there. Says, saves and announces nothing.
    void configureRemoteQueueServer();

    // What the command line asks for. It holds against profiles and venues, one of which is chosen at every start,
    // until the DJ sets another port or stops the service.
    void holdPort(int value);
    void holdOpen();

    bool isListening() const { return m_listener.isListening(); }
    /// Those that are still sending their request.
    int connectionCount() const { return m_connections.count(); }

    using Answer = std::function<void(const RemoteHttpReply &)>;
    /// The reply to one whole request, entered in the request log. Where `later` is given, work that takes long goes on
    /// beside the window: the reply then has no status, and the one that has follows through `later`.
    RemoteHttpReply processRemoteRequest(const QByteArray &bytes, const QString &peer, const Answer &later = {});

    /// What stays between nights.
    struct Settings
    {
        bool remoteQueueEnabled = false;
        int remoteQueuePort = kest_remote_default_port();
    } settings;

private:
    bool listen();
    void listenRemoteQueueServer();
    void closeRemoteQueueServer();
    void saveAndTell();

    void handleRemoteConnection();
    void makeRoomForConnection();
    void readRemoteRequestBytes(QTcpSocket *socket, RemoteRequestFrame &frame);
    void refuse(QTcpSocket *socket, const RemoteHttpReply &reply);
    void sendRemoteReply(QTcpSocket *socket, const RemoteHttpReply &reply);
    /// Whose login a request names, and whether its PIN is right.
    struct ProvenLogin
    {
        QString singerKey;
        QStringList places;
        PinGuard::Verdict pin = PinGuard::NoPin;
    };
    ProvenLogin proveLogin(const RemoteHttpRequest &request, RemoteRoute route, const QString &peer);
    std::optional<JsonReply> admit(const ProvenLogin &login, RemoteRoute route, NetworkRequestRecord &record);
    JsonReply dispatchRemoteRoute(const RemoteHttpRequest &request, RemoteRoute route, const QString &peer,
                                  const RemoteOperations::Answer &later);

    QTcpServer m_listener;
    WaitingConnections<QTcpSocket, RemoteRequestFrame> m_connections;
    QList<QTcpSocket *> m_answers; ///< Connections whose answer is under way, the oldest first.
    // They outlast a stop and a start
    RemoteRateLimit m_rateLimit;
    PinGuard m_pins;
    bool m_listenFailed = false; ///< Only where the failure may not be stored.
    std::optional<int> m_heldPort;
    bool m_heldOpen = false;
    QString m_remoteQueueStatus = u"Remote queue server stopped"_s;
};

} // namespace kest::qtquick
