#include "tools/kest-velt/src/id3/lyrics.h"

#include "id3_samples.h"

#include <gtest/gtest.h>

using namespace kest::velt;
using namespace samples;

namespace {

std::string records(const Id3Tag &tag)
{
    return write_json(*lyrics_inspect(tag).find("records"));
}

/// The reason why the only frame is protected, or "".
std::string reason(const Id3Tag &tag)
{
    const auto lyrics = lyrics_inspect(tag);
    const auto *reason = lyrics.find("records")->items().front().find("reason");
    return reason ? std::string(reason->string()) : "";
}

std::string cue(std::string_view text, std::size_t time)
{
    return std::string(text).append(1, '\0').append(big_endian(time));
}

const std::string synchronized = "\3eng\2\1\0"s;

} // namespace

TEST(LyricsInspect, ShowsPlainAndSynchronizedLyrics)
{
    const auto read = parsed(tag(4, frame4("TIT2", "\3a") + frame4("USLT", "\3eng\0la la"sv) +
                                        frame4("SYLT", synchronized + cue("one", 0) + cue("two", 500) + cue("", 500))));
    EXPECT_EQ(write_json(lyrics_inspect(read)),
              R"({"records":[)"
              R"({"kind":"plain","language":"eng","description":"","sourceIndex":1,"readOnly":false,"text":"la la"},)"
              R"({"kind":"synchronized","language":"eng","description":"","sourceIndex":2,"readOnly":false,)"
              R"("timestampFormat":2,"contentType":1,"cues":[{"time":0,"text":"one"},{"time":500,"text":"two"},)"
              R"({"time":500,"text":""}]}],"writable":true,"limited":false,"recordCount":2})");
}

TEST(LyricsInspect, TextsWithoutByteOrderFollowTheDescriptor)
{
    const auto cues = wide("hi") + "\0\0\0\0\0\1"s;
    EXPECT_EQ(records(parsed(tag(3, frame3("SYLT", "\1XXX\2\0\xFF\xFE\0\0"s + cues)))),
              R"([{"kind":"synchronized","language":"XXX","description":"","sourceIndex":0,"readOnly":false,)"
              R"("timestampFormat":2,"contentType":0,"cues":[{"time":1,"text":"hi"}]}])");
    EXPECT_EQ(reason(parsed(tag(3, frame3("SYLT", "\1XXX\2\0\0\0"s + cues)))), "UTF-16 ID3 text requires a BOM");
}

TEST(LyricsInspect, ProtectsWhatItCannotShowSafely)
{
    std::string many;
    for (std::size_t i = 0; i < 4097; ++i)
        many += cue("x", i);
    const struct
    {
        std::string frame;
        const char *reason;
    } cases[] = {
        {frame4("USLT", "\3eng\0x"sv, "\0\x40"sv), "Flagged lyrics are preserved without decoding"},
        {frame4("USLT", "\3en"), "Truncated or over-limit lyrics frame"},
        {frame4("SYLT", "\3eng\2"), "Truncated or over-limit lyrics frame"},
        {frame4("USLT", "\3eng\0"s + std::string(279'548, 'x')), "Truncated or over-limit lyrics frame"},
        {frame4("USLT", "\4eng\0x"sv), "Lyrics encoding is not valid for this ID3 version"},
        {frame4("USLT", "\3e\xFFg\0x"sv), "Invalid lyric language"},
        {frame4("USLT", "\3e1g\0x"sv), "Use a three-letter language code, or XXX for unknown"},
        {frame4("USLT", "\3engx"), "Missing text terminator"},
        {frame4("USLT", "\3eng"s + std::string(1025, 'x') + "\0"s),
         "Lyrics text must be at most 1024 UTF-8 bytes with no NUL"},
        {frame4("USLT", "\3eng"s + std::string(1024, 'x') + "\0"s), ""},
        {frame4("USLT", "\3eng\0a\0b"sv), "Lyrics text must be at most 65536 UTF-8 bytes with no NUL"},
        {frame4("SYLT", "\3eng\3\1\0"sv), "Unknown lyric timestamp format or content type"},
        {frame4("SYLT", "\3eng\2\x09\0"sv), "Unknown lyric timestamp format or content type"},
        {frame4("SYLT", "\3eng\1\1\0"sv), "MPEG-frame timestamps require explicit time conversion"},
        {frame4("SYLT", synchronized + cue("a", 500) + cue("b", 400)),
         "Unsorted lyrics timestamps are preserved without editing"},
        {frame4("SYLT", synchronized + "a\0\0\0\0"s), "Truncated lyrics timestamp"},
        {frame4("SYLT", synchronized + cue(std::string(40'000, 'a'), 0) + cue(std::string(40'000, 'a'), 0)),
         "Lyrics exceed 65536 text bytes"},
        {frame4("SYLT", synchronized + many), "Lyrics exceed 4096 cues"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(reason(parsed(tag(4, c.frame))), c.reason) << c.frame.substr(0, 40);
    EXPECT_EQ(reason(parsed(tag(3, frame3("USLT", "\3eng\0x"sv)))),
              "Lyrics encoding is not valid for this ID3 version");
}

TEST(LyricsInspect, ProtectsRecordsThatShareTheirIdentity)
{
    const auto plain = frame4("USLT", "\3eng\0x"sv);
    EXPECT_EQ(reason(parsed(tag(4, plain + frame4("SYLT", synchronized)))), "");
    EXPECT_EQ(records(parsed(tag(4, plain + plain))),
              R"([{"kind":"plain","language":"eng","description":"","sourceIndex":0,"readOnly":true,"text":"x",)"
              R"("reason":"Duplicate language/description records require explicit resolution"},)"
              R"({"kind":"plain","language":"eng","description":"","sourceIndex":1,"readOnly":true,"text":"x",)"
              R"("reason":"Duplicate language/description records require explicit resolution"}])");
}

TEST(LyricsInspect, ListsTheFirst64Records)
{
    std::string frames;
    for (int i = 0; i < 70; ++i)
        frames += frame4("USLT", "\3eng"s + std::to_string(i) + "\0x"s);
    const auto lyrics = lyrics_inspect(parsed(tag(4, frames)));
    EXPECT_EQ(lyrics.find("records")->size(), 64u);
    EXPECT_EQ(lyrics.find("writable")->boolean(), false);
    EXPECT_EQ(lyrics.find("limited")->boolean(), true);
    EXPECT_EQ(lyrics.find("recordCount")->to_u64(), 70u);
}

namespace {

/// What an edit leaves out and adds, or why it is refused.
std::string outcome(const Id3Tag &tag, const JsonValue &lyrics)
{
    const auto plan = lyrics_edit(tag, lyrics);
    if (!plan)
        return plan.error();
    std::string result;
    for (const auto index : plan->dropped)
        result += "-" + std::to_string(index) + " ";
    for (const auto &frame : plan->added)
        result += "+" + frame.id + frame.body + " ";
    return result;
}

const std::string new_plain = R"({"kind":"plain","language":"eng","description":"","text":"a"})";

std::string plain(std::string_view members)
{
    return R"([{"kind":"plain","language":"eng",)" + std::string(members) + "}]";
}

std::string synced(std::string_view cues)
{
    return R"([{"kind":"synchronized","language":"eng","description":"","timestampFormat":2,"contentType":1,"cues":)" +
           std::string(cues) + "}]";
}

} // namespace

TEST(LyricsEdit, WritesNewRecordsInTheTagsVersion)
{
    const Id3Tag version4;
    Id3Tag version3;
    version3.version = 3;
    EXPECT_EQ(outcome(version4, json("[]")), "");
    EXPECT_EQ(outcome(version4, json("[" + new_plain + "]")), "+USLT\3eng\0a "s);
    EXPECT_EQ(outcome(version3, json("[" + new_plain + "]")), "+USLT\1eng\xFF\xFE\0\0\xFF\xFE"s + "a\0 "s);
    EXPECT_EQ(outcome(version4, json(synced(R"([{"time":0,"text":"a"},{"text":"b","time":256}])"))),
              "+SYLT\3eng\2\1\0a\0\0\0\0\0b\0\0\0\1\0 "s);
    EXPECT_EQ(outcome(version3, json(synced(R"([{"time":1,"text":"a"}])"))),
              "+SYLT\1eng\2\1\xFF\xFE\0\0\xFF\xFE"s + "a\0\0\0\0\0\0\1 "s);
}

TEST(LyricsEdit, RefusesBadRecords)
{
    const std::string unknown_member = "Unknown or protected lyrics record properties";
    const struct
    {
        std::string lyrics, error;
    } cases[] = {
        {"{}", "__lyrics must be an array"},
        {"[1]", "Lyrics records must be objects"},
        {R"([{"kind":1}])", "Lyrics kind must be a string"},
        {R"([{"kind":"sung"}])", "Unknown lyrics kind"},
        {plain(R"("reason":"x")"), unknown_member},
        {plain(R"("readOnly":true)"), unknown_member},
        {plain(R"("cues":[])"), unknown_member},
        {R"([{"kind":"plain","language":"en"}])", "Use a three-letter language code, or XXX for unknown"},
        {plain(R"("text":"a")"), "Lyrics description must be a string"},
        {plain(R"("text":"a","description":")" + std::string(1025, 'x') + "\""),
         "Lyrics text must be at most 1024 UTF-8 bytes with no NUL"},
        {plain(R"("description":"","text":"a\u0000b")"), "Lyrics text must be at most 65536 UTF-8 bytes with no NUL"},
        {plain(R"("description":"","text":"a","sourceIndex":1.0)"), "Invalid lyric source index"},
        {plain(R"("description":"","text":"a","sourceIndex":1)"), "Unknown lyric source index"},
        {"[" + new_plain + "," + new_plain + "]", "Duplicate lyric language/description"},
        {R"([{"kind":"synchronized","language":"eng","description":"","timestampFormat":1}])",
         "New or edited lyrics require millisecond timestamps"},
        {R"([{"kind":"synchronized","language":"eng","description":"","timestampFormat":2,"contentType":9}])",
         "Invalid lyrics content type"},
        {synced("{}"), "Lyrics cues must be an array"},
        {synced(R"([{"time":0,"text":"a","x":1}])"), "Each cue requires only time and text"},
        {synced(R"([{"time":4294967296,"text":"a"}])"), "Lyrics time must be a 32-bit unsigned integer"},
        {synced(R"([{"time":1e3,"text":"a"}])"), "Lyrics time must be a 32-bit unsigned integer"},
        {synced(R"([{"time":5,"text":"a"},{"time":4,"text":"a"}])"), "Lyrics cues must be chronological"},
        {synced(R"([{"time":5,"text":null}])"), "Lyrics text must be a string"},
        {synced(R"([{"time":5,"text":")" + std::string(40'000, 'x') + R"("},{"time":5,"text":")" +
                std::string(40'000, 'x') + "\"}]"),
         "Lyrics exceed 65536 text bytes"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(outcome({}, json(c.lyrics)), c.error) << c.lyrics.substr(0, 200);
}

TEST(LyricsEdit, KeepsUnchangedRecordsAndReplacesChangedOnes)
{
    const auto old =
        parsed(tag(4, frame4("TIT2", "\3x") + frame4("USLT", "\3eng\0a"sv) + frame4("USLT", "\3deu\0b"sv)));
    auto lyrics = *lyrics_inspect(old).find("records");
    EXPECT_EQ(outcome(old, lyrics), "");
    lyrics.items()[1].set("text", "c");
    EXPECT_EQ(outcome(old, lyrics), "-2 +USLT\3deu\0c "s);
    lyrics.items()[1].set("language", "eng");
    EXPECT_EQ(outcome(old, lyrics), "Duplicate lyric language/description");
    lyrics.items()[1].set("sourceIndex", 1);
    EXPECT_EQ(outcome(old, lyrics), "Repeated lyric source index");
    EXPECT_EQ(outcome(old, JsonValue::array({lyrics.items()[0]})), "-2 ");
}

TEST(LyricsEdit, NeverTouchesProtectedRecords)
{
    const auto duplicate = frame4("USLT", "\3eng\0a"sv), german = frame4("USLT", "\3deu\0b"sv);
    const auto flagged = frame4("USLT", "\3eng\0a"sv, "\0\1"sv);
    const std::string opaque =
        "Opaque lyric records prevent adding or renaming records; their identities cannot be verified";

    const auto twins = parsed(tag(4, german + duplicate + duplicate));
    auto lyrics = *lyrics_inspect(twins).find("records");
    lyrics.items()[0].set("text", "c");
    EXPECT_EQ(outcome(twins, lyrics), "-0 +USLT\3deu\0c "s);
    lyrics.items()[0].set("language", "eng"); // taken by the protected twins that follow
    EXPECT_EQ(outcome(twins, lyrics), "Duplicate lyric language/description");
    lyrics.items()[1].set("text", "c");
    EXPECT_EQ(outcome(twins, JsonValue::array({lyrics.items()[1]})), "Protected lyric record cannot be edited");
    EXPECT_EQ(outcome(twins, json("[]")), "Protected lyric record cannot be removed");

    const auto hidden = parsed(tag(4, german + flagged));
    lyrics = *lyrics_inspect(hidden).find("records");
    lyrics.items()[0].set("text", "c");
    EXPECT_EQ(outcome(hidden, lyrics), "-0 +USLT\3deu\0c "s);
    lyrics.items()[0].set("description", "c");
    EXPECT_EQ(outcome(hidden, lyrics), opaque);
    lyrics.push_back(json(new_plain));
    std::swap(lyrics.items()[0], lyrics.items()[2]);
    EXPECT_EQ(outcome(hidden, lyrics), opaque);
}

TEST(LyricsEdit, LeavesOverfullTagsAlone)
{
    std::string frames;
    for (int i = 0; i < 70; ++i)
        frames += frame4("USLT", "\3eng"s + std::to_string(i) + "\0x"s);
    const auto old = parsed(tag(4, frames));
    EXPECT_EQ(outcome(old, *lyrics_inspect(old).find("records")), "");
    EXPECT_EQ(outcome(old, json("[]")), "At most 64 lyrics records may be edited; original preserved");
}
