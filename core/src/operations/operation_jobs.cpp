#include "operations/operation_jobs.h"

#include <algorithm>
#include <stdexcept>

namespace kest::core {

OperationJobQueue::OperationJobQueue(std::size_t workers, std::size_t maxUnfinished, std::size_t maxFinished)
    : m_maxUnfinished(maxUnfinished ? maxUnfinished : 8)
    , m_maxFinished(maxFinished ? maxFinished : 64)
    , m_executor(workers ? workers : 1, m_maxUnfinished)
{}

OperationJobQueue::~OperationJobQueue()
{
    close();
}

std::uint64_t OperationJobQueue::submit(OperationRequest request, Handler handler)
{
    if (!handler)
        throw std::invalid_argument("OperationJobQueue handler is empty");
    std::unique_lock hold(m_lock);
    if (!m_accepting)
        throw std::runtime_error("OperationJobQueue is closed");
    if (unfinished() >= m_maxUnfinished)
        throw std::runtime_error("OperationJobQueue is full");
    const std::uint64_t id = m_nextId++;
    m_jobs.emplace(id, OperationJobRecord{.id = id, .request = std::move(request)});
    ++m_counts.submitted;
    hold.unlock();
    try {
        m_executor.submit([this, id, handler = std::move(handler)](std::stop_token stop) { run(id, handler, stop); });
    } catch (...) {
        hold.lock();
        m_jobs.erase(id);
        --m_counts.submitted;
        throw;
    }
    return id;
}

void OperationJobQueue::run(std::uint64_t id, const Handler &handler, std::stop_token stop)
{
    OperationRequest request;
    {
        const std::lock_guard hold(m_lock);
        OperationJobRecord &job = m_jobs.at(id); // an unfinished job is never dropped
        job.state = OperationJobState::running;
        request = job.request;
    }
    std::string error = "Unknown operation job failure";
    try {
        finish(id, OperationJobState::succeeded, handler(request, stop));
        return;
    } catch (const std::exception &failure) {
        error = failure.what();
    } catch (...) {
    }
    finish(id, OperationJobState::failed,
           {500, "error", error, R"({"status":"error","message":"Operation job failed"})"}, error);
}

void OperationJobQueue::finish(std::uint64_t id, OperationJobState state, OperationResult result, std::string error)
{
    const std::lock_guard hold(m_lock);
    m_finished.push_back(id);
    OperationJobRecord &job = m_jobs.at(id);
    job.result = std::move(result);
    job.error = std::move(error);
    job.state = state;
    ++(state == OperationJobState::succeeded ? m_counts.succeeded : m_counts.failed);
    trim();
}

void OperationJobQueue::trim()
{
    for (; m_finished.size() > m_maxFinished; m_finished.pop_front())
        m_jobs.erase(m_finished.front());
}

std::size_t OperationJobQueue::unfinished() const
{
    return m_jobs.size() - m_finished.size();
}

std::optional<OperationJobRecord> OperationJobQueue::snapshot(std::uint64_t id) const
{
    const std::lock_guard hold(m_lock);
    const auto job = m_jobs.find(id);
    return job == m_jobs.end() ? std::nullopt : std::optional(job->second);
}

bool OperationJobQueue::forget(std::uint64_t id)
{
    const std::lock_guard hold(m_lock);
    const auto job = m_jobs.find(id);
    if (job == m_jobs.end() || !job->second.finished())
        return false;
    std::erase(m_finished, id);
    m_jobs.erase(job);
    return true;
}

void OperationJobQueue::close()
{
    const std::lock_guard hold(m_lock);
    m_accepting = false;
}

OperationJobQueueStatistics OperationJobQueue::statistics() const
{
    const TaskExecutorStatistics executor = m_executor.statistics();
    const std::lock_guard hold(m_lock);
    OperationJobQueueStatistics statistics = m_counts;
    statistics.unfinished = unfinished();
    statistics.retained = m_jobs.size();
    statistics.executorWorkers = executor.workers;
    statistics.executorQueued = executor.queued;
    return statistics;
}

} // namespace kest::core
