#include "chapter_samples.h"
#include "media_files.h"

using namespace samples;
using kest::velt::JsonValue;

namespace {

std::string chunk(std::string_view id, std::string_view body)
{
    return std::string(id) + "\0\0\0\0"s + big_endian(body.size()) + std::string(body) +
           std::string(body.size() % 2, '\0');
}

/// A DSDIFF file whose tag lies before the sound.
std::string dff(std::string_view frames)
{
    const auto chunks = "DSD "s + chunk("ID3 ", text(tag(4, frames))) + chunk("DSD ", "sound");
    return "FRM8\0\0\0\0"s + big_endian(chunks.size()) + chunks;
}

/// The document that sends back what was read.
JsonValue sent_back(const JsonValue &shown)
{
    auto edit = *shown.find("fields");
    for (const std::string name : {"artwork", "lyrics", "chapters"})
        edit.set("__" + name, *shown.find(name));
    return edit;
}

} // namespace

TEST(DsdRichTags, AreEditedStepByStep)
{
    MemoryFile file(dff(frame4("TIT2", "\3Song") + chapter("a", 0, 1000) + chapter("broken", 9, 5)));
    const auto original = file.text();
    auto shown = read_back(file);
    EXPECT_EQ(at(read_back(file, write_json(sent_back(shown))), "ok"), "true");
    EXPECT_EQ(file.text(), original);

    // The broken chapter forbids every change of chapters until a repair removes it.
    auto edit = sent_back(shown);
    edit.find("__chapters")->items()[0].set("endTime", 2000);
    EXPECT_EQ(at(read_back(file, write_json(edit)), "error"), "Chapter graph is protected or exceeds 512 records");
    const auto repair = JsonValue::object({{"source", *shown.find("chapters")},
                                           {"remove", JsonValue::array({2})},
                                           {"rebuildContents", false},
                                           {"reviewed", true}});
    edit = JsonValue::object(
        {{"__chapterRepair", repair}, {"__chapters", JsonValue::array({shown.find("chapters")->items()[0]})}});
    shown = read_back(file, write_json(edit));
    EXPECT_EQ(at(shown, "chaptersWritable"), "true") << at(shown, "error");

    edit = sent_back(shown);
    edit.find("__chapters")->items()[0].set("endTime", 2000);
    edit.find("__lyrics")
        ->push_back(
            JsonValue::object({{"kind", "plain"}, {"language", "eng"}, {"description", ""}, {"text", "La la"}}));
    edit.set("title", "A much longer title, so that the tag outgrows its old place and moves the sound");
    shown = read_back(file, write_json(edit));
    EXPECT_EQ(file.text(), dff(frame4("TIT2", "\3"s.append(edit.find("title")->string())) + chapter("a", 0, 2000) +
                               frame4("USLT", "\3eng\0La la"sv)));
    EXPECT_EQ(shown.find("lyrics")->size(), 1u);
    EXPECT_EQ(write_json(shown), write_json(read_back(file)));
}
