#include "rotation/QueueRows.h"

#include "base/SingerNames.h"
#include "base/TextChoice.h"
#include "library/MediaFolders.h"
#include "playback/CurrentSong.h"
#include "playback/QueuedMedia.h"
#include "playback/Seeking.h"
#include "playback/Transport.h"
#include "remote/RemoteSingers.h"
#include "rotation/SingerRotation.h"
#include "rotation/WaitTimes.h"

#include <QDateTime>
#include <QSet>

namespace kest::qtquick {

/// Most edits leave most of a long queue as it is, and those rows stay.
void QueueRows::collectEntries()
{
    const QList<QueueEntry> known = std::exchange(m_entries, event().queue());
    const QSet<QString> &regulars = m_features.remoteSingers->venueRegularKeys();
    m_rowMarks.resize(m_entries.size());
    m_queue.resize(m_entries.size());
    m_queueRows.resize(m_entries.size());
    m_countBySinger.clear();
    auto &queuedAt = m_features.rotation->marks.queueEntryQueuedAt;
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    for (int index = 0; index < m_entries.size(); ++index) {
        const QueueEntry &entry = m_entries.at(index);
        if (!queuedAt.contains(entry.id))
            queuedAt.insert(entry.id, now);
        const RowMarks marks{regulars.contains(normalizedSingerKey(entry.singer.name)), queuedAt.value(entry.id),
                             m_features.mediaFolders->queueMediaIssue(entry.song.path, entry.song.cdgPath)};
        ++m_countBySinger[entry.singer.id];
        if (entry == known.value(index) && marks == m_rowMarks.at(index))
            continue;
        m_rowMarks[index] = marks;
        m_queue[index] = u"%1. %2 - %3%4"_s.arg(QString::number(index + 1), entry.singer.name,
                                                orElse(entry.song.title, u"Untitled"_s),
                                                entry.song.artist.isEmpty() ? QString() : u" / "_s + entry.song.artist);
        m_queueRows[index] = queueRow(index, entry, marks);
    }
    ++m_queueRowsRevision;
}

QVariantMap QueueRows::queueRow(int index, const QueueEntry &entry, const RowMarks &marks)
{
    const auto &[id, singer, song] = entry;
    return {
        {u"number"_s, index + 1},
        {u"queueIndex"_s, index},
        {u"actionQueueIndex"_s, index},
        {u"id"_s, id},
        {u"actionQueueId"_s, id},
        {u"singerId"_s, singer.id},
        {u"songId"_s, song.id},
        {u"singerKey"_s, normalizedSingerKey(singer.name)},
        {u"venueRegular"_s, marks.venueRegular},
        {u"singer"_s, singer.name},
        {u"title"_s, orElse(song.title, u"Untitled"_s)},
        {u"artist"_s, orElse(song.artist, u"Unknown artist"_s)},
        {u"provider"_s, song.karaokeProvider},
        {u"queuedAt"_s, double(marks.queuedAt)},
        {u"path"_s, song.path},
        {u"cdgPath"_s, song.cdgPath},
        {u"issue"_s, marks.issue},
    };
}

void QueueRows::rebuildSelectedSingerQueueRows()
{
    m_selectedSingerQueueRows.clear();
    const int singerId = m_features.rotation->selectedSingerId();
    if (singerId <= 0)
        return;
    if (singerId == event().loadedSingerId() && m_features.currentSong->hasLoadedPerformance())
        m_selectedSingerQueueRows.append(playingRow(singerId));
    for (const QVariant &value : std::as_const(m_queueRows)) {
        QVariantMap row = value.toMap();
        if (row.value(u"singerId"_s).toInt() != singerId)
            continue;
        row[u"number"_s] = int(m_selectedSingerQueueRows.size()) + 1;
        row[u"playing"_s] = false;
        m_selectedSingerQueueRows.append(row);
    }
}

QVariantMap QueueRows::playingRow(int singerId) const
{
    const CurrentSong &song = *m_features.currentSong;
    const int songId = event().loadedSongId();
    const int actionId = m_features.transport->loadedPerformanceQueueEntryId(singerId);
    const double duration = m_features.seeking->playbackDurationMilliseconds();
    const QString singerKey = normalizedSingerKey(song.currentSinger());
    return {
        {u"number"_s, 1},
        {u"queueIndex"_s, -1},
        {u"actionQueueIndex"_s, event().queueIndex(actionId)},
        {u"actionQueueId"_s, actionId},
        {u"id"_s, -songId},
        {u"singerId"_s, singerId},
        {u"songId"_s, songId},
        {u"singerKey"_s, singerKey},
        {u"venueRegular"_s, m_features.remoteSingers->venueRegularKeys().contains(singerKey)},
        {u"singer"_s, song.currentSinger()},
        {u"title"_s, orElse(song.currentTitle(), u"Untitled"_s)},
        {u"artist"_s, orElse(song.currentArtist(), u"Unknown artist"_s)},
        {u"path"_s, song.currentPath()},
        {u"cdgPath"_s, song.currentCdgPath()},
        {u"duration"_s, m_features.waitTimes->queueEntryDurationText(song.currentPath())},
        {u"durationMilliseconds"_s,
         duration > 0 ? qint64(duration + 0.5) : m_features.queuedMedia->durationMilliseconds(song.currentPath())},
        {u"issue"_s, QString()},
        {u"playing"_s, true},
    };
}

} // namespace kest::qtquick
