#include "show/history_step.h"
#include "show/show_state.h"
#include "support/text.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

namespace kest::core {
namespace {

QueueEntryRef refOf(const QueueEntry &entry)
{
    return {entry.id, entry.singerId, entry.song.id};
}

/// Turns a snapshot's references back into full entries, as long as each one holds. Most entries of a long queue stand
/// in the present one as they are; only the others are made anew.
class QueueBuilder
{
public:
    QueueBuilder(const ShowState &state, const std::vector<Singer> &singers, std::vector<QueueEntry> &present)
        : m_state(state)
        , m_present(present)
    {
        m_names.reserve(singers.size());
        for (const Singer &singer : singers)
            m_names.emplace(singer.id, &singer.name);
    }

    /// False when the entry's singer or song is gone.
    bool add(const QueueEntryRef &ref)
    {
        const auto name = m_names.find(ref.singerId);
        const Song *song = m_state.findSongById(ref.songId);
        if (name == m_names.end() || !song)
            return false;
        QueueEntry *entry = findPresent(ref.id);
        if (!entry || entry->singerId != ref.singerId || entry->singerName != *name->second || entry->song != *song)
            entry = &m_made.emplace_back(QueueEntry{ref.id, ref.singerId, *song, *name->second});
        m_entries.push_back(entry);
        return true;
    }

    void reserve(std::size_t entries) { m_entries.reserve(entries); }

    /// Takes the entries out of the present queue. The room comes from the caller, so this cannot fail.
    void moveTo(std::vector<QueueEntry> &queue) noexcept
    {
        for (QueueEntry *entry : m_entries)
            queue.push_back(std::move(*entry));
    }

private:
    /// The next entry is nearly always the one behind the last.
    QueueEntry *findPresent(std::int32_t id)
    {
        if (m_next == m_present.size() || m_present[m_next].id != id) {
            if (m_positions.empty()) {
                m_positions.reserve(m_present.size());
                for (std::size_t i = 0; i < m_present.size(); ++i)
                    m_positions.emplace(m_present[i].id, i);
            }
            const auto found = m_positions.find(id);
            if (found == m_positions.end())
                return nullptr;
            m_next = found->second;
        }
        return &m_present[m_next++];
    }

    const ShowState &m_state;
    std::vector<QueueEntry> &m_present;
    std::size_t m_next = 0;
    std::unordered_map<std::int32_t, std::size_t> m_positions;
    std::unordered_map<std::int32_t, const std::string *> m_names;
    std::vector<QueueEntry *> m_entries;
    std::deque<QueueEntry> m_made;
};

/// Cleans the names; false when one is empty.
bool cleanNames(std::vector<Singer> &singers)
{
    return std::ranges::all_of(singers, [](Singer &singer) {
        singer.name = trimmedText(std::move(singer.name));
        return !singer.name.empty();
    });
}

std::int32_t highestId(const auto &records)
{
    std::int32_t highest = 0;
    for (const auto &record : records)
        highest = std::max(highest, record.id);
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
    // The loaded performance is an entry like the others while we check and build.
    std::vector<QueueEntryRef> &refs = snapshot.queue;
    if (snapshot.current)
        refs.push_back(*snapshot.current);
    if (!cleanNames(snapshot.singers) || !hasUniqueIds(snapshot.singers) || !hasUniqueIds(refs))
        return false;
    if (snapshot.nextSingerId <= highestId(snapshot.singers) || snapshot.nextQueueEntryId <= highestId(refs))
        return false;
    if (m_playbackStatus != PlaybackStatus::stopped && !snapshot.current)
        return false;

    QueueBuilder builder(*this, snapshot.singers, m_queue);
    builder.reserve(refs.size());
    if (!std::ranges::all_of(refs, [&](const QueueEntryRef &ref) { return builder.add(ref); }))
        return false;
    std::vector<QueueEntry> queue;
    queue.reserve(refs.size());

    builder.moveTo(queue);
    std::optional<QueueEntry> current;
    if (snapshot.current) {
        current = std::move(queue.back());
        queue.pop_back();
    }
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
