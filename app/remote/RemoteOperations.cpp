#include "remote/RemoteOperations.h"

#include "audience/AudienceDisplay.h"
#include "base/Feedback.h"
#include "base/SingerNames.h"
#include "desk/OperatorWindows.h"
#include "diagnostics/Diagnostics.h"
#include "library/LibraryPages.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "platform/LocalPaths.h"
#include "playback/CurrentSong.h"
#include "playback/Transport.h"
#include "remote/RemoteStateReplies.h"
#include "reports/ReportFiles.h"
#include "reports/SessionHistoryTimeline.h"
#include "rotation/NextPerformance.h"
#include "rotation/QueueActivation.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SongQueue.h"

#include <QJsonDocument>

namespace kest::qtquick {

namespace {

constexpr int operationMaximumLength = 128;

JsonReply remoteOperationResultJson(kest_core *core)
{
    const int status = kest_core_operation_result_status(core);
    const QString message = coreText(kest_core_operation_result_message(core));
    const QJsonDocument response = QJsonDocument::fromJson(kest_core_operation_result_json(core));
    if (!response.isObject())
        return {status, status >= 400 ? remoteErrorJson(message) : commandOkJson(message).body};
    QJsonObject body = response.object();
    if (!message.isEmpty() && !body.contains(u"message"))
        body[u"message"] = message;
    return {status, body};
}

bool readsFolder(const QString &operation)
{
    return operation == u"scan_folder" || operation == u"replace_library_from_folder";
}

/// Seconds or minutes, for which the window and the lyrics would stand still.
bool takesLong(const QString &operation)
{
    return readsFolder(operation) || operation == u"performance_probe";
}

} // namespace

QString RemoteOperationRequest::remoteParameterText(const QString &key, const QString &fallback) const
{
    return parameters.contains(key) ? jsonValueText(parameters[key]) : fallback;
}

int RemoteOperationRequest::integer(const QString &key, int fallback) const
{
    bool isWhole = false;
    const int number = remoteParameterText(key).toInt(&isWhole);
    return isWhole ? number : fallback;
}

RemoteOperationRequest parseRemoteOperationRequest(const QJsonObject &body)
{
    return {sanitizeRemoteText(body[u"operation"].toString(body[u"name"].toString()), operationMaximumLength),
            body[u"parameters"].toObject()};
}

JsonReply RemoteOperations::remoteOperationRouteResponse(const QJsonObject &body, const Answer &later)
{
    const RemoteOperationRequest request = parseRemoteOperationRequest(body);
    if (request.operation.isEmpty())
        return commandErrorJson(u"Missing operation"_s, 400);
    if (const auto reply = runMusicOperation(request))
        return *reply;
    if (const auto reply = runWindowOperation(request))
        return *reply;
    if (request.operation == u"media_set_folder" || request.operation == u"media_rebuild_library")
        return runMediaFolderOperation(request);
    return runCoreOperation(request, later);
}

std::optional<JsonReply> RemoteOperations::runMusicOperation(const RemoteOperationRequest &request)
{
    MusicDecks &music = *m_features.music;
    MusicPlaylists &playlists = *m_features.playlists;
    const QString &name = request.operation;
    if (name == u"filler_state") {
        return JsonReply{200,
                         {{u"status"_s, u"ok"_s},
                          {u"mode"_s, music.fillerMode()},
                          {u"shuffle"_s, music.fillerShuffle()},
                          {u"volume"_s, music.fillerVolume()},
                          {u"deckAStatus"_s, music.fillerDeckAStatus()},
                          {u"deckBStatus"_s, music.fillerDeckBStatus()}}};
    }
    if (name == u"filler_set_mode") {
        music.setFillerMode(request.remoteParameterText(u"mode"_s));
        return commandOkJson(u"Music mode updated"_s);
    }
    if (name == u"filler_set_shuffle") {
        music.setFillerShuffle(request.remoteParameterText(u"enabled"_s) == u"true");
        return commandOkJson(u"Music shuffle updated"_s);
    }
    if (name == u"filler_set_volume") {
        music.setFillerVolume(
            request.remoteParameterText(u"value"_s, request.remoteParameterText(u"volume"_s)).toDouble());
        return commandOkJson(u"Music volume updated"_s);
    }
    if (name == u"filler_add_track") {
        playlists.addFillerTrack(request.remoteParameterText(u"path"_s));
    } else if (name == u"filler_remove_track") {
        playlists.removeFillerTrack(request.integer(u"index"_s, -1));
    } else if (name == u"filler_move_track") {
        playlists.moveFillerTrack(request.integer(u"index"_s, -1), request.integer(u"direction"_s, 0));
    } else if (name == u"filler_previous_track") {
        music.previousFillerTrack();
    } else if (name == u"filler_next_track") {
        music.nextFillerTrack();
    } else if (name == u"filler_play" || name == u"filler_pause" || name == u"filler_toggle") {
        const bool plays = music.fillerDeckAStatus() == u"playing" || music.fillerDeckAStatus() == u"fadingIn";
        if (name != (plays ? u"filler_play" : u"filler_pause"))
            music.playPauseFillerDeckA();
    } else {
        return std::nullopt;
    }
    return commandOkJson(status());
}

std::optional<JsonReply> RemoteOperations::runWindowOperation(const RemoteOperationRequest &request)
{
    const QString &name = request.operation;
    if (name == u"app_show_window" || name == u"app_focus_window")
        return commandOkJson(u"Main window is available"_s);
    if (name == u"app_hide_window")
        return commandErrorJson(u"Remote clients cannot hide the operator window"_s, 409);
    if (name == u"app_status_message")
        tell(sanitizeRemoteText(request.remoteParameterText(u"message"_s), remoteTextMaximumLength));
    else if (name == u"app_open_settings")
        m_features.windows->showSettingsDialog();
    else if (name == u"app_open_library")
        m_features.libraryPages->showLibraryDialog();
    else if (name == u"app_open_diagnostics")
        m_features.diagnostics->showDiagnostics();
    else if (name == u"app_audience_show")
        m_features.audience->showAudience();
    else if (name == u"app_audience_toggle_fullscreen")
        m_features.audience->toggleAudienceFullscreen();
    else if (name == u"app_audience_next_display")
        m_features.audience->cycleAudienceDisplay();
    else
        return std::nullopt;
    return commandOkJson(status());
}

JsonReply RemoteOperations::runMediaFolderOperation(const RemoteOperationRequest &request)
{
    if (m_features.mediaIndex->mediaIndexing())
        return {409, remoteBusyJson(m_features.mediaIndex->mediaIndexProgressText())};
    const QString folder =
        normalizedMediaFolderPath(request.remoteParameterText(u"path"_s, request.remoteParameterText(u"folder"_s)));
    if (!folder.isEmpty() && !isLocalAbsolutePath(folder))
        return commandErrorJson(u"Media folder must be an absolute path"_s, 422);
    if (!scanMediaFolder(folder))
        return commandErrorJson(status(), 422);
    return {202, {{u"status"_s, u"accepted"_s}, {u"message"_s, status()}}};
}

JsonReply RemoteOperations::runCoreOperation(const RemoteOperationRequest &request, const Answer &later)
{
    if (m_features.mediaIndex->mediaIndexing())
        return {503, remoteBusyJson(m_features.mediaIndex->mediaIndexProgressText())};
    if (const auto reply = leaveSong(request))
        return *reply;
    const Stage before = stage();
    if (!later || !takesLong(request.operation)) {
        const JsonReply reply = runOnCore(m_features.core.get(), request);
        if (reply.status < 400)
            followCore(request, before);
        return reply;
    }
    const SharedCore core = m_features.core;
    const auto finished = [this, core, request, later](const JsonReply &reply) {
        if (reply.status < 400 && core == m_features.core)
            followCore(request, stage());
        later(reply);
    };
    inBackground<JsonReply>([core, request] { return runOnCore(core.get(), request); }, finished,
                            [later](const QString &why) { later({503, remoteBusyJson(why)}); }, Lane::Bulk);
    return {0, {}};
}

/// The core has acted alone, and the rest of the program follows.
void RemoteOperations::followCore(const RemoteOperationRequest &request, const Stage &before)
{
    if (request.operation == u"reset_event")
        m_features.timeline->eventReplaced();
    else
        m_features.timeline->eventEditedElsewhere();
    followStage(before);
    if (readsFolder(request.operation))
        return m_features.mediaIndex->libraryReplaced();
    if (request.operation == u"add_song")
        m_features.mediaIndex->raiseLibraryRevision();
    refreshPublishedState();
}

/// The core does not know what was heard of the loaded song. It would file one that nobody heard, and queue or drop one
/// that was sung.
std::optional<JsonReply> RemoteOperations::leaveSong(const RemoteOperationRequest &request)
{
    const QString &name = request.operation;
    const int singerId = request.integer(u"singerId"_s, 0);
    const bool deletesSingerOnStage = name == u"delete_singer" && singerId == event().loadedSingerId();
    if (name == u"activate_queued_entry" || name == u"replay_history_entry" || name == u"clear_current" ||
        name == u"restore_current" || deletesSingerOnStage)
        m_features.currentSong->fileCompletedPerformance();
    const auto answer = [this](bool changed, const QString &message) {
        refreshPublishedState();
        JsonReply reply = commandOkJson(message);
        reply.body[u"changed"] = changed;
        return reply;
    };
    if (name == u"previous")
        return answer(m_features.activation->loadPrevious(), u"Restored previous item"_s);
    if (const auto ended = m_features.currentSong->endedPerformance(); ended && name == u"play") {
        m_features.activation->replay(ended->id, ended->singer.id); // another performance of the same song
        return answer(event().isPlaying(), u"Playback started"_s);
    }
    if (name != u"advance" && (name != u"advance_for_singer" || singerId < 1))
        return std::nullopt;
    NextPerformance &next = *m_features.nextPerformance;
    const bool advanced = name == u"advance" ? next.advanceRotation() : next.advanceTo(singerId);
    if (!advanced && name == u"advance")
        endLastSong();
    return answer(advanced, name == u"advance" ? u"Advanced rotation"_s : u"Advanced singer"_s);
}

/// Nobody else can sing. What counts as sung goes into the history, and any other song back to its singer.
void RemoteOperations::endLastSong()
{
    const std::optional<LoadedPerformance> last = event().loaded();
    if (!last)
        return;
    const Stage before = stage();
    CurrentSong &song = *m_features.currentSong;
    song.completeIfSung();
    if (song.performance().currentPerformanceCompleted) {
        song.fileCompletedPerformance();
    } else {
        kest_core *core = m_features.core.get();
        const int next = event().firstQueueEntryId(last->singer.id);
        kest_core_clear_current(core);
        if (m_features.queue->queueRemovesLoadedSongs()) {
            const int entry = kest_core_enqueue(core, last->song.id, last->singer.id);
            kest_core_move_queued_entry_to_singer_before(core, entry, last->singer.id, next);
        }
    }
    m_features.timeline->eventEditedElsewhere();
    followStage(before);
}

JsonReply RemoteOperations::runOnCore(kest_core *core, const RemoteOperationRequest &request)
{
    kest_core_operation_parameters_clear(core);
    for (const QString &key : request.parameters.keys()) {
        kest_core_operation_parameter_set(core, key.left(parameterKeyMaximumLength).toUtf8(),
                                          request.remoteParameterText(key).left(parameterValueMaximumLength).toUtf8());
    }
    kest_core_operation_run(core, request.operation.toUtf8());
    return remoteOperationResultJson(core);
}

RemoteOperations::Stage RemoteOperations::stage() const
{
    return {event().loadedSingerId(), event().loadedSongId(), event().status()};
}

/// The core has acted alone. Player, Music and recording hear of a song only through the transport.
void RemoteOperations::followStage(const Stage &before)
{
    const Stage now = stage();
    const bool sameSong = now.singerId == before.singerId && now.songId == before.songId;
    if (!sameSong)
        now.songId > 0 ? m_features.currentSong->performanceLoaded() : m_features.currentSong->performanceUnloaded();
    else if (now.status == before.status)
        return;
    if (now.status == PlaybackStatus::Playing)
        m_features.transport->startSong();
    else if (now.status == PlaybackStatus::Stopped && sameSong)
        m_features.transport->endSong(Transport::Ending::Stopped);
}

bool RemoteOperations::scanMediaFolder(const QString &folder)
{
    const int before = m_features.mediaIndex->startedRuns();
    m_features.mediaFolders->scanMediaFolder(folder);
    return m_features.mediaIndex->startedRuns() != before;
}

QString RemoteOperations::status() const
{
    return m_features.feedback->status();
}

} // namespace kest::qtquick
