// ID3v2 tags and edits of them. Bytes alone rarely make frames whose sizes add up, so most tags are composed.
#include "tests/velt/chapter_samples.h"
#include "tools/kest-velt/src/id3/legacy.h"
#include "tools/kest-velt/src/id3/rich.h"
#include "velt/unicode.h"

#include <cstdio>
#include <cstdlib>
#include <fuzzer/FuzzedDataProvider.h>

using namespace kest::velt;
using samples::operator""s;

namespace {

class TagMaker
{
public:
    TagMaker(FuzzedDataProvider &data, int version) : m_data(data), m_version(version) {}

    std::string frames(int depth = 0)
    {
        std::string result;
        while (m_data.remaining_bytes() > 0 && m_data.ConsumeIntegralInRange(0, 15) != 0)
            result += frame(depth);
        if (m_data.ConsumeBool())
            result.append(m_data.ConsumeIntegralInRange<std::size_t>(0, 20), '\0');
        return result;
    }

private:
    std::string frame(int depth)
    {
        static constexpr const char *ids[] = {"TIT2", "TPE1", "TDRC", "TYER", "TXXX", "COMM", "APIC", "USLT",
                                              "SYLT", "CHAP", "CTOC", "TPE2", "TCON", "PRIV", "CHAP", "CTOC"};
        const std::string id = m_data.PickValueInArray(ids);
        auto body = id == "CHAP" ? chapter(depth) : id == "CTOC" ? contents(depth) : text();
        const bool flagged = m_data.ConsumeIntegralInRange(0, 15) == 1;
        const auto flags = flagged ? m_data.ConsumeIntegral<std::uint16_t>() : 0;
        return encode_legacy_frame(id, body, static_cast<std::uint8_t>(flags >> 8), static_cast<std::uint8_t>(flags),
                                   m_version);
    }

    std::string text()
    {
        static const std::string starts[] = {"",
                                             "\0"s,
                                             "\3",
                                             "\1\xFF\xFE",
                                             "\2",
                                             "\3eng",
                                             "\3eng\2\1",
                                             "\0eng\0"s,
                                             "\1eng\xFF\xFE\0\0"s,
                                             "\3KARAOKE_PROVIDER\0"s,
                                             "\3MOOD\0"s,
                                             "\3BARCODE\0"s,
                                             "\3image/png\0\3\0\x89PNG\r\n\x1A\n\0\0\0\rIHDR"s,
                                             "\3image/jpeg\0\3\0\xFF\xD8"s};
        return starts[m_data.ConsumeIntegralInRange<std::size_t>(0, std::size(starts) - 1)] +
               m_data.ConsumeRandomLengthString(400);
    }

    std::string element_id() { return std::string(1, m_data.PickValueInArray({'a', 'b', 'c', 'd', '\xE9'})) + '\0'; }

    std::string chapter(int depth)
    {
        const std::string timings[] = {"\0\0\0\1\0\0\0\5"s + samples::no_offsets, "\0\0\0\1\0\0\0\5\0\0\0\1\0\0\0\5"s,
                                       m_data.ConsumeBytesAsString(16)};
        return element_id() + m_data.PickValueInArray(timings) + (depth < 2 ? frames(depth + 1) : "");
    }

    std::string contents(int depth)
    {
        const int count = m_data.ConsumeIntegralInRange(0, 4);
        auto body = element_id() + static_cast<char>(m_data.ConsumeIntegralInRange(0, 4)) + static_cast<char>(count);
        for (int i = 0; i < count; ++i)
            body += element_id();
        return body + (depth < 2 ? frames(depth + 1) : "");
    }

    FuzzedDataProvider &m_data;
    int m_version;
};

JsonValue any_value(FuzzedDataProvider &data)
{
    switch (data.ConsumeIntegralInRange(0, 9)) {
    case 0:
        return {};
    case 1:
        return data.ConsumeBool();
    case 2:
        return data.ConsumeFloatingPoint<double>();
    case 3:
        return data.ConsumeIntegral<std::int64_t>();
    case 4:
        return data.ConsumeIntegralInRange(0, 10);
    case 5:
        return JsonValue::array();
    case 6:
        return JsonValue::object({{"text", "a"}, {"time", data.ConsumeIntegral<std::uint32_t>()}});
    case 7:
        return data.PickValueInArray({"a", "b", "toc", "chapter", "plain", "synchronized", "eng", "eA=="});
    default: {
        const auto text = data.ConsumeRandomLengthString(20);
        return is_valid_utf8(text) ? JsonValue(text) : JsonValue("");
    }
    }
}

/// Changes one value somewhere below.
void disturb(JsonValue &value, FuzzedDataProvider &data)
{
    if (value.empty() || data.ConsumeIntegralInRange(0, 15) == 0) {
        value = any_value(data);
    } else if (value.is_array()) {
        auto &item = value.items()[data.ConsumeIntegralInRange<std::size_t>(0, value.size() - 1)];
        if (data.ConsumeBool())
            value.push_back(JsonValue(item));
        else
            disturb(item, data);
    } else {
        auto &member = value.members()[data.ConsumeIntegralInRange<std::size_t>(0, value.size() - 1)];
        if (data.ConsumeIntegralInRange(0, 7) == 0)
            value.erase(std::string(member.key()));
        else
            disturb(member.value, data);
    }
}

void expect(bool holds, const std::string &what)
{
    if (holds)
        return;
    std::fprintf(stderr, "%s\n", what.c_str());
    std::abort();
}

void edit_common_fields(const Id3Tag &tag)
{
    const auto edited = apply_id3_edits(tag, JsonValue::object({{"year", "2020"}, {"comment", "\u00E9"}}));
    const auto read = edited ? parse_id3_tag(*edited) : edited.failure();
    expect(read && *read->field("year") == "2020" && *read->field("comment") == "\u00E9", "Common fields are lost");
}

JsonValue unchanged_edit(const JsonValue &shown)
{
    auto edit = *shown.find("fields");
    edit.set("__artwork", *shown.find("artwork"));
    edit.set("__lyrics", *shown.find("lyrics"));
    edit.set("__chapters", *shown.find("chapters"));
    return edit;
}

bool same_frames(const Id3Tag &a, const Id3Tag &b)
{
    return std::ranges::equal(a.frames, b.frames, {}, &Id3Frame::raw, &Id3Frame::raw);
}

void edit(const Id3Tag &tag, FuzzedDataProvider &data)
{
    const auto shown = id3_rich_inspect(tag);
    auto wanted = unchanged_edit(shown);
    const auto same = id3_rich_edit(tag, wanted);
    expect(bool(same), "An unchanged tag is refused: " + (same ? "" : same.error()));
    expect(same_frames(tag, *parse_id3_tag(*same)), "An unchanged tag changes: " + write_json(shown));

    wanted.set("__values", JsonValue::object({{"artist", JsonValue::array({"a", "b"})}}));
    wanted.set("__custom", JsonValue::object({{"MOOD", JsonValue::array({"a"})}}));
    if (data.ConsumeIntegralInRange(0, 3) == 0)
        wanted.set("__chapterRepair", JsonValue::object({{"source", *shown.find("chapters")},
                                                         {"remove", JsonValue::array({0, 1})},
                                                         {"rebuildContents", data.ConsumeBool()},
                                                         {"reviewed", true}}));
    static constexpr const char *keys[] = {"__lyrics", "__chapters", "__artwork",       "__lyrics", "__chapters",
                                           "__values", "__custom",   "__chapterRepair", "title"};
    auto *value = wanted.find(data.PickValueInArray(keys));
    while (value && data.remaining_bytes() > 0)
        disturb(*value, data);
    if (const auto edited = id3_rich_edit(tag, wanted)) {
        const auto read = parse_id3_tag(*edited);
        expect(bool(read), "The new tag cannot be read: " + (read ? "" : read.error()));
        id3_rich_inspect(*read);
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *bytes, std::size_t size)
{
    FuzzedDataProvider data(bytes, size);
    const auto changes = data.ConsumeBytes<std::uint8_t>(data.ConsumeIntegralInRange<std::size_t>(0, 40));
    const int version = data.ConsumeIntegralInRange(2, 4);
    const auto flags = data.ConsumeBool() ? data.ConsumeIntegral<char>() : '\0';
    const auto frames =
        version == 2 || data.ConsumeBool() ? data.ConsumeRemainingBytesAsString() : TagMaker(data, version).frames();
    const auto tag =
        samples::bytes("ID3"s + static_cast<char>(version) + '\0' + flags + samples::syncsafe(frames.size()) + frames);

    if (const auto parsed = parse_id3_tag(tag)) {
        id3_provider_code(*parsed);
        edit_common_fields(*parsed);
        FuzzedDataProvider edits(changes.data(), changes.size());
        edit(*parsed, edits);
    }
    static_cast<void>(legacy_review_json(tag));
    return 0;
}
