#include "api/core_handle.h"
#include "library/providers.h"
#include "support/text.h"

#include <atomic>

using namespace kest::core;

namespace {

std::uint64_t nextSerial()
{
    static std::atomic<std::uint64_t> serial = 0;
    return ++serial;
}

} // namespace

kest_core::kest_core() : serial(nextSerial()) {}

namespace kest::core {

const char *textResult(std::string_view text)
{
    thread_local std::string buffer;
    buffer = text;
    return buffer.c_str();
}

std::optional<std::string> readText(const char *text, std::size_t limit)
{
    const std::optional<std::string_view> read = textInput(text, limit);
    return read ? std::optional<std::string>(*read) : std::nullopt;
}

std::optional<std::string> readTextOrRecord(kest_core &core, const char *text)
{
    std::optional<std::string> read = readText(text);
    if (!read)
        core.lastError = textRefused;
    return read;
}

std::optional<std::string> readPathText(const char *text)
{
    std::optional<std::string> path = readText(text);
    return path && isValidUtf8(*path) ? path : std::nullopt;
}

std::optional<std::string> readProvider(const char *text)
{
    const std::optional<std::string> given = readText(text);
    if (!given || given->empty())
        return given;
    std::string code = normalizeProviderCode(*given);
    return code.empty() ? std::nullopt : std::optional(std::move(code));
}

} // namespace kest::core

kest_core *kest_core_create()
{
    return guarded<kest_core *>(nullptr, [] { return new kest_core; });
}

void kest_core_destroy(kest_core *core)
{
    if (core)
        forgetOperations(*core);
    delete core;
}

const char *kest_core_last_error(kest_core *core)
{
    return core ? answer(core, "", [=] { return textResult(core->lastError); }) : "Invalid Kest core";
}
