#pragma once
#include <cstdint>
#include <string>

/// The records of one event. Songs are copied into queue and history, so a performance outlives its library entry.
namespace kest::core {

struct Song
{
    std::int32_t id = 0; ///< unique in the library; 0 in a copy whose song has left it
    std::string path;
    std::string title;
    std::string artist;
    std::string format;
    std::string cdgPath;
    std::string karaokeProvider;

    bool operator==(const Song &) const = default;
};

struct Singer
{
    std::int32_t id = 0;
    std::string name;

    bool operator==(const Singer &) const = default;
};

struct QueueEntry
{
    std::int32_t id = 0;
    std::int32_t singerId = 0;
    Song song;
    std::string singerName;

    bool operator==(const QueueEntry &) const = default;
};

struct HistoryEntry
{
    std::int32_t id = 0;
    std::int32_t singerId = 0;
    Song song;
    std::string singerName;
    double playedAt = 0; ///< seconds since 1970, UTC

    bool operator==(const HistoryEntry &) const = default;
};

enum class PlaybackStatus { stopped = 0, playing = 1, paused = 2 };

} // namespace kest::core
