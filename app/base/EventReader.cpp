#include "base/EventReader.h"

#include "base/Literals.h"
#include "base/SingerNames.h"

namespace kest::qtquick {

QString playbackStatusText(PlaybackStatus status)
{
    if (status == PlaybackStatus::Stopped)
        return u"stopped"_s;
    return status == PlaybackStatus::Playing ? u"playing"_s : u"paused"_s;
}

PlaybackStatus EventReader::status() const
{
    const std::string_view text = kest_core_playback_status(m_core);
    if (text == "playing")
        return PlaybackStatus::Playing;
    return text == "paused" ? PlaybackStatus::Paused : PlaybackStatus::Stopped;
}

std::optional<LoadedPerformance> EventReader::loaded() const
{
    const int songId = loadedSongId();
    if (songId <= 0)
        return std::nullopt;
    return LoadedPerformance{{loadedSingerId(), coreText(kest_core_current_singer_name(m_core))},
                             {songId, coreText(kest_core_current_path(m_core)),
                              coreText(kest_core_current_title(m_core)), coreText(kest_core_current_artist(m_core)),
                              coreText(kest_core_current_cdg_path(m_core)),
                              coreText(kest_core_current_karaoke_provider(m_core))}};
}

QList<Singer> EventReader::singers() const
{
    QList<Singer> all;
    while (auto next = singerAt(int(all.size())))
        all.append(std::move(*next));
    return all;
}

QList<int> EventReader::singerIds() const
{
    QList<int> ids;
    for (int index = 0, count = singerCount(); index < count; ++index)
        ids.append(singerIdAt(index));
    return ids;
}

std::optional<Singer> EventReader::singerAt(int index) const
{
    const int id = singerIdAt(index);
    if (id <= 0)
        return std::nullopt;
    return Singer{id, coreText(kest_core_singer_name(m_core, index))};
}

int EventReader::singerIndex(int singerId) const
{
    const int count = singerId > 0 ? singerCount() : 0;
    for (int index = 0; index < count; ++index) {
        if (singerIdAt(index) == singerId)
            return index;
    }
    return -1;
}

std::optional<Singer> EventReader::singerNamed(const QString &name) const
{
    const QString key = normalizedSingerKey(name);
    std::optional<Singer> found;
    for (const Singer &candidate : singers()) {
        if (candidate.name == name)
            return candidate;
        if (!found && normalizedSingerKey(candidate.name) == key)
            found = candidate;
    }
    return found;
}

QList<QueueEntry> EventReader::queue() const
{
    QList<QueueEntry> all;
    while (auto next = queueEntryAt(int(all.size())))
        all.append(std::move(*next));
    return all;
}

QList<QueueEntry> EventReader::queueOf(int singerId) const
{
    QList<QueueEntry> own;
    for (int index = 0, count = queueCount(); index < count; ++index) {
        if (kest_core_queue_singer_id(m_core, index) != singerId)
            continue;
        if (auto entry = queueEntryAt(index))
            own.append(std::move(*entry));
    }
    return own;
}

std::optional<QueueEntry> EventReader::queueEntryAt(int index) const
{
    const int id = kest_core_queue_id(m_core, index);
    if (id <= 0)
        return std::nullopt;
    return QueueEntry{id,
                      {kest_core_queue_singer_id(m_core, index), coreText(kest_core_queue_singer_name(m_core, index))},
                      {kest_core_queue_song_id(m_core, index), coreText(kest_core_queue_path(m_core, index)),
                       coreText(kest_core_queue_title(m_core, index)), coreText(kest_core_queue_artist(m_core, index)),
                       coreText(kest_core_queue_cdg_path(m_core, index)),
                       coreText(kest_core_queue_karaoke_provider(m_core, index))}};
}

int EventReader::queueIndex(int entryId) const
{
    const int count = entryId > 0 ? queueCount() : 0;
    for (int index = 0; index < count; ++index) {
        if (kest_core_queue_id(m_core, index) == entryId)
            return index;
    }
    return -1;
}

int EventReader::firstQueueEntryId(int singerId) const
{
    const int count = singerId > 0 ? queueCount() : 0;
    for (int index = 0; index < count; ++index) {
        if (kest_core_queue_singer_id(m_core, index) == singerId)
            return kest_core_queue_id(m_core, index);
    }
    return 0;
}

QList<HistoryEntry> EventReader::history(int limit) const
{
    const int count = historyCount();
    QList<HistoryEntry> all;
    for (int index = limit < 0 ? 0 : std::max(0, count - limit); index < count; ++index) {
        if (auto entry = historyEntryAt(index))
            all.append(std::move(*entry));
    }
    return all;
}

std::optional<HistoryEntry> EventReader::historyEntryAt(int index) const
{
    if (index < 0 || index >= historyCount())
        return std::nullopt;
    return HistoryEntry{
        kest_core_history_id(m_core, index),
        {kest_core_history_singer_id(m_core, index), coreText(kest_core_history_singer_name(m_core, index))},
        {kest_core_history_song_id(m_core, index), coreText(kest_core_history_path(m_core, index)),
         coreText(kest_core_history_title(m_core, index)), coreText(kest_core_history_artist(m_core, index)),
         coreText(kest_core_history_cdg_path(m_core, index)),
         coreText(kest_core_history_karaoke_provider(m_core, index))},
        kest_core_history_played_at(m_core, index)};
}

std::optional<Song> EventReader::songAt(int index) const
{
    const int id = kest_core_song_id(m_core, index);
    if (id <= 0)
        return std::nullopt;
    return Song{id,
                coreText(kest_core_song_path(m_core, index)),
                coreText(kest_core_song_title(m_core, index)),
                coreText(kest_core_song_artist(m_core, index)),
                coreText(kest_core_song_cdg_path(m_core, index)),
                coreText(kest_core_song_karaoke_provider(m_core, index))};
}

} // namespace kest::qtquick
