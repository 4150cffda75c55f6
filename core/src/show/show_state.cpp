#include "show/show_state.h"

#include "support/text.h"

#include <algorithm>
#include <cmath>

namespace kest::core {

const char *nameOf(PlaybackStatus status)
{
    switch (status) {
    case PlaybackStatus::stopped:
        return "stopped";
    case PlaybackStatus::playing:
        return "playing";
    case PlaybackStatus::paused:
        return "paused";
    }
    return "unknown";
}

ShowState::ShowState(SongLibrary library) : m_library(std::make_shared<SongLibrary>(std::move(library))) {}

const Singer *ShowState::findSinger(std::int32_t id) const
{
    const auto found = std::ranges::find(m_singers, id, &Singer::id);
    return found == m_singers.end() ? nullptr : &*found;
}

std::int32_t ShowState::addSinger(std::string name)
{
    if (m_singers.size() >= maxSingers || m_singerIds.exhausted())
        return 0;
    name = trimmedText(std::move(name));
    m_singers.push_back({m_singerIds.next, name.empty() ? "Singer" : std::move(name)});
    return m_singerIds.take();
}

bool ShowState::renameSinger(std::int32_t singerId, std::string name)
{
    name = trimmedText(std::move(name));
    const auto singer = std::ranges::find(m_singers, singerId, &Singer::id);
    if (name.empty() || singer == m_singers.end())
        return false;
    for (QueueEntry &entry : m_queue) {
        if (entry.singerId == singerId)
            entry.singerName = name;
    }
    if (m_current && m_current->singerId == singerId)
        m_current->singerName = name;
    singer->name = std::move(name);
    return true;
}

bool ShowState::deleteSinger(std::int32_t singerId)
{
    if (std::erase_if(m_singers, [=](const Singer &singer) { return singer.id == singerId; }) == 0)
        return false;
    std::erase_if(m_queue, [=](const QueueEntry &entry) { return entry.singerId == singerId; });
    if (m_current && m_current->singerId == singerId)
        clearCurrent();
    return true;
}

bool ShowState::moveSingerBefore(std::int32_t singerId, std::int32_t beforeSingerId)
{
    if (singerId == beforeSingerId)
        return true;
    const auto singer = std::ranges::find(m_singers, singerId, &Singer::id);
    const auto before = std::ranges::find(m_singers, beforeSingerId, &Singer::id);
    if (singer == m_singers.end() || (beforeSingerId != 0 && before == m_singers.end()))
        return false;
    if (singer < before)
        std::rotate(singer, singer + 1, before);
    else
        std::rotate(before, singer, singer + 1);
    return true;
}

bool ShowState::play()
{
    if (!m_current)
        return false;
    m_playbackStatus = PlaybackStatus::playing;
    return true;
}

void ShowState::pause()
{
    if (m_playbackStatus == PlaybackStatus::playing)
        m_playbackStatus = PlaybackStatus::paused;
}

void ShowState::stop()
{
    m_playbackStatus = PlaybackStatus::stopped;
}

void ShowState::setMusicVolume(double volume)
{
    if (std::isfinite(volume))
        m_musicVolume = std::clamp(volume, 0.0, 1.0);
}

void ShowState::clearCurrent()
{
    m_current.reset();
    stop();
}

void ShowState::clearQueue()
{
    m_queue.clear();
}

void ShowState::resetEvent()
{
    m_singers.clear();
    m_queue.clear();
    m_history.clear();
    clearCurrent();
}

} // namespace kest::core
