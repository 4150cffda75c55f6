#include "reports/HistoryPanel.h"

#include "base/SingerNames.h"
#include "playback/CurrentSong.h"
#include "remote/RemoteSingers.h"
#include "reports/SessionHistoryTimeline.h"
#include "rotation/QueueActivation.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SongQueueing.h"

#include <QDateTime>
#include <QLocale>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

QString timeOfDay(double playedAt)
{
    const QDateTime time = recordedSeconds(playedAt);
    return time.isValid() ? QLocale::c().toString(time.time(), u"h:mm AP"_s) : u"Unknown"_s;
}

/// Of everything a row shows. Reading it costs a tenth of building the row.
size_t entryFingerprint(kest_core *core, int index, size_t seed)
{
    size_t hash = qHashMulti(seed, kest_core_history_id(core, index), kest_core_history_song_id(core, index),
                             kest_core_history_singer_id(core, index), kest_core_history_played_at(core, index));
    for (const auto text : {kest_core_history_singer_name, kest_core_history_title, kest_core_history_artist,
                            kest_core_history_karaoke_provider, kest_core_history_path})
        hash = qHash(QByteArrayView(text(core, index)), hash);
    return hash;
}

/// The same for a song that the history does not have yet: its row stays when it gets there.
size_t entryFingerprint(const HistoryEntry &entry, size_t seed)
{
    const Song &song = entry.song;
    size_t hash = qHashMulti(seed, entry.id, song.id, entry.singer.id, entry.playedAt);
    for (const QString &text : {entry.singer.name, song.title, song.artist, song.karaokeProvider, song.path})
        hash = qHash(QByteArrayView(text.toUtf8()), hash);
    return hash;
}

QString titleOf(const Song &song)
{
    return song.title.isEmpty() ? u"Untitled"_s : song.title;
}

QVariantMap historyRow(const HistoryEntry &entry, const QSet<QString> &regulars)
{
    const QString key = normalizedSingerKey(entry.singer.name);
    return {{u"id"_s, entry.id},
            {u"songId"_s, entry.song.id},
            {u"singerId"_s, entry.singer.id},
            {u"singerKey"_s, key},
            {u"venueRegular"_s, regulars.contains(key)},
            {u"singer"_s, entry.singer.name},
            {u"title"_s, titleOf(entry.song)},
            {u"provider"_s, entry.song.karaokeProvider},
            {u"artist"_s, entry.song.artist},
            {u"path"_s, entry.song.path},
            {u"playedAt"_s, entry.playedAt},
            {u"played"_s, timeOfDay(entry.playedAt)}};
}

QString historyText(const HistoryEntry &entry)
{
    const QString &artist = entry.song.artist;
    return u"%1 - %2%3"_s.arg(entry.singer.name, titleOf(entry.song), artist.isEmpty() ? QString() : u" / "_s + artist);
}

/// How many of the known rows, from the top, are the end of the new ones. All others are new.
qsizetype keptRows(const QList<size_t> &known, const QList<size_t> &now)
{
    const qsizetype from = known.isEmpty() ? -1 : now.indexOf(known.first());
    const qsizetype kept = from < 0 ? 0 : now.size() - from;
    return kept <= known.size() && now.last(kept) == known.first(kept) ? kept : 0;
}

} // namespace

void HistoryPanel::showHistoryDialog()
{
    m_historyDialogVisible = true;
    tell(u"History visible"_s);
}

void HistoryPanel::hideHistoryDialog()
{
    m_historyDialogVisible = false;
    tell(u"History hidden"_s);
}

void HistoryPanel::replayHistoryEntry(int historyIndex, int singerIndex)
{
    const std::optional<HistoryEntry> entry = entryOfRow(historyIndex);
    const std::optional<Singer> singer = event().singerAt(singerIndex);
    if (entry && singer && m_features.timeline->ensureEventEditable())
        m_features.activation->replay(entry->id, singer->id);
}

void HistoryPanel::reAddHistoryEntry(int historyIndex, int singerIndex)
{
    const std::optional<HistoryEntry> entry = entryOfRow(historyIndex);
    if (!m_features.timeline->ensureEventEditable() || !entry)
        return;
    const int singerId = event().singerIdAt(singerIndex);
    if (singerId <= 0)
        return tell(u"Select a singer before re-adding history"_s);
    m_features.queueing->request({{entry->song.id}, singerId});
}

void HistoryPanel::revealHistoryEntry(int historyIndex)
{
    const std::optional<HistoryEntry> entry = entryOfRow(historyIndex);
    if (!entry)
        return;
    showFiles({entry->song.path}, u"Opened history media location"_s);
}

int HistoryPanel::performanceCount() const
{
    return event().historyCount() + m_features.currentSong->endedPerformance().has_value();
}

std::optional<HistoryEntry> HistoryPanel::performanceAt(int index) const
{
    return index == event().historyCount() ? m_features.currentSong->endedPerformance() : event().historyEntryAt(index);
}

std::optional<HistoryEntry> HistoryPanel::entryOfRow(int row) const
{
    return performanceAt(m_publishedHistoryOrder.value(row, -1));
}

size_t HistoryPanel::fingerprintOf(int performance, size_t seed) const
{
    return performance < event().historyCount() ? entryFingerprint(m_features.core.get(), performance, seed)
                                                : entryFingerprint(*performanceAt(performance), seed);
}

int HistoryPanel::rebuildHistoryRows()
{
    const int total = performanceCount();
    const int oldest = std::max(0, total - kest_core_limit_2000());
    const QSet<QString> &regulars = m_features.remoteSingers->venueRegularKeys();
    const size_t seed = qHash(regulars);
    QList<size_t> fingerprints;
    m_publishedHistoryOrder.clear();
    for (int index = total - 1; index >= oldest; --index) {
        m_publishedHistoryOrder.append(index);
        fingerprints.append(fingerprintOf(index, seed));
    }
    if (fingerprints == m_fingerprints)
        return total;

    const qsizetype kept = keptRows(std::exchange(m_fingerprints, fingerprints), fingerprints);
    m_history.resize(kept);
    m_historyRows.resize(kept);
    for (qsizetype at = fingerprints.size() - kept - 1; at >= 0; --at) {
        const HistoryEntry entry = *entryOfRow(int(at));
        m_historyRows.prepend(historyRow(entry, regulars));
        m_history.prepend(historyText(entry));
    }
    m_historyRowsKept = int(kept);
    ++m_historyRowsRevision;
    countPerformances();
    return total;
}

void HistoryPanel::countPerformances()
{
    const QString singerKey = u"singerId"_s, timeKey = u"playedAt"_s;
    m_performancesPerSinger.clear();
    m_lastPerformances.clear();
    for (const QVariant &value : std::as_const(m_historyRows)) {
        const QVariantMap row = value.toMap();
        const int singerId = row[singerKey].toInt();
        ++m_performancesPerSinger[singerId];
        double &last = m_lastPerformances[singerId];
        last = std::max(last, row[timeKey].toDouble());
    }
}

bool HistoryPanel::rowsAreBehind() const
{
    const int count = performanceCount();
    const size_t seed = qHash(m_features.remoteSingers->venueRegularKeys());
    return count == 0 ? !m_fingerprints.isEmpty() : m_fingerprints.value(0) != fingerprintOf(count - 1, seed);
}

} // namespace kest::qtquick
