#pragma once
#include "base/Feature.h"
#include "remote/LocalControlFrame.h"
#include "remote/WaitingConnections.h"

#include <QLocalServer>
#include <QLocalSocket>

namespace kest::qtquick {

/// The same for every run with the same data folder.
QString localControlServerNameFor(const QString &descriptorPath);
QStringList localControlCommandNames();

/// The socket through which the user's tools on this computer steer the night (docs/formats/local-control.md). Only
/// the process that owns the event listens.
class LocalControl : public Feature
{
public:
    using Feature::Feature;

    void start() override;
    void shutdown() override;

    /// Made once a run. Empty in a process that does not own the event, and then no tool gets in.
    QString operatorToken() const { return m_operatorToken; }
    /// How the program ends, once a tool's quit is saved and answered.
    void setQuit(std::function<void()> quit) { m_quit = std::move(quit); }

    // Commands (LocalControlCommands.cpp)
    JsonReply handleLocalControlCommand(const QJsonObject &command);

private:
    void startLocalControlServer();
    void handleLocalControlConnection();
    void readLocalControlRequest(QLocalSocket *socket, LocalControlFrame &frame);

    std::optional<JsonReply> runLocalControlLifecycleCommand(const QString &name);
    bool runTransportCommand(const QString &name);
    bool runMutation(const QString &name, const QJsonObject &parameters);

    QLocalServer m_server;
    WaitingConnections<QLocalSocket, LocalControlFrame> m_connections;
    QString m_operatorToken;
    std::function<void()> m_quit;
};

} // namespace kest::qtquick
