#include "tools/kest-velt/src/id3/rich.h"

#include "chapter_samples.h"
#include "tools/kest-velt/src/media/free_metadata.h"

#include <gtest/gtest.h>

using namespace kest::velt;
using namespace samples;

namespace {

std::string edited(const Id3Tag &tag, const JsonValue &edit)
{
    const auto result = id3_rich_edit(tag, edit);
    return result ? text(*result) : result.error();
}

std::string edited(std::string_view frames, std::string_view edit)
{
    return edited(parsed(tag(4, frames)), json(edit));
}

std::string frames4(std::string_view frames)
{
    return text(tag(4, frames));
}

std::string picture(std::string_view flags = "\0\0"sv, std::string_view name = "cover")
{
    return frame4("APIC", "\3image/png\0\3"s.append(name).append("\0data"sv), flags);
}

JsonValue large_picture(std::size_t size)
{
    auto png = "\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\1\0\0\0\1"s;
    png.resize(size / 3 * 3);
    return picture_json("image/png", 3, "", bytes_of(png), 99);
}

} // namespace

TEST(RichEdit, ChangesFields)
{
    const auto note = frame4("COMM", "\3engiTunNORM\0x"sv), artists = frame4("TPE1", "\3A\0B"sv);
    const auto title = frame4("TIT2", "\3Hello");
    const struct
    {
        std::string frames;
        std::string_view edit;
        std::string result;
    } cases[] = {
        {title + artists, R"({"title":"  Hello ","artist":"A"})", title + artists},
        {artists + title, R"({"artist":" C"})", title + frame4("TPE1", "\3C")},
        {title + artists + title, R"({"title":"  "})", artists},
        {frame4("TYER", "\0031999") + title, R"({"year":"2020"})", title + frame4("TDRC", "\0032020")},
        {frame4("COMM", "\3eng\0old"sv) + note, R"({"comment":"new"})", note + frame4("COMM", "\3eng\0new"sv)},
        {frame4("TXXX", "\3CatalogNumber\0001"sv) + title, R"({"catalog":"123"})",
         title + frame4("TXXX", "\3CATALOGNUMBER\000123"sv)},
        {title, R"({"artist":"X","__values":{"artist":["A","B"]}})", title + artists},
        {artists, R"({"artist":"X","__values":{"artist":["A","B"]}})", frame4("TPE1", "\3X")},
        {title + artists, R"({"__values":{"artist":[]}})", title},
        {frame4("TXXX", "\3MOOD\0a"sv) + frame4("TXXX", "\3Mood\0a"sv), R"({"__custom":{"MOOD":[]}})",
         frame4("TXXX", "\3Mood\0a"sv)},
        {frame4("TXXX", "\3MOOD\0a\0b"sv) + title, R"({"__custom":{"MOOD":["a","b"],"NEW":["calm","x"]}})",
         frame4("TXXX", "\3MOOD\0a\0b"sv) + title + frame4("TXXX", "\3NEW\0calm\0x"sv)},
        {"", R"({"__lyrics":[{"kind":"plain","language":"eng","description":"","text":"a"}],"title":"Hello"})",
         title + frame4("USLT", "\3eng\0a"sv)},
    };
    for (const auto &c : cases)
        EXPECT_EQ(edited(c.frames, c.edit), frames4(c.result)) << c.edit;
}

TEST(RichEdit, WritesVersion3)
{
    const auto old = parsed(tag(3, frame3("TDRC", "\0002001"sv) + frame3("TYER", "\0001999"sv)));
    const auto mark = "\xFF\xFE"s;
    EXPECT_EQ(edited(old, json(R"({"year":"2020","barcode":"7","__custom":{"MOOD":["calm"]}})")),
              text(tag(3, frame3("TYER", "\1" + mark + wide("2020")) +
                              frame3("TXXX", "\1" + mark + wide("BARCODE") + "\0\0"s + mark + wide("7")) +
                              frame3("TXXX", "\1" + mark + wide("MOOD") + "\0\0"s + mark + wide("calm")))));
    EXPECT_EQ(edited(old, json(R"({"__values":{"artist":["A","B"]}})")),
              "artist: multiple-value editing unavailable for this tag");
    EXPECT_EQ(edited(old, json(R"({"__custom":{"MOOD":["a","b"]}})")),
              "ID3v2.3 custom fields support one value; explicit conversion is required for lists");
}

TEST(RichEdit, RefusesWhatItCannotDoSafely)
{
    const auto flagged_text = frame4("TXXX", "\3MOOD\0a"sv, "\0\1"sv), flagged_band = frame4("TPE2", "\3a", "\0\1"sv);
    std::string many = R"({"__custom":{)";
    for (int i = 0; i < 129; ++i)
        many += (i > 0 ? ",\"" : "\"") + std::to_string(i) + "\":[]";
    const struct
    {
        std::string frames, edit, error;
    } cases[] = {
        {"", R"({"Title":"a"})", "Unknown metadata field: Title"},
        {"", R"({"title":5})", "Metadata fields must be strings"},
        {"", R"({"title":"a\u0000"})", "Invalid metadata text"},
        {"", R"({"__values":[]})", "__values must be an object"},
        {"", R"({"__values":{"year":["1"]}})", "year: multiple-value editing unavailable for this tag"},
        {flagged_band, R"({"__values":{"albumArtist":["1"]}})",
         "albumArtist: multiple-value editing unavailable for this tag"},
        {"", R"({"__values":{"artist":[""]}})", "Each value must contain 1–4096 characters and no NUL"},
        {"", R"({"__custom":1})", "__custom must be an object"},
        {"", many + "}}", "At most 128 custom edits are supported"},
        {"", R"({"__custom":{"Barcode":["1"]}})", "Use the dedicated field for catalog/barcode"},
        {flagged_text, R"({"__custom":{"NEW":["1"]}})",
         "Opaque/flagged user text prevents custom editing; original preserved"},
        {flagged_band, R"({"albumArtist":"b"})", "Flagged TPE2 cannot be edited"},
        {flagged_text, R"({"catalog":"b"})", "Flagged CATALOGNUMBER cannot be edited"},
        {"", R"({"__artwork":1})", "Artwork must be an array"},
        {"", R"({"__artwork":[{}]})", "Picture MIME required"},
        {"", R"({"__lyrics":1})", "__lyrics must be an array"},
        {"", R"({"__chapters":1})", "__chapters must be an array"},
        {"", R"({"__chapterRepair":1})", "Chapter repair requires its complete approved target"},
        {"", R"({"__chapterRepair":1,"__chapters":[]})", "Chapter repair must be an object"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(edited(c.frames, c.edit), c.error) << c.edit.substr(0, 80);
}

TEST(RichEdit, KeepsPicturesThatComeBackUnchanged)
{
    const auto title = frame4("TIT2", "\3a"), first = picture(), flagged = picture("\0\1"sv),
               last = picture("\0\0"sv, "back");
    const auto old = parsed(tag(4, first + flagged + last + title));
    auto pictures = *id3_rich_inspect(old).find("artwork");
    const auto with_pictures = [](const JsonValue &artwork) { return JsonValue::object({{"__artwork", artwork}}); };
    EXPECT_EQ(edited(old, with_pictures(pictures)), text(tag(4, first + flagged + last + title)));

    pictures = JsonValue::array({pictures.items()[2], pictures.items()[1]});
    EXPECT_EQ(edited(old, with_pictures(pictures)), text(tag(4, title + last + flagged)));
    EXPECT_EQ(edited(old, with_pictures(json("[]"))), text(tag(4, title)));

    pictures.items()[1].set("description", "changed");
    EXPECT_EQ(edited(old, with_pictures(pictures)),
              "Use a PNG or JPEG up to 8 MiB, 4096 pixels per side and 16 megapixels");

    auto sixty_five = JsonValue::array();
    for (int i = 0; i < 65; ++i)
        sixty_five.push_back({});
    EXPECT_EQ(edited(old, with_pictures(sixty_five)), "At most 64 pictures are supported");
}

TEST(RichEdit, LimitsPicturesAndTheWholeTag)
{
    const auto six_megabytes = large_picture(6 << 20), small = large_picture(24);
    const auto with_pictures = [](std::initializer_list<JsonValue> pictures) {
        return JsonValue::object({{"__artwork", JsonValue::array(pictures)}});
    };
    EXPECT_EQ(edited({}, with_pictures({small})),
              frames4(frame4("APIC", "\3image/png\0\3\0\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\1\0\0\0\1"s)));
    EXPECT_EQ(edited({}, with_pictures({six_megabytes, six_megabytes, six_megabytes})), "Artwork exceeds 16 MiB");
    const auto full =
        parsed(tag(4, frame4("PRIV", std::string(8 << 20, 'x')) + frame4("PRIV", std::string(3 << 20, 'x'))));
    EXPECT_EQ(edited(full, with_pictures({six_megabytes})), "Rewritten tag exceeds 16 MiB");
}

TEST(RichEdit, KeepsTheLengthOfTagsWithChapters)
{
    const auto part = chapter("a", 0, 5);
    const auto old = frame4("TIT2", "\3A long title") + part;
    EXPECT_EQ(edited(old, R"({"title":"a"})"), frames4(part + frame4("TIT2", "\3a") + std::string(11, '\0')));
    EXPECT_EQ(edited(old, R"({"__chapters":[]})"),
              frames4(frame4("TIT2", "\3A long title") + std::string(part.size(), '\0')));
}

TEST(RichEdit, SendingBackTheWholeInspectionChangesNothing)
{
    const auto frames = frame4("COMM", "\3eng\0a\0b"sv) + frame4("TIT2", "\3 a ") + frame4("TPE1", "\3A\0B"sv) +
                        picture() + frame4("TXXX", "\3MOOD\0x"sv) + frame4("USLT", "\3eng\0x"sv) + chapter("a", 0, 5) +
                        toc("t", 2, {"a"}) + frame4("COMM", "\3engnote\0x"sv);
    const auto old = parsed(tag(4, frames));
    const auto shown = id3_rich_inspect(old);
    auto edit = *shown.find("fields");
    edit.set("__artwork", *shown.find("artwork"));
    edit.set("__lyrics", *shown.find("lyrics"));
    edit.set("__chapters", *shown.find("chapters"));
    edit.set("__values", JsonValue::object({{"artist", *shown.find("multiple")->find("artist")}}));
    edit.set("__custom", JsonValue::object({{"MOOD", *shown.find("custom")->items()[0].find("values")}}));
    EXPECT_EQ(edited(old, edit), frames4(frames));
}
