#include "core_handle.h"

namespace kest::core {

void forgetOperations(const kest_core &) {}

} // namespace kest::core

void kest_core_operation_parameters_clear(kest_core *) {}

void kest_core_operation_parameter_set(kest_core *, const char *, const char *) {}

int kest_core_operation_run(kest_core *, const char *)
{
    return 0;
}

int kest_core_operation_result_status(kest_core *)
{
    return 500;
}

const char *kest_core_operation_result_message(kest_core *)
{
    return "Invalid Kest core";
}

const char *kest_core_operation_result_json(kest_core *)
{
    return R"({"status":"error","message":"Invalid Kest core"})";
}
