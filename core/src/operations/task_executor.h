#pragma once
#include <condition_variable>
#include <cstddef>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <stop_token>
#include <thread>
#include <vector>

namespace kest::core {

struct TaskExecutorStatistics
{
    std::size_t queued = 0; ///< tasks that wait; running ones do not count
    std::size_t workers = 0;
};

/// Runs tasks in the order of their acceptance on a fixed number of threads. Accepted tasks always run: destroying the
/// executor waits for them.
class TaskExecutor
{
public:
    using Body = std::function<void(std::stop_token)>;

    /// 0 workers: as the machine has, at most 8. 0 capacity: 256 waiting tasks.
    explicit TaskExecutor(std::size_t workerCount = 0, std::size_t queueCapacity = 0);
    ~TaskExecutor();
    TaskExecutor(const TaskExecutor &) = delete;
    TaskExecutor &operator=(const TaskExecutor &) = delete;

    /// The future tells when the body has run and carries what it threw. Throws when the task is refused.
    std::future<void> submit(Body body);
    /// Refuses further tasks; does not wait.
    void close();
    TaskExecutorStatistics statistics() const;

private:
    struct Task
    {
        Body body;
        std::promise<void> done;
    };

    void work(std::stop_token stop);

    mutable std::mutex m_lock;
    std::condition_variable_any m_wake;
    std::deque<Task> m_queue;
    const std::size_t m_capacity;
    bool m_closed = false;
    std::vector<std::jthread> m_workers; ///< last, so that the threads end before what they use
};

} // namespace kest::core
