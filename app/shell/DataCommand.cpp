#include "shell/DataCommand.h"

#include "kest_velt.h"
#include "velt/data_command.h"

#include <cstdio>

namespace kest::qtquick {

namespace {

using velt::Format;
using velt::JsonValue;

enum ExitCode { Done = 0, Failed = 1, WrongUsage = 2 };

/// Empty when the converter refuses.
std::string converted(const std::string &text, Format format)
{
    std::string result;
    const auto keep = [](const char *data, uint64_t length, void *user) {
        static_cast<std::string *>(user)->assign(data, length);
    };
    kest_velt_convert_structured(text.data(), text.size(), static_cast<uint32_t>(format), keep, &result);
    return result;
}

int print(const std::string &text)
{
    return velt::print_document(text) ? Done : printCommandStatus("Cannot write stdout", Failed);
}

int printDocument(const JsonValue &document, Format format)
{
    const std::string text = converted(write_json(document), format);
    return text.empty() ? printCommandStatus("Cannot encode selected format", Failed) : print(text);
}

JsonValue capabilities(const std::string &tool, const std::string &version)
{
    return JsonValue::object({
        {"commands", JsonValue::array({"capabilities", "data encode", "data decode", "data stats"})},
        {"dataCommandsReadOnly", true},
        {"fileMutationPolicy", "Media changes require the existing reviewed, verified publication flow"},
        {"formats", JsonValue::array({"json", "gcf", "auto"})},
        {"maximumBytes", velt::largest_document},
        {"runtimeControl",
         "Authenticated local-user socket; scripts/kest-local-control.py capabilities lists availability"},
        {"runtimeControlCommands", JsonValue::array({"state",
                                                     "checkpoint",
                                                     "pause",
                                                     "resume",
                                                     "stop",
                                                     "quit",
                                                     "singers",
                                                     "queue",
                                                     "playback",
                                                     "activity",
                                                     "diagnostic_snapshot",
                                                     "smoke_progress",
                                                     "force_checkpoint",
                                                     "graceful_quit",
                                                     "render_status",
                                                     "playback_liveness",
                                                     "failure_bundle",
                                                     "singer_add",
                                                     "singer_rename",
                                                     "singer_delete",
                                                     "singer_state",
                                                     "singer_clear_queue",
                                                     "singer_move",
                                                     "queue_activate",
                                                     "queue_remove",
                                                     "queue_move",
                                                     "queue_clear",
                                                     "queue_to_singer"})},
        {"schemaVersion", 1},
        {"tool", tool},
        {"version", version},
    });
}

int printStatistics(const std::string &document, Format format)
{
    const std::size_t json = converted(document, Format::Json).size(), gcf = converted(document, Format::Gcf).size();
    if (gcf == 0)
        return printCommandStatus("Input cannot round-trip as GCF", Failed);
    return printDocument(
        JsonValue::object(
            {{"gcfBytes", gcf}, {"jsonBytes", json}, {"schemaVersion", 1}, {"selected", gcf < json ? "gcf" : "json"}}),
        format);
}

std::string takeFirst(std::vector<std::string> &words)
{
    if (words.empty())
        return {};
    const std::string word = words.front();
    words.erase(words.begin());
    return word;
}

} // namespace

std::optional<int> runDataCommand(int argc, const char *const *argv, const std::string &tool,
                                  const std::string &version)
{
    std::vector<std::string> words(argv + (argc > 0), argv + argc);
    std::string command = takeFirst(words);
    if (command != "data" && command != "capabilities")
        return std::nullopt;
    const bool wantsCapabilities = command == "capabilities";
    if (!wantsCapabilities)
        command = takeFirst(words);
    const auto format = velt::take_format(words, command == "encode" ? Format::Gcf : Format::Json);
    if (!format)
        return printCommandStatus("--format requires json, gcf or auto", WrongUsage);
    if (wantsCapabilities)
        return words.empty() ? printDocument(capabilities(tool, version), *format)
                             : printCommandStatus("capabilities accepts only --format", WrongUsage);
    if (words.size() != 1 || (command != "encode" && command != "decode" && command != "stats"))
        return printCommandStatus("Usage: data encode|decode|stats FILE|- [--format json|gcf|auto]", WrongUsage);

    const auto document = velt::read_document(words.front());
    if (!document)
        return printCommandStatus("Cannot read structured input", Failed);
    const std::string text = converted(*document, *format);
    if (text.empty())
        return printCommandStatus("Invalid or oversized JSON/generic GCF input", Failed);
    return command == "stats" ? printStatistics(*document, *format) : print(text);
}

int printCommandStatus(const std::string &message, int exitCode)
{
    const std::string line =
        write_json(JsonValue::object({{"message", message}, {"schemaVersion", 1}, {"status", "error"}})) + '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);
    return exitCode;
}

} // namespace kest::qtquick
