#include "tools/kest-velt/src/dsd/dff_chapters.h"
#include "tools/kest-velt/src/id3/chapters.h"

#include "chapter_samples.h"

#include <gtest/gtest.h>

using namespace kest::velt;
using namespace samples;

namespace {

std::string describe(const Result<ChapterFramePlan> &plan)
{
    if (!plan)
        return plan.error();
    std::string result;
    for (const auto index : plan->dropped)
        result += "-" + std::to_string(index) + " ";
    for (const auto &frame : plan->added)
        result += frame4(frame.id, frame.body);
    return result;
}

JsonValue records_of(const Id3Tag &tag)
{
    return *chapter_inspect(tag).find("records");
}

std::string timing_error(std::string_view key)
{
    return "Chapter " + std::string(key) + " must be a uint32";
}

const std::string keep_offsets = "Keep chapter byte offsets or explicitly clear them to use timestamps";

} // namespace

TEST(ChapterEdit, ReplacesOnlyWhatChanged)
{
    const auto url = frame4("WXXX", "url"), title = frame4("TIT2", "\3New");
    const auto old =
        parsed(tag(4, frame4("TIT2", "\3x") + toc("t", 3, {"a", "b"}) + chapter("a", 0, 5, url) + chapter("b", 5, 9)));
    auto records = records_of(old);
    const auto edited = [&](const JsonValue &wanted) { return describe(chapter_graph_edit(old, wanted)); };
    EXPECT_EQ(edited(records), "");

    std::swap(records.items()[1], records.items()[2]);
    EXPECT_EQ(edited(records), "");
    records.items()[2].set("title", "New");
    records.items()[2].set("titlePresent", true);
    EXPECT_EQ(edited(records), "-2 " + chapter("a", 0, 5, title + url));
    records.items()[0].set("children", JsonValue::array({"b"}));
    records.items()[0].set("ordered", false);
    EXPECT_EQ(edited(records), "-1 -2 " + toc("t", 2, {"b"}) + chapter("a", 0, 5, title + url));
    EXPECT_EQ(edited(json("[]")), "-1 -2 -3 ");
}

TEST(ChapterEdit, KeepsByteOffsetsOrClearsThem)
{
    const auto old = parsed(tag(4, chapter("a", 10, 20, {}, "\0\0\0\7\xFF\xFF\xFF\xFF"sv)));
    const struct
    {
        std::string_view key;
        JsonValue value;
        std::string outcome;
    } cases[] = {
        {"startTime", 11, "Changing an indexed chapter time requires explicitly clearing its byte offset"},
        {"startTime", 10.0, timing_error("startTime")},
        {"startTime", 4294967296, timing_error("startTime")},
        {"endTime", 21, "-0 " + chapter("a", 10, 21, {}, "\0\0\0\7\xFF\xFF\xFF\xFF"sv)},
        {"endTime", 9, "Chapter end precedes its start"},
        {"endTime", -1, timing_error("endTime")},
        {"startOffset", {}, "-0 " + chapter("a", 10, 20)},
        {"startOffset", 8, keep_offsets},
        {"endOffset", 8, keep_offsets},
    };
    for (const auto &c : cases) {
        auto records = records_of(old);
        records.items()[0].set(c.key, c.value);
        EXPECT_EQ(describe(chapter_graph_edit(old, records)), c.outcome) << c.key;
    }
}

TEST(ChapterEdit, RefusesRecordsThatBreakTheRules)
{
    const auto old = parsed(tag(4, chapter("a", 0, 5, frame4("WXXX", "u"))));
    const std::string properties = "Unknown/protected chapter properties";
    const std::string retained = "Original chapter kind and opaque subframes must be retained";
    const struct
    {
        std::string_view change, error;
    } changes[] = {
        {R"({"kind":1})", "Chapter kind must be a string"},
        {R"({"kind":"part"})", "Unknown chapter kind"},
        {R"({"reason":"x"})", properties},
        {R"({"children":["a"]})", properties},
        {R"({"readOnly":true})", properties},
        {R"({"extraFrames":""})", retained},
        {R"({"title":"x"})", "A named chapter needs titlePresent"},
        {R"({"title":"a\u0000b"})", "Chapter title exceeds text bounds"},
        {R"({"title":1})", "Chapter title must be a string"},
        {R"({"titlePresent":1})", "Chapter titlePresent must be boolean"},
        {R"({"elementId":"\u0101"})", "Chapter IDs must use Latin-1 bytes"},
        {R"({"elementId":null})", "Opaque chapter identities prevent graph editing"},
        {R"({"sourceIndex":-1})", "Invalid chapter source index"},
        {R"({"sourceIndex":1})", "Unknown chapter source index"},
    };
    for (const auto &c : changes) {
        auto records = records_of(old);
        const auto change = json(c.change);
        records.items()[0].set(change.members()[0].key(), change.members()[0].value);
        EXPECT_EQ(describe(chapter_graph_edit(old, records)), c.error) << c.change;
    }

    const std::string common = R"([{"kind":"chapter","elementId":"n","title":"","titlePresent":false,)";
    const std::string timing = R"("startTime":1,"endTime":2,)", offsets = R"("startOffset":null,"endOffset":null,)";
    const struct
    {
        std::string record, outcome;
    } fresh[] = {
        {common + timing + offsets + R"("extraFrames":""}])", "-0 " + chapter("n", 1, 2)},
        {common + timing + R"("startOffset":null,"extraFrames":""}])", keep_offsets},
        {common + timing + R"("startOffset":5,"endOffset":null,"extraFrames":""}])", keep_offsets},
        {common + timing + offsets + R"("extraFrames":"eA=="}])", "New chapters cannot inject opaque subframes"},
        {common + timing + offsets + R"("extraFrames":"eB=="}])", "Invalid opaque chapter subframe encoding"},
        {common + offsets + R"("extraFrames":""}])", timing_error("startTime")},
        {R"({})", "__chapters must be an array"},
    };
    for (const auto &c : fresh)
        EXPECT_EQ(describe(chapter_graph_edit(old, json(c.record))), c.outcome) << c.record;

    const auto broken = parsed(tag(4, chapter("a", 5, 0)));
    EXPECT_EQ(describe(chapter_graph_edit(broken, records_of(broken))), "");
    EXPECT_EQ(describe(chapter_graph_edit(broken, json("[]"))), "Chapter graph is protected or exceeds 512 records");
}

namespace {

std::string chapters(int count)
{
    std::string frames;
    for (int i = 0; i < count; ++i) // latest first, to see them sorted
        frames += chapter("c" + std::to_string(i), 1000 - i, 1000);
    return frames;
}

std::string record_ids(const JsonValue &records)
{
    std::string ids;
    for (const auto &record : records.items())
        ids.append(record.find("elementId")->string()).append(" ");
    return ids;
}

JsonValue repair(const Id3Tag &tag, std::string_view removals, bool rebuild)
{
    return JsonValue::object(
        {{"source", records_of(tag)}, {"remove", json(removals)}, {"rebuildContents", rebuild}, {"reviewed", true}});
}

} // namespace

TEST(ChapterRepair, RebuildsTheContentsOfABrokenTag)
{
    const auto old = parsed(tag(4, toc("t", 2, {"gone"}) + chapter("b", 5, 9) + chapter("x", 9, 5) +
                                       chapter("quillmere-contents-1", 0, 5)));
    const auto planned = chapter_repair_plan(records_of(old).items(), json("[2]"), true);
    ASSERT_TRUE(planned) << planned.error();
    const auto &target = *planned->find("records");
    EXPECT_EQ(record_ids(target), "quillmere-contents-1 b quillmere-contents-2 ");
    EXPECT_EQ(planned->find("removed")->items()[0].find("cause")->string(),
              "Contents reconstruction replaces the complete old TOC, including its nested metadata");
    EXPECT_EQ(planned->find("removed")->items()[1].find("cause")->string(), "Explicit removal");

    EXPECT_EQ(describe(chapter_repair(old, repair(old, "[2]", true), target)),
              "-0 -2 " + toc("quillmere-contents-2", 3, {"quillmere-contents-1", "b"}, frame4("TIT2", "\3Contents")));
    EXPECT_EQ(describe(chapter_repair(old, repair(old, "[0,1,2,3]", false), json("[]"))), "-0 -1 -2 -3 ");
}

TEST(ChapterRepair, GroupsManyChapters)
{
    const struct
    {
        int chapters;
        std::vector<std::size_t> children;
    } cases[] = {{0, {}}, {255, {255}}, {256, {255, 1, 2}}, {300, {255, 45, 2}}, {509, {255, 254, 2}}};
    for (const auto &c : cases) {
        const auto old = parsed(tag(4, chapters(c.chapters)));
        const auto planned = chapter_repair_plan(records_of(old).items(), json("[]"), true);
        ASSERT_TRUE(planned) << planned.error();
        const auto records = planned->find("records")->items();
        std::vector<std::size_t> children;
        for (const auto &toc : records.subspan(static_cast<std::size_t>(c.chapters)))
            children.push_back(toc.find("children")->size());
        EXPECT_EQ(children, c.children);
        if (c.chapters > 0) {
            EXPECT_EQ(records.front().find("startTime")->to_u64(), 1001u - c.chapters);
            EXPECT_TRUE(records.back().find("topLevel")->boolean());
        }
    }
    const auto full = parsed(tag(4, chapters(510)));
    EXPECT_EQ(chapter_repair_plan(records_of(full).items(), json("[]"), true).error(),
              "Rebuilt contents would exceed the 512-record limit");
}

TEST(ChapterRepair, InsistsOnWhatWasReviewed)
{
    const auto old = parsed(tag(4, toc("t", 2, {"a"}) + chapter("a", 0, 5) + chapter("x", 9, 5)));
    const auto sound = repair(old, "[2]", false);
    const auto changed = [&](std::string_view key, JsonValue value) {
        auto copy = sound;
        copy.set(key, std::move(value));
        return copy;
    };
    const std::string form = "Chapter repair requires source/remove/rebuildContents and explicit reviewed approval";
    const std::string ordinal = "Unknown or repeated repair removal ordinal";
    const struct
    {
        JsonValue repair;
        std::string error;
    } cases[] = {
        {JsonValue(), "Chapter repair must be an object"},
        {changed("reviewed", false), form},
        {changed("extra", 1), form},
        {changed("source", json("[]")), "Chapter repair source is incomplete or changed; review again"},
        {changed("rebuildContents", 1), "Rebuild choice must be boolean"},
        {changed("remove", 1), "Repair removals must be an array of at most 512 source ordinals"},
        {changed("remove", json("[1.5]")), "Repair removals must be source ordinals"},
        {changed("remove", json("[2,2]")), ordinal},
        {changed("remove", json("[3]")), ordinal},
        {changed("remove", json("[]")), "Opaque chapter identities prevent graph editing"},
        {changed("remove", json("[1,2]")), "TOC references a missing chapter/TOC"},
        {repair(old, "[]", true), "Remove or resolve protected chapter records before rebuilding contents"},
        {sound, "Chapter repair differs from the approved complete target"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(describe(chapter_repair(old, c.repair, json("[]"))), c.error);

    const auto twins = parsed(tag(4, chapter("a", 0, 5) + chapter("a", 5, 9)));
    EXPECT_EQ(describe(chapter_repair(twins, repair(twins, "[]", true), json("[]"))),
              "Choose which duplicate chapter ID to retain before rebuilding contents");
    const auto overfull = parsed(tag(4, chapters(513)));
    EXPECT_EQ(describe(chapter_repair(overfull, repair(overfull, "[]", false), json("[]"))),
              "Chapter repair source is incomplete or changed; review again");
}

TEST(DffChapters, FollowTheSound)
{
    constexpr std::uint64_t edge = std::uint64_t{1} << 32;
    const auto at = [](std::uint64_t offset) { return "\xFF\xFF\xFF\xFF"s + big_endian(offset); };
    const DffSoundChunk near{1000, 5000}, far{1000, edge};
    const struct
    {
        DffSoundChunk sound;
        DffReplacement replacement;
        std::uint64_t offset, moved;
        const char *error;
    } cases[] = {
        {near, {500, 200, 300}, 1012, 1112, ""},
        {near, {900, 112, 212}, 1012, 1112, ""}, // ends where the sound begins
        {near, {1000, 100, 200}, 1012, 1012, ""},
        {near, {500, 300, 200}, 6012, 5912, ""},
        {near, {6100, 0, 200}, 6012, 6012, ""},
        {near, {500, 200, 300}, 1011, 0, "DFF chapter byte offset lies outside sound payload"},
        {near, {500, 200, 300}, 6013, 0, "DFF chapter byte offset lies outside sound payload"},
        {far, {0, 0, 1}, edge - 2, 0, "Relocated chapter offset collides with ignore sentinel"},
        {far, {0, 0, 2}, edge - 2, 0, "DFF chapter offset overflows"},
        {far, {0, 0, 3}, edge - 2, 0, "DFF relocated offset exceeds bounds"},
        {far, {0, 2000, 0}, 1999 + 12, 11, ""},
        {far, {0, 2000, 0}, 2000, 0, ""},
        {{0, 5000}, {100, 500, 0}, 600, 100, ""},
    };
    for (const auto &c : cases) {
        const auto frames = [&](std::uint64_t offset) {
            return tag(4, frame4("TIT2", "\3x") + toc("t", 2, {"a"}) + chapter("a", 0, 5, {}, at(offset)) + "\0"s);
        };
        auto bytes = frames(c.offset);
        const auto done = dff_chapter_relocate(bytes, {{c.sound}}, {{c.replacement}});
        EXPECT_EQ(done ? "" : done.error(), std::string(c.error)) << c.offset;
        if (done) {
            EXPECT_EQ(text(bytes), text(frames(c.moved))) << c.offset;
        }
    }
}

TEST(DffChapters, RefuseDamagedFramesButNotMissingOffsets)
{
    const struct
    {
        std::string frames;
        const char *error;
    } cases[] = {
        {chapter("a", 0, 5), ""},
        {chapter("a", 0, 5, {}, "\0\0\0\1\0\0\0\1"sv), "DFF chapter byte offset lies outside sound payload"},
        {toc("t", 4, {"a"}), "Invalid TOC flags or child count"},
        {frame4("CHAP", "a\0"sv, "\0\1"sv), "Cannot relocate flagged chapter data"},
        {frame4("CHAP", "a\0"sv), "Cannot relocate truncated chapter data"},
        {frame4("CHAP", "a"), "Unterminated chapter ID"},
        {chapter("a", 0, 5, "x"), "Truncated/over-limit chapter subframes"},
    };
    for (const auto &c : cases) {
        auto bytes = tag(4, c.frames);
        const auto done = dff_chapter_relocate(bytes, {}, {});
        EXPECT_EQ(done ? "" : done.error(), std::string(c.error));
    }
}
