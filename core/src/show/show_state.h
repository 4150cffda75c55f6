#pragma once
#include "library/song_library.h"

#include <cstddef>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace kest::core {

struct HistorySnapshot;

/// "stopped", "playing" or "paused".
const char *nameOf(PlaybackStatus status);

/// The state of one karaoke event. An operation on an id does all it says, or answers 0 and changes nothing.
/// There is no lock in here: the owner sees to it that one thread at a time uses the object.
class ShowState
{
public:
    static constexpr std::size_t maxSingers = 10000;
    static constexpr std::size_t maxQueueEntries = 100000;
    static constexpr std::size_t maxHistoryEntries = 100000;

    explicit ShowState(SongLibrary library = SongLibrary());

    const std::vector<Song> &songList() const { return m_library->songs(); }
    const std::vector<Singer> &singerList() const { return m_singers; }
    const std::vector<QueueEntry> &queueList() const { return m_queue; }
    const std::vector<HistoryEntry> &historyList() const { return m_history; }
    std::int32_t nextHistoryId() const { return m_historyIds.next; }
    const std::optional<QueueEntry> &currentEntry() const { return m_current; }
    PlaybackStatus playbackStatus() const { return m_playbackStatus; }
    double musicVolume() const { return m_musicVolume; }

    // Rotation
    std::int32_t addSinger(std::string name);
    bool renameSinger(std::int32_t singerId, std::string name);
    bool deleteSinger(std::int32_t singerId);
    bool moveSingerBefore(std::int32_t singerId, std::int32_t beforeSingerId);

    // Playback
    bool play();
    void pause();
    void stop();
    void setMusicVolume(double volume);

    void clearCurrent();
    void clearQueue();
    void resetEvent();

    // Queue
    std::int32_t enqueue(std::int32_t songId, std::int32_t singerId);
    /// Always makes a new singer, even when one has the name already.
    std::int32_t enqueueForSingerName(std::int32_t songId, std::string name);
    bool removeQueuedEntry(std::int32_t entryId);
    bool moveQueuedEntry(std::int32_t entryId, std::int32_t direction);
    bool moveQueuedEntryToTop(std::int32_t entryId);
    bool moveQueuedEntryToSingerBefore(std::int32_t entryId, std::int32_t singerId, std::int32_t beforeEntryId);

    // Performances
    bool activateQueuedEntry(std::int32_t entryId);
    /// Records the loaded performance even when nothing is left to load.
    bool advance();
    bool advanceForSinger(std::int32_t singerId);
    bool previous();
    bool replayHistoryEntry(std::int32_t historyId, std::int32_t singerId);

    // A saved event comes back
    bool restoreCurrent(std::int32_t songId, std::int32_t singerId);
    bool restoreHistoryEntry(std::int32_t songId, std::int32_t singerId, std::string singerName, double playedAt);
    bool restoreHistoryEntryForPath(Song song, std::int32_t singerId, std::string singerName, double playedAt);

    // Library
    const Song *findSongById(std::int32_t id) const { return m_library->findById(id); }
    const Song *findSongByPath(std::string_view path) const { return m_library->findByPath(path); }
    std::size_t providerCount() const { return m_library->providerCount(); }
    std::int32_t addSong(Song song);
    std::int32_t addAbsentSong(Song song);
    std::int32_t addSongOperation(const std::string &path, std::string title, std::string artist, std::string format);
    void changeLibrary(std::vector<Song> songs, LibraryChange change);

    /// The library as it is now. Whoever lets go of it must hold the state's lock, or know that the state has moved on.
    std::shared_ptr<const SongLibrary> library() const { return m_library; }
    /// Puts a library in place that was made from the present one. Queue, loaded performance and history follow their
    /// songs by path. Answers the old library, so that it can be freed where nobody waits.
    std::shared_ptr<const SongLibrary> installLibrary(std::shared_ptr<SongLibrary> next, LibraryChange change);

    // Undo and redo
    HistorySnapshot captureHistorySnapshot() const;
    /// Puts singers, queue and loaded performance back, all or nothing.
    bool applyHistorySnapshot(HistorySnapshot snapshot);
    /// Lifts the id counters of the state and of `live`, a capture of it, to those of `reference`.
    bool raiseIdCounters(HistorySnapshot &live, const HistorySnapshot &reference);

private:
    SongLibrary &editableLibrary();
    std::vector<Song> queuedSongsMissingIn(const SongLibrary &next) const;

    const Singer *findSinger(std::int32_t id) const;
    std::vector<QueueEntry>::iterator findQueued(std::int32_t id);
    std::vector<QueueEntry>::iterator neighbour(std::vector<QueueEntry>::iterator entry, int direction);

    bool appendHistory(HistoryEntry entry);
    bool recordCurrent();
    void load(QueueEntry entry);
    bool loadAgain(const Song &song, const Singer &singer);

    std::shared_ptr<SongLibrary> m_library;
    std::vector<Singer> m_singers;
    std::vector<QueueEntry> m_queue;
    std::optional<QueueEntry> m_current;
    std::vector<HistoryEntry> m_history;
    PlaybackStatus m_playbackStatus = PlaybackStatus::stopped;
    double m_musicVolume = 0.85;
    IdCounter m_singerIds;
    IdCounter m_queueIds;
    IdCounter m_historyIds;
};

} // namespace kest::core
