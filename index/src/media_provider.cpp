#include "index/media_provider.h"

#include "kest_velt.h"
#include "velt/id3_tag.h"
#include "velt/json_value.h"
#include "velt/provider.h"
#include "velt/unicode.h"

#include <algorithm>
#include <unistd.h>

namespace kest::index {
namespace {

using velt::JsonValue;

constexpr std::string_view tag_name = "KARAOKE_PROVIDER";
constexpr std::string_view inspected_extensions[] = {".m4a", ".mp4", ".wav", ".ogg", ".flac"};

MediaProvider provider_in_id3_tag(const OpenFile &file, std::string start)
{
    const auto size = velt::read_id3_header(velt::bytes_of(start));
    if (!size || *size == 0)
        return {};
    const std::size_t read = start.size();
    start.resize(*size);
    const auto rest = file.read(std::span(start).subspan(read));
    if (!rest || *rest != *size - read)
        return {};
    const auto tag = velt::parse_borrowed_id3_tag(velt::bytes_of(start));
    if (!tag || !velt::id3_provider_present(*tag))
        return {};
    return {true, velt::id3_provider_code(*tag).value_or("")};
}

/// Lets the tag library read and move about in the file, and nothing else.
std::int64_t answer_stream(void *user, std::int32_t operation, std::int64_t offset, std::uint8_t *buffer,
                           std::uint64_t length)
{
    const OpenFile &file = *static_cast<const OpenFile *>(user);
    switch (operation) {
    case KEST_VELT_STREAM_READ:
        return ::read(file.descriptor(), buffer, length);
    case KEST_VELT_STREAM_SEEK: {
        constexpr int origins[] = {SEEK_SET, SEEK_END, SEEK_CUR};
        return length < std::size(origins) ? ::lseek(file.descriptor(), offset, origins[length]) : -1;
    }
    case KEST_VELT_STREAM_LENGTH:
        return static_cast<std::int64_t>(file.stamp().size);
    default:
        return -1;
    }
}

void keep_provider(const char *json, std::uint64_t length, const std::uint8_t *, std::uint64_t, void *user)
{
    *static_cast<MediaProvider *>(user) = provider_in_report({json, length});
}

bool is_provider_key(std::string_view key, std::string_view style)
{
    if (style == "id3" || style == "caf")
        return key == tag_name;
    if (style == "mp4")
        return key == tag_name || key == "----:com.apple.iTunes:KARAOKE_PROVIDER";
    return velt::equals_ignoring_ascii_case(key, tag_name);
}

std::string_view text_member(const JsonValue &object, std::string_view name)
{
    const JsonValue *member = object.find(name);
    return member && member->is_string() ? member->string() : std::string_view();
}

bool has_inspected_extension(std::string_view path)
{
    return std::ranges::any_of(inspected_extensions, [path](std::string_view extension) {
        return path.size() > extension.size() &&
               velt::equals_ignoring_ascii_case(path.substr(path.size() - extension.size()), extension);
    });
}

} // namespace

MediaProvider provider_of_media_file(const std::string &path)
{
    const auto file = OpenFile::open(path);
    return file ? provider_of_media_file(*file, path) : MediaProvider();
}

MediaProvider provider_of_media_file(const OpenFile &file, const std::string &path)
{
    std::string start(velt::id3_header_size, '\0');
    const auto read = file.read(start);
    if (!read || *read != start.size())
        return {};
    if (start.starts_with("ID3"))
        return provider_in_id3_tag(file, std::move(start));
    if (!has_inspected_extension(path) || ::lseek(file.descriptor(), 0, SEEK_SET) != 0)
        return {};
    MediaProvider provider;
    kest_velt_media_look_up(answer_stream, const_cast<OpenFile *>(&file), keep_provider, &provider);
    return provider;
}

MediaProvider provider_in_report(std::string_view json)
{
    const auto report = velt::parse_json(json, velt::Texts::Borrowed);
    if (!report)
        return {};
    const JsonValue *ok = report->find("ok");
    const JsonValue *custom = report->find("custom");
    if (!ok || *ok != JsonValue(true) || !custom || !custom->is_array())
        return {};

    const std::string_view style = text_member(*report, "customNameStyle");
    MediaProvider provider;
    for (const JsonValue &entry : custom->items()) {
        if (!is_provider_key(text_member(entry, "key"), style))
            continue;
        if (provider.named)
            return {true, ""};
        const JsonValue *values = entry.find("values");
        if (!values || !values->is_array())
            return {};
        if (values->size() != 1)
            return {true, ""};
        const JsonValue &value = values->items().front();
        provider = {true, value.is_string() ? velt::normalize_provider_code(value.string()).value_or("") : ""};
    }
    return provider;
}

} // namespace kest::index
