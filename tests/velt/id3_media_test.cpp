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
    const std::string after = padded(3, wide_text("TIT2", title) + wide_text("TYER", "2001") + kept, 1024);
    for (const auto container : {mpeg, mpeg_behind_junk, wav, aiff}) {
        MemoryFile file(container(padded(3, named + kept, 1)));
        const auto report = read_back(file, R"({"title":")" + title + R"(","year":"2001","comment":"","barcode":""})");
        EXPECT_EQ(at(report, "fields", "year"), "2001") << at(report, "error");
        EXPECT_EQ(file.text(), container(after));
        read_back(file, R"({"title":""})"); // the sound need not move
        EXPECT_EQ(file.text(), container(padded(3, wide_text("TYER", "2001") + kept, 1024 + 413)));
    }
}

TEST(Id3Media, TextsAreShownAsTheyAreStored)
{
    MemoryFile file(mpeg(padded(4, frame4("TYER", "\0"s + "1999") + frame4("TCON", "\0"s + "17"), 0)));
    EXPECT_EQ(at(read_back(file), "fields", "year"), "1999");
    EXPECT_EQ(at(read_back(file), "raw"), R"([{"key":"Year","value":"1999"},{"key":"Genre","value":"17"}])");
    EXPECT_EQ(at(read_back(file, R"-({"year":"","genre":"(4)"})-"), "fields", "genre"), "(4)");
    EXPECT_EQ(at(read_back(file), "fields", "year"), "");
}

TEST(Id3Media, TheOldestTagsAreConverted)
{
    MemoryFile file(
        mpeg(padded(2, "TP1\0\0\4\0Ann"s + "TCP\0\0\2\0"s + "1" + "RVA\0\0\2ab"s + "PIC\0\0\7\0jpg\3\0x"s, 0)));
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "fields", "artist"), "Ann");
    const std::string kept = frame3("TPE1", "\0Ann"s) + frame3("TCMP", "\0"s + "1") + frame3("RVAD", "ab") +
                             frame3("APIC", "\0image/jpeg\0\3\0x"s);
    EXPECT_EQ(file.text(), mpeg(padded(3, wide_text("TIT2", "A") + kept, 1024)));
}

TEST(Id3Media, SloppyTagsTakeAnEditAndLoseNothing)
{
    const std::string artist = frame3("TPE1", "\0Ann"s), gap(12, '\0');
    const std::string large = "own\0"s + std::string(124, 'x') + "LOVE" + std::string(124, 'y') + "z";
    const std::string binary = "own\0\xFF\xE0\xFF\0\1"s, escaped = "own\0\xFF\0\xE0\xFF\0\0\1"s;
    const std::string private_frame = frame3("PRIV", binary),
                      cut_off = frame3("PRIV", large + large + large).substr(0, 20);
    const struct
    {
        const char *fault;
        char version, flags;
        std::string stored, frames, rest;
    } cases[] = {
        {"litter in the padding", 3, 0, artist + gap + "old\0text"s, artist, "old\0text"s},
        {"litter for padding", 3, 0, artist + "MP3ext MP3ext ", artist, "MP3ext MP3ext "},
        {"last frame cut off", 3, 0, artist + cut_off, artist, cut_off},
        {"empty frame", 3, 0, frame3("TENC", "") + artist, artist},
        {"short name", 3, 0, frame3("TSA\0"sv, "\0x"s) + artist, frame3("TSOA", "\0x"s) + artist},
        {"no name", 3, 0, frame3("odd!", "x") + artist, artist, frame3("odd!", "x")},
        {"comment without description", 3, 0, frame3("COMM", "\0engold"s) + artist, artist},
        {"compressed comment", 3, 0, frame3("COMM", "\0\0\0\6x\1\1\6\0\xF9\xFF\0eng\0x\x05\x64\x01\xB3"s, "\0\x80"sv),
         ""},
        {"encrypted comment", 3, 0, frame3("COMM", "\0eng\0"s, "\0\x40"sv), frame3("COMM", "\0eng\0"s, "\0\x40"sv)},
        {"plain sizes", 4, 0, frame3("PRIV", large) + artist, frame4("PRIV", large) + artist},
        {"plain size in the last frame", 4, 0, frame3("PRIV", large) + gap, frame4("PRIV", large)},
        {"litter where a plain size would end", 4, 0, frame4("PRIV", large) + "\0litter"s + std::string(300, '\0'),
         frame4("PRIV", large), "litter" + std::string(300, '\0')},
        {"extended header with wrong padding", 3, 0x40, "\0\0\0\6\0\0\0\0\0\0"s + artist + gap, artist},
        {"extended header only promised", 3, 0x40, artist, artist},
        {"unsynchronised", 3, '\x80', private_frame.substr(0, 10) + escaped + artist, private_frame + artist},
        {"escapes without need", 3, '\x80', frame3("PRIV", "o\0\xFFz"s).insert(13, 1, '\0'),
         frame3("PRIV", "o\0\xFFz"s)},
        {"sizes count the escapes", 3, '\x80', frame3("PRIV", escaped) + artist, private_frame + artist},
        {"unsynchronisation only promised", 3, '\x80', private_frame + gap, private_frame},
        {"wrong data length", 4, 0, frame4("PRIV", syncsafe(99) + escaped, "\0\3"sv), private_frame},
    };
    for (const auto &c : cases) {
        std::string stored = padded(c.version, c.stored, 0);
        stored[5] = c.flags;
        MemoryFile file(mpeg(stored));
        const std::string comment(400, 'c');
        EXPECT_EQ(at(read_back(file, R"({"comment":")" + comment + "\"}"), "fields", "comment"), comment) << c.fault;
        const std::string added = c.version == 3 ? frame3("COMM", "\1eng\xFF\xFE\0\0\xFF\xFE"s + wide(comment))
                                                 : frame4("COMM", "\3eng\0"s + comment);
        const std::string padding(c.rest.empty() ? 1024 : 1034, '\0');
        EXPECT_EQ(file.text(), mpeg(padded(c.version, added + c.frames + padding + c.rest, 0))) << c.fault;
    }
}

TEST(Id3Media, APictureOfASloppyTagComesBackWhole)
{
    const std::string picture = "\0image/png\0\3\0"s + std::string(260, 'p');
    for (const std::string &frames : {frame3("APIC", picture), frame4("TENC", "") + frame4("APIC", picture)}) {
        MemoryFile file(mpeg(padded(4, frame4("APIC", "\0image/png\0\4\0back"s) + frames, 0)));
        const auto shown = read_back(file);
        ASSERT_EQ(shown.find("artwork")->size(), 2u);
        read_back(file, R"({"__artwork":[)" + write_json(shown.find("artwork")->items().back()) + "]}");
        EXPECT_NE(file.text().find(frame4("APIC", "\3" + picture.substr(1))), std::string::npos);
    }
}

TEST(Id3Media, Version3SpreadsADateOverItsFrames)
{
    const std::pair<std::string, std::string> cases[] = {
        {"2001-05-06", wide_text("TYER", "2001") + wide_text("TDAT", "0605")},
        {"2001-05-06T12:30", wide_text("TYER", "2001") + wide_text("TDAT", "0605") + wide_text("TIME", "1230")},
        {"2001-05", wide_text("TDRC", "2001-05")},
    };
    for (const auto &[date, frames] : cases) {
        MemoryFile file(mpeg(padded(3, frame3("TYER", "\0"s + "1999"), 0)));
        EXPECT_EQ(at(read_back(file, R"({"year":")" + date + "\"}"), "fields", "year"), date);
        EXPECT_EQ(file.text(), mpeg(padded(3, frames, 1024))) << date;
    }
}

TEST(Id3Media, ANewChunkStandsWhereReadersFindItAndNoSoundIs)
{
    const std::string sound = "WAVE" + chunk("data", "sound"), unpadded = sound.substr(0, sound.size() - 1);
    const std::string appended = "TAG" + std::string(125, 'x'), cue = chunk("cue ", "\0\0\0\0"s);
    const std::string new_tag = padded(4, frame4("TIT2", "\3A"), 1024), added = chunk("ID3 ", new_tag);
    const std::string tagged = chunk("RIFF", sound + added), unknown = little_endian(0xFFFF'FFFF);
    const std::string cut_off = "data" + little_endian(100) + "sound", empty = chunk("data", "");
    const std::pair<std::string, std::string> cases[] = {
        {"RIFF" + little_endian(unpadded.size()) + unpadded, tagged},
        {chunk("RIFF", sound) + appended, tagged + appended},
        {"RIFF" + unknown + "WAVEdata" + unknown + "endless",
         "RIFF" + unknown + "WAVE" + added + "data" + unknown + "endless"},
        {"RIFF" + little_endian(112) + "WAVE" + cut_off,
         "RIFF" + little_endian(112 + added.size()) + "WAVE" + added + cut_off},
        {chunk("RIFF", "WAVE" + empty) + "\1\2uncounted sound",
         chunk("RIFF", "WAVE" + added + empty) + "\1\2uncounted sound"},
        {"RIFF" + little_endian(29) + unpadded + cue,
         "RIFF" + little_endian(29 + added.size()) + "WAVE" + added + unpadded.substr(4) + cue},
        {"RIFF" + little_endian(47) + unpadded + chunk("ID3 ", padded(4, frame4("TIT2", "\3B"), 0)),
         chunk("RIFF", sound + chunk("ID3 ", padded(4, frame4("TIT2", "\3A"), 0)))},
        {padded(4, "", 0) + chunk("RIFF", sound), new_tag + chunk("RIFF", sound)},
    };
    for (const auto &[before, after] : cases) {
        MemoryFile file(before);
        EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "fields", "title"), "A");
        EXPECT_EQ(file.text(), after);
    }
}

TEST(Id3Media, RefusesWhatWouldLoseData)
{
    std::string without_footer = padded(4, frame4("TIT2", "\0Old"s), 0);
    without_footer[5] = 0x10;
    std::string pictures;
    for (int i = 0; i < 65; ++i)
        pictures += frame3("APIC", "\0image/png\0\3\0data"s);
    const std::pair<std::string, std::string> cases[] = {
        {mpeg(without_footer), "ID3 footer does not match the header"},
        {wav("something else"), "The tag is no ID3 tag; original file was preserved"},
        {mpeg(padded(3, pictures, 0)), "Embedded artwork exceeds 64 pictures/16 MiB inspection bounds"},
        {chunk("RIFF", "WAVE\1\2\3\4 no chunks"), "Damaged chunks; original file was preserved"},
    };
    for (const auto &[content, error] : cases) {
        MemoryFile file(content);
        EXPECT_EQ(at(read_back(file, R"({"title":"A","comment":"B"})"), "error"), error);
        EXPECT_EQ(file.text(), content) << error;
    }
}
