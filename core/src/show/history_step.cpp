#include "show/history_step.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <unordered_map>

namespace kest::core {
namespace {

template <typename Record>
using Records = std::vector<Record>;

constexpr std::size_t nowhere = std::numeric_limits<std::size_t>::max();

template <typename Record>
bool areUnique(const Records<Record> &records)
{
    std::int32_t highest = 0;
    bool rising = true;
    for (const Record &record : records) {
        if (record.id < 1)
            return false;
        rising = rising && record.id > highest;
        highest = std::max(highest, record.id);
    }
    if (rising)
        return true;
    if (static_cast<std::size_t>(highest) / 256 <= records.size()) {
        std::vector<bool> seen(static_cast<std::size_t>(highest) + 1);
        return std::ranges::all_of(records, [&seen](const Record &record) {
            const bool repeated = seen[record.id];
            seen[record.id] = true;
            return !repeated;
        });
    }
    std::vector<std::int32_t> ids;
    std::ranges::transform(records, std::back_inserter(ids), &Record::id);
    std::ranges::sort(ids);
    return std::ranges::adjacent_find(ids) == ids.end();
}

template <typename Record>
void requireUniqueIds(const Records<Record> &records)
{
    if (!areUnique(records))
        throw std::runtime_error("Operator history requires unique positive IDs");
}

template <typename Record>
std::int32_t idAt(const Records<Record> &records, std::size_t position)
{
    return position < records.size() ? records[position].id : 0;
}

template <typename Record>
bool sameId(const Record &a, const Record &b)
{
    return a.id == b.id;
}

/// Where the two lists differ in their order: between an equal beginning and an equal end.
struct Middle
{
    std::size_t begin;
    std::size_t olderEnd;
    std::size_t newerEnd;
};

template <typename Record>
Middle findMiddle(const Records<Record> &older, const Records<Record> &newer)
{
    const auto [front, frontNewer] =
        std::mismatch(older.begin(), older.end(), newer.begin(), newer.end(), sameId<Record>);
    const auto [back, backNewer] = std::mismatch(older.rbegin(), std::reverse_iterator(front), newer.rbegin(),
                                                 std::reverse_iterator(frontNewer), sameId<Record>);
    return {static_cast<std::size_t>(front - older.begin()), static_cast<std::size_t>(back.base() - older.begin()),
            static_cast<std::size_t>(backNewer.base() - newer.begin())};
}

template <typename Record>
std::unordered_map<std::int32_t, std::size_t> positionsById(const Records<Record> &records, std::size_t begin,
                                                            std::size_t end)
{
    std::unordered_map<std::int32_t, std::size_t> positions;
    positions.reserve(end - begin);
    for (std::size_t i = begin; i < end; ++i)
        positions.emplace(records[i].id, i);
    return positions;
}

template <typename Record>
void addContentChange(ListDelta<Record> &delta, const Record &older, const Record &newer)
{
    if (older != newer)
        delta.changes.push_back({older.id, older, newer});
}

template <typename Record>
ListDelta<Record> diffLists(const Records<Record> &older, const Records<Record> &newer)
{
    ListDelta<Record> delta;
    const Middle middle = findMiddle(older, newer);
    const bool sameOrder = middle.begin == older.size() && middle.begin == newer.size();
    if (!sameOrder) {
        requireUniqueIds(older);
        requireUniqueIds(newer);
    }

    for (std::size_t i = 0; i < middle.begin; ++i)
        addContentChange(delta, older[i], newer[i]);
    if (sameOrder)
        return delta;

    const auto addLink = [&delta](std::int32_t key, std::optional<std::int32_t> before,
                                  std::optional<std::int32_t> after) {
        if (before != after)
            delta.links.push_back({key, before, after});
    };
    addLink(middle.begin == 0 ? 0 : older[middle.begin - 1].id, idAt(older, middle.begin), idAt(newer, middle.begin));

    const auto inNewer = positionsById(newer, middle.begin, middle.newerEnd);
    for (std::size_t i = middle.begin; i < middle.olderEnd; ++i) {
        const Record &record = older[i];
        const auto found = inNewer.find(record.id);
        if (found == inNewer.end()) {
            delta.changes.push_back({record.id, record, std::nullopt});
            addLink(record.id, idAt(older, i + 1), std::nullopt);
        } else {
            addContentChange(delta, record, newer[found->second]);
            addLink(record.id, idAt(older, i + 1), idAt(newer, found->second + 1));
        }
    }
    for (std::size_t i = middle.olderEnd; i < older.size(); ++i)
        addContentChange(delta, older[i], newer[i - middle.olderEnd + middle.newerEnd]);

    const auto inOlder = positionsById(older, middle.begin, middle.olderEnd);
    for (std::size_t i = middle.begin; i < middle.newerEnd; ++i) {
        if (inOlder.contains(newer[i].id))
            continue;
        delta.changes.push_back({newer[i].id, std::nullopt, newer[i]});
        addLink(newer[i].id, std::nullopt, idAt(newer, i + 1));
    }
    return delta;
}

/// What a delta says about one id.
template <typename Record>
struct Spot
{
    std::size_t position = nowhere; ///< in the present list
    const RecordChange<Record> *change = nullptr;
    const OrderLink *link = nullptr;
};

/// One delta on its way into one list: left by the sides that must match, entered at the others.
template <typename Record>
class DeltaRun
{
public:
    DeltaRun(const Records<Record> &present, const ListDelta<Record> &delta, ApplyDirection direction)
        : m_present(present)
        , m_backward(direction == ApplyDirection::backward)
    {
        requireUniqueIds(present);
        m_length = present.size();
        for (const RecordChange<Record> &change : delta.changes) {
            m_spots[change.id].change = &change;
            m_length += target(change).has_value();
            m_length -= expected(change).has_value();
        }
        for (const OrderLink &link : delta.links) {
            m_spots[link.key].link = &link;
            m_spots[target(link).value_or(0)];
        }
        for (std::size_t i = 0; i < present.size(); ++i) {
            if (const auto spot = m_spots.find(present[i].id); spot != m_spots.end())
                spot->second.position = i;
        }
    }

    bool fits() const
    {
        return std::ranges::all_of(m_spots, [this](const auto &item) {
            const auto &[id, spot] = item;
            const bool present = spot.position != nowhere;
            if (spot.change &&
                expected(*spot.change) != (present ? std::optional(m_present[spot.position]) : std::nullopt))
                return false;
            if (!spot.link)
                return true;
            if (id == 0)
                return expected(*spot.link) == idAt(m_present, 0);
            return expected(*spot.link) == (present ? std::optional(idAt(m_present, spot.position + 1)) : std::nullopt);
        });
    }

    /// Walks the new chain from its head. Nothing when it breaks, ends early or runs in a circle.
    std::optional<Records<Record>> result() const
    {
        Records<Record> records;
        records.reserve(m_length);
        std::size_t position = 0;
        std::int32_t id = successor(0, position);
        while (id > 0 && records.size() < m_length) {
            const auto spot = m_spots.find(id);
            const auto *change = spot == m_spots.end() ? nullptr : spot->second.change;
            if (change && target(*change))
                records.push_back(*target(*change));
            else if (!change && position != nowhere)
                records.push_back(m_present[position]);
            else
                return std::nullopt;
            if (position != nowhere)
                ++position;
            id = successor(id, position);
        }
        if (id != 0 || records.size() != m_length)
            return std::nullopt;
        return records;
    }

private:
    template <typename Change>
    const auto &expected(const Change &change) const
    {
        return m_backward ? change.after : change.before;
    }
    template <typename Change>
    const auto &target(const Change &change) const
    {
        return m_backward ? change.before : change.after;
    }

    /// The id after `id`; `position` comes in as the place behind it and leaves as the successor's own.
    std::int32_t successor(std::int32_t id, std::size_t &position) const
    {
        const auto spot = m_spots.find(id);
        if (spot == m_spots.end() || !spot->second.link)
            return position == nowhere ? -1 : idAt(m_present, position);
        const std::int32_t next = target(*spot->second.link).value_or(-1);
        position = next > 0 ? m_spots.at(next).position : nowhere;
        return next;
    }

    const Records<Record> &m_present;
    const bool m_backward;
    std::size_t m_length = 0;
    std::unordered_map<std::int32_t, Spot<Record>> m_spots;
};

template <typename Record>
std::optional<Records<Record>> applyDelta(const Records<Record> &present, const ListDelta<Record> &delta,
                                          ApplyDirection direction)
{
    const DeltaRun<Record> run(present, delta, direction);
    return run.fits() ? run.result() : std::nullopt;
}

/// The room a list or name has taken counts, not its length: that is what the memory limit is about.
std::uint64_t nameBytes(const std::string &name)
{
    return name.capacity() + 1;
}

} // namespace

bool hasUniqueIds(const std::vector<Singer> &singers)
{
    return areUnique(singers);
}

bool hasUniqueIds(const std::vector<QueueEntryRef> &queue)
{
    return areUnique(queue);
}

bool HistorySnapshot::sameContent(const HistorySnapshot &other) const
{
    return queue == other.queue && current == other.current && singers == other.singers;
}

std::uint64_t HistorySnapshot::byteSize() const
{
    std::uint64_t bytes = 72 + 40 * singers.capacity() + 12 * queue.capacity();
    for (const Singer &singer : singers)
        bytes += nameBytes(singer.name);
    return bytes;
}

std::uint64_t HistoryStep::byteSize() const
{
    std::uint64_t bytes = 136;
    bytes += 48 + 20 * singers.links.capacity() + 104 * singers.changes.capacity();
    bytes += 48 + 20 * queue.links.capacity() + 36 * queue.changes.capacity();
    for (const RecordChange<Singer> &change : singers.changes)
        bytes +=
            (change.before ? nameBytes(change.before->name) : 0) + (change.after ? nameBytes(change.after->name) : 0);
    return bytes;
}

ListDelta<Singer> diffSingers(const std::vector<Singer> &older, const std::vector<Singer> &newer)
{
    return diffLists(older, newer);
}

ListDelta<QueueEntryRef> diffQueue(const std::vector<QueueEntryRef> &older, const std::vector<QueueEntryRef> &newer)
{
    return diffLists(older, newer);
}

HistoryStep stepBetween(const HistorySnapshot &older, const HistorySnapshot &newer)
{
    HistoryStep step{diffSingers(older.singers, newer.singers), diffQueue(older.queue, newer.queue)};
    if (older.current != newer.current) {
        step.currentChanged = true;
        step.currentBefore = older.current;
        step.currentAfter = newer.current;
    }
    return step;
}

std::optional<HistorySnapshot> applyStep(const HistorySnapshot &present, const HistoryStep &step,
                                         ApplyDirection direction)
{
    const bool backward = direction == ApplyDirection::backward;
    if (step.currentChanged && present.current != (backward ? step.currentAfter : step.currentBefore))
        return std::nullopt;
    auto singers = applyDelta(present.singers, step.singers, direction);
    auto queue = applyDelta(present.queue, step.queue, direction);
    if (!singers || !queue)
        return std::nullopt;
    return HistorySnapshot{present.nextSingerId, present.nextQueueEntryId, std::move(*singers), std::move(*queue),
                           !step.currentChanged ? present.current
                           : backward           ? step.currentBefore
                                                : step.currentAfter};
}

} // namespace kest::core
