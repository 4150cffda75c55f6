#include "recovery/RecoveryRestore.h"

#include "base/EventReader.h"
#include "base/Literals.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexFiles.h"
#include "platform/DataLocations.h"
#include "recovery/SessionDocument.h"
#include "recovery/SongFinder.h"

#include <QDateTime>
#include <QFileInfo>
#include <QJsonArray>
#include <QSettings>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

/// 0 for a time that cannot be right.
qint64 pastTime(const QJsonValue &milliseconds)
{
    const double time = milliseconds.toDouble();
    return time > 0 && time <= double(QDateTime::currentMSecsSinceEpoch()) ? qint64(time) : 0;
}

/// Asks something of a drive. After one without an answer, which counts as unplugged, the rest has to be quick: most of
/// it lies there too.
template <typename Question>
bool holdsTrue(Question question, RecoveryRestoreContext &context, const std::atomic_bool &cancelled)
{
    const auto answer = askDrive(cancelled, [question](const StopSign &) { return question(); }, context.patience);
    if (!answer)
        context.patience = briefPatience;
    return answer.value_or(false);
}

// Each step answers nothing, or why the event cannot be restored.

const QString cancelledText = u"Session restore cancelled"_s;

QString restoreSingers(const QJsonArray &singers, RecoveryRestoreContext &context, const std::atomic_bool &cancelled)
{
    for (const QJsonValue &singer : singers) {
        if (cancelled)
            return cancelledText;
        const int savedId = singer[u"id"].toInt();
        const QString name = singer[u"name"].toString().trimmed();
        if (savedId <= 0 || name.isEmpty())
            continue;
        const int id = kest_core_add_singer(context.core.get(), name.toUtf8());
        if (id < 1)
            return u"Saved session protected: singer data could not be restored"_s;
        context.singerIds[savedId] = id;
        const QString state = singer[u"state"].toString();
        const bool known = state == u"Away" || state == u"Skipped";
        context.marks.singerStates[id] = known ? state : u"Ready"_s;
        if (const qint64 time = pastTime(singer[u"enteredAt"]))
            context.marks.singerEnteredAt[id] = time;
    }
    return {};
}

QString restoreHistoryEntries(const QJsonArray &history, RecoveryRestoreContext &context,
                              const std::atomic_bool &cancelled)
{
    kest_core *core = context.core.get();
    QSet<QString> absent(context.absentFiles.begin(), context.absentFiles.end());
    for (const QJsonValue &entry : history) {
        if (cancelled)
            return cancelledText;
        // The core looks for the file of a song that it does not know, however long its drive takes.
        const QString path = entry[u"path"].toString();
        const auto answers = [path] {
            QFileInfo(path).stat();
            return true;
        };
        if (!absent.contains(path) && kest_core_song_id_for_path(core, path.toUtf8()) == 0 &&
            !holdsTrue(answers, context, cancelled)) {
            SongFinder::addAbsent(core, entry.toObject());
            absent.insert(path);
        }
        const QJsonValue provider = entry[u"karaokeProvider"];
        const QByteArray code = provider.toString().toUtf8();
        // The core refuses an entry without a path.
        if (!kest_core_restore_history_entry_with_song_alt(
                core, path.toUtf8(), entry[u"title"].toString().toUtf8(), entry[u"artist"].toString().toUtf8(),
                context.singerIds.value(entry[u"singerId"].toInt()), entry[u"singer"].toString().toUtf8(),
                entry[u"playedAt"].toDouble(), provider.isUndefined() ? nullptr : code.constData()))
            return u"Saved session protected: history could not be restored exactly"_s;
        ++context.historyCount;
    }
    return {};
}

QString restoreQueue(const QJsonObject &document, RecoveryRestoreContext &context, SongFinder &songs,
                     const std::atomic_bool &cancelled)
{
    kest_core *core = context.core.get();
    const QJsonArray queue = document[u"queue"].toArray();
    for (const QJsonValue &value : queue) {
        if (cancelled)
            return cancelledText;
        const QJsonObject entry = value.toObject();
        const int song = songs.find(entry);
        const int singer = context.singerIds.value(entry[u"singerId"].toInt());
        const int id = song > 0 && singer > 0 ? kest_core_enqueue(core, song, singer) : 0;
        if (id < 1)
            return u"Saved session protected: queued media could not be restored exactly"_s;
        context.marks.queueEntryQueuedAt[id] = pastTime(entry[u"queuedAt"]);
        ++context.queuedCount;
    }
    return {};
}

/// The song that was loaded.
struct LoadedSong
{
    QJsonObject entry;
    int song = 0;
    int singer = 0;
    bool isThere = true; ///< Its file. A stick may have left with its singer.
    bool completed = false;
};

bool findLoadedSong(const QJsonObject &document, LoadedSong &loaded, RecoveryRestoreContext &context, SongFinder &songs,
                    const std::atomic_bool &cancelled)
{
    loaded.entry = document[u"current"].toObject();
    if (loaded.entry.isEmpty())
        return true;
    kest_core *core = context.core.get();
    loaded.song = songs.find(loaded.entry);
    loaded.singer = context.singerIds.value(loaded.entry[u"singerId"].toInt());
    const QString path = coreText(kest_core_song_path(core, kest_core_song_index_for_id(core, loaded.song)));
    loaded.isThere = holdsTrue([path] { return QFileInfo(path).isFile(); }, context, cancelled);
    loaded.completed = document[u"currentPerformanceCompleted"].toBool();
    return loaded.song > 0 && loaded.singer > 0;
}

/// It cannot be loaded, so it waits in front of its singer's other songs.
void returnToQueue(const LoadedSong &loaded, const QJsonArray &queue, RecoveryRestoreContext &context)
{
    const bool waitsThereToo = std::any_of(queue.begin(), queue.end(), [&](const QJsonValue &entry) {
        return entry[u"singerId"] == loaded.entry[u"singerId"] && entry[u"path"] == loaded.entry[u"path"];
    });
    if (!waitsThereToo && kest_core_enqueue(context.core.get(), loaded.song, loaded.singer) > 0)
        ++context.queuedCount;
}

QString findRestorableMediaFolder(const QStringList &mediaFolders, RecoveryRestoreContext &context,
                                  const std::atomic_bool &cancelled)
{
    const auto folder = std::find_if(mediaFolders.begin(), mediaFolders.end(), [&](const QString &path) {
        return holdsTrue([path] { return QFileInfo(path).isDir(); }, context, cancelled);
    });
    return folder == mediaFolders.end() ? QString() : *folder;
}

} // namespace

QStringList mediaFolderCandidates(const QString &savedFolder, const QString &currentFolder)
{
    QStringList folders{savedFolder, currentFolder};
    const QSettings own, first(u"kest"_s, u"Kest"_s), second(u"kest"_s, u"Kest.QtQuick"_s);
    for (const QSettings *store : {&own, &first, &second}) {
        if (store != &own && !isolatedDataRoot().isEmpty())
            break; // those are the DJ's
        for (const char *key : {"library/mediaFolder", "Kest.mediaFolder.v1", "Pelora.mediaFolder.v1"})
            folders.append(store->value(QLatin1StringView(key)).toString());
    }
    return normalizedMediaFolderList(folders);
}

QString restoreEvent(const QJsonObject &document, RecoveryRestoreContext &context, const std::atomic_bool &cancelled)
{
    SongFinder songs(context.core.get(), SongFinder::Adding::AnyFile, [&](const QString &path) {
        return holdsTrue([path] { return SongFinder::canBeRead(path); }, context, cancelled);
    });
    LoadedSong loaded;
    QString error = restoreSingers(document[u"singers"].toArray(), context, cancelled);
    const bool isFound = error.isEmpty() && findLoadedSong(document, loaded, context, songs, cancelled);
    if (isFound && !loaded.isThere && !loaded.completed)
        returnToQueue(loaded, document[u"queue"].toArray(), context);
    if (error.isEmpty())
        error = restoreQueue(document, context, songs, cancelled);
    if (error.isEmpty() && !isFound)
        error = u"Saved session protected: loaded media could not be restored exactly"_s;
    context.absentFiles = songs.absentFiles();
    // A song that was sung needs no file, but it cannot be loaded without one.
    const QJsonArray performances = loaded.isThere ? document[u"history"].toArray() : performancesOf(document);
    if (error.isEmpty())
        error = restoreHistoryEntries(performances, context, cancelled);
    if (error.isEmpty() && loaded.isThere && loaded.song > 0)
        kest_core_restore_current(context.core.get(), loaded.song, loaded.singer);
    return error;
}

QString restoreEventRecoveryJob(const QJsonObject &document, RecoveryRestoreContext &context,
                                const QString &indexFolder, const QStringList &mediaFolders, bool withoutMediaFolder,
                                const std::atomic_bool &cancelled)
{
    const QString saved = document[u"mediaFolder"].toString();
    const auto wait = [&](const QString &reason, const QString &missing) {
        context.missingFile = missing;
        context.needsMediaFolder = true;
        return reason;
    };
    const QString reconnect = u"Saved session protected: reconnect the media folder before restoring"_s;
    if (withoutMediaFolder)
        context.patience = briefPatience; // the operator has seen that it does not answer
    const QString folder = findRestorableMediaFolder(mediaFolders, context, cancelled);
    const bool isAway = !saved.isEmpty() && folder != normalizedMediaFolderPath(saved);
    if (folder.isEmpty() && isAway && !withoutMediaFolder)
        return wait(reconnect, saved);
    context.mediaFolder = folder.isEmpty() ? saved : folder; // it stays the DJ's, and may be plugged in later
    context.core = createSharedCore();
    kest_core *core = context.core.get();
    if (!core)
        return u"Could not prepare recovery restore"_s;
    const bool hasLibrary = importMediaIndexForFolder(core, indexFolder, context.mediaFolder, &context.tracks) > 0;
    const QString error = restoreEvent(document, context, cancelled);
    if (!error.isEmpty())
        return error;
    // A song that the event alone does not find may have moved, and the library knows it by its name.
    const bool mayBeFound = !context.absentFiles.isEmpty() && !withoutMediaFolder;
    const bool itsSongsAreAway = std::ranges::any_of(
        context.absentFiles, [inside = saved + u'/'](const QString &path) { return path.startsWith(inside); });
    if (mayBeFound && isAway && itsSongsAreAway)
        return wait(reconnect, saved);
    if (mayBeFound && !hasLibrary && !context.mediaFolder.isEmpty())
        return wait(u"Saved session protected: media library could not be loaded"_s, {});
    kest_core_set_music_volume(core, document[u"musicVolume"].toDouble(kest_core_default_music_volume()));
    kest_core_history_clear(core);
    return {};
}

QString restoreStartMessage(bool atStartup)
{
    return atStartup ? u"Restoring your last session. This may take a few moments because Kest closed "
                       "unexpectedly."_s
                     : u"Restoring your saved session. This may take a few moments while Kest checks the "
                       "media."_s;
}

QString restoreSummaryMessage(const RecoveryRestoreContext &context, bool fromBackup)
{
    const qsizetype missing = context.absentFiles.size();
    return u"Restored %1 singers, %2 queued, %3 history%4"_s.arg(
               QString::number(context.singerIds.size()), QString::number(context.queuedCount),
               QString::number(context.historyCount), fromBackup ? u" from backup"_s : QString()) +
           (missing == 0   ? QString()
            : missing == 1 ? u". The file of one song is missing"_s
                           : u". The files of %1 songs are missing"_s.arg(missing));
}

RecoveryRestorePlan buildRecoveryRestorePlan(const QJsonObject &document, int mappedSingerIndex, const EventMusic &now)
{
    constexpr double longestPosition = 7.0 * 24 * 60 * 60 * 1000;
    constexpr qsizetype maximumTracks = 10000;

    RecoveryRestorePlan plan;
    plan.selectedSingerIndex = mappedSingerIndex >= 0 ? mappedSingerIndex : document[u"selectedSingerIndex"].toInt(-1);
    plan.playbackPositionMilliseconds =
        std::clamp(document[u"playbackPositionMilliseconds"].toDouble(), 0.0, longestPosition);
    plan.currentPerformanceCompleted = document[u"currentPerformanceCompleted"].toBool();
    plan.currentPerformanceHeardMilliseconds =
        std::clamp(document[u"currentPerformanceHeardMilliseconds"].toDouble(), 0.0, longestPosition);
    plan.currentPerformanceBeganAt = std::max(document[u"currentPerformanceBeganAt"].toDouble(), 0.0);
    plan.restorePlaybackPosition = !document[u"current"].toObject().isEmpty() && plan.playbackPositionMilliseconds > 0;

    EventMusic &music = plan.music;
    music.mode = coreText(kest_settings_normalize_filler_mode(document[u"fillerMode"].toString(now.mode).toUtf8()));
    const bool single = document[u"fillerDeckMode"].toString(now.deckMode).toLower() == u"single";
    music.deckMode = single ? u"single"_s : u"dual"_s;
    music.volume =
        kest_settings_clamp_volume(document[u"fillerVolume"].toDouble(now.volume), kest_core_default_value_045());
    music.tracks = now.tracks;
    if (document.contains(u"fillerTracks")) {
        music.tracks.clear();
        const QJsonArray tracks = document[u"fillerTracks"].toArray();
        for (const QJsonValue &track : tracks) {
            if (music.tracks.size() < maximumTracks && !track.toString().isEmpty())
                music.tracks.append(track.toString());
        }
    }
    music.currentIndex =
        std::min(std::max(document[u"fillerCurrentIndex"].toInt(-1), -1), int(music.tracks.size()) - 1);
    return plan;
}

} // namespace kest::qtquick
