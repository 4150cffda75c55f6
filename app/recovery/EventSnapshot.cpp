#include "recovery/EventSnapshot.h"

#include "base/CoreAccess.h"
#include "base/Literals.h"
#include "library/MediaFolders.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "operator/SessionIdentity.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecoveryDocument.h"
#include "rotation/SingerRotation.h"

#include <QJsonArray>

namespace kest::qtquick {

namespace {

QJsonArray singersJson(kest_core *core, const SingerRotation &rotation)
{
    QJsonArray singers;
    const int count = kest_core_singer_count(core);
    for (int i = 0; i < count; ++i) {
        const int id = kest_core_singer_id(core, i);
        const QString name = storableSingerName(coreText(kest_core_singer_name(core, i)));
        singers.append(QJsonObject{{u"enteredAt"_s, rotation.marks.singerEnteredAt.value(id)},
                                   {u"id"_s, id},
                                   {u"name"_s, name},
                                   {u"state"_s, rotation.singerState(id)}});
    }
    return singers;
}

// Members are given in their stored order: an object is then filled without moving what it holds.

QJsonObject recoveryQueueEntryJson(kest_core *core, int index, const EventMarks &marks)
{
    const int id = kest_core_queue_id(core, index);
    return {{u"artist"_s, coreText(kest_core_queue_artist(core, index))},
            {u"cdgPath"_s, coreText(kest_core_queue_cdg_path(core, index))},
            {u"id"_s, id},
            {u"karaokeProvider"_s, coreText(kest_core_queue_karaoke_provider(core, index))},
            {u"path"_s, coreText(kest_core_queue_path(core, index))},
            {u"queuedAt"_s, marks.queueEntryQueuedAt.value(id)},
            {u"singer"_s, coreText(kest_core_queue_singer_name(core, index))},
            {u"singerId"_s, kest_core_queue_singer_id(core, index)},
            {u"songId"_s, kest_core_queue_song_id(core, index)},
            {u"title"_s, coreText(kest_core_queue_title(core, index))}};
}

QJsonObject historyEntryJson(kest_core *core, int index)
{
    return {{u"artist"_s, coreText(kest_core_history_artist(core, index))},
            {u"cdgPath"_s, coreText(kest_core_history_cdg_path(core, index))},
            {u"id"_s, kest_core_history_id(core, index)},
            {u"karaokeProvider"_s, coreText(kest_core_history_karaoke_provider(core, index))},
            {u"path"_s, coreText(kest_core_history_path(core, index))},
            {u"playedAt"_s, kest_core_history_played_at(core, index)},
            {u"singer"_s, coreText(kest_core_history_singer_name(core, index))},
            {u"singerId"_s, kest_core_history_singer_id(core, index)},
            {u"songId"_s, kest_core_history_song_id(core, index)},
            {u"title"_s, coreText(kest_core_history_title(core, index))}};
}

QJsonObject currentJson(kest_core *core)
{
    const int singerId = kest_core_current_singer_id(core);
    if (singerId <= 0)
        return {};
    return {{u"artist"_s, coreText(kest_core_current_artist(core))},
            {u"cdgPath"_s, coreText(kest_core_current_cdg_path(core))},
            {u"karaokeProvider"_s, coreText(kest_core_current_karaoke_provider(core))},
            {u"path"_s, coreText(kest_core_current_path(core))},
            {u"singerId"_s, singerId},
            {u"songId"_s, kest_core_current_song_id(core)},
            {u"title"_s, coreText(kest_core_current_title(core))}};
}

} // namespace

QJsonObject eventRecoveryDocument(const Features &features)
{
    kest_core *core = features.core.get();
    QJsonArray queue, history;
    for (int i = 0, count = kest_core_queue_count(core); i < count; ++i)
        queue.append(recoveryQueueEntryJson(core, i, features.rotation->marks));
    for (int i = 0, count = kest_core_history_count(core); i < count; ++i)
        history.append(historyEntryJson(core, i));
    const QString profileId = features.profiles->selectedDJProfileId();
    return {
        {u"schemaVersion"_s, kest_event_recovery_schema_version()},
        {u"sessionName"_s, features.session->sessionDisplayName()},
        {u"sessionCustomName"_s, features.session->sessionCustomName()},
        {u"sessionStartedAt"_s, features.session->sessionStartedAtIso()},
        {u"profileId"_s, profileId.isEmpty() ? u"default"_s : profileId},
        {u"profileName"_s, features.profiles->profileName()},
        {u"mediaFolder"_s, features.mediaFolders->mediaFolder()},
        {u"musicVolume"_s, features.volumes->musicVolume()},
        {u"playbackPositionMilliseconds"_s, features.seeking->playbackPositionMilliseconds()},
        {u"currentPerformanceCompleted"_s, features.currentSong->performance.currentPerformanceCompleted},
        {u"selectedSingerIndex"_s, features.rotation->selectedSingerIndex()},
        {u"selectedSingerId"_s, kest_core_singer_id(core, features.rotation->selectedSingerIndex())},
        {u"fillerMode"_s, features.music->fillerMode()},
        {u"fillerDeckMode"_s, features.music->fillerDeckMode()},
        {u"fillerVolume"_s, features.music->fillerVolume()},
        {u"fillerTracks"_s, QJsonArray::fromStringList(features.playlists->fillerTracks())},
        {u"fillerCurrentIndex"_s, features.music->fillerDeckAIndex()},
        {u"singers"_s, singersJson(core, *features.rotation)},
        {u"queue"_s, queue},
        {u"history"_s, history},
        {u"current"_s, currentJson(core)},
    };
}

bool hasEventContent(kest_core *core)
{
    return kest_core_singer_count(core) > 0 || kest_core_queue_count(core) > 0 || kest_core_history_count(core) > 0 ||
           kest_core_current_song_id(core) > 0;
}

} // namespace kest::qtquick
