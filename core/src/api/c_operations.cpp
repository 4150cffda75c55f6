#include "api/core_handle.h"
#include "operations/operations.h"

using namespace kest::core;

namespace {

/// What a thread has prepared for one core, and what that core last answered it.
struct ThreadOperations
{
    std::unordered_map<std::string, std::string> parameters;
    OperationResult result;
};

std::unordered_map<std::uint64_t, ThreadOperations> &threadOperations()
{
    thread_local std::unordered_map<std::uint64_t, ThreadOperations> byCore;
    return byCore;
}

ThreadOperations &operationsOf(const kest_core &core)
{
    return threadOperations()[core.serial];
}

void putIntoLibrary(kest_core &core, std::vector<Song> songs, LibraryChange change)
{
    if (change == LibraryChange::replace || !songs.empty()) {
        const std::lock_guard alone(core.importLock);
        changeLibrary(core, std::move(songs), change);
    } else {
        const std::lock_guard hold(core.lock);
        resetLibraryViews(core);
    }
}

OperationResult run(kest_core &core, const OperationRequest &request)
{
    if (readsFolder(request.operation)) // the disk is read, and the library made, while others go on using the core
        return dispatchFolderOperation(request, [&](std::vector<Song> songs, LibraryChange change) {
            putIntoLibrary(core, std::move(songs), change);
        });
    if (request.operation == "performance_probe") // writes to a drive for seconds and needs nothing of the core
        return dispatchOperation(core.state, nullptr, request);
    const std::lock_guard hold(core.lock);
    OperationResult result = dispatchOperation(core.state, &core.history, request);
    if (result.status == "ok" && request.operation == "add_song")
        resetLibraryViews(core);
    return result;
}

OperationResult runNamed(kest_core &core, const char *operation)
{
    const auto name = readText(operation, maxNameBytes);
    if (!name)
        return errorResult(400, "API operation name is too large");
    try {
        return run(core, {*name, operationsOf(core).parameters});
    } catch (const std::exception &failure) {
        return errorResult(500, failure.what());
    } catch (...) {
        return errorResult(500, "Dispatcher failed");
    }
}

} // namespace

void kest::core::forgetOperations(const kest_core &core)
{
    threadOperations().erase(core.serial);
}

void kest_core_operation_parameters_clear(kest_core *core)
{
    change(core, [=] { operationsOf(*core).parameters.clear(); });
}

void kest_core_operation_parameter_set(kest_core *core, const char *key, const char *value)
{
    if (!key || !*key)
        return;
    change(core, [=] {
        const auto name = readText(key, maxNameBytes);
        const auto text = readText(value);
        if (!name)
            core->lastError = "API parameter key is too large";
        else if (!text)
            core->lastError = "API parameter value is too large";
        else
            operationsOf(*core).parameters.insert_or_assign(*name, *text);
    });
}

int kest_core_operation_run(kest_core *core, const char *operation)
{
    if (!core || !operation || !*operation)
        return 0;
    try {
        OperationResult &result = operationsOf(*core).result;
        result = runNamed(*core, operation);
        const bool ok = result.status == "ok";
        const std::lock_guard hold(core->lock);
        core->lastError = ok ? std::string() : result.message;
        return ok;
    } catch (...) {
        return 0;
    }
}

int kest_core_operation_result_status(kest_core *core)
{
    return answer(core, 500, [=] { return operationsOf(*core).result.statusCode; });
}

const char *kest_core_operation_result_message(kest_core *core)
{
    return answer(core, "Invalid Kest core", [=] { return textResult(operationsOf(*core).result.message); });
}

const char *kest_core_operation_result_json(kest_core *core)
{
    return answer(core, R"({"status":"error","message":"Invalid Kest core"})",
                  [=] { return textResult(operationsOf(*core).result.responseJson); });
}
