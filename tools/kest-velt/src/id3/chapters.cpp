#include "id3/chapters.h"

#include "support/base64.h"
#include "velt/unicode.h"

#include <functional>
#include <unordered_map>
#include <unordered_set>

namespace kest::velt {
namespace {

constexpr int maximum_subframes = 256;

Result<std::string> read_title(const Id3Frame &frame, int version)
{
    const auto encoding = static_cast<std::uint8_t>(frame.body()[0]);
    const auto bytes = frame.body().substr(1);
    if (encoding > (version == 4 ? 3 : 1))
        return Failure{"Invalid chapter title encoding"};
    if (bytes.empty())
        return std::string();
    auto title = decode_id3_text(bytes, encoding);
    if (title && (title->size() > maximum_chapter_title || title->find('\0') != std::string::npos))
        return Failure{"Chapter title exceeds text bounds"};
    return title;
}

Result<Id3Frame> read_subframe(std::string_view rest, int version)
{
    if (!is_id3_frame_id(rest.substr(0, 4)))
        return Failure{"Invalid chapter subframe ID"};
    const auto size = read_id3_frame_size(rest.substr(4, 4), version);
    if (!size)
        return size.failure();
    if (*size == 0 || *size > rest.size() - id3_header_size)
        return Failure{"Invalid chapter subframe extent"};
    return Id3Frame{rest.substr(0, id3_header_size + *size)};
}

JsonValue offset_value(std::string_view bytes)
{
    const auto offset = read_big_endian(bytes);
    return offset == no_chapter_offset ? JsonValue() : JsonValue(offset);
}

/// Reads what stands between the element ID and the sub-frames and takes it off `rest`.
Status add_timing(JsonValue &record, std::string_view &rest)
{
    if (rest.size() < chapter_timing_size)
        return Failure{"Truncated chapter timing/offsets"};
    const auto start = read_big_endian(rest.substr(0, 4)), end = read_big_endian(rest.substr(4, 4));
    if (end < start)
        return Failure{"Chapter end precedes its start"};
    record.append("startTime", start);
    record.append("endTime", end);
    record.append("startOffset", offset_value(rest.substr(8, 4)));
    record.append("endOffset", offset_value(rest.substr(12, 4)));
    rest.remove_prefix(chapter_timing_size);
    return Done{};
}

Status add_contents(JsonValue &record, std::string_view &rest)
{
    const auto flags = rest.size() < 2 ? 0xFF : static_cast<unsigned char>(rest[0]);
    const int count = rest.size() < 2 ? 0 : static_cast<unsigned char>(rest[1]);
    if (flags >= 4 || count == 0)
        return Failure{"Invalid TOC flags or child count"};
    record.append("topLevel", (flags & 2) != 0);
    record.append("ordered", (flags & 1) != 0);
    rest.remove_prefix(2);
    auto children = JsonValue::array();
    for (int i = 0; i < count; ++i) {
        const auto child = chapter_id_read(rest);
        if (!child)
            return child.failure();
        children.push_back(child->text);
        rest = child->rest;
    }
    record.append("children", std::move(children));
    return Done{};
}

bool is_toc(const JsonValue &record)
{
    const auto *kind = record.find("kind");
    return kind && kind->string() == "toc";
}

/// Checks the tables of contents of records whose IDs are known to be sound.
class ContentsGraph
{
public:
    Status add_ids(std::span<const JsonValue> records)
    {
        for (std::size_t i = 0; i < records.size(); ++i) {
            const auto *id = records[i].find("elementId");
            if (!id || !id->is_string())
                return Failure{"Opaque chapter identities prevent graph editing"};
            if (const auto encoded = chapter_id_encode(id->string()); !encoded)
                return encoded.failure();
            if (!m_places.emplace(id->string(), i).second)
                return Failure{"Chapter and TOC IDs must be unique"};
            const auto *top_level = records[i].find("topLevel");
            if (!is_toc(records[i]) || !top_level || !top_level->boolean())
                continue;
            if (m_top_level)
                return Failure{"Only one top-level TOC is allowed"};
            m_top_level = id->string();
        }
        m_edges.resize(records.size());
        return Done{};
    }

    Status add_children(std::size_t place, const JsonValue *children)
    {
        if (!children || !children->is_array())
            return Failure{"TOC children must be an array"};
        if (children->empty() || children->size() > maximum_toc_children)
            return Failure{"Each TOC needs 1–255 children"};
        std::unordered_set<std::string_view> seen;
        for (const auto &child : children->items()) {
            if (!child.is_string())
                return Failure{"TOC children must be IDs"};
            if (!seen.insert(child.string()).second || child.string() == m_top_level)
                return Failure{"Repeated child or top-level TOC used as a child"};
            const auto found = m_places.find(child.string());
            if (found == m_places.end())
                return Failure{"TOC references a missing chapter/TOC"};
            m_edges[place].push_back(found->second);
        }
        return Done{};
    }

    bool has_cycle() const
    {
        enum class Visit { None, OnPath, Finished };
        std::vector<Visit> visits(m_edges.size(), Visit::None);
        // Never deeper than there are records, which every caller limits.
        const std::function<bool(std::size_t)> leads_back = [&](std::size_t place) {
            if (visits[place] != Visit::None)
                return visits[place] == Visit::OnPath;
            visits[place] = Visit::OnPath;
            for (const auto child : m_edges[place]) {
                if (leads_back(child))
                    return true;
            }
            visits[place] = Visit::Finished;
            return false;
        };
        for (std::size_t place = 0; place < m_edges.size(); ++place) {
            if (leads_back(place))
                return true;
        }
        return false;
    }

private:
    std::unordered_map<std::string_view, std::size_t> m_places;
    std::optional<std::string_view> m_top_level;
    std::vector<std::vector<std::size_t>> m_edges;
};

} // namespace

JsonValue chapter_inspect(const Id3Tag &tag)
{
    auto records = JsonValue::array();
    std::size_t count = 0;
    for (std::size_t i = 0; i < tag.frames.size(); ++i) {
        const auto &frame = tag.frames[i];
        if (!is_chapter_frame(frame) || ++count > maximum_chapter_records)
            continue;
        auto record = chapter_record_from_frame(frame, i, tag.version);
        records.push_back(record ? std::move(*record)
                                 : JsonValue::object({{"sourceIndex", i},
                                                      {"kind", frame.id() == "CHAP" ? "chapter" : "toc"},
                                                      {"readOnly", true},
                                                      {"reason", record.error()}}));
    }
    const auto valid = chapter_graph_validate(records.items());
    auto chapters = JsonValue::object();
    chapters.append("records", std::move(records));
    chapters.append("writable", valid && count <= maximum_chapter_records);
    chapters.append("limited", count > maximum_chapter_records);
    chapters.append("recordCount", count);
    chapters.append("reason", valid ? "" : valid.error());
    return chapters;
}

bool is_chapter_frame(const Id3Frame &frame)
{
    return frame.id() == "CHAP" || frame.id() == "CTOC";
}

Result<JsonValue> chapter_record_from_frame(const Id3Frame &frame, std::size_t source_index, int version)
{
    if (frame.flagged())
        return Failure{"Flagged chapter frames remain protected"};
    const auto id = chapter_id_read(frame.body());
    if (!id)
        return id.failure();
    const bool chapter = frame.id() == "CHAP";
    auto record = JsonValue::object({{"sourceIndex", source_index},
                                     {"readOnly", false},
                                     {"elementId", id->text},
                                     {"kind", chapter ? "chapter" : "toc"}});
    auto rest = id->rest;
    if (const auto added = chapter ? add_timing(record, rest) : add_contents(record, rest); !added)
        return added.failure();
    const auto subframes = chapter_subframes_parse(rest, version);
    if (!subframes)
        return subframes.failure();
    record.append("title", subframes->title.value_or(""));
    record.append("titlePresent", subframes->title.has_value());
    record.append("extraFrames", base64_encode(bytes_of(subframes->opaque)));
    return record;
}

Result<ChapterSubframes> chapter_subframes_parse(std::string_view rest, int version)
{
    ChapterSubframes subframes;
    for (int count = 0; !rest.empty(); ++count) {
        if (rest.find_first_not_of('\0') == std::string_view::npos) {
            subframes.opaque.append(rest);
            break;
        }
        if (count == maximum_subframes || rest.size() < id3_header_size)
            return Failure{"Truncated/over-limit chapter subframes"};
        const auto frame = read_subframe(rest, version);
        if (!frame)
            return frame.failure();
        if (frame->id() == "TIT2") {
            if (subframes.title || frame->flagged())
                return Failure{"Multiple/flagged chapter titles require explicit resolution"};
            auto title = read_title(*frame, version);
            if (!title)
                return title.failure();
            subframes.title = std::move(*title);
        } else if (is_chapter_frame(*frame)) {
            return Failure{"Nested chapter frames require explicit structural review"};
        } else {
            subframes.opaque.append(frame->raw);
        }
        rest.remove_prefix(frame->raw.size());
    }
    return subframes;
}

Result<ChapterId> chapter_id_read(std::string_view body)
{
    const auto bytes = take_terminated_id3_text(body, 0);
    if (!bytes)
        return Failure{"Unterminated chapter ID"};
    ChapterId id{{}, body};
    for (const char byte : *bytes)
        append_utf8(id.text, static_cast<unsigned char>(byte));
    if (const auto encoded = chapter_id_encode(id.text); !encoded)
        return encoded.failure();
    return id;
}

Result<std::string> chapter_id_encode(std::string_view text)
{
    std::string bytes;
    while (!text.empty()) {
        const auto character = take_character(text);
        if (character > 0xFF)
            return Failure{"Chapter IDs must use Latin-1 bytes"};
        bytes.push_back(static_cast<char>(character));
    }
    if (bytes.empty() || bytes.size() > 255 || bytes.find('\0') != std::string::npos)
        return Failure{"Chapter IDs need 1–255 non-NUL bytes"};
    return bytes;
}

Status chapter_graph_validate(std::span<const JsonValue> records)
{
    ContentsGraph graph;
    if (const auto added = graph.add_ids(records); !added)
        return added;
    for (std::size_t i = 0; i < records.size(); ++i) {
        if (!is_toc(records[i]))
            continue;
        if (const auto added = graph.add_children(i, records[i].find("children")); !added)
            return added;
    }
    if (graph.has_cycle())
        return Failure{"TOC graph contains a cycle"};
    return Done{};
}

} // namespace kest::velt
