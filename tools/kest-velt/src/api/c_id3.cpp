#include "kest_velt.h"

#include "id3/id3_edit.h"
#include "velt/structured.h"

using namespace kest::velt;

namespace {

constexpr std::uint64_t largest_edit = 512u << 10;

struct Reply
{
    JsonValue json;
    Bytes tag;
};

JsonValue describe(const Id3Tag &tag)
{
    JsonValue fields = JsonValue::object();
    for (const auto &[key, text] : tag.fields)
        fields.append(key, text);
    return JsonValue::object({
        {"ok", true},
        {"loaded", tag.size != 0},
        {"audioOffset", tag.size},
        {"fields", std::move(fields)},
        {"karaokeProvider", id3_provider_code(tag).value_or("")},
        {"karaokeProviderPresent", id3_provider_present(tag)},
    });
}

Result<Reply> edit_tag(std::span<const std::uint8_t> bytes, const char *edits, std::uint64_t edits_length)
{
    const Result<Id3Tag> tag = parse_borrowed_id3_tag(bytes);
    if (!tag)
        return tag.failure();
    if (!edits)
        return Reply{describe(*tag), {}};
    const Result<JsonValue> edit = decode_structured({edits, edits_length}, largest_edit);
    if (!edit)
        return edit.failure();
    if (!edit->is_object())
        return Failure{"Metadata edits must be an object"};
    Result<Bytes> edited = apply_id3_edits(*tag, *edit);
    if (!edited)
        return edited.failure();
    return Reply{describe(*tag), std::move(*edited)};
}

} // namespace

int64_t kest_velt_id3_tag_size(const uint8_t *data, uint64_t length)
try {
    if (!data || length > id3_header_size)
        return -1;
    const Result<std::size_t> size = read_id3_header({data, static_cast<std::size_t>(length)});
    return size ? static_cast<int64_t>(*size) : -1;
} catch (...) {
    return -1;
}

void kest_velt_id3_edit(const uint8_t *tag, uint64_t tag_length, const char *edits, uint64_t edits_length,
                        kest_velt_id3_reply_fn reply, void *user)
{
    if (!reply)
        return;
    std::string text;
    Bytes edited;
    try {
        const bool invalid = !tag || tag_length > maximum_id3_size + id3_header_size || edits_length > largest_edit ||
                             (!edits && edits_length != 0);
        Result<Reply> result = invalid ? Failure{"Invalid Velt input buffer"}
                                       : edit_tag({tag, static_cast<std::size_t>(tag_length)}, edits, edits_length);
        if (result)
            edited = std::move(result->tag);
        text = write_json(result ? result->json : JsonValue::object({{"ok", false}, {"error", result.error()}}));
    } catch (...) {
        edited.clear();
        text = R"({"ok":false,"error":"Velt internal failure"})";
    }
    reply(text.data(), text.size(), edited.data(), edited.size(), user);
}
