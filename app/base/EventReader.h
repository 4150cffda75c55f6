#pragma once
#include "kest_core.h"

#include <QList>
#include <QString>

#include <optional>

namespace kest::qtquick {

enum class PlaybackStatus { Stopped, Playing, Paused };

/// "stopped", "playing" or "paused", as QML and JSON know it.
QString playbackStatusText(PlaybackStatus status);

struct Song
{
    int id = 0; ///< 0 for a sung song that has left the library.
    QString path;
    QString title;
    QString artist;
    QString cdgPath;
    QString karaokeProvider;

    bool operator==(const Song &) const = default;
};

struct Singer
{
    int id = 0;
    QString name;

    bool operator==(const Singer &) const = default;
};

struct QueueEntry
{
    int id = 0;
    Singer singer;
    Song song;

    bool operator==(const QueueEntry &) const = default;
};

struct HistoryEntry
{
    int id = 0;
    Singer singer; ///< May have left since.
    Song song;
    double playedAt = 0; ///< Unix seconds.
};

struct LoadedPerformance
{
    Singer singer;
    Song song;
};

/// Reads an event as values. It owns nothing and is made where it is needed. Any thread may read, but only the GUI
/// thread, which alone edits rotation and queue, sees one state from call to call.
/// Ids are positive and 0 means nobody; a position is -1 when there is none. The lists are copies: in a loop, ask once.
class EventReader
{
public:
    explicit EventReader(kest_core *core) : m_core(core) {}

    PlaybackStatus status() const;
    bool isPlaying() const { return status() == PlaybackStatus::Playing; }
    bool isStopped() const { return status() == PlaybackStatus::Stopped; }

    std::optional<LoadedPerformance> loaded() const;
    int loadedSingerId() const { return kest_core_current_singer_id(m_core); }
    int loadedSongId() const { return kest_core_current_song_id(m_core); }

    /// The rotation, first singer first.
    QList<Singer> singers() const;
    QList<int> singerIds() const;
    int singerCount() const { return kest_core_singer_count(m_core); }
    int singerIdAt(int index) const { return kest_core_singer_id(m_core, index); }
    std::optional<Singer> singerAt(int index) const;
    int singerIndex(int singerId) const;
    std::optional<Singer> singer(int singerId) const { return singerAt(singerIndex(singerId)); }
    /// By `normalizedSingerKey`; among several, the one who is spelt exactly so.
    std::optional<Singer> singerNamed(const QString &name) const;

    /// One queue for all singers, without the loaded performance.
    QList<QueueEntry> queue() const;
    QList<QueueEntry> queueOf(int singerId) const;
    int queueCount() const { return kest_core_queue_count(m_core); }
    std::optional<QueueEntry> queueEntryAt(int index) const;
    int queueIndex(int entryId) const;
    std::optional<QueueEntry> queueEntry(int entryId) const { return queueEntryAt(queueIndex(entryId)); }
    int firstQueueEntryId(int singerId) const;

    /// Oldest first; with a limit, only so many of the newest.
    QList<HistoryEntry> history(int limit = -1) const;
    int historyCount() const { return kest_core_history_count(m_core); }
    std::optional<HistoryEntry> historyEntryAt(int index) const;

    int songCount() const { return kest_core_song_count(m_core); }
    std::optional<Song> songAt(int index) const;
    std::optional<Song> song(int songId) const { return songAt(kest_core_song_index_for_id(m_core, songId)); }
    int songIdForPath(const QString &path) const
    {
        return kest_core_song_id_for_path(m_core, path.toUtf8().constData());
    }

private:
    kest_core *m_core;
};

/// A copy of a text that the core has answered.
inline QString coreText(const char *text)
{
    return QString::fromUtf8(text ? text : "");
}

} // namespace kest::qtquick
