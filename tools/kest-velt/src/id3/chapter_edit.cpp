#include "id3/chapters.h"

#include "support/base64.h"

#include <algorithm>
#include <map>

namespace kest::velt {
namespace {

constexpr std::string_view common_members[] = {"kind",        "title",       "readOnly",    "elementId",
                                               "sourceIndex", "extraFrames", "titlePresent"};
constexpr std::string_view chapter_members[] = {"startTime", "endTime", "startOffset", "endOffset"};
constexpr std::string_view toc_members[] = {"topLevel", "ordered", "children"};

const JsonValue &member(const JsonValue &record, std::string_view name)
{
    static const JsonValue null;
    const auto *found = record.find(name);
    return found ? *found : null;
}

Failure wrong_type(std::string_view name, std::string_view type)
{
    return {std::string("Chapter ").append(name).append(" must be ").append(type)};
}

Result<std::string_view> text_member(const JsonValue &record, std::string_view name)
{
    const auto &value = member(record, name);
    if (!value.is_string())
        return wrong_type(name, "a string");
    return value.string();
}

Result<bool> boolean_member(const JsonValue &record, std::string_view name)
{
    const auto &value = member(record, name);
    if (!value.is_boolean())
        return wrong_type(name, "boolean");
    return value.boolean();
}

Result<std::uint32_t> uint32_member(const JsonValue &record, std::string_view name)
{
    const auto value = member(record, name).to_u64();
    if (!value || *value > 0xFFFFFFFF)
        return wrong_type(name, "a uint32");
    return static_cast<std::uint32_t>(*value);
}

bool has_only_known_members(const JsonValue &record, bool toc)
{
    const auto own = toc ? std::span<const std::string_view>(toc_members) : chapter_members;
    return std::all_of(record.members().begin(), record.members().end(), [&](const JsonMember &entry) {
        return std::find(std::begin(common_members), std::end(common_members), entry.key()) !=
                   std::end(common_members) ||
               std::find(own.begin(), own.end(), entry.key()) != own.end();
    });
}

Status append_contents(std::string &body, const JsonValue &record)
{
    const auto top_level = boolean_member(record, "topLevel");
    if (!top_level)
        return top_level.failure();
    const auto ordered = boolean_member(record, "ordered");
    if (!ordered)
        return ordered.failure();
    const auto children = member(record, "children").items();
    body.push_back(static_cast<char>((*top_level ? 2 : 0) | (*ordered ? 1 : 0)));
    body.push_back(static_cast<char>(children.size()));
    for (const auto &child : children)
        body.append(*chapter_id_encode(child.string())).push_back('\0');
    return Done{};
}

/// A byte offset is kept as it was read or cleared: nobody can tell where a moved chapter lies in the file.
Result<std::uint32_t> kept_offset(const JsonValue &record, const JsonValue *source, std::string_view offset_name,
                                  std::string_view time_name)
{
    const auto *offset = record.find(offset_name);
    if (!offset || (!offset->is_null() && (!source || *offset != member(*source, offset_name))))
        return Failure{"Keep chapter byte offsets or explicitly clear them to use timestamps"};
    if (offset->is_null())
        return no_chapter_offset;
    if (member(*source, time_name) != member(record, time_name))
        return Failure{"Changing an indexed chapter time requires explicitly clearing its byte offset"};
    return static_cast<std::uint32_t>(*offset->to_u64());
}

Status append_timing(std::string &body, const JsonValue &record, const JsonValue *source)
{
    const auto start = uint32_member(record, "startTime");
    if (!start)
        return start.failure();
    const auto end = uint32_member(record, "endTime");
    if (!end)
        return end.failure();
    if (*end < *start)
        return Failure{"Chapter end precedes its start"};
    append_big_endian(body, *start);
    append_big_endian(body, *end);
    for (const auto &[offset_name, time_name] : {std::pair("startOffset", "startTime"), {"endOffset", "endTime"}}) {
        const auto offset = kept_offset(record, source, offset_name, time_name);
        if (!offset)
            return offset.failure();
        append_big_endian(body, *offset);
    }
    return Done{};
}

Result<std::string> encode_subframes(const JsonValue &record, const JsonValue *source, int version)
{
    const auto extra = text_member(record, "extraFrames");
    if (!extra)
        return extra.failure();
    const auto opaque = base64_decode(*extra);
    if (!opaque)
        return Failure{"Invalid opaque chapter subframe encoding"};
    if (!source && !opaque->empty())
        return Failure{"New chapters cannot inject opaque subframes"};
    const auto title = text_member(record, "title");
    if (!title)
        return title.failure();
    if (title->size() > maximum_chapter_title || title->find('\0') != std::string_view::npos)
        return Failure{"Chapter title exceeds text bounds"};
    const auto present = boolean_member(record, "titlePresent");
    if (!present)
        return present.failure();
    if (!*present && !title->empty())
        return Failure{"A named chapter needs titlePresent"};
    auto subframes = *present ? write_id3_frame("TIT2", encode_id3_text(*title, version), version) : std::string();
    return subframes.append(text_of(*opaque));
}

class Planner
{
public:
    Planner(std::span<const JsonValue> current, int version) : m_version(version)
    {
        for (const auto &record : current)
            m_current.emplace(*record.find("sourceIndex")->to_u64(), &record);
    }

    Result<ChapterFramePlan> plan(std::span<const JsonValue> wanted)
    {
        for (const auto &record : wanted) {
            if (const auto added = add(record); !added)
                return added.failure();
        }
        for (const auto &[index, record] : m_current) {
            if (!m_named.contains(index))
                m_plan.dropped.insert(index);
        }
        return std::move(m_plan);
    }

private:
    Status add(const JsonValue &record)
    {
        const JsonValue *source = nullptr;
        if (const auto *member = record.find("sourceIndex")) {
            const auto index = member->to_u64();
            if (!index)
                return Failure{"Invalid chapter source index"};
            if (!m_named.insert(*index).second)
                return Failure{"Repeated chapter source index"};
            const auto found = m_current.find(*index);
            if (found == m_current.end())
                return Failure{"Unknown chapter source index"};
            source = found->second;
            if (*source == record)
                return Done{};
            m_plan.dropped.insert(*index);
        }
        auto frame = chapter_record_encode(record, source, m_version);
        if (!frame)
            return frame.failure();
        m_plan.added.push_back(std::move(*frame));
        return Done{};
    }

    int m_version;
    std::map<std::uint64_t, const JsonValue *> m_current; ///< by source index
    std::set<std::uint64_t> m_named;
    ChapterFramePlan m_plan;
};

} // namespace

Result<ChapterFramePlan> chapter_graph_edit(const Id3Tag &tag, const JsonValue &chapters)
{
    const auto inspection = chapter_inspect(tag);
    const auto &current = *inspection.find("records");
    if (!chapters.is_array())
        return Failure{"__chapters must be an array"};
    if (chapters == current)
        return ChapterFramePlan{};
    if (!inspection.find("writable")->boolean() || chapters.size() > maximum_chapter_records)
        return Failure{"Chapter graph is protected or exceeds 512 records"};
    if (const auto valid = chapter_graph_validate(chapters.items()); !valid)
        return valid.failure();
    return Planner(current.items(), tag.version).plan(chapters.items());
}

Result<Id3FramePlan::Frame> chapter_record_encode(const JsonValue &record, const JsonValue *source, int version)
{
    const auto kind = text_member(record, "kind");
    if (!kind)
        return kind.failure();
    const bool toc = *kind == "toc";
    if (!toc && *kind != "chapter")
        return Failure{"Unknown chapter kind"};
    const auto *read_only = record.find("readOnly");
    if (!has_only_known_members(record, toc) || (read_only && *read_only != JsonValue(false)))
        return Failure{"Unknown/protected chapter properties"};
    if (source && (member(record, "kind") != member(*source, "kind") ||
                   member(record, "extraFrames") != member(*source, "extraFrames")))
        return Failure{"Original chapter kind and opaque subframes must be retained"};

    auto body = chapter_id_encode(member(record, "elementId").string())->append(1, '\0');
    if (const auto added = toc ? append_contents(body, record) : append_timing(body, record, source); !added)
        return added.failure();
    const auto subframes = encode_subframes(record, source, version);
    if (!subframes)
        return subframes.failure();
    return Id3FramePlan::Frame{toc ? "CTOC" : "CHAP", body.append(*subframes)};
}

} // namespace kest::velt
