#include "kest_core.h"

kest_operation_job_queue *kest_operation_job_queue_create()
{
    return nullptr;
}

void kest_operation_job_queue_destroy(kest_operation_job_queue *) {}

void kest_operation_job_queue_close(kest_operation_job_queue *) {}

const char *kest_operation_job_queue_last_error(kest_operation_job_queue *)
{
    return "Invalid operation job queue";
}

void kest_operation_job_parameters_clear(kest_operation_job_queue *) {}

void kest_operation_job_parameter_set(kest_operation_job_queue *, const char *, const char *) {}

uint64_t kest_operation_job_submit(kest_operation_job_queue *, const char *)
{
    return 0;
}

int kest_operation_job_forget(kest_operation_job_queue *, uint64_t)
{
    return 0;
}

int kest_operation_job_status_load(kest_operation_job_queue *, uint64_t)
{
    return 0;
}

uint64_t kest_operation_job_status_id(kest_operation_job_queue *)
{
    return 0;
}

int kest_operation_job_status_state(kest_operation_job_queue *)
{
    return 4;
}

const char *kest_operation_job_status_state_name(kest_operation_job_queue *)
{
    return "missing";
}

int kest_operation_job_status_code(kest_operation_job_queue *)
{
    return 404;
}

const char *kest_operation_job_status_message(kest_operation_job_queue *)
{
    return "Operation job not found";
}

const char *kest_operation_job_status_operation(kest_operation_job_queue *)
{
    return "";
}

const char *kest_operation_job_status_json(kest_operation_job_queue *)
{
    return R"({"status":"missing"})";
}

uint64_t kest_operation_job_queue_submitted_count(kest_operation_job_queue *)
{
    return 0;
}

uint64_t kest_operation_job_queue_completed_count(kest_operation_job_queue *)
{
    return 0;
}

uint64_t kest_operation_job_queue_failed_count(kest_operation_job_queue *)
{
    return 0;
}

uint64_t kest_operation_job_queue_waiting_count(kest_operation_job_queue *)
{
    return 0;
}

uint64_t kest_operation_job_queue_retained_count(kest_operation_job_queue *)
{
    return 0;
}

uint64_t kest_operation_job_queue_executor_worker_count(kest_operation_job_queue *)
{
    return 0;
}

uint64_t kest_operation_job_queue_executor_queued_count(kest_operation_job_queue *)
{
    return 0;
}
