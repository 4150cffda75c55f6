#include "caf/caf_edit.h"
#include "media/free_metadata.h"
#include "media/media_edit.h"
#include "support/byte_reader.h"
#include "support/staged_span.h"
#include "velt/unicode.h"

#include <array>

namespace kest::velt {

namespace {

constexpr std::uint64_t file_header_size = 8, chunk_header_size = 12;

struct Information
{
    std::string key, value; ///< as stored
};

struct CafFile
{
    std::uint64_t start = 0, size = 0; ///< of the information chunk, or where a new one goes
    std::vector<Information> entries;
};

Result<std::vector<Information>> read_entries(std::span<const std::uint8_t> chunk)
{
    ByteReader reader(chunk);
    const auto text = [&] {
        const auto rest = reader.rest();
        const auto end = std::ranges::find(rest, std::uint8_t{0}) - rest.begin();
        std::string value(reader.text(end));
        reader.take(1);
        return value;
    };
    std::vector<Information> entries;
    for (std::uint64_t left = reader.big(4); left > 0 && !reader.failed(); --left) {
        std::string key = text();
        entries.push_back({std::move(key), text()});
    }
    if (reader.failed())
        return Failure{"Truncated CAF information"};
    return entries;
}

Result<CafFile> read_caf(const CallerStream &stream)
{
    constexpr int most_chunks = 65'536;
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    CafFile file;
    std::uint64_t at = file_header_size;
    for (int count = 0; *length >= at && *length - at >= chunk_header_size; ++count) {
        const auto header = caf_read_span(stream, at, chunk_header_size);
        if (!header)
            return header.failure();
        ByteReader reader(*header);
        const std::string type(reader.text(4));
        std::uint64_t size = reader.big(8);
        const std::uint64_t room = *length - at - chunk_header_size;
        if (type == "data") {
            // New information goes in front of the sound, whose chunk may run to the end without saying how far.
            file.start = file.start == 0 ? at : file.start;
            size = size == UINT64_MAX ? room : size;
        }
        if (size > room || count == most_chunks)
            return Failure{"Invalid CAF chunk size"};
        if (type == "info") {
            const auto chunk = caf_read_span(stream, at + chunk_header_size, size);
            if (!chunk)
                return chunk.failure();
            auto entries = read_entries(*chunk);
            if (!entries)
                return entries.failure();
            return CafFile{at, chunk_header_size + size, std::move(*entries)};
        }
        at += chunk_header_size + size;
    }
    file.start = file.start == 0 ? std::min(at, *length) : file.start;
    return file;
}

// ---- The entries as a tag

std::optional<ItemKey> caf_item_key(std::string_view name)
{
    const auto *row = std::ranges::find(item_names, name, &ItemNames::caf);
    return row == std::end(item_names) || name.empty() ? std::nullopt
                                                       : std::optional(static_cast<ItemKey>(row - item_names));
}

struct CafContent
{
    MediaTag tag;
    std::vector<CustomEntry> custom;
};

CafContent read_content(const std::vector<Information> &entries)
{
    CafContent content;
    for (const Information &entry : entries) {
        std::string text = readable_utf8(entry.value);
        const auto key = caf_item_key(entry.key);
        if (key && total_of(*key))
            content.tag.add_numbered(*key, text);
        else if (key)
            content.tag.add(*key, std::move(text));
        else
            content.custom.push_back({readable_utf8(entry.key),
                                      {std::move(text)},
                                      !is_valid_utf8(entry.key) || !is_valid_utf8(entry.value)});
    }
    return content;
}

Bytes write_information(std::vector<Information> entries, const MediaEdit &edit)
{
    const std::vector<ItemKey> changed = edit.changed_items();
    std::erase_if(entries, [&](const Information &entry) {
        const auto key = caf_item_key(entry.key);
        return key ? std::ranges::find(changed, *key) != changed.end() : edit.changes_custom(readable_utf8(entry.key));
    });
    for (const ItemKey key : changed) {
        const std::string *text = edit.tag.first_text(key);
        if (std::string value = total_of(key) ? edit.tag.numbered(key) : text ? *text : ""; !value.empty())
            entries.push_back({std::string(names_of(key).caf), std::move(value)});
    }
    for (const CustomEntry &entry : edit.custom)
        if (!entry.values.empty())
            entries.push_back({entry.name, entry.values.front()});

    ByteWriter texts;
    for (const Information &entry : entries)
        texts.text(entry.key).zeros(1).text(entry.value).zeros(1);
    ByteWriter chunk;
    chunk.text("info").big(texts.size() + 4, 8).big(entries.size(), 4);
    return std::move(chunk.bytes(std::move(texts).finish())).finish();
}

Status check_caf_name(std::string_view name)
{
    if (auto valid = validate_custom_name(name); !valid)
        return valid;
    if (caf_item_key(name))
        return Failure{"Reserved CAF custom name; use its dedicated field"};
    return Done{};
}

// The chunk holds one value a name, and no pictures.
const TagFormat caf_format{
    .tag_type = "CafInfo",
    .custom_name_style = "caf",
    .names = &ItemNames::caf,
    .reserved_name = [](const ItemNames &names) { return std::string(names.caf); },
    .several_values = false,
    .custom_ignores_case = false,
    .artwork = false,
    .check_custom_name = check_caf_name,
};

} // namespace

Result<JsonValue> caf_edit(const CallerStream &stream, const JsonValue *edits)
{
    const auto file = read_caf(stream);
    if (!file)
        return file.failure();
    const CafContent content = read_content(file->entries);
    if (!edits)
        return media_read_back(caf_format, "Caf", file->size > 0 ? &content.tag : nullptr, content.custom);

    const auto edit = check_media_edit(*edits, caf_format, content.tag, content.custom);
    if (!edit)
        return edit.failure();
    if (edit->changes_anything())
        if (auto written = staged_span_write(stream, file->start, file->size, write_information(file->entries, *edit));
            !written)
            return written.failure();
    return caf_edit(stream, nullptr);
}

} // namespace kest::velt
