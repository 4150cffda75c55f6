// Edits of ID3v2 tags inside media files: what they do not name stays.
#include "id3_samples.h"
#include "media_files.h"

using namespace samples;

namespace {

std::string little_endian(std::size_t size)
{
    std::string bytes = big_endian(size);
    std::ranges::reverse(bytes);
    return bytes;
}

std::string chunk(const std::string &id, const std::string &body, std::string (*size)(std::size_t) = little_endian)
{
    return id + size(body.size()) + body + std::string(body.size() % 2, '\0');
}

std::string mpeg(const std::string &tag)
{
    const std::string frame = "\xFF\xFB\x90\x00"s + std::string(413, 's');
    return tag + frame + frame + frame;
}

std::string mpeg_behind_junk(const std::string &tag)
{
    return "junk" + mpeg(tag);
}

std::string wav(const std::string &tag)
{
    return chunk("RIFF", "WAVE" + chunk("id3 ", tag) + chunk("data", "sound"));
}

std::string aiff(const std::string &tag)
{
    return chunk("FORM", "AIFF" + chunk("SSND", "sound", big_endian) + chunk("ID3 ", tag, big_endian), big_endian);
}

std::string padded(char version, const std::string &frames, std::size_t padding)
{
    return text(tag(version, frames + std::string(padding, '\0')));
}

std::string wide_text(std::string_view id, std::string_view ascii)
{
    return frame3(id, "\1\xFF\xFE" + wide(ascii));
}

} // namespace

TEST(Id3Media, FramesThatAnEditDoesNotNameKeepTheirBytes)
{
    const std::string kept = frame3("TMOO", "\0calm"s) + frame3("RVAD", "\3\x10volume") + frame3("EQUA", "\x10\1\2\3") +
                             frame3("TSOP", "\0Singer, The"s) + frame3("TCON", "\0(13)"s) +
                             frame3("XYZW", "unknown", "\x80\0"sv) + frame3("COMM", "\0engother\0stays"s);
    const std::string named = frame3("TIT2", "\0Old"s) + frame3("TYER", "\0"s + "1999") +
                              frame3("TDAT", "\0"s + "3112") + frame3("COMM", "\1eng\0\0\xFF\xFE"s + wide("goes")) +
                              frame3("TXXX", "\0Barcode\0goes"s);
    const std::string title(200, 't');
    const std::string after = padded(3, kept + wide_text("TIT2", title) + wide_text("TYER", "2001"), 1024);
    for (const auto container : {mpeg, mpeg_behind_junk, wav, aiff}) {
        MemoryFile file(container(padded(3, named + kept, 1)));
        const auto report = read_back(file, R"({"title":")" + title + R"(","year":"2001","comment":"","barcode":""})");
        EXPECT_EQ(at(report, "fields", "year"), "2001") << at(report, "error");
        EXPECT_EQ(file.text(), container(after));
        read_back(file, R"({"title":""})"); // the sound need not move
        EXPECT_EQ(file.text(), container(padded(3, kept + wide_text("TYER", "2001"), 1024 + 413)));
    }
}

TEST(Id3Media, TheOldestTagsAreConverted)
{
    MemoryFile file(mpeg(padded(2, "TP1\0\0\4\0Ann"s + "TCP\0\0\2\0"s + "1" + "RVA\0\0\2ab"s, 0)));
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "fields", "artist"), "Ann");
    const std::string kept = frame3("TPE1", "\0Ann"s) + frame3("TCMP", "\0"s + "1") + frame3("RVAD", "ab");
    EXPECT_EQ(file.text(), mpeg(padded(3, kept + wide_text("TIT2", "A"), 1024)));
}

TEST(Id3Media, ANewChunkStandsOnAnEvenPlaceAndBeforeWhatWasAppended)
{
    const std::string sound = "WAVE" + chunk("data", "sound"), appended = "TAG" + std::string(125, 'x');
    const std::string tagged = chunk("RIFF", sound + chunk("ID3 ", padded(4, frame4("TIT2", "\3A"), 1024)));
    const std::pair<std::string, std::string> cases[] = {
        {"RIFF" + little_endian(sound.size() - 1) + sound.substr(0, sound.size() - 1), tagged},
        {chunk("RIFF", sound) + appended, tagged + appended},
    };
    for (const auto &[before, after] : cases) {
        MemoryFile file(before);
        EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "fields", "title"), "A");
        EXPECT_EQ(file.text(), after);
    }
}

TEST(Id3Media, RefusesWhatWouldLoseData)
{
    const std::string title = frame3("TIT2", "\0Old"s), damaged = "Damaged chunks; original file was preserved";
    std::string pictures;
    for (int i = 0; i < 65; ++i)
        pictures += frame3("APIC", "\0image/png\0\3\0data"s);
    const std::pair<std::string, std::string> cases[] = {
        {mpeg(padded(3, title + "\0\0"s + frame3("TALB", "\0Behind a gap"s), 0)), "Nonzero ID3 padding"},
        {mpeg(padded(3, frame3("COMM", "secret", "\0\x40"sv), 0)), "Flagged COMM cannot be edited"},
        {mpeg(padded(2, "PIC\0\0\7\0BMP\3\0x"s, 0)),
         "An ID3v2.2 picture cannot be converted; original file was preserved"},
        {mpeg(padded(3, pictures, 0)), "Embedded artwork exceeds 64 pictures/16 MiB inspection bounds"},
        {chunk("RIFF", "WAVEdata" + little_endian(0xFFFF'FFFF) + "endless sound"), damaged},
        {chunk("RIFF", "WAVE" + chunk("data", "")) + "\1\2uncounted sound", damaged},
    };
    for (const auto &[content, error] : cases) {
        MemoryFile file(content);
        EXPECT_EQ(at(read_back(file, R"({"title":"A","comment":"B"})"), "error"), error);
        EXPECT_EQ(file.text(), content) << error;
    }
}
