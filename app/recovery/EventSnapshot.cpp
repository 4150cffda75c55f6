#include "recovery/EventSnapshot.h"

#include "library/MediaFolders.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "operator/SessionIdentity.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecoveryDocument.h"
#include "rotation/CoreAccess.h"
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
        singers.append(QJsonObject{{QStringLiteral("enteredAt"), rotation.marks.singerEnteredAt.value(id)},
                                   {QStringLiteral("id"), id},
                                   {QStringLiteral("name"), name},
                                   {QStringLiteral("state"), rotation.singerState(id)}});
    }
    return singers;
}

// Members are given in their stored order: an object is then filled without moving what it holds.

QJsonObject recoveryQueueEntryJson(kest_core *core, int index, const EventMarks &marks)
{
    const int id = kest_core_queue_id(core, index);
    return {{QStringLiteral("artist"), coreText(kest_core_queue_artist(core, index))},
            {QStringLiteral("cdgPath"), coreText(kest_core_queue_cdg_path(core, index))},
            {QStringLiteral("id"), id},
            {QStringLiteral("karaokeProvider"), coreText(kest_core_queue_karaoke_provider(core, index))},
            {QStringLiteral("path"), coreText(kest_core_queue_path(core, index))},
            {QStringLiteral("queuedAt"), marks.queueEntryQueuedAt.value(id)},
            {QStringLiteral("singer"), coreText(kest_core_queue_singer_name(core, index))},
            {QStringLiteral("singerId"), kest_core_queue_singer_id(core, index)},
            {QStringLiteral("songId"), kest_core_queue_song_id(core, index)},
            {QStringLiteral("title"), coreText(kest_core_queue_title(core, index))}};
}

QJsonObject historyEntryJson(kest_core *core, int index)
{
    return {{QStringLiteral("artist"), coreText(kest_core_history_artist(core, index))},
            {QStringLiteral("cdgPath"), coreText(kest_core_history_cdg_path(core, index))},
            {QStringLiteral("id"), kest_core_history_id(core, index)},
            {QStringLiteral("karaokeProvider"), coreText(kest_core_history_karaoke_provider(core, index))},
            {QStringLiteral("path"), coreText(kest_core_history_path(core, index))},
            {QStringLiteral("playedAt"), kest_core_history_played_at(core, index)},
            {QStringLiteral("singer"), coreText(kest_core_history_singer_name(core, index))},
            {QStringLiteral("singerId"), kest_core_history_singer_id(core, index)},
            {QStringLiteral("songId"), kest_core_history_song_id(core, index)},
            {QStringLiteral("title"), coreText(kest_core_history_title(core, index))}};
}

QJsonObject currentJson(kest_core *core)
{
    const int singerId = kest_core_current_singer_id(core);
    if (singerId <= 0)
        return {};
    return {{QStringLiteral("artist"), coreText(kest_core_current_artist(core))},
            {QStringLiteral("cdgPath"), coreText(kest_core_current_cdg_path(core))},
            {QStringLiteral("karaokeProvider"), coreText(kest_core_current_karaoke_provider(core))},
            {QStringLiteral("path"), coreText(kest_core_current_path(core))},
            {QStringLiteral("singerId"), singerId},
            {QStringLiteral("songId"), kest_core_current_song_id(core)},
            {QStringLiteral("title"), coreText(kest_core_current_title(core))}};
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
        {QStringLiteral("schemaVersion"), kest_event_recovery_schema_version()},
        {QStringLiteral("sessionName"), features.session->sessionDisplayName()},
        {QStringLiteral("sessionCustomName"), features.session->sessionCustomName()},
        {QStringLiteral("sessionStartedAt"), features.session->sessionStartedAtIso()},
        {QStringLiteral("profileId"), profileId.isEmpty() ? QStringLiteral("default") : profileId},
        {QStringLiteral("profileName"), features.profiles->profileName()},
        {QStringLiteral("mediaFolder"), features.mediaFolders->mediaFolder()},
        {QStringLiteral("musicVolume"), features.volumes->musicVolume()},
        {QStringLiteral("playbackPositionMilliseconds"), features.seeking->playbackPositionMilliseconds()},
        {QStringLiteral("currentPerformanceCompleted"), features.currentSong->performance.currentPerformanceCompleted},
        {QStringLiteral("selectedSingerIndex"), features.rotation->selectedSingerIndex()},
        {QStringLiteral("selectedSingerId"), kest_core_singer_id(core, features.rotation->selectedSingerIndex())},
        {QStringLiteral("fillerMode"), features.music->fillerMode()},
        {QStringLiteral("fillerDeckMode"), features.music->fillerDeckMode()},
        {QStringLiteral("fillerVolume"), features.music->fillerVolume()},
        {QStringLiteral("fillerTracks"), QJsonArray::fromStringList(features.playlists->fillerTracks())},
        {QStringLiteral("fillerCurrentIndex"), features.music->fillerDeckAIndex()},
        {QStringLiteral("singers"), singersJson(core, *features.rotation)},
        {QStringLiteral("queue"), queue},
        {QStringLiteral("history"), history},
        {QStringLiteral("current"), currentJson(core)},
    };
}

bool hasEventContent(kest_core *core)
{
    return kest_core_singer_count(core) > 0 || kest_core_queue_count(core) > 0 || kest_core_history_count(core) > 0 ||
           kest_core_current_song_id(core) > 0;
}

} // namespace kest::qtquick
