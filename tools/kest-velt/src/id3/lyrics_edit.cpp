#include "id3/lyrics.h"

#include <algorithm>
#include <map>

namespace kest::velt {
namespace {

constexpr std::string_view plain_members[] = {"kind", "language", "description", "sourceIndex", "readOnly", "text"};
constexpr std::string_view synchronized_members[] = {"kind",     "language",        "description", "sourceIndex",
                                                     "readOnly", "timestampFormat", "contentType", "cues"};

bool is_read_only(const JsonValue &record)
{
    const auto *read_only = record.find("readOnly");
    return read_only && read_only->boolean();
}

bool has_only(const JsonValue &record, std::span<const std::string_view> names)
{
    return std::all_of(record.members().begin(), record.members().end(), [&](const JsonMember &member) {
        return std::find(names.begin(), names.end(), member.key()) != names.end();
    });
}

Result<std::string_view> checked_text(const JsonValue &record, std::string_view name, std::size_t limit)
{
    const auto text = lyric_text_member(record, name);
    if (!text)
        return text;
    if (const auto checked = check_lyric_text(*text, limit); !checked)
        return checked.failure();
    return text;
}

Result<std::uint32_t> cue_time(const JsonValue &cue, std::uint32_t previous)
{
    const auto *member = cue.find("time");
    if (!member || !cue.find("text") || cue.size() != 2)
        return Failure{"Each cue requires only time and text"};
    const auto time = member->to_u64();
    if (!time || *time > 0xFFFFFFFF)
        return Failure{"Lyrics time must be a 32-bit unsigned integer"};
    if (*time < previous)
        return Failure{"Lyrics cues must be chronological"};
    return static_cast<std::uint32_t>(*time);
}

Status append_cues(std::string &body, const JsonValue *cues, int version)
{
    if (!cues || !cues->is_array())
        return Failure{"Lyrics cues must be an array"};
    if (cues->size() > maximum_lyric_cues)
        return Failure{"At most 4096 lyrics cues are supported"};
    std::uint32_t previous = 0;
    std::size_t total = 0;
    for (const auto &cue : cues->items()) {
        const auto time = cue_time(cue, previous);
        if (!time)
            return time.failure();
        const auto text = checked_text(cue, "text", maximum_lyric_text);
        if (!text)
            return text.failure();
        total += text->size();
        if (total > maximum_lyric_text)
            return Failure{"Lyrics exceed 65536 text bytes"};
        append_terminated_id3_text(body, *text, version);
        append_big_endian(body, *time);
        previous = *time;
    }
    return Done{};
}

/// Time stamp format and content type.
Status append_timing(std::string &body, const JsonValue &record, int version)
{
    constexpr int milliseconds = 2;
    const auto *format = record.find("timestampFormat");
    if (!format || format->to_u64() != milliseconds)
        return Failure{"New or edited lyrics require millisecond timestamps"};
    const auto *member = record.find("contentType");
    const auto type = member ? member->to_u64() : std::nullopt;
    if (!type || *type > static_cast<std::uint64_t>(maximum_lyric_content_type(version)))
        return Failure{"Invalid lyrics content type"};
    body.push_back(milliseconds);
    body.push_back(static_cast<char>(*type));
    return Done{};
}

Result<Id3FramePlan::Frame> encode_record(const JsonValue &record, int version)
{
    if (!record.is_object())
        return Failure{"Lyrics records must be objects"};
    const auto kind = lyric_text_member(record, "kind");
    if (!kind)
        return kind.failure();
    const bool synchronized = *kind == "synchronized";
    if (!synchronized && *kind != "plain")
        return Failure{"Unknown lyrics kind"};
    const auto *read_only = record.find("readOnly");
    if (!has_only(record, synchronized ? std::span<const std::string_view>(synchronized_members) : plain_members) ||
        (read_only && *read_only != JsonValue(false)))
        return Failure{"Unknown or protected lyrics record properties"};
    const auto language = lyric_text_member(record, "language");
    if (!language)
        return language.failure();
    if (const auto checked = check_lyric_language(*language); !checked)
        return checked.failure();
    const auto description = checked_text(record, "description", maximum_lyric_description);
    if (!description)
        return description.failure();

    auto body = id3_encoding_byte(version) + std::string(*language);
    if (synchronized) {
        if (const auto added = append_timing(body, record, version); !added)
            return added.failure();
    }
    append_terminated_id3_text(body, *description, version);
    if (synchronized) {
        if (const auto added = append_cues(body, record.find("cues"), version); !added)
            return added.failure();
        return Id3FramePlan::Frame{"SYLT", std::move(body)};
    }
    const auto text = checked_text(record, "text", maximum_lyric_text);
    if (!text)
        return text.failure();
    append_id3_text(body, *text, version);
    return Id3FramePlan::Frame{"USLT", std::move(body)};
}

class Planner
{
public:
    Planner(std::span<const JsonValue> current, int version) : m_version(version)
    {
        for (const auto &record : current) {
            m_current.emplace(*record.find("sourceIndex")->to_u64(), &record);
            m_has_opaque |= !lyric_identity(record);
        }
    }

    Result<LyricsFramePlan> plan(std::span<const JsonValue> wanted)
    {
        for (const auto &record : wanted) {
            if (const auto added = add(record); !added)
                return added.failure();
        }
        if (const auto checked = check_identities(wanted); !checked)
            return checked.failure();
        for (const auto &[index, record] : m_current) {
            if (m_named.contains(index))
                continue;
            if (is_read_only(*record))
                return Failure{"Protected lyric record cannot be removed"};
            m_plan.dropped.insert(index);
        }
        return std::move(m_plan);
    }

private:
    Status add(const JsonValue &record)
    {
        const JsonValue *source = nullptr;
        if (const auto *index = record.find("sourceIndex")) {
            const auto found = take_source(*index);
            if (!found)
                return found.failure();
            source = *found;
        }
        const auto identity = lyric_identity(record);
        if (source && *source == record) {
            if (identity && !m_seen.insert(*identity).second && !is_read_only(record))
                return Failure{"Duplicate lyric language/description"};
            return Done{};
        }
        if (source && is_read_only(*source))
            return Failure{"Protected lyric record cannot be edited"};
        if (m_has_opaque && (!source || lyric_identity(*source) != identity))
            return Failure{"Opaque lyric records prevent adding or renaming records; "
                           "their identities cannot be verified"};
        auto frame = encode_record(record, m_version);
        if (!frame)
            return frame.failure();
        if (!m_seen.insert(*identity).second)
            return Failure{"Duplicate lyric language/description"};
        m_changed.push_back(*identity);
        if (source)
            m_plan.dropped.insert(*record.find("sourceIndex")->to_u64());
        m_plan.added.push_back(std::move(*frame));
        return Done{};
    }

    Result<const JsonValue *> take_source(const JsonValue &member)
    {
        const auto index = member.to_u64();
        if (!index)
            return Failure{"Invalid lyric source index"};
        if (!m_named.insert(*index).second)
            return Failure{"Repeated lyric source index"};
        const auto found = m_current.find(*index);
        if (found == m_current.end())
            return Failure{"Unknown lyric source index"};
        return found->second;
    }

    /// A protected record may follow a new one that took its identity; only the whole list shows that.
    Status check_identities(std::span<const JsonValue> wanted) const
    {
        std::map<LyricIdentity, int> uses;
        for (const auto &record : wanted) {
            if (auto identity = lyric_identity(record))
                ++uses[std::move(*identity)];
        }
        if (std::any_of(m_changed.begin(), m_changed.end(), [&](const auto &identity) { return uses[identity] > 1; }))
            return Failure{"Duplicate lyric language/description"};
        return Done{};
    }

    int m_version;
    std::map<std::uint64_t, const JsonValue *> m_current; ///< by source index
    bool m_has_opaque = false;
    std::set<std::uint64_t> m_named;
    std::set<LyricIdentity> m_seen;
    std::vector<LyricIdentity> m_changed;
    LyricsFramePlan m_plan;
};

} // namespace

Result<LyricsFramePlan> lyrics_edit(const Id3Tag &tag, const JsonValue &lyrics)
{
    const auto inspection = lyrics_inspect(tag);
    const auto &current = *inspection.find("records");
    if (!lyrics.is_array())
        return Failure{"__lyrics must be an array"};
    if (lyrics == current)
        return LyricsFramePlan{};
    if (!inspection.find("writable")->boolean() || lyrics.size() > maximum_lyrics_records)
        return Failure{"At most 64 lyrics records may be edited; original preserved"};
    return Planner(current.items(), tag.version).plan(lyrics.items());
}

} // namespace kest::velt
