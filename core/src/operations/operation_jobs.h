#pragma once
#include "operations/operations.h"
#include "operations/task_executor.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <stop_token>
#include <unordered_map>

namespace kest::core {

enum class OperationJobState { queued, running, succeeded, failed };

struct OperationJobRecord
{
    std::uint64_t id = 0;
    OperationJobState state = OperationJobState::queued;
    OperationRequest request;
    OperationResult result;
    std::string error; ///< what the handler threw

    bool finished() const { return state == OperationJobState::succeeded || state == OperationJobState::failed; }
};

struct OperationJobQueueStatistics
{
    std::uint64_t submitted = 0;
    std::uint64_t succeeded = 0;
    std::uint64_t failed = 0;
    std::uint64_t unfinished = 0; ///< queued or running
    std::uint64_t retained = 0;   ///< all records, finished or not
    std::uint64_t executorWorkers = 0;
    std::uint64_t executorQueued = 0;
};

/// Runs operations in the background and remembers how they ended, the newest ones only. Destroying the queue waits for
/// every accepted job. Any thread may call it.
class OperationJobQueue
{
public:
    /// What it returns is a success, whatever status it holds; only what it throws is a failure.
    using Handler = std::function<OperationResult(const OperationRequest &, std::stop_token)>;

    /// 0 means the usual number: 1, 8 and 64.
    explicit OperationJobQueue(std::size_t workers = 0, std::size_t maxUnfinished = 0, std::size_t maxFinished = 0);
    ~OperationJobQueue();

    /// The job's id. Throws when the queue is full or closed.
    std::uint64_t submit(OperationRequest request, Handler handler);
    std::optional<OperationJobRecord> snapshot(std::uint64_t id) const;
    /// Drops a finished job.
    bool forget(std::uint64_t id);
    void close();
    OperationJobQueueStatistics statistics() const;

private:
    void run(std::uint64_t id, const Handler &handler, std::stop_token stop);
    void finish(std::uint64_t id, OperationJobState state, OperationResult result, std::string error = {});
    std::size_t unfinished() const;
    void trim();

    const std::size_t m_maxUnfinished;
    const std::size_t m_maxFinished;
    mutable std::mutex m_lock;
    std::unordered_map<std::uint64_t, OperationJobRecord> m_jobs;
    std::deque<std::uint64_t> m_finished; ///< oldest first
    std::uint64_t m_nextId = 1;
    bool m_accepting = true;
    OperationJobQueueStatistics m_counts;
    TaskExecutor m_executor; ///< last, so that its threads end before what they use
};

} // namespace kest::core
