#include "show/operator_history.h"

#include "show/show_state.h"

#include <algorithm>
#include <numeric>

namespace kest::core {
namespace {

bool isSame(const HistorySnapshot &a, const HistorySnapshot &b)
{
    return a.nextSingerId == b.nextSingerId && a.nextQueueEntryId == b.nextQueueEntryId && a.sameContent(b);
}

std::uint64_t bytesOf(const std::vector<HistoryStep> &steps)
{
    return std::accumulate(steps.begin(), steps.end(), std::uint64_t{0},
                           [](std::uint64_t sum, const HistoryStep &step) { return sum + step.byteSize(); });
}

} // namespace

OperatorHistory::OperatorHistory(std::size_t capacity) : m_capacity(std::clamp(capacity, std::size_t{1}, maxSteps))
{
    m_undoSteps.reserve(m_capacity);
    m_redoSteps.reserve(m_capacity);
}

bool OperatorHistory::begin(ShowState &state)
{
    if (transactionOpen())
        return false;
    auto live = std::make_shared<HistorySnapshot>(state.captureHistorySnapshot());
    if (!m_baseline) {
        m_baseline = live;
    } else if (!isSame(*m_baseline, *live)) {
        if (!state.raiseIdCounters(*live, *m_baseline))
            return false;
        resetBaseline(live);
    }
    m_transaction = std::move(live);
    return true;
}

bool OperatorHistory::commit(ShowState &state)
{
    if (!transactionOpen())
        return false;
    auto live = std::make_shared<HistorySnapshot>(state.captureHistorySnapshot());
    if (!state.raiseIdCounters(*live, *m_transaction))
        return false;
    const bool changed = !live->sameContent(*m_transaction);
    if (changed) {
        HistoryStep step = stepBetween(*m_transaction, *live);
        m_redoSteps.clear();
        if (m_undoSteps.size() == m_capacity)
            m_undoSteps.erase(m_undoSteps.begin());
        m_undoSteps.push_back(std::move(step));
        dropOldSteps();
    }
    m_transaction.reset();
    m_baseline = std::move(live);
    return changed;
}

/// The newest step stays even when it is too large by itself.
void OperatorHistory::dropOldSteps()
{
    std::uint64_t bytes = bytesOf(m_undoSteps);
    auto kept = m_undoSteps.begin();
    for (; bytes > maxStepBytes && kept != m_undoSteps.end() - 1; ++kept)
        bytes -= kept->byteSize();
    m_undoSteps.erase(m_undoSteps.begin(), kept);
}

void OperatorHistory::cancel()
{
    m_transaction.reset();
}

void OperatorHistory::clear()
{
    resetBaseline(nullptr);
}

void OperatorHistory::resetBaseline(Snapshot snapshot)
{
    m_undoSteps.clear();
    m_redoSteps.clear();
    m_transaction.reset();
    m_baseline = std::move(snapshot);
}

bool OperatorHistory::undo(ShowState &state)
{
    return replay(state, m_undoSteps, m_redoSteps, ApplyDirection::backward);
}

bool OperatorHistory::redo(ShowState &state)
{
    return replay(state, m_redoSteps, m_undoSteps, ApplyDirection::forward);
}

bool OperatorHistory::replay(ShowState &state, std::vector<HistoryStep> &from, std::vector<HistoryStep> &to,
                             ApplyDirection direction)
{
    if (transactionOpen() || from.empty())
        return false;
    if (from.back().currentChanged && state.playbackStatus() != PlaybackStatus::stopped)
        return false;

    auto live = std::make_shared<HistorySnapshot>(state.captureHistorySnapshot());
    if (!isSame(*live, *m_baseline)) {
        if (state.raiseIdCounters(*live, *m_baseline))
            resetBaseline(std::move(live));
        return false;
    }
    std::optional<HistorySnapshot> target = applyStep(*live, from.back(), direction);
    if (!target)
        return false;
    auto next = std::make_shared<const HistorySnapshot>(*target);
    if (!state.applyHistorySnapshot(std::move(*target)))
        return false;
    to.push_back(std::move(from.back()));
    from.pop_back();
    m_baseline = std::move(next);
    return true;
}

std::uint64_t OperatorHistory::deltaBytes() const
{
    return bytesOf(m_undoSteps) + bytesOf(m_redoSteps);
}

std::uint64_t OperatorHistory::residentBytes() const
{
    return deltaBytes() + (m_transaction ? m_transaction->byteSize() : 0) + (m_baseline ? m_baseline->byteSize() : 0);
}

} // namespace kest::core
