#include "operations/performance_probe.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace kest::core {
namespace {

constexpr std::string_view whiteSpace = " \t\r\n";

void skipWhiteSpace(std::string_view &text)
{
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
}

/// Length of the string that starts `text`, with both quotes; all of it when the string does not end.
std::size_t stringLength(std::string_view text)
{
    for (std::size_t i = 1; i < text.size(); ++i) {
        if (text[i] == '\\')
            ++i;
        else if (text[i] == '"')
            return i + 1;
    }
    return text.size();
}

/// What follows the first `"key":`, or nothing.
std::string_view afterKey(std::string_view text, std::string_view key)
{
    const std::string quoted = '"' + std::string(key) + '"';
    for (std::size_t at = text.find(quoted); at != std::string_view::npos; at = text.find(quoted, at + 1)) {
        std::string_view rest = text.substr(at + quoted.size());
        skipWhiteSpace(rest);
        if (rest.starts_with(':')) {
            rest.remove_prefix(1);
            skipWhiteSpace(rest);
            return rest;
        }
    }
    return {};
}

/// The object that starts `text`, or nothing when its end is missing.
std::string_view wholeObject(std::string_view text)
{
    if (!text.starts_with('{'))
        return {};
    int depth = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"')
            i += stringLength(text.substr(i)) - 1;
        else if (text[i] == '{')
            ++depth;
        else if (text[i] == '}' && --depth == 0)
            return text.substr(0, i + 1);
    }
    return {};
}

std::string textMember(std::string_view object, std::string_view key)
{
    std::string_view value = afterKey(object, key);
    if (!value.starts_with('"'))
        return {};
    value = value.substr(1, stringLength(value) - 2);
    std::string text;
    for (std::size_t i = 0; i < value.size(); ++i) {
        if (value[i] != '\\' || i + 1 == value.size()) {
            text += value[i];
            continue;
        }
        const char escape = value[++i];
        text += escape == 'n' ? '\n' : escape == 'r' ? '\r' : escape == 't' ? '\t' : escape;
    }
    return text;
}

bool flagMember(std::string_view object, std::string_view key)
{
    const std::string_view value = afterKey(object, key);
    return value.substr(0, value.find_first_of(" \t\r\n,}")) == "true";
}

template <typename Number>
Number numberMember(std::string_view object, std::string_view key)
{
    const std::string_view value = afterKey(object, key);
    Number number = 0;
    std::from_chars(value.data(), value.data() + value.size(), number); // leaves 0 where no number can be read
    return std::isfinite(static_cast<double>(number)) ? number : 0;
}

} // namespace

PerformanceProbeSummary parsePerformanceProbeSummary(std::string_view json)
{
    const std::string_view object = wholeObject(afterKey(json, "summary"));
    PerformanceProbeSummary summary;
    if (object.empty())
        return summary;
    summary.ok = flagMember(object, "ok");
    summary.status = textMember(object, "status");
    if (summary.status.empty())
        summary.status = summary.ok ? "ok" : "error";
    summary.message = textMember(object, "message");
    summary.exportedPath = textMember(object, "exportedPath");
    summary.write = {flagMember(object, "writePresent"), numberMember<std::uint64_t>(object, "writeBytes"),
                     numberMember<double>(object, "writeBytesPerSecond")};
    summary.read = {flagMember(object, "readPresent"), numberMember<std::uint64_t>(object, "readBytes"),
                    numberMember<double>(object, "readBytesPerSecond")};
    summary.totalMilliseconds = numberMember<double>(object, "totalMilliseconds");
    summary.payloadBytes = numberMember<std::uint64_t>(object, "payloadBytes");
    summary.payloadLabel = textMember(object, "payloadLabel");
    if (std::string identity = textMember(object, "probeIdentity"); !identity.empty())
        summary.probeIdentity = std::move(identity);
    return summary;
}

} // namespace kest::core
