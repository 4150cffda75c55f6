#include "show/show_state.h"
#include "support/paths.h"
#include "support/text.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace kest::core {
namespace {

double secondsSince1970()
{
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

} // namespace

std::vector<QueueEntry>::iterator ShowState::findQueued(std::int32_t id)
{
    return std::ranges::find(m_queue, id, &QueueEntry::id);
}

std::int32_t ShowState::enqueue(std::int32_t songId, std::int32_t singerId)
{
    const Song *song = findSongById(songId);
    const Singer *singer = findSinger(singerId);
    if (!song || !singer || m_queue.size() >= maxQueueEntries || m_queueIds.exhausted())
        return 0;
    m_queue.push_back({m_queueIds.next, singerId, *song, singer->name});
    return m_queueIds.take();
}

std::int32_t ShowState::enqueueForSingerName(std::int32_t songId, std::string name)
{
    if (!findSongById(songId) || m_queue.size() >= maxQueueEntries || m_queueIds.exhausted())
        return 0;
    const IdCounter singerIds = m_singerIds;
    const std::int32_t singerId = addSinger(std::move(name));
    if (singerId == 0)
        return 0;
    try {
        return enqueue(songId, singerId);
    } catch (...) {
        m_singers.pop_back();
        m_singerIds = singerIds;
        throw;
    }
}

bool ShowState::removeQueuedEntry(std::int32_t entryId)
{
    const auto entry = findQueued(entryId);
    if (entry == m_queue.end())
        return false;
    m_queue.erase(entry);
    return true;
}

/// The nearest entry of the same singer in that direction, or the end.
std::vector<QueueEntry>::iterator ShowState::neighbour(std::vector<QueueEntry>::iterator entry, int direction)
{
    const auto sameSinger = [entry](const QueueEntry &other) { return other.singerId == entry->singerId; };
    if (direction > 0)
        return std::find_if(entry + 1, m_queue.end(), sameSinger);
    const auto earlier = std::find_if(std::reverse_iterator(entry), m_queue.rend(), sameSinger);
    return earlier == m_queue.rend() ? m_queue.end() : earlier.base() - 1;
}

bool ShowState::moveQueuedEntry(std::int32_t entryId, std::int32_t direction)
{
    const auto entry = findQueued(entryId);
    if (direction == 0 || entry == m_queue.end())
        return false;
    const auto other = neighbour(entry, direction);
    if (other == m_queue.end())
        return false;
    std::swap(*entry, *other);
    return true;
}

bool ShowState::moveQueuedEntryToTop(std::int32_t entryId)
{
    auto entry = findQueued(entryId);
    if (entry == m_queue.end())
        return false;
    bool moved = false;
    for (auto earlier = neighbour(entry, -1); earlier != m_queue.end(); earlier = neighbour(entry, -1)) {
        std::swap(*entry, *earlier);
        entry = earlier;
        moved = true;
    }
    return moved;
}

bool ShowState::moveQueuedEntryToSingerBefore(std::int32_t entryId, std::int32_t singerId, std::int32_t beforeEntryId)
{
    const Singer *singer = findSinger(singerId);
    if (!singer)
        return false;
    if (beforeEntryId == entryId)
        return true;
    const auto entry = findQueued(entryId);
    const auto before = findQueued(beforeEntryId);
    if (entry == m_queue.end() || (beforeEntryId != 0 && (before == m_queue.end() || before->singerId != singerId)))
        return false;

    std::string singerName = singer->name;
    QueueEntry moved = std::move(*entry);
    m_queue.erase(entry);
    moved.singerId = singerId;
    moved.singerName = std::move(singerName);
    auto place = findQueued(beforeEntryId);
    if (beforeEntryId == 0) {
        const auto ofSinger = [=](const QueueEntry &other) { return other.singerId == singerId; };
        const auto last = std::find_if(m_queue.rbegin(), m_queue.rend(), ofSinger);
        place = last == m_queue.rend() ? m_queue.end() : last.base();
    }
    m_queue.insert(place, std::move(moved));
    return true;
}

void ShowState::load(QueueEntry entry)
{
    m_current = std::move(entry);
    stop();
}

bool ShowState::activateQueuedEntry(std::int32_t entryId)
{
    const auto entry = findQueued(entryId);
    if (entry == m_queue.end())
        return false;
    if (m_current) {
        std::swap(*entry, *m_current);
        std::rotate(m_queue.begin(), entry, entry + 1);
        stop();
    } else {
        load(std::move(*entry));
        m_queue.erase(entry);
    }
    return true;
}

bool ShowState::appendHistory(HistoryEntry entry)
{
    if (m_historyIds.exhausted())
        return false;
    if (m_history.size() >= maxHistoryEntries)
        m_history.erase(m_history.begin(), m_history.end() - (maxHistoryEntries - 1));
    entry.id = m_historyIds.next;
    m_history.push_back(std::move(entry));
    m_historyIds.take();
    return true;
}

bool ShowState::recordCurrent()
{
    if (!m_current)
        return true;
    if (!appendHistory({0, m_current->singerId, m_current->song, m_current->singerName, secondsSince1970()}))
        return false;
    m_current.reset();
    return true;
}

bool ShowState::advance()
{
    if (!recordCurrent())
        return false;
    if (m_queue.empty()) {
        stop();
        return false;
    }
    load(std::move(m_queue.front()));
    m_queue.erase(m_queue.begin());
    return true;
}

bool ShowState::advanceForSinger(std::int32_t singerId)
{
    const auto entry = std::ranges::find(m_queue, singerId, &QueueEntry::singerId);
    if (!findSinger(singerId) || entry == m_queue.end() || !recordCurrent())
        return false;
    load(std::move(*entry));
    m_queue.erase(entry);
    return true;
}

/// Loads a song as a new performance. The one it displaces goes to the front of the queue.
bool ShowState::loadAgain(const Song &song, const Singer &singer)
{
    if (m_queueIds.exhausted() || (m_current && m_queue.size() >= maxQueueEntries))
        return false;
    QueueEntry next{m_queueIds.next, singer.id, song, singer.name};
    if (m_current)
        m_queue.insert(m_queue.begin(), std::move(*m_current));
    m_queueIds.take();
    load(std::move(next));
    return true;
}

bool ShowState::previous()
{
    const auto canBeSung = [this](const HistoryEntry &entry) {
        const Song *song = findSongById(entry.song.id);
        return song && song->path == entry.song.path && findSinger(entry.singerId);
    };
    const auto newest = std::find_if(m_history.rbegin(), m_history.rend(), canBeSung);
    if (newest == m_history.rend() || !loadAgain(newest->song, *findSinger(newest->singerId)))
        return false;
    m_history.erase(newest.base() - 1);
    return true;
}

bool ShowState::replayHistoryEntry(std::int32_t historyId, std::int32_t singerId)
{
    const auto entry = std::ranges::find(m_history, historyId, &HistoryEntry::id);
    const Singer *singer = findSinger(singerId);
    if (entry == m_history.end() || !singer)
        return false;
    const Song *song = findSongById(entry->song.id);
    if (!song || song->path != entry->song.path)
        return false;
    if (m_current && m_current->singerId == singerId && m_current->song.id == song->id &&
        m_current->song.path == song->path) {
        stop();
        return true;
    }
    return loadAgain(*song, *singer);
}

bool ShowState::restoreCurrent(std::int32_t songId, std::int32_t singerId)
{
    const Song *song = findSongById(songId);
    const Singer *singer = findSinger(singerId);
    if (!song || !singer || m_queueIds.exhausted())
        return false;
    load({m_queueIds.next, singerId, *song, singer->name});
    m_queueIds.take();
    return true;
}

bool ShowState::restoreHistoryEntry(std::int32_t songId, std::int32_t singerId, std::string singerName, double playedAt)
{
    const Song *song = findSongById(songId);
    return song && restoreHistoryEntryForPath(*song, singerId, std::move(singerName), playedAt);
}

bool ShowState::restoreHistoryEntryForPath(Song song, std::int32_t singerId, std::string singerName, double playedAt)
{
    if (song.path.empty() || singerId < 0 || !std::isfinite(playedAt) || playedAt < 0)
        return false;
    if (const Song *known = findSongByPath(song.path)) {
        song = *known;
    } else {
        song.id = 0;
        if (song.title.empty())
            song.title = titleFromPath(song.path);
    }
    singerName = trimmedText(std::move(singerName));
    if (singerName.empty()) {
        const Singer *singer = findSinger(singerId);
        singerName = singer ? singer->name : "Singer";
    }
    return appendHistory({0, singerId, std::move(song), std::move(singerName), playedAt});
}

} // namespace kest::core
