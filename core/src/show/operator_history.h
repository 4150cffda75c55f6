#pragma once
#include "show/history_step.h"

#include <memory>

namespace kest::core {

class ShowState;

/// Undo and redo of the operator's edits. Wrap each edit in begin and commit, or cancel when it failed; cancel rolls
/// nothing back. An edit made outside a transaction discards all steps at the next begin, undo or redo.
class OperatorHistory
{
public:
    static constexpr std::size_t maxSteps = 512;
    static constexpr std::uint64_t maxStepBytes = 128 << 20;

    /// Keeps 1 to 512 steps.
    explicit OperatorHistory(std::size_t capacity = maxSteps);

    bool begin(ShowState &state);
    /// True when a step was stored. Without a change the transaction is closed all the same.
    bool commit(ShowState &state);
    void cancel();
    void clear();

    /// Refused while a transaction is open, and for a step that touches the loaded performance until playback stops.
    bool undo(ShowState &state);
    bool redo(ShowState &state);

    std::size_t undoCount() const { return m_undoSteps.size(); }
    std::size_t redoCount() const { return m_redoSteps.size(); }
    bool transactionOpen() const { return m_transaction != nullptr; }

    std::uint64_t deltaBytes() const;
    std::uint64_t residentBytes() const;

private:
    using Snapshot = std::shared_ptr<const HistorySnapshot>;

    bool replay(ShowState &state, std::vector<HistoryStep> &from, std::vector<HistoryStep> &to,
                ApplyDirection direction);
    void resetBaseline(Snapshot snapshot);
    void dropOldSteps();

    std::size_t m_capacity;
    std::vector<HistoryStep> m_undoSteps; ///< newest last
    std::vector<HistoryStep> m_redoSteps; ///< the step undone last is at the end
    Snapshot m_transaction;               ///< the state when the open transaction began
    Snapshot m_baseline;                  ///< the state as the history last left it
};

} // namespace kest::core
