#include "id3_samples.h"
#include "media_files.h"

using namespace samples;
using kest::velt::JsonValue;

namespace {

std::string little_endian(std::uint64_t number)
{
    std::string text;
    for (int shift = 0; shift < 64; shift += 8)
        text += static_cast<char>(number >> shift);
    return text;
}

std::string big_endian_64(std::uint64_t number)
{
    std::string text = little_endian(number);
    std::ranges::reverse(text);
    return text;
}

std::string dsf(const std::string &tag)
{
    const std::string sound = "data" + little_endian(17) + "sound";
    const std::size_t end = 28 + sound.size();
    return "DSD " + little_endian(28) + little_endian(end + tag.size()) + little_endian(tag.empty() ? 0 : end) + sound +
           tag;
}

std::string chunk(const std::string &id, const std::string &body)
{
    return id + big_endian_64(body.size()) + body + std::string(body.size() % 2, '\0');
}

std::string dff(const std::string &chunks)
{
    return "FRM8" + big_endian_64(chunks.size() + 4) + "DSD " + chunks;
}

const std::string title = text(tag(4, frame4("TIT2", "\3Song")));

} // namespace

TEST(DsdFiles, CarryTheirTagBehindTheSound)
{
    MemoryFile file(dsf(title));
    const JsonValue report = read_back(file);
    EXPECT_EQ(at(report, "format"), "Dsf") << at(report, "error");
    EXPECT_EQ(at(report, "tagType"), "Id3v2");
    EXPECT_EQ(at(report, "customNameStyle"), "id3");
    EXPECT_EQ(at(report, "fields", "title"), "Song");

    EXPECT_EQ(at(read_back(file, R"({"title":"A longer title"})"), "fields", "title"), "A longer title");
    EXPECT_EQ(file.text(), dsf(text(tag(4, frame4("TIT2", "\3A longer title")))));
    read_back(file, R"({"title":""})");
    EXPECT_EQ(file.text(), dsf(""));
    EXPECT_EQ(at(read_back(file, R"({"title":"Song"})"), "ok"), "true");
    EXPECT_EQ(file.text(), dsf(title));

    file.calls.clear();
    EXPECT_EQ(at(read_back(file, R"({"title":"Song","artist":"","__artwork":[]})"), "ok"), "true");
    EXPECT_EQ(at(read_back(file, "[]"), "error"), "Edits must be an object");
    EXPECT_EQ(file.count(1), 0);
}

TEST(DsdFiles, OlderTagsAreShownButNeverChanged)
{
    const std::string old = "ID3" + std::string("\2\0\0", 3) + syncsafe(11) + std::string("TT2\0\0\5\0Song", 11);
    for (const std::string &content : {dsf(old), dff(chunk("ID3 ", old))}) {
        MemoryFile file(content);
        const JsonValue report = read_back(file);
        EXPECT_EQ(at(report, "fields", "title"), "Song") << at(report, "error");
        EXPECT_EQ(at(report, "sourceVersion"), "2");
        EXPECT_EQ(at(report, "artworkWritable"), "false");
        EXPECT_EQ(at(read_back(file, R"({"title":"Song"})"), "ok"), "true");
        EXPECT_TRUE(at(read_back(file, R"({"title":"New"})"), "error")
                        .ends_with(" metadata is read only; unchanged copies preserve exact bytes"));
        EXPECT_EQ(file.text(), content);
    }
}

TEST(DsdFiles, ChaptersFollowTheSoundThatAnEditMoves)
{
    const auto with_chapter = [](const std::string &title_text, std::uint64_t offset) {
        const std::string times = big_endian(0) + big_endian(1000);
        return text(
            tag(4, frame4("CHAP", "a" + std::string(1, '\0') + times + big_endian(offset) + big_endian(offset)) +
                       frame4("TIT2", "\3" + title_text)));
    };
    const std::string sound = chunk("DSD ", "sound");
    const auto file_with = [&](const std::string &title_text) {
        // The offset points at the first byte of the sound, which the length of the tag moves.
        const std::uint64_t offset = 16 + chunk("ID3 ", with_chapter(title_text, 0)).size() + 12;
        return dff(chunk("ID3 ", with_chapter(title_text, offset)) + sound);
    };
    MemoryFile file(file_with("Song"));
    const JsonValue report = read_back(file, R"({"title":"A longer title"})");
    EXPECT_EQ(at(report, "format"), "Dff") << at(report, "error");
    EXPECT_EQ(file.text(), file_with("A longer title"));

    MemoryFile bare(dff(sound));
    EXPECT_EQ(at(read_back(bare, R"({"title":"Song"})"), "fields", "title"), "Song");
    EXPECT_EQ(bare.text(), dff(sound + chunk("ID3 ", title)));
}

TEST(DsdFiles, ANewTagNeverLandsInTheSound)
{
    const std::string sound = chunk("DSD ", "sound");
    MemoryFile unpadded(dff(sound.substr(0, sound.size() - 1)));
    read_back(unpadded, R"({"title":"Song"})");
    EXPECT_EQ(unpadded.text(), dff(sound + chunk("ID3 ", title)));

    MemoryFile misled(dsf("").replace(20, 8, little_endian(42)));
    EXPECT_EQ(at(read_back(misled, R"({"title":"Song"})"), "error"),
              "DSF metadata is no ID3 tag; original file was preserved");
    EXPECT_EQ(misled.count(1), 0);
}

TEST(DsdFiles, DamagedSizesEndInAMessage)
{
    const struct
    {
        std::string file, error;
    } cases[] = {
        {"DSD " + little_endian(28) + little_endian(100) + little_endian(99), "DSF metadata lies outside the file"},
        {"DSD " + little_endian(27) + little_endian(28) + little_endian(0), "Invalid DSF header"},
        {"DSD " + little_endian(28) + little_endian(1), "failed to fill whole buffer"},
        {dsf(title.substr(0, 12)), "Truncated ID3 tag"},
        {dff("ID3 " + big_endian_64(~std::uint64_t{0}) + title), "Invalid DSDIFF chunk size"},
        {dff(chunk("ID3 ", title.substr(0, 12))), "Truncated ID3 tag"},
    };
    for (const auto &c : cases) {
        MemoryFile file(c.file);
        EXPECT_EQ(at(read_back(file), "error"), c.error);
    }
}
