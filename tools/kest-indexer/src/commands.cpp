#include "commands.h"

#include "build_index.h"
#include "index/numbers.h"
#include "report_text.h"
#include "search_index.h"
#include "watch_index.h"

#include <format>
#include <iostream>
#include <optional>

namespace kest::indexer {

namespace {

using Arguments = std::vector<std::string>;

constexpr const char *usage =
    "usage:\n"
    "  kest-indexer build --media-root <dir> [--media-root <dir> ...] --out <index-dir>\n"
    "  kest-indexer watch --media-root <dir> [--media-root <dir> ...] --out <index-root> [--interval-seconds <n>]\n"
    "  kest-indexer search --index <index-dir-or-root> --query <text> [--distance <n>]\n"
    "  kest-indexer bench --media-root <dir>\n";

std::vector<std::string> option_values(const Arguments &arguments, std::string_view name)
{
    std::vector<std::string> values;
    for (std::size_t i = 0; i + 1 < arguments.size(); ++i)
        if (arguments[i] == name)
            values.push_back(arguments[i + 1]);
    return values;
}

Result<std::string> option_value(const Arguments &arguments, const std::string &name)
{
    const auto values = option_values(arguments, name);
    if (values.empty())
        return Failure{name + " is required"};
    return values.front();
}

template <class Number>
Number number_option(const Arguments &arguments, const std::string &name, Number usual)
{
    const auto value = option_value(arguments, name);
    return value ? index::parse_number<Number>(*value).value_or(usual) : usual;
}

Status build(const Arguments &arguments)
{
    const auto out = option_value(arguments, "--out");
    if (!out)
        return out.failure();
    const auto built = build_index(option_values(arguments, "--media-root"), *out);
    if (!built)
        return built.failure();
    for (const std::string &folder : built->unlisted)
        std::cerr << "kest-indexer: " << folder << " cannot be read\n";
    std::cout << std::format("{{\"name\":\"kest_indexer_build\",\"tracks\":{},\"keys\":{},\"indexBytes\":{},"
                             "\"scanMs\":{},\"buildMs\":{},\"ok\":true}}\n",
                             built->tracks, built->keys, built->index_bytes, milliseconds(built->scan_ms),
                             milliseconds(built->build_ms));
    return velt::Done{};
}

Status watch(const Arguments &arguments)
{
    const auto out = option_value(arguments, "--out");
    if (!out)
        return out.failure();
    watch_index(option_values(arguments, "--media-root"), *out,
                number_option<std::uint64_t>(arguments, "--interval-seconds", 300));
}

Status search(const Arguments &arguments)
{
    const auto index = option_value(arguments, "--index");
    if (!index)
        return index.failure();
    const auto query = option_value(arguments, "--query");
    if (!query)
        return query.failure();
    const auto report = search_report(*index, *query, number_option<std::uint32_t>(arguments, "--distance", 2));
    if (!report)
        return report.failure();
    std::cout << *report;
    return velt::Done{};
}

Status bench(const Arguments &arguments)
{
    const auto media_root = option_value(arguments, "--media-root");
    return media_root ? print_bench_report(*media_root) : media_root.failure();
}

struct Command
{
    std::string_view name;
    Status (*run)(const Arguments &arguments);
};
constexpr Command commands[] = {{"build", build}, {"watch", watch}, {"search", search}, {"bench", bench}};

/// Our own messages in quotation marks, those of others with their origin.
std::string description(const Failure &failure)
{
    if (failure.cause)
        return std::format("{{kind: {}, code: {}, message: {}}}", failure.cause.category().name(),
                           failure.cause.value(), json_string(failure.message));
    return json_string(failure.message);
}

} // namespace

int run_command(const Arguments &arguments)
{
    for (const Command &command : commands) {
        if (arguments.size() < 2 || arguments[1] != command.name)
            continue;
        const Status done = command.run(arguments);
        if (!done)
            std::cerr << "Error: " << description(done.failure()) << '\n';
        return done ? 0 : 1;
    }
    std::cerr << usage;
    return 2;
}

} // namespace kest::indexer
