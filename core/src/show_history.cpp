#include "history_step.h"
#include "show_state.h"
#include "text.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace kest::core {
namespace {

QueueEntryRef refOf(const QueueEntry &entry)
{
    return {entry.id, entry.singerId, entry.song.id};
}

/// Turns a snapshot's references back into full entries, as long as each one holds.
class EntryBuilder
{
public:
    EntryBuilder(const ShowState &state, const std::vector<Singer> &singers) : m_state(state)
    {
        m_names.reserve(singers.size());
        for (const Singer &singer : singers)
            m_names.emplace(singer.id, &singer.name);
    }

    std::optional<QueueEntry> build(const QueueEntryRef &ref)
    {
        const auto name = m_names.find(ref.singerId);
        const Song *song = m_state.findSongById(ref.songId);
        if (name == m_names.end() || !song || ref.id < 1 || !m_ids.insert(ref.id).second)
            return std::nullopt;
        m_highestId = std::max(m_highestId, ref.id);
        return QueueEntry{ref.id, ref.singerId, *song, *name->second};
    }

    std::int32_t highestId() const { return m_highestId; }

private:
    const ShowState &m_state;
    std::unordered_map<std::int32_t, const std::string *> m_names;
    std::unordered_set<std::int32_t> m_ids;
    std::int32_t m_highestId = 0;
};

/// Cleans the names. Answers the highest id, or nothing for a singer without id or name or one that comes twice.
std::optional<std::int32_t> checkSingers(std::vector<Singer> &singers)
{
    std::unordered_set<std::int32_t> ids;
    std::int32_t highest = 0;
    for (Singer &singer : singers) {
        singer.name = trimmedText(std::move(singer.name));
        if (singer.id < 1 || singer.name.empty() || !ids.insert(singer.id).second)
            return std::nullopt;
        highest = std::max(highest, singer.id);
    }
    return highest;
}

} // namespace

HistorySnapshot ShowState::captureHistorySnapshot() const
{
    HistorySnapshot snapshot{m_singerIds.next, m_queueIds.next, m_singers, {}, std::nullopt};
    snapshot.queue.reserve(m_queue.size());
    std::ranges::transform(m_queue, std::back_inserter(snapshot.queue), refOf);
    if (m_current)
        snapshot.current = refOf(*m_current);
    return snapshot;
}

bool ShowState::applyHistorySnapshot(HistorySnapshot snapshot)
{
    if (snapshot.singers.size() > maxSingers || snapshot.queue.size() > maxQueueEntries)
        return false;
    const std::optional<std::int32_t> highestSinger = checkSingers(snapshot.singers);
    if (!highestSinger)
        return false;

    EntryBuilder builder(*this, snapshot.singers);
    std::vector<QueueEntry> queue;
    queue.reserve(snapshot.queue.size());
    for (const QueueEntryRef &ref : snapshot.queue) {
        std::optional<QueueEntry> entry = builder.build(ref);
        if (!entry)
            return false;
        queue.push_back(std::move(*entry));
    }
    std::optional<QueueEntry> current = snapshot.current ? builder.build(*snapshot.current) : std::nullopt;
    if (snapshot.current.has_value() != current.has_value())
        return false;
    if (snapshot.nextSingerId <= *highestSinger || snapshot.nextQueueEntryId <= builder.highestId())
        return false;
    if (m_playbackStatus != PlaybackStatus::stopped && !current)
        return false;

    m_singerIds.next = std::max(m_singerIds.next, snapshot.nextSingerId);
    m_queueIds.next = std::max(m_queueIds.next, snapshot.nextQueueEntryId);
    m_singers = std::move(snapshot.singers);
    m_queue = std::move(queue);
    m_current = std::move(current);
    return true;
}

bool ShowState::raiseIdCounters(HistorySnapshot &live, const HistorySnapshot &reference)
{
    const std::int32_t nextSingerId = std::max(live.nextSingerId, reference.nextSingerId);
    const std::int32_t nextQueueEntryId = std::max(live.nextQueueEntryId, reference.nextQueueEntryId);
    if (nextSingerId == live.nextSingerId && nextQueueEntryId == live.nextQueueEntryId)
        return true;
    HistorySnapshot raised = live;
    raised.nextSingerId = nextSingerId;
    raised.nextQueueEntryId = nextQueueEntryId;
    if (!applyHistorySnapshot(std::move(raised)))
        return false;
    live.nextSingerId = nextSingerId;
    live.nextQueueEntryId = nextQueueEntryId;
    return true;
}

} // namespace kest::core
