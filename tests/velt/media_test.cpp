#include "media_files.h"

using kest::velt::JsonValue;

TEST(MediaReading, KnowsEveryFormatByItsContent)
{
    const struct
    {
        const char *name, *options, *format, *tag_type, *style;
    } cases[] = {
        {"a.mp3", "-id3v2_version 3", "Mpeg", "Id3v2", "vorbis"},
        {"b.mp3", "-id3v2_version 4 -write_id3v1 1", "Mpeg", "Id3v2", "vorbis"},
        {"a.wav", "", "Wav", "Id3v2", "vorbis"},
        {"a.aiff", "-write_id3v2 1", "Aiff", "Id3v2", "vorbis"},
        {"a.aac", "-write_id3v2 1", "Aac", "Id3v2", "vorbis"},
        {"a.flac", "", "Flac", "VorbisComments", "vorbis"},
        {"a.ogg", "-c:a libvorbis", "Vorbis", "VorbisComments", "vorbis"},
        {"a.opus", "", "Opus", "VorbisComments", "vorbis"},
        {"a.spx", "-ar 16000 -c:a libspeex", "Speex", "VorbisComments", "vorbis"},
        {"a.m4a", "", "Mp4", "Mp4Ilst", "mp4"},
        {"b.m4a", "-movflags +faststart", "Mp4", "Mp4Ilst", "mp4"},
        {"a.wv", "", "WavPack", "Ape", "ape"},
        {"a.wma", "", "Asf", "Asf", "asf"},
        {"a.caf", "", "Caf", "CafInfo", "caf"},
    };
    std::vector<Encoding> encodings;
    for (const auto &c : cases)
        encodings.push_back({c.name, c.options});
    std::vector<MemoryFile> files = encoded(encodings);
    for (std::size_t i = 0; i < files.size(); ++i) {
        const auto &c = cases[i];
        MemoryFile &file = files[i];
        const std::string before = file.text();
        const JsonValue report = read_back(file);
        EXPECT_EQ(at(report, "ok"), "true") << c.name << at(report, "error");
        EXPECT_EQ(at(report, "format"), c.format) << c.name;
        EXPECT_EQ(at(report, "tagType"), c.tag_type) << c.name;
        EXPECT_EQ(at(report, "customNameStyle"), c.style) << c.name;
        EXPECT_EQ(at(report, "fields", "title"), "Song") << c.name;
        EXPECT_EQ(at(report, "fields", "artist"), "Singer") << c.name;
        EXPECT_TRUE(file.text() == before) << c.name;
        EXPECT_LT(file.bytesRead, 5000u) << c.name << ": tags only, no sound";
    }
}

TEST(MediaReading, ShowsVorbisCommentsAsStored)
{
    MemoryFile file = flac_with({"TITLE=a", "karaoke_provider=ABC", "title=b", "KARAOKE_PROVIDER=XYZ", "YEAR=1999",
                                 "TrackNumber=5", "TOTALTRACKS=12", "Coverart=x", "no name", "broken=\xFF"});
    const JsonValue report = read_back(file);
    EXPECT_EQ(at(report, "fields", "title"), "a");
    EXPECT_EQ(at(report, "fields", "year"), "1999");
    EXPECT_EQ(at(report, "fields", "track"), "5/12");
    EXPECT_EQ(at(report, "multiple", "title"), R"(["a","b"])");
    EXPECT_EQ(at(report, "multiple", "year"), "[]");
    EXPECT_EQ(at(report, "multiple", "track"), R"(["5"])");
    EXPECT_EQ(at(report, "warnings"), R"(["title: multiple values; changing this field replaces them"])");
    EXPECT_EQ(at(report, "custom"),
              R"([{"key":"karaoke_provider","value":"ABC","values":["ABC","XYZ"],"readOnly":false},)"
              R"({"key":"Coverart","value":"x","values":["x"],"readOnly":true},)"
              R"({"key":"","value":"no name","values":["no name"],"readOnly":true},)"
              "{\"key\":\"broken\",\"value\":\"\uFFFD\",\"values\":[\"\uFFFD\"],\"readOnly\":true}]");
    EXPECT_EQ(report.find("reservedCustomNames")->size(), 81u);
    const char *const keys[] = {"customNameStyle",
                                "reservedCustomNames",
                                "custom",
                                "customWritable",
                                "customMultiple",
                                "multiWritableFields",
                                "ok",
                                "fields",
                                "artwork",
                                "raw",
                                "multiple",
                                "warnings",
                                "format",
                                "tagType",
                                "artworkWritable",
                                "writableFields"};
    EXPECT_TRUE(std::ranges::equal(report.members(), keys, {}, &kest::velt::JsonMember::key));
}

TEST(MediaReading, ShowsAnotherTagWhereTheUsualOneIsMissing)
{
    MemoryFile sound = encoded("a.mp3", "-id3v2_version 0");
    std::string old_tag = "TAGOld title";
    old_tag.resize(127, '\0');
    MemoryFile file(sound.text() + old_tag + "\x0D"); // genre 13 of the numbered list
    const JsonValue report = read_back(file);
    EXPECT_EQ(at(report, "fields", "title"), "Old title");
    EXPECT_EQ(at(report, "fields", "genre"), "Pop");
    EXPECT_EQ(at(read_back(sound), "fields"), "{}");
}

TEST(MediaReading, ReportsWhatItCannotRead)
{
    const std::string cancelled = "Caller stream operation failed or was cancelled";
    const std::string unknown = "no format could be determined from the provided file";
    const auto error_of = [](MemoryFile file) { return at(read_back(file), "error"); };
    MemoryFile large(std::string(5000, 'x')), huge;
    large.claimedLength = std::uint64_t{4} << 30;
    huge.claimedLength = large.claimedLength + 1;
    EXPECT_EQ(error_of(MemoryFile()), unknown);
    EXPECT_EQ(error_of(MemoryFile(std::string(5000, 'x'))), unknown);
    EXPECT_EQ(error_of(large), unknown);
    EXPECT_EQ(error_of(huge), "Audio stream exceeds 4 GiB");

    MemoryFile file = flac_with({"TITLE=a"});
    file.readsUntilFailure = 0;
    EXPECT_EQ(at(read_back(file), "fields", "title"), "a") << "the search for a signature may fail";
    file.readsUntilFailure = 1;
    EXPECT_EQ(error_of(file), cancelled);
    const JsonValue report = read_back(file, std::string((32u << 20) + 1, ' '));
    EXPECT_EQ(write_json(report), R"({"ok":false,"error":"Invalid edit span"})");
    const auto fail = [](const char *, std::uint64_t, const std::uint8_t *, std::uint64_t, void *) { FAIL(); };
    kest_velt_media_apply(nullptr, &file, nullptr, 0, fail, nullptr);
    file.calls.clear();
    kest_velt_media_apply(&MemoryFile::answer, &file, nullptr, 0, nullptr, nullptr);
    EXPECT_TRUE(file.calls.empty());
}

TEST(MediaReading, EndsAtOnceWhenTheCallerCancels)
{
    for (MemoryFile &file : encoded({{"a.flac", ""}, {"a.ogg", ""}, {"a.m4a", ""}, {"a.mp3", ""}, {"a.wav", ""}})) {
        const std::string name = file.text().substr(0, 12);
        read_back(file);
        const int calls = static_cast<int>(file.calls.size());
        for (int cancelled = 0; cancelled < calls; ++cancelled) {
            file.callsUntilCancel = cancelled;
            file.calls.clear();
            const JsonValue report = read_back(file);
            EXPECT_EQ(at(report, "error"), "Caller stream operation failed or was cancelled") << name << cancelled;
            EXPECT_LE(file.calls.size(), cancelled + 2u) << name << cancelled;
        }
    }
}

TEST(MediaReading, DamagedSizesEndInAMessage)
{
    const auto atom = [](std::uint32_t size, std::string_view name, std::string_view body = {}) {
        std::string text;
        for (int shift = 24; shift >= 0; shift -= 8)
            text += static_cast<char>(size >> shift);
        return text.append(name).append(body);
    };
    const std::string type = atom(16, "ftyp", "M4A 0000");
    const std::string sixteen_bytes_of_64 = std::string(7, '\0') + "\x10";
    const struct
    {
        const char *what;
        std::string file, error;
    } cases[] = {
        {"no atoms", type, ""},
        {"size 0 runs to the end", type + atom(0, "moov"), ""},
        {"size 0 inside", type + atom(100, "moov", atom(0, "udta") + std::string(84, '\0')), ""},
        {"size 1 without a long size", type + atom(1, "moov"), "Invalid MP4 atom size"},
        {"long size", type + atom(1, "moov", sixteen_bytes_of_64), ""},
        {"long size beyond the file", type + atom(1, "moov", std::string(8, '\x7F')), "Invalid MP4 atom size"},
        {"smaller than its header", type + atom(7, "free"), "Invalid MP4 atom size"},
        {"beyond its parent", type + atom(16, "moov", atom(9, "udta")), "Invalid MP4 atom size"},
        {"FLAC block beyond the file", "fLaC" + atom(0x04FF'FFFF, "123456789"), "FLAC metadata block exceeds the file"},
    };
    for (const auto &c : cases) {
        MemoryFile file(c.file);
        EXPECT_EQ(at(read_back(file), "error"), c.error) << c.what;
    }
}

TEST(MediaReading, EndlessChunksEndInAMessage)
{
    std::string chunks;
    for (int i = 0; i < 300'000; ++i)
        chunks.append("junk\0\0\0\0", 8);
    MemoryFile file("RIFF\xFF\xFF\xFF\x7FWAVE" + chunks);
    EXPECT_EQ(at(read_back(file), "error"), "Too many metadata blocks");
}
