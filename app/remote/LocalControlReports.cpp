#include "remote/LocalControlReports.h"

#include "diagnostics/Diagnostics.h"
#include "library/FilenameCache.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "platform/DataLocations.h"
#include "playback/CurrentSong.h"
#include "playback/LyricsDisplay.h"
#include "playback/Seeking.h"
#include "recovery/EventRecovery.h"
#include "reports/HistoryPanel.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "sound/KeyAndTempo.h"

#include <QJsonArray>

namespace kest::qtquick {

namespace {

/// Everything a report can hold; each takes its share.
QJsonObject localControlStateSnapshot(const Features &features)
{
    const CurrentSong &song = *features.currentSong;
    const double position = features.seeking->playbackPositionMilliseconds();
    const double duration = features.seeking->playbackDurationMilliseconds();
    return {{u"playbackStatus"_s, playbackStatusText(EventReader(features.core.get()).status())},
            {u"currentSinger"_s, song.currentSinger()},
            {u"currentTitle"_s, song.currentTitle()},
            {u"currentArtist"_s, song.currentArtist()},
            {u"currentPath"_s, song.currentPath()},
            {u"currentCdgPath"_s, song.currentCdgPath()},
            {u"currentPositionMs"_s, position},
            {u"currentDurationMs"_s, duration},
            {u"positionMs"_s, position},
            {u"durationMs"_s, duration},
            {u"tempo"_s, features.keyAndTempo->playbackTempo()},
            {u"keySemitones"_s, features.keyAndTempo->playbackKeySemitones()},
            {u"lyricsSyncMs"_s, features.lyrics->lyricsSyncMilliseconds()},
            {u"singerCount"_s, features.rotation->singers().size()},
            {u"queueCount"_s, features.queue->queueRows().size()},
            {u"historyCount"_s, features.history->historyRows().size()},
            {u"recoveryAvailable"_s, features.recovery->recoveryAvailable()},
            {u"recoveryProtected"_s, features.recovery->recoveryProtected()},
            {u"recoveryStatus"_s, features.recovery->recoveryStatus()},
            {u"fillerMode"_s, features.music->fillerMode()},
            {u"fillerTrackCount"_s, features.playlists->fillerTracks().size()},
            {u"fillerDeckAStatus"_s, features.music->fillerDeckAStatus()},
            {u"fillerDeckBStatus"_s, features.music->fillerDeckBStatus()},
            {u"mediaWorkInProgress"_s, features.mediaWorkInFlight > 0 || features.filenameCache->isBuilding() ||
                                           features.mediaIndex->mediaIndexing() ||
                                           features.preflight->mediaPreflightInProgress()},
            {u"diagnosticsFolder"_s, logsDirectory()},
            {u"diagnosticsRows"_s, QJsonArray::fromStringList(features.diagnostics->diagnosticsRows())}};
}

QJsonObject report(const Features &features, std::initializer_list<QStringView> keys)
{
    const QJsonObject snapshot = localControlStateSnapshot(features);
    QJsonObject reply{{u"status"_s, u"ok"_s}};
    for (const QStringView key : keys)
        reply[key] = snapshot[key];
    return reply;
}

QJsonObject localControlStateJson(const Features &features, bool withDiagnostics)
{
    QJsonObject reply =
        report(features, {u"playbackStatus",    u"currentSinger",       u"currentTitle",      u"currentPath",
                          u"currentCdgPath",    u"currentPositionMs",   u"currentDurationMs", u"singerCount",
                          u"queueCount",        u"historyCount",        u"recoveryAvailable", u"recoveryProtected",
                          u"recoveryStatus",    u"fillerMode",          u"fillerTrackCount",  u"fillerDeckAStatus",
                          u"fillerDeckBStatus", u"mediaWorkInProgress", u"diagnosticsFolder", u"diagnosticsRows"});
    if (!withDiagnostics)
        reply.remove(u"diagnosticsRows");
    return reply;
}

QJsonObject localControlListJson(const QString &key, const QVariantList &rows)
{
    return {{u"status"_s, u"ok"_s}, {key, QJsonArray::fromVariantList(rows)}};
}

QJsonObject localControlPlaybackJson(const Features &features)
{
    return report(features,
                  {u"playbackStatus", u"currentSinger", u"currentTitle", u"currentArtist", u"currentPath",
                   u"currentCdgPath", u"positionMs", u"durationMs", u"tempo", u"keySemitones", u"lyricsSyncMs"});
}

QJsonObject localControlLivenessJson(const Features &features, const QString &command)
{
    QJsonObject reply = report(features, {u"playbackStatus", u"currentTitle", u"currentPath", u"positionMs",
                                          u"durationMs", u"queueCount", u"historyCount", u"fillerDeckAStatus",
                                          u"fillerDeckBStatus", u"diagnosticsRows"});
    reply[u"command"] = command;
    return reply;
}

} // namespace

std::optional<QJsonObject> localControlReport(const Features &features, const QString &command)
{
    if (command == u"state" || command == u"activity" || command == u"diagnostic_snapshot")
        return localControlStateJson(features, command == u"diagnostic_snapshot");
    if (command == u"singers")
        return localControlListJson(command, features.rotation->singerRows());
    if (command == u"queue")
        return localControlListJson(command, features.queue->queueRows());
    if (command == u"playback")
        return localControlPlaybackJson(features);
    if (command == u"smoke_progress" || command == u"playback_liveness" || command == u"render_status")
        return localControlLivenessJson(features, command);
    return std::nullopt;
}

QJsonObject localControlFailureBundleJson(const Features &features)
{
    QJsonObject reply =
        report(features, {u"playbackStatus", u"currentSinger", u"currentTitle", u"currentPath", u"queueCount",
                          u"historyCount", u"recoveryStatus", u"diagnosticsFolder", u"diagnosticsRows"});
    reply[u"message"] = u"Failure bundle snapshot captured"_s;
    return reply;
}

} // namespace kest::qtquick
