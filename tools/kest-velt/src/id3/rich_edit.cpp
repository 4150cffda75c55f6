#include "id3/rich.h"

#include "id3/chapters.h"
#include "id3/lyrics.h"
#include "media/free_metadata.h"
#include "velt/unicode.h"

#include <algorithm>

namespace kest::velt {
namespace {

constexpr std::size_t maximum_text = 65'536;
constexpr std::size_t maximum_custom_edits = 128;
constexpr std::size_t maximum_pictures = 64;
constexpr std::size_t maximum_values = 64;

constexpr std::string_view reserved_keys[] = {"__values",  "__custom",   "__lyrics",
                                              "__artwork", "__chapters", "__chapterRepair"};

struct RichFieldEdit
{
    const RichField *field;
    std::vector<std::string> values; ///< none: the field is removed
};

struct RichCustomEdit
{
    std::string description;
    std::vector<std::string> values;
};

const RichField *find_field(std::string_view name)
{
    const auto found = std::ranges::find(rich_field_table, name, &RichField::name);
    return found == rich_field_table.end() ? nullptr : &*found;
}

class Editor
{
public:
    Editor(const Id3Tag &tag, const JsonValue &edit)
        : m_tag(tag)
        , m_edit(edit)
        , m_shown(id3_rich_inspect(tag))
        , m_descriptions(read_user_text_descriptions(tag))
    {}

    Result<Bytes> edit()
    {
        for (const auto step : {&Editor::read_fields, &Editor::read_values, &Editor::read_custom,
                                &Editor::check_flagged, &Editor::read_pictures, &Editor::plan_frames}) {
            if (const auto done = (this->*step)(); !done)
                return done.failure();
        }
        return write();
    }

private:
    Status read_fields();
    Status read_values();
    Status read_custom();
    Status read_custom_entry(std::string_view name, const JsonValue &wanted);
    Status check_flagged();
    Status read_pictures();
    Status plan_frames();

    Result<Bytes> write() const;
    bool is_replaced(std::size_t index) const;
    void write_field(Id3TagWriter &writer, const RichFieldEdit &edit) const;
    Status write_pictures(Id3TagWriter &writer) const;

    std::vector<std::string> current_custom_values(std::string_view name) const;
    const Id3Frame *kept_picture(const JsonValue &wanted) const;

    const Id3Tag &m_tag;
    const JsonValue &m_edit;
    const JsonValue m_shown;
    const UserTextDescriptions m_descriptions;
    std::vector<RichFieldEdit> m_fields;
    std::vector<RichCustomEdit> m_custom;
    const JsonValue *m_pictures = nullptr; ///< only when they change
    LyricsFramePlan m_lyrics;
    ChapterFramePlan m_chapters;
};

Status Editor::read_fields()
{
    for (const auto &member : m_edit.members()) {
        const auto key = member.key();
        if (std::ranges::find(reserved_keys, key) != std::end(reserved_keys))
            continue;
        const auto *field = find_field(key);
        if (!field)
            return Failure{"Unknown metadata field: " + std::string(key)};
        if (!member.value.is_string())
            return Failure{"Metadata fields must be strings"};
        const auto text = member.value.string(), value = trimmed(text);
        const auto shown = m_shown.find("fields")->find(key)->string();
        if (shown == text || shown == value)
            continue; // even a text that could not be written
        if (text.size() > maximum_text || text.find('\0') != std::string_view::npos)
            return Failure{"Invalid metadata text"};
        m_fields.push_back({field, {}});
        if (!value.empty())
            m_fields.back().values.emplace_back(value);
    }
    return Done{};
}

Status Editor::read_values()
{
    const auto *wanted = m_edit.find("__values");
    if (!wanted)
        return Done{};
    if (!wanted->is_object())
        return Failure{"__values must be an object"};
    const auto writable = m_shown.find("multiWritableFields")->items();
    for (const auto &member : wanted->members()) {
        auto values = validate_custom_values(member.value);
        if (!values)
            return values.failure();
        const auto name = member.key();
        if (std::ranges::find(writable, JsonValue(name)) == writable.end())
            return Failure{std::string(name) + ": multiple-value editing unavailable for this tag"};
        if (member.value == *m_shown.find("multiple")->find(name))
            continue;
        std::erase_if(m_fields, [&](const RichFieldEdit &edit) { return edit.field->name == name; });
        m_fields.push_back({find_field(name), std::move(*values)});
    }
    return Done{};
}

Status Editor::read_custom()
{
    const auto *wanted = m_edit.find("__custom");
    if (!wanted)
        return Done{};
    if (!wanted->is_object())
        return Failure{"__custom must be an object"};
    if (wanted->size() > maximum_custom_edits)
        return Failure{"At most 128 custom edits are supported"};
    for (const auto &member : wanted->members()) {
        if (const auto read = read_custom_entry(member.key(), member.value); !read)
            return read;
    }
    return Done{};
}

Status Editor::read_custom_entry(std::string_view name, const JsonValue &wanted)
{
    if (const auto checked = validate_custom_name(name); !checked)
        return checked;
    if (equals_ignoring_ascii_case(name, "BARCODE") || equals_ignoring_ascii_case(name, "CATALOGNUMBER"))
        return Failure{"Use the dedicated field for catalog/barcode"};
    auto values = validate_custom_values(wanted);
    if (!values)
        return values.failure();
    if (m_tag.version == 3 && values->size() > 1)
        return Failure{"ID3v2.3 custom fields support one value; explicit conversion is required for lists"};
    if (!m_shown.find("customWritable")->boolean())
        return Failure{"Opaque/flagged user text prevents custom editing; original preserved"};
    if (*values != current_custom_values(name))
        m_custom.push_back({std::string(name), std::move(*values)});
    return Done{};
}

std::vector<std::string> Editor::current_custom_values(std::string_view name) const
{
    std::vector<std::string> values;
    // An edit holds no more than the maximum, so one value above it settles the comparison.
    for (std::size_t i = 0; i < m_tag.frames.size() && values.size() <= maximum_values; ++i) {
        if (m_descriptions[i] != name)
            continue;
        auto text = read_user_text_frame(m_tag.frames[i]);
        std::move(text->values.begin(), text->values.end(), std::back_inserter(values));
    }
    return values;
}

Status Editor::check_flagged()
{
    for (const auto &edit : m_fields) {
        for (std::size_t i = 0; i < m_tag.frames.size(); ++i) {
            const auto &frame = m_tag.frames[i];
            const bool in_the_way = frame_matches_field(frame, m_descriptions[i], *edit.field) ||
                                    (edit.field->is_user_text() && frame.id() == "TXXX");
            if (in_the_way && frame.flagged())
                return Failure{"Flagged " + std::string(edit.field->frame) + " cannot be edited"};
        }
    }
    return Done{};
}

Status Editor::read_pictures()
{
    const auto *wanted = m_edit.find("__artwork");
    if (!wanted || *wanted == *m_shown.find("artwork"))
        return Done{};
    if (!wanted->is_array())
        return Failure{"Artwork must be an array"};
    if (wanted->size() > maximum_pictures)
        return Failure{"At most 64 pictures are supported"};
    m_pictures = wanted;
    return Done{};
}

Status Editor::plan_frames()
{
    if (const auto *wanted = m_edit.find("__lyrics")) {
        auto plan = lyrics_edit(m_tag, *wanted);
        if (!plan)
            return plan.failure();
        m_lyrics = std::move(*plan);
    }
    const auto *wanted = m_edit.find("__chapters"), *repair = m_edit.find("__chapterRepair");
    if (repair && !wanted)
        return Failure{"Chapter repair requires its complete approved target"};
    if (wanted) {
        auto plan = repair ? chapter_repair(m_tag, *repair, *wanted) : chapter_graph_edit(m_tag, *wanted);
        if (!plan)
            return plan.failure();
        m_chapters = std::move(*plan);
    }
    return Done{};
}

Result<Bytes> Editor::write() const
{
    Id3TagWriter writer(m_tag.version);
    for (std::size_t i = 0; i < m_tag.frames.size(); ++i) {
        if (!is_replaced(i))
            writer.copy(m_tag.frames[i]);
    }
    for (const auto &edit : m_fields)
        write_field(writer, edit);
    for (const auto &edit : m_custom) {
        if (!edit.values.empty())
            writer.add("TXXX", encode_id3_user_text(edit.description, edit.values, m_tag.version));
    }
    if (const auto written = write_pictures(writer); !written)
        return written.failure();
    for (const auto *plan : {&m_chapters, &m_lyrics}) {
        for (const auto &frame : plan->added)
            writer.add(frame.id, frame.body);
    }
    // Byte offsets of chapters stay right as long as the sound behind the tag stays in its place.
    if (std::ranges::any_of(m_tag.frames, is_chapter_frame))
        writer.pad_to(m_tag.size);
    if (writer.frames_size() > maximum_id3_size)
        return Failure{"Rewritten tag exceeds 16 MiB"};
    return std::move(writer).finish();
}

bool Editor::is_replaced(std::size_t index) const
{
    const auto &frame = m_tag.frames[index];
    const auto &description = m_descriptions[index];
    if (m_lyrics.dropped.contains(index) || m_chapters.dropped.contains(index) || (m_pictures && frame.id() == "APIC"))
        return true;
    if (description && std::ranges::find(m_custom, *description, &RichCustomEdit::description) != m_custom.end())
        return true;
    return std::ranges::any_of(m_fields, [&](const RichFieldEdit &edit) {
        if (!frame_matches_field(frame, description, *edit.field))
            return false;
        if (frame.id() != "COMM")
            return true;
        const auto plain = is_plain_id3_comment(frame);
        return plain && *plain;
    });
}

void Editor::write_field(Id3TagWriter &writer, const RichFieldEdit &edit) const
{
    const auto &field = *edit.field;
    const int version = m_tag.version;
    if (edit.values.empty())
        return;
    if (field.is_user_text())
        writer.add("TXXX", encode_id3_user_text(field.frame, edit.values, version));
    else if (field.name == "comment")
        writer.add("COMM", encode_id3_comment(edit.values.front(), version));
    else
        writer.add(field.name == "year" && version == 3 ? "TYER" : field.frame,
                   encode_id3_text(join_id3_values(edit.values), version));
}

Status Editor::write_pictures(Id3TagWriter &writer) const
{
    if (!m_pictures)
        return Done{};
    std::size_t new_bytes = 0;
    for (const auto &wanted : m_pictures->items()) {
        if (const auto *kept = kept_picture(wanted)) {
            writer.copy(*kept);
            continue;
        }
        const auto picture = parse_picture_edit(wanted);
        if (!picture)
            return picture.failure();
        new_bytes += picture->data.size();
        if (new_bytes > maximum_id3_size)
            return Failure{"Artwork exceeds 16 MiB"};
        writer.add("APIC", encode_id3_picture(picture->mime, picture->type, picture->description, picture->data,
                                              m_tag.version));
    }
    return Done{};
}

/// The frame of a picture that was sent back as it was shown.
const Id3Frame *Editor::kept_picture(const JsonValue &wanted) const
{
    const auto *index = wanted.find("sourceIndex");
    if (!index)
        return nullptr;
    for (const auto &shown : m_shown.find("artwork")->items()) {
        if (*shown.find("sourceIndex") == *index)
            return shown == wanted ? &m_tag.frames[*index->to_u64()] : nullptr;
    }
    return nullptr;
}

} // namespace

Result<Bytes> id3_rich_edit(const Id3Tag &tag, const JsonValue &edit)
{
    return Editor(tag, edit).edit();
}

} // namespace kest::velt
