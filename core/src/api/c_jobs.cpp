#include "api/core_handle.h"
#include "operations/operation_jobs.h"

using namespace kest::core;

/// A show state of its own, and the jobs that work on it one after another.
struct kest_operation_job_queue
{
    ShowState state;
    OperatorHistory history;
    std::unordered_map<std::string, std::string> parameters;
    std::string lastError;
    std::optional<OperationJobRecord> loaded;
    OperationJobQueue jobs; ///< last: its worker uses the rest
};

namespace {

using Queue = kest_operation_job_queue;

template <typename Answer, typename Body>
Answer withQueue(Queue *queue, Answer neutral, Body body)
{
    return queue ? guarded(neutral, body) : neutral;
}

std::uint64_t count(Queue *queue, std::uint64_t OperationJobQueueStatistics::*figure)
{
    return withQueue(queue, std::uint64_t{0}, [=] { return queue->jobs.statistics().*figure; });
}

const OperationJobRecord *loadedJob(const Queue *queue)
{
    return queue && queue->loaded ? &*queue->loaded : nullptr;
}

std::uint64_t submit(Queue &queue, const std::string &operation)
{
    const auto run = [&queue](const OperationRequest &request, std::stop_token) {
        return dispatchOperation(queue.state, &queue.history, request);
    };
    try {
        const std::uint64_t id = queue.jobs.submit({operation, queue.parameters}, run);
        queue.lastError.clear();
        return id;
    } catch (const std::exception &refusal) {
        queue.lastError = refusal.what();
    } catch (...) {
        queue.lastError = "Operation job submission failed";
    }
    return 0;
}

} // namespace

kest_operation_job_queue *kest_operation_job_queue_create()
{
    return guarded<kest_operation_job_queue *>(nullptr, [] { return new kest_operation_job_queue; });
}

void kest_operation_job_queue_destroy(kest_operation_job_queue *queue)
{
    delete queue;
}

void kest_operation_job_queue_close(kest_operation_job_queue *queue)
{
    withQueue(queue, 0, [=] {
        queue->jobs.close();
        return 0;
    });
}

const char *kest_operation_job_queue_last_error(kest_operation_job_queue *queue)
{
    return queue ? queue->lastError.c_str() : "Invalid operation job queue";
}

void kest_operation_job_parameters_clear(kest_operation_job_queue *queue)
{
    if (queue)
        queue->parameters.clear();
}

void kest_operation_job_parameter_set(kest_operation_job_queue *queue, const char *key, const char *value)
{
    if (!key || !*key)
        return;
    withQueue(queue, 0, [=] {
        const auto name = readText(key, maxNameBytes);
        const auto text = readText(value);
        if (name && text)
            queue->parameters.insert_or_assign(*name, *text);
        queue->lastError = !name ? "API parameter key is too large" : !text ? "API parameter value is too large" : "";
        return 0;
    });
}

uint64_t kest_operation_job_submit(kest_operation_job_queue *queue, const char *operation)
{
    if (!operation || !*operation)
        return 0;
    return withQueue(queue, uint64_t{0}, [=]() -> uint64_t {
        if (const auto name = readText(operation, maxNameBytes))
            return submit(*queue, *name);
        queue->lastError = "API operation name is too large";
        return 0;
    });
}

int kest_operation_job_forget(kest_operation_job_queue *queue, uint64_t job_id)
{
    return withQueue(queue, 0, [=] {
        if (!queue->jobs.forget(job_id))
            return 0;
        if (queue->loaded && queue->loaded->id == job_id)
            queue->loaded.reset();
        return 1;
    });
}

int kest_operation_job_status_load(kest_operation_job_queue *queue, uint64_t job_id)
{
    if (job_id == 0)
        return 0;
    return withQueue(queue, 0, [=] {
        queue->loaded = queue->jobs.snapshot(job_id);
        queue->lastError = queue->loaded ? "" : "Operation job not found";
        return int(queue->loaded.has_value());
    });
}

uint64_t kest_operation_job_status_id(kest_operation_job_queue *queue)
{
    const OperationJobRecord *job = loadedJob(queue);
    return job ? job->id : 0;
}

int kest_operation_job_status_state(kest_operation_job_queue *queue)
{
    constexpr int missing = 4;
    const OperationJobRecord *job = loadedJob(queue);
    return job ? static_cast<int>(job->state) : missing;
}

const char *kest_operation_job_status_state_name(kest_operation_job_queue *queue)
{
    const OperationJobRecord *job = loadedJob(queue);
    if (!job)
        return "missing";
    if (job->finished())
        return job->result.status.c_str();
    return job->state == OperationJobState::running ? "running" : "queued";
}

int kest_operation_job_status_code(kest_operation_job_queue *queue)
{
    const OperationJobRecord *job = loadedJob(queue);
    return !job ? 404 : job->finished() ? job->result.statusCode : 202;
}

const char *kest_operation_job_status_message(kest_operation_job_queue *queue)
{
    const OperationJobRecord *job = loadedJob(queue);
    if (!job)
        return "Operation job not found";
    return job->error.empty() ? job->result.message.c_str() : job->error.c_str();
}

const char *kest_operation_job_status_operation(kest_operation_job_queue *queue)
{
    const OperationJobRecord *job = loadedJob(queue);
    return withQueue(queue, "", [=] { return job ? textResult(job->request.operation) : ""; });
}

const char *kest_operation_job_status_json(kest_operation_job_queue *queue)
{
    const OperationJobRecord *job = loadedJob(queue);
    if (!job)
        return R"({"status":"missing"})";
    if (job->finished())
        return job->result.responseJson.c_str();
    return job->state == OperationJobState::running ? R"({"status":"running"})" : R"({"status":"queued"})";
}

uint64_t kest_operation_job_queue_submitted_count(kest_operation_job_queue *queue)
{
    return count(queue, &OperationJobQueueStatistics::submitted);
}

uint64_t kest_operation_job_queue_completed_count(kest_operation_job_queue *queue)
{
    return count(queue, &OperationJobQueueStatistics::succeeded);
}

uint64_t kest_operation_job_queue_failed_count(kest_operation_job_queue *queue)
{
    return count(queue, &OperationJobQueueStatistics::failed);
}

uint64_t kest_operation_job_queue_waiting_count(kest_operation_job_queue *queue)
{
    return count(queue, &OperationJobQueueStatistics::unfinished);
}

uint64_t kest_operation_job_queue_retained_count(kest_operation_job_queue *queue)
{
    return count(queue, &OperationJobQueueStatistics::retained);
}

uint64_t kest_operation_job_queue_executor_worker_count(kest_operation_job_queue *queue)
{
    return count(queue, &OperationJobQueueStatistics::executorWorkers);
}

uint64_t kest_operation_job_queue_executor_queued_count(kest_operation_job_queue *queue)
{
    return count(queue, &OperationJobQueueStatistics::executorQueued);
}
