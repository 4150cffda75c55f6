#include "operations/task_executor.h"

#include <algorithm>
#include <stdexcept>

namespace kest::core {

TaskExecutor::TaskExecutor(std::size_t workerCount, std::size_t queueCapacity)
    : m_capacity(queueCapacity ? queueCapacity : 256)
{
    if (workerCount == 0) {
        const unsigned available = std::thread::hardware_concurrency();
        workerCount = std::clamp(available ? available : 2u, 1u, 8u);
    }
    m_workers.reserve(workerCount);
    for (std::size_t i = 0; i < workerCount; ++i)
        m_workers.emplace_back([this](std::stop_token stop) { work(std::move(stop)); });
}

TaskExecutor::~TaskExecutor()
{
    close();
    for (std::jthread &worker : m_workers)
        worker.request_stop();
}

std::future<void> TaskExecutor::submit(Body body)
{
    if (!body)
        throw std::invalid_argument("TaskExecutor task is empty");
    Task task{std::move(body), {}};
    std::future<void> done = task.done.get_future();
    {
        const std::scoped_lock guard(m_lock);
        if (m_closed)
            throw std::runtime_error("TaskExecutor is closed");
        if (m_queue.size() >= m_capacity)
            throw std::runtime_error("TaskExecutor queue is full");
        m_queue.push_back(std::move(task));
    }
    m_wake.notify_one();
    return done;
}

void TaskExecutor::close()
{
    {
        const std::scoped_lock guard(m_lock);
        m_closed = true;
    }
    m_wake.notify_all();
}

TaskExecutorStatistics TaskExecutor::statistics() const
{
    const std::scoped_lock guard(m_lock);
    return {m_queue.size(), m_workers.size()};
}

void TaskExecutor::work(std::stop_token stop)
{
    for (;;) {
        std::unique_lock guard(m_lock);
        m_wake.wait(guard, stop, [this] { return m_closed || !m_queue.empty(); });
        if (m_queue.empty())
            return;
        Task task = std::move(m_queue.front());
        m_queue.pop_front();
        guard.unlock();
        try {
            task.body(stop);
            task.done.set_value();
        } catch (...) {
            task.done.set_exception(std::current_exception());
        }
    }
}

} // namespace kest::core
