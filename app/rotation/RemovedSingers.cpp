#include "rotation/RemovedSingers.h"

#include "base/Clock.h"
#include "base/SingerNames.h"
#include "playback/CurrentSong.h"
#include "profiles/DjVenues.h"
#include "recovery/EventRecovery.h"
#include "recovery/SongFinder.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/WaitTimes.h"

#include <QDateTime>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

void RemovedSingers::deleteSinger(int index)
{
    kest_core *core = m_features.core.get();
    const int singerId = event().singerIdAt(index);
    if (!m_features.recovery->requireEditableSession() || singerId <= 0)
        return;
    const QString name = event().singerAt(index)->name.simplified();
    const int selected = m_features.rotation->selectedSingerId();
    const bool wasLive = singerId == event().loadedSingerId();
    if (wasLive)
        m_features.currentSong->fileCompletedPerformance();

    QJsonArray songs;
    for (const QueueEntry &entry : event().queueOf(singerId))
        songs.append(sessionSongJson(entry.singer, entry.song));
    const auto result = m_features.timeline->edit(u"Delete singer"_s, [&] {
        if (!kest_core_delete_singer(core, singerId))
            return false;
        m_features.rotation->selectSingerById(selected);
        m_features.rotation->forgetSingersWhoLeft();
        m_features.rotation->marks.singerEnteredAt.remove(singerId);
        if (wasLive)
            m_features.currentSong->performanceUnloaded();
        return true;
    });
    if (const QString key = normalizedSingerKey(name);
        result == SessionTimeline::Edit::Done && !key.isEmpty() && !songs.isEmpty()) {
        QJsonObject removed = m_features.venues->activeVenueSession()[removedQueuesKey].toObject();
        removed[key] = QJsonObject{{u"name"_s, name}, {u"queue"_s, songs}, {u"removedAt"_s, utcStamp()}};
        storeRemovedQueues(removed);
        saveSoon();
    }
    m_features.timeline->report(result, u"Deleted singer"_s, u"Could not delete singer"_s);
}

/// Under which the songs wait of the singer who is meant by this: as it is typed, or as a new singer is spelt.
QString RemovedSingers::savedKey(const QString &name) const
{
    const QString typed = normalizedSingerKey(name);
    const bool isThere = m_features.venues->activeVenueSession()[removedQueuesKey].toObject().contains(typed);
    return isThere ? typed : normalizedSingerKey(m_features.rotation->spelledAsNew(name));
}

int RemovedSingers::restorableSingerQueueCount(const QString &name) const
{
    const QString key = savedKey(name);
    return int(missingSongs(savedQueue(key), key).size());
}

/// Nothing for a singer who is here since before the record was made: undo has given those songs back.
QJsonObject RemovedSingers::savedQueue(const QString &key) const
{
    if (key.isEmpty())
        return {};
    const QJsonObject saved = m_features.venues->activeVenueSession()[removedQueuesKey].toObject()[key].toObject();
    const int presentId = event().singerNamed(key).value_or(Singer()).id;
    const qint64 enteredAt = m_features.rotation->marks.singerEnteredAt.value(presentId);
    const QDateTime removedAt = QDateTime::fromString(saved[u"removedAt"].toString(), Qt::ISODateWithMs);
    const bool neverLeft = enteredAt > 0 && removedAt.isValid() && enteredAt < removedAt.toMSecsSinceEpoch();
    return neverLeft ? QJsonObject() : saved;
}

/// The venue's last night may have brought the singer back with some of the songs, even from another drive.
QJsonArray RemovedSingers::missingSongs(const QJsonObject &saved, const QString &key) const
{
    const int singerId = event().singerNamed(key).value_or(Singer()).id;
    QStringList present;
    for (const QueueEntry &entry : event().queueOf(singerId))
        present.append(entry.song.path);
    if (const auto loaded = event().loaded(); loaded && loaded->singer.id == singerId)
        present.append(loaded->song.path);
    QJsonArray missing;
    const QJsonArray songs = saved[u"queue"].toArray();
    for (const QJsonValue &song : songs) {
        const QString path = song[u"path"].toString(), fileName = path.section(u'/', -1);
        const bool mayHaveMoved = event().songIdForPath(path) == 0;
        const auto same = std::ranges::find_if(present, [&](const QString &file) {
            return file == path || (mayHaveMoved && file.section(u'/', -1) == fileName);
        });
        if (same == present.end())
            missing.append(song);
        else
            present.erase(same); // What was queued twice comes back twice.
    }
    return missing;
}

void RemovedSingers::addSingerWithRestore(const QString &name, bool restoreQueuedSongs)
{
    const QString key = savedKey(name);
    const QJsonObject saved = savedQueue(key);
    const auto picker = restoreQueuedSongs ? SingerRotation::SongPicker::Closed : SingerRotation::SongPicker::AsSet;
    if (!m_features.rotation->addSinger(name, picker) || saved.isEmpty())
        return;

    const int restored = restoreQueuedSongs ? restoreQueue(saved, key) : 0;
    if (restored > 0 || !restoreQueuedSongs)
        forgetQueue(key);
    if (!restoreQueuedSongs)
        return;
    say(u"Restored %1 queued song%2 for %3"_s.arg(QString::number(restored), restored == 1 ? QString() : u"s"_s,
                                                  saved[u"name"].toString(name)));
    m_features.waitTimes->refreshRotationProjection();
}

void RemovedSingers::singerIsHere(const QString &name)
{
    const QString key = normalizedSingerKey(name);
    const QJsonObject saved = savedQueue(key);
    if (!saved.isEmpty() && missingSongs(saved, key).isEmpty())
        forgetQueue(key);
}

void RemovedSingers::forgetQueue(const QString &key)
{
    QJsonObject removed = m_features.venues->activeVenueSession()[removedQueuesKey].toObject();
    removed.remove(key);
    storeRemovedQueues(removed);
    saveSoon();
}

/// The venue's last night stays as it is.
void RemovedSingers::storeRemovedQueues(const QJsonObject &removed)
{
    QJsonObject session = m_features.venues->activeVenueSession();
    session[removedQueuesKey] = removed;
    m_features.venues->storeActiveVenueSession(session);
}

void RemovedSingers::clearEvent()
{
    if (!m_features.venues->activeVenueSession()[removedQueuesKey].toObject().isEmpty())
        storeRemovedQueues({});
}

int RemovedSingers::restoreQueue(const QJsonObject &saved, const QString &key)
{
    kest_core *core = m_features.core.get();
    const int singerId = m_features.rotation->selectedSingerId(); // who has just been added
    SongFinder finder(core, SongFinder::Adding::MediaOnly);
    QList<int> songIds;
    const QJsonArray songs = missingSongs(saved, key);
    for (const QJsonValue &song : songs)
        songIds.append(finder.find(song.toObject()));
    int restored = 0;
    m_features.timeline->edit(u"Restore singer queue"_s, [&] {
        for (const int songId : std::as_const(songIds))
            restored += songId > 0 && kest_core_enqueue(core, songId, singerId) > 0;
        return restored > 0;
    });
    return restored;
}

void RemovedSingers::clearSingerQueue(int index)
{
    kest_core *core = m_features.core.get();
    const int singerId = event().singerIdAt(index);
    if (!m_features.recovery->requireEditableSession() || singerId <= 0)
        return;
    if (event().firstQueueEntryId(singerId) == 0)
        return tell(u"Singer has no queued songs"_s);
    int cleared = 0;
    const auto result = m_features.timeline->edit(u"Clear singer queue"_s, [&] {
        for (int id; (id = event().firstQueueEntryId(singerId)) > 0; ++cleared) {
            if (!kest_core_remove_queued_entry(core, id))
                break;
        }
        return cleared > 0;
    });
    const QString text = u"Cleared %1 queued song%2"_s.arg(QString::number(cleared), cleared == 1 ? QString() : u"s"_s);
    m_features.timeline->report(result, text, text);
}

} // namespace kest::qtquick
