#include "automation.h"

#include "velt/data_command.h"

#include <iostream>

namespace kest::indexer {

namespace {

using velt::Failure;
using velt::Format;
using velt::JsonValue;
using velt::Result;

constexpr const char *usage = "Usage: data encode|decode|stats FILE|- [--format json|gcf|auto]";
constexpr const char *unknown_format = "--format requires json, gcf or auto";

Result<std::string> capabilities(std::vector<std::string> arguments, const std::string &tool,
                                 const std::string &version)
{
    const auto format = velt::take_format(arguments, Format::Json);
    if (!format)
        return Failure{unknown_format};
    if (!arguments.empty())
        return Failure{"capabilities accepts only --format"};
    const JsonValue document = JsonValue::object({
        {"schemaVersion", 1},
        {"tool", tool},
        {"version", version},
        {"formats", JsonValue::array({"json", "gcf", "auto"})},
        {"commands", JsonValue::array({"capabilities", "data encode", "data decode", "data stats", "build", "watch",
                                       "search", "bench"})},
        {"maximumBytes", velt::largest_document},
        {"dataCommandsReadOnly", true},
        {"mediaCommandsReadOnly", true},
    });
    return encode_structured(document, *format);
}

Result<std::string> statistics(const JsonValue &document, Format format)
{
    const auto json = encode_structured(document, Format::Json);
    if (!json)
        return json;
    const auto gcf = encode_structured(document, Format::Gcf);
    if (!gcf)
        return gcf;
    return encode_structured(JsonValue::object({{"schemaVersion", 1},
                                                {"jsonBytes", json->size()},
                                                {"gcfBytes", gcf->size()},
                                                {"selected", gcf->size() < json->size() ? "gcf" : "json"}}),
                             format);
}

Result<std::string> data(std::vector<std::string> arguments)
{
    if (arguments.empty())
        return Failure{usage};
    const std::string command = arguments.front();
    arguments.erase(arguments.begin());
    const auto format = velt::take_format(arguments, command == "encode" ? Format::Gcf : Format::Json);
    if (!format)
        return Failure{unknown_format};
    if (arguments.size() != 1 || (command != "encode" && command != "decode" && command != "stats"))
        return Failure{usage};
    const auto text = velt::read_document(arguments.front());
    if (!text)
        return text;
    const auto document = velt::decode_structured(*text, velt::largest_document, velt::Texts::Borrowed);
    if (!document)
        return document.failure();
    return command == "stats" ? statistics(*document, *format) : encode_structured(*document, *format);
}

} // namespace

std::optional<int> run_automation(std::vector<std::string> arguments, const std::string &tool,
                                  const std::string &version)
{
    if (arguments.empty() || (arguments.front() != "data" && arguments.front() != "capabilities"))
        return std::nullopt;
    const bool is_data = arguments.front() == "data";
    arguments.erase(arguments.begin());
    const auto text = is_data ? data(std::move(arguments)) : capabilities(std::move(arguments), tool, version);
    const auto printed = text ? velt::print_document(*text) : text.failure();
    if (printed)
        return 0;
    std::cerr << write_json(
                     JsonValue::object({{"schemaVersion", 1}, {"status", "error"}, {"message", printed.error()}}))
              << '\n';
    return 1;
}

} // namespace kest::indexer
