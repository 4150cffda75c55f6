#pragma once
#include "show/records.h"

#include <optional>
#include <vector>

/// The operator's edits as differences: singers, queue entries and the loaded performance, keyed by id. Songs are
/// named by id only, so a step stays small and an undone entry shows the library's present texts.
namespace kest::core {

struct QueueEntryRef
{
    std::int32_t id = 0;
    std::int32_t singerId = 0;
    std::int32_t songId = 0;

    bool operator==(const QueueEntryRef &) const = default;
};

/// The part of the show state that undo and redo cover.
struct HistorySnapshot
{
    std::int32_t nextSingerId = 1;
    std::int32_t nextQueueEntryId = 1;
    std::vector<Singer> singers;
    std::vector<QueueEntryRef> queue;
    std::optional<QueueEntryRef> current;

    /// Equal but for the id counters.
    bool sameContent(const HistorySnapshot &other) const;
    std::uint64_t byteSize() const;
};

/// Who follows a record in its list. Key 0 is the head of the list; the successor 0 is its end.
struct OrderLink
{
    std::int32_t key = 0;
    std::optional<std::int32_t> before; ///< absent when the record was not in the older list
    std::optional<std::int32_t> after;

    bool operator==(const OrderLink &) const = default;
};

template <typename Record>
struct RecordChange
{
    std::int32_t id = 0;
    std::optional<Record> before;
    std::optional<Record> after;

    bool operator==(const RecordChange &) const = default;
};

template <typename Record>
struct ListDelta
{
    std::vector<OrderLink> links;
    std::vector<RecordChange<Record>> changes;

    bool operator==(const ListDelta &) const = default;
};

enum class ApplyDirection { backward, forward };

struct HistoryStep
{
    ListDelta<Singer> singers;
    ListDelta<QueueEntryRef> queue;
    bool currentChanged = false;
    std::optional<QueueEntryRef> currentBefore;
    std::optional<QueueEntryRef> currentAfter;

    std::uint64_t byteSize() const;
};

/// True when no id is below 1 or comes twice.
bool hasUniqueIds(const std::vector<Singer> &singers);
bool hasUniqueIds(const std::vector<QueueEntryRef> &queue);

// All of these throw std::runtime_error for a list whose ids are not positive and unique.

ListDelta<Singer> diffSingers(const std::vector<Singer> &older, const std::vector<Singer> &newer);
ListDelta<QueueEntryRef> diffQueue(const std::vector<QueueEntryRef> &older, const std::vector<QueueEntryRef> &newer);
HistoryStep stepBetween(const HistorySnapshot &older, const HistorySnapshot &newer);

/// The snapshot after the step, or nothing when it is not the one the step was recorded against.
std::optional<HistorySnapshot> applyStep(const HistorySnapshot &present, const HistoryStep &step,
                                         ApplyDirection direction);

} // namespace kest::core
