// The commands of the local socket. They call what the operator's window calls, and answer with the status line.
#include "base/Feedback.h"
#include "base/SingerNames.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "remote/LocalControl.h"
#include "remote/LocalControlReports.h"
#include "remote/RemoteRoutes.h"
#include "rotation/QueueActivation.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"

namespace kest::qtquick {

namespace {

constexpr int commandMaximumLength = 64;

} // namespace

QStringList localControlCommandNames()
{
    return u"state checkpoint pause resume stop quit singers queue playback activity diagnostic_snapshot "
           "smoke_progress force_checkpoint graceful_quit render_status playback_liveness failure_bundle singer_add "
           "singer_rename singer_delete singer_state singer_clear_queue singer_move queue_activate queue_remove "
           "queue_move queue_clear queue_to_singer"_s.split(u' ');
}

JsonReply LocalControl::handleLocalControlCommand(const QJsonObject &command)
{
    if (!isOperatorToken(command[u"token"].toString().toUtf8(), m_operatorToken))
        return commandErrorJson(u"Local control token is invalid"_s, 403);
    const QString name =
        sanitizeRemoteText(command[u"command"].toString(command[u"operation"].toString()), commandMaximumLength);
    if (const auto report = localControlReport(m_features, name))
        return {200, *report};
    if (const auto reply = runLocalControlLifecycleCommand(name))
        return *reply;
    if (runTransportCommand(name) || runMutation(name, command[u"parameters"].toObject()))
        return commandOkJson(m_features.feedback->status());
    return commandErrorJson(u"Unknown local control command"_s, 400);
}

/// All of these begin with a save, and go no further unless it is confirmed.
std::optional<JsonReply> LocalControl::runLocalControlLifecycleCommand(const QString &name)
{
    const bool quits = name == u"quit" || name == u"graceful_quit";
    const bool bundles = name == u"failure_bundle";
    if (!quits && !bundles && name != u"checkpoint" && name != u"force_checkpoint")
        return std::nullopt;
    EventRecovery &recovery = *m_features.recovery;
    quits ? recovery.autosaveNow() : recovery.saveEventRecovery();
    if (recovery.recoveryProtected() || !recovery.flushRecoveryWriter(true))
        return commandErrorJson(recovery.recoveryStatus(), 409);
    if (bundles)
        return JsonReply{200, localControlFailureBundleJson(m_features)};
    if (!quits)
        return commandOkJson(recovery.recoveryStatus());
    if (m_quit)
        QTimer::singleShot(0ms, &m_server, m_quit);
    return commandOkJson(u"Kest saved the session and is closing"_s);
}

bool LocalControl::runTransportCommand(const QString &name)
{
    if (name == u"stop")
        m_features.transport->stopPlayback();
    else if (name != u"pause" && name != u"resume")
        return false;
    else if (event().isPlaying() == (name == u"pause"))
        m_features.transport->playPause();
    return true;
}

bool LocalControl::runMutation(const QString &name, const QJsonObject &parameters)
{
    const int index = parameters[u"index"].toInt(-1);
    const int direction = parameters[u"direction"].toInt(0);
    if (name == u"singer_add")
        m_features.rotation->addSinger(parameters[u"name"].toString(), SingerRotation::SongPicker::Closed);
    else if (name == u"singer_rename")
        m_features.rotation->renameSinger(index, parameters[u"name"].toString());
    else if (name == u"singer_delete")
        m_features.removedSingers->deleteSinger(index);
    else if (name == u"singer_state")
        m_features.rotation->updateSingerState(index, parameters[u"state"].toString());
    else if (name == u"singer_clear_queue")
        m_features.removedSingers->clearSingerQueue(index);
    else if (name == u"singer_move")
        m_features.rotation->moveSinger(index, direction);
    else if (name == u"queue_activate")
        m_features.activation->requestQueueEntryActivation(index, false);
    else if (name == u"queue_remove")
        m_features.queue->removeQueueEntry(index);
    else if (name == u"queue_move")
        m_features.queue->moveQueueEntry(index, direction);
    else if (name == u"queue_clear")
        m_features.queue->clearQueue();
    else if (name == u"queue_to_singer")
        m_features.queue->moveQueueEntryToSinger(index, parameters[u"singerIndex"].toInt(-1));
    else
        return false;
    return true;
}

} // namespace kest::qtquick
