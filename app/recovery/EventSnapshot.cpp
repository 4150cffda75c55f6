#include "recovery/EventSnapshot.h"

#include "base/EventReader.h"
#include "base/Literals.h"
#include "desk/SessionIdentity.h"
#include "library/MediaFolders.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Volumes.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventRecoveryDocument.h"
#include "rotation/SingerRotation.h"

#include <QJsonArray>

namespace kest::qtquick {

namespace {

QJsonArray singersJson(const EventReader &event, const SingerRotation &rotation)
{
    QJsonArray singers;
    for (const Singer &singer : event.singers()) {
        singers.append(QJsonObject{{u"enteredAt"_s, rotation.marks.singerEnteredAt.value(singer.id)},
                                   {u"id"_s, singer.id},
                                   {u"name"_s, storableSingerName(singer.name)},
                                   {u"state"_s, rotation.singerState(singer.id)}});
    }
    return singers;
}

// Members are given in their stored order: an object is then filled without moving what it holds.

QJsonObject recoveryQueueEntryJson(const QueueEntry &entry, const EventMarks &marks)
{
    return {{u"artist"_s, entry.song.artist},
            {u"cdgPath"_s, entry.song.cdgPath},
            {u"id"_s, entry.id},
            {u"karaokeProvider"_s, entry.song.karaokeProvider},
            {u"path"_s, entry.song.path},
            {u"queuedAt"_s, marks.queueEntryQueuedAt.value(entry.id)},
            {u"singer"_s, entry.singer.name},
            {u"singerId"_s, entry.singer.id},
            {u"songId"_s, entry.song.id},
            {u"title"_s, entry.song.title}};
}

QJsonObject historyEntryJson(const HistoryEntry &entry)
{
    return {{u"artist"_s, entry.song.artist},
            {u"cdgPath"_s, entry.song.cdgPath},
            {u"id"_s, entry.id},
            {u"karaokeProvider"_s, entry.song.karaokeProvider},
            {u"path"_s, entry.song.path},
            {u"playedAt"_s, entry.playedAt},
            {u"singer"_s, entry.singer.name},
            {u"singerId"_s, entry.singer.id},
            {u"songId"_s, entry.song.id},
            {u"title"_s, entry.song.title}};
}

QJsonObject currentJson(const std::optional<LoadedPerformance> &loaded)
{
    if (!loaded)
        return {};
    const Song &song = loaded->song;
    return {
        {u"artist"_s, song.artist}, {u"cdgPath"_s, song.cdgPath},       {u"karaokeProvider"_s, song.karaokeProvider},
        {u"path"_s, song.path},     {u"singerId"_s, loaded->singer.id}, {u"songId"_s, song.id},
        {u"title"_s, song.title}};
}

} // namespace

QJsonArray SavedPerformances::of(const SharedCore &core)
{
    const EventReader event(core.get());
    const quint64 libraryGeneration = kest_core_library_generation(core.get());
    const int nextId = kest_core_next_history_id(core.get()), count = event.historyCount();
    if (m_core.lock() == core && m_libraryGeneration == libraryGeneration && m_nextId == nextId && m_count == count)
        return m_performances;
    m_core = core;
    m_libraryGeneration = libraryGeneration;
    m_nextId = nextId;
    m_count = count;
    m_performances = {};
    for (const HistoryEntry &entry : event.history())
        m_performances.append(historyEntryJson(entry));
    return m_performances;
}

QJsonObject eventRecoveryDocument(const Features &features)
{
    const EventReader event(features.core.get());
    QJsonArray queue;
    for (const QueueEntry &entry : event.queue())
        queue.append(recoveryQueueEntryJson(entry, features.rotation->marks));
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
        {u"currentPerformanceCompleted"_s, features.currentSong->performance().currentPerformanceCompleted},
        {u"currentPerformanceHeardMilliseconds"_s, features.currentSong->performance().heardMilliseconds},
        {u"currentPerformanceBeganAt"_s, features.currentSong->performance().beganAt},
        {u"selectedSingerIndex"_s, features.rotation->selectedSingerIndex()},
        {u"selectedSingerId"_s, event.singerIdAt(features.rotation->selectedSingerIndex())},
        {u"fillerMode"_s, features.music->fillerMode()},
        {u"fillerDeckMode"_s, features.music->fillerDeckMode()},
        {u"fillerVolume"_s, features.music->fillerVolume()},
        {u"fillerTracks"_s, QJsonArray::fromStringList(features.playlists->fillerTracks())},
        {u"fillerCurrentIndex"_s, features.music->fillerDeckAIndex()},
        {u"singers"_s, singersJson(event, *features.rotation)},
        {u"queue"_s, queue},
        {u"history"_s, features.recovery->savedPerformances.of(features.core)},
        {u"current"_s, currentJson(event.loaded())},
    };
}

bool hasEventContent(kest_core *core)
{
    const EventReader event(core);
    return event.singerCount() > 0 || event.queueCount() > 0 || event.historyCount() > 0 || event.loadedSongId() > 0;
}

} // namespace kest::qtquick
