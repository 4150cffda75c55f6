#include "media_files.h"
#include "tools/kest-velt/src/support/base64.h"

using kest::velt::JsonValue;

namespace {

// A cover that no page or padding has room for.
std::string large_cover()
{
    const TemporaryFolder folder;
    const std::string path = (folder / "cover.png").string();
    EXPECT_EQ(std::system(
                  ("ffmpeg -y -loglevel error -f lavfi -i testsrc2=size=240x180 -vf noise=alls=60 -frames:v 1 " + path)
                      .c_str()),
              0);
    const std::string data = read_whole(path);
    return kest::velt::base64_encode({reinterpret_cast<const std::uint8_t *>(data.data()), data.size()});
}

// Edits the file step by step and keeps each version of it.
void edit_in_steps(MemoryFile &file, const std::string &name, const std::string &cover, std::vector<Version> &versions)
{
    const std::string provider = name.ends_with("m4a") ? "----:com.apple.iTunes:KARAOKE_PROVIDER" : "KARAOKE_PROVIDER";
    const bool has_custom = at(read_back(file), "customWritable") == "true";
    const std::string custom = has_custom ? R"(,"__custom":{")" + provider + R"(":["SC"]})" : "";
    const std::string picture = R"({"mime":"image/png","type":3,"description":"","data":")" + cover + "\"}";
    const std::string documents[] = {
        R"({"title":"New","track":"3/10","year":"2001","artist":"","bpm":"120")" + custom + "}",
        R"({"__artwork":[)" + picture + "]}",
        R"({"comment":")" + std::string(30'000, 'c') + "\"}",
        R"({"__artwork":[],"comment":"short"})",
    };
    versions.push_back({name, file.text()});
    for (const std::string &document : documents) {
        const JsonValue report = read_back(file, document);
        ASSERT_EQ(at(report, "ok"), "true") << name << at(report, "error") << document.substr(0, 100);
        versions.push_back({name, file.text()});
        EXPECT_EQ(at(read_back(file), "fields"), at(report, "fields")) << name;
        EXPECT_EQ(report.find("artwork")->size(), &document == &documents[1] || &document == &documents[2]) << name;
        EXPECT_EQ(at(report, "fields", "title"), "New") << name;
        EXPECT_EQ(at(report, "fields", "artist"), "") << name;
        EXPECT_EQ(at(report, "fields", "track"), "3/10") << name;
        EXPECT_EQ(at(report, "fields", "bpm"), "120") << name;
        EXPECT_EQ(at(report, "custom").find(R"(KARAOKE_PROVIDER","value":"SC")") != std::string::npos, has_custom);
    }
    EXPECT_EQ(at(read_back(file), "fields", "comment"), "short") << name;
}

} // namespace

TEST(MediaReading, LooksUpNamesWithoutReadingCovers)
{
    MemoryFile file = flac_with({"KARAOKE_PROVIDER=SC"});
    const std::string picture = R"({"mime":"image/png","type":3,"description":"","data":")" + large_cover() + "\"}";
    EXPECT_EQ(read_back(file, R"({"__artwork":[)" + picture + "]}").find("artwork")->size(), 1u);
    file.bytesRead = 0;
    std::string report;
    const auto keep = [](const char *json, std::uint64_t length, const std::uint8_t *, std::uint64_t, void *user) {
        static_cast<std::string *>(user)->assign(json, length);
    };
    kest_velt_media_look_up(&MemoryFile::answer, &file, keep, &report);
    EXPECT_LT(file.bytesRead, 300u);
    EXPECT_NE(report.find(R"({"key":"KARAOKE_PROVIDER","value":"SC")"), report.npos);
    EXPECT_NE(report.find(R"("artwork":[])"), report.npos);
}

TEST(MediaEdits, ChangeTheTagAndNothingElse)
{
    const std::vector<Encoding> encodings{
        {"a.mp3", "-id3v2_version 3"},
        {"a.wav", ""},
        {"a.aiff", ""},
        {"a.aac", ""},
        {"a.flac", ""},
        {"a.ogg", "-c:a libvorbis"},
        {"a.opus", ""},
        {"a.spx", "-ar 16000 -c:a libspeex"},
        {"a.m4a", ""},
        {"b.m4a", "-movflags +faststart"},
        {"a.wv", ""},
        {"a.wma", ""},
    };
    const std::string cover = large_cover();
    std::vector<MemoryFile> files = encoded(encodings);
    std::vector<Version> versions;
    for (std::size_t i = 0; i < files.size(); ++i)
        edit_in_steps(files[i], encodings[i].name, cover, versions);

    const std::vector<std::string> sounds = sounds_of(versions);
    for (std::size_t i = 0; i < versions.size(); ++i) {
        const std::string &original = sounds[i - i % 5];
        EXPECT_FALSE(original.empty());
        EXPECT_EQ(sounds[i], original) << versions[i].name << i % 5;
    }
}

TEST(MediaEdits, AReadBackSentBackChangesNothing)
{
    for (MemoryFile &file :
         encoded({{"a.flac", ""}, {"a.ogg", ""}, {"a.m4a", ""}, {"a.wv", ""}, {"a.wma", ""}, {"a.caf", ""}})) {
        const JsonValue before = read_back(file);
        JsonValue document = *before.find("fields");
        document.set("__artwork", *before.find("artwork"));
        JsonValue custom = JsonValue::object(), lists = JsonValue::object();
        for (const JsonValue &entry : before.find("custom")->items())
            if (!entry.find("readOnly")->boolean())
                custom.set(entry.find("key")->string(), *entry.find("values"));
        for (const JsonValue &field : before.find("multiWritableFields")->items())
            lists.set(field.string(), *before.find("multiple")->find(field.string()));
        document.set("__custom", custom);
        document.set("__values", lists);
        file.calls.clear();
        EXPECT_EQ(write_json(read_back(file, write_json(document))), write_json(before));
        EXPECT_EQ(file.count(1) + file.count(4), 0) << at(before, "format");
    }
}

TEST(MediaEdits, KeepOrderAndSpellingOfVorbisComments)
{
    const std::vector<std::string> before{"title=B", "Artist=C", "karaoke_provider=ABC", "Date=1", "Year=2"};
    const struct
    {
        const char *document;
        std::vector<std::string> after;
    } cases[] = {
        {R"({"title":"A"})", {"Artist=C", "karaoke_provider=ABC", "Date=1", "Year=2", "TITLE=A"}},
        {R"({"year":"3"})", {"title=B", "Artist=C", "karaoke_provider=ABC", "DATE=3"}},
        {R"({"track":"3/10"})",
         {"title=B", "Artist=C", "karaoke_provider=ABC", "Date=1", "Year=2", "TRACKTOTAL=10", "TRACKNUMBER=3"}},
        {R"({"__custom":{"KARAOKE_PROVIDER":["ABC"]}})", before},
        {R"({"__custom":{"Karaoke_Provider":["XYZ"]}})",
         {"title=B", "Artist=C", "Date=1", "Year=2", "Karaoke_Provider=XYZ"}},
        {R"({"__custom":{"KARAOKE_PROVIDER":[]}})", {"title=B", "Artist=C", "Date=1", "Year=2"}},
        {R"({"title":"ignored","__values":{"title":["x","y"]}})",
         {"Artist=C", "karaoke_provider=ABC", "Date=1", "Year=2", "TITLE=x", "TITLE=y"}},
    };
    for (const auto &c : cases) {
        MemoryFile file = flac_with(before, 200);
        EXPECT_EQ(at(read_back(file, c.document), "ok"), "true") << c.document;
        const std::size_t room = file.bytes.size() - flac_with(c.after).bytes.size();
        EXPECT_EQ(file.text(), flac_with(c.after, room).text()) << c.document;
    }
}

TEST(MediaEdits, RefuseBeforeTheFirstByteIsWritten)
{
    const std::string name = "Invalid/reserved Vorbis custom name; use its dedicated field";
    const auto names = [](int count) {
        std::string text;
        for (int i = 0; i < count; ++i)
            text += (i ? ",\"n" : "\"n") + std::to_string(i) + "\":[]";
        return R"({"__custom":{)" + text + "}}";
    };
    const auto pictures = [](int count) {
        std::string text = "0";
        for (int i = 1; i < count; ++i)
            text += ",0";
        return R"({"__artwork":[)" + text + "]}";
    };
    const struct
    {
        std::string document, message;
    } cases[] = {
        {"[]", "Edits must be an object"},
        {R"({"Title":"a"})", "Unknown metadata field"},
        {R"({"title":5})", "Fields must be strings"},
        {R"({"title":")" + std::string(65'537, 'a') + "\"}", "Invalid metadata field"},
        {R"({"title":"a\u0000"})", "Invalid metadata field"},
        {R"({"__values":[]})", "__values must be an object"},
        {R"({"__custom":0})", "__custom must be an object"},
        {R"({"__values":{"bpm":["1"]}})", "Unknown multiple-value field"},
        {R"({"__values":{"title":[""]}})", "Each value must contain 1–4096 characters and no NUL"},
        {R"({"__artwork":{}})", "Artwork must be an array"},
        {pictures(65), "At most 64 pictures are supported"},
        {R"({"__artwork":[{"mime":"image/png","type":3,"description":"","data":"a"}]})", "Invalid picture encoding"},
        {names(129), "At most 128 custom edits are supported"},
        {names(128), ""},
        {R"({"__custom":{"title":["a"]}})", name},
        {R"({"__custom":{"Coverart":["a"]}})", name},
        {R"({"__custom":{"rating:me":["a"]}})", name},
        {R"({"__custom":{"a=b":["a"]}})", name},
        {R"({"__custom":{"a":["1"],"A":["1"]}})", "Duplicate custom names"},
        {R"({"title":"a","__custom":{"x":"a"}})", "Values must be an array"},
    };
    for (const auto &c : cases) {
        MemoryFile file = flac_with({"TITLE=B"});
        EXPECT_EQ(at(read_back(file, c.document), "error"), c.message) << c.document.substr(0, 60);
        EXPECT_EQ(file.count(1) + file.count(4), 0) << c.document.substr(0, 60);
    }
    MemoryFile wav = encoded("a.wav");
    EXPECT_EQ(at(read_back(wav, R"({"__values":{"title":["a"]}})"), "error"),
              "Multiple-value editing unavailable for this container");
    EXPECT_EQ(at(read_back(wav, R"({"__custom":{"a":["a"]}})"), "error"),
              "Custom editing unavailable for this container");
    EXPECT_EQ(at(read_back(wav, R"({"__values":{},"__custom":{}})"), "ok"), "true");
}

TEST(MediaEdits, LeaveOtherKindsOfMp4MetadataAlone)
{
    MemoryFile file = encoded("a.m4a", "-movflags use_metadata_tags");
    EXPECT_EQ(at(read_back(file), "fields"), "{}");
    EXPECT_EQ(at(read_back(file, R"({"title":"New"})"), "error"),
              "This MP4 file keeps its metadata in another form; original file was preserved");
    EXPECT_EQ(file.count(1), 0);
}

TEST(MediaEdits, RefuseTextsThatNoAsfFileCanHold)
{
    MemoryFile file = encoded("a.wma");
    EXPECT_EQ(at(read_back(file, R"({"comment":")" + std::string(32'767, 'c') + "\"}"), "error"),
              "Description exceeds 32766 characters");
    EXPECT_EQ(file.count(1), 0);
    EXPECT_EQ(at(read_back(file, R"({"comment":")" + std::string(32'766, 'c') + "\"}"), "ok"), "true");
    EXPECT_EQ(at(read_back(file), "fields", "comment"), std::string(32'766, 'c'));
}

TEST(MediaEdits, AnAsfFileStatesItsNewSize)
{
    MemoryFile file = encoded("a.wma");
    EXPECT_EQ(at(read_back(file, R"({"comment":")" + std::string(5000, 'c') + "\"}"), "ok"), "true");
    const std::size_t properties = file.text().find("\xA1\xDC\xAB\x8C\x47\xA9\xCF\x11");
    std::size_t stated = 0;
    for (std::size_t i = 8; i-- > 0;)
        stated = stated << 8 | file.bytes.at(properties + 40 + i);
    EXPECT_EQ(stated, file.bytes.size());
}

TEST(MediaEdits, KeepsPicturesThatComeBackUnchanged)
{
    MemoryFile file = flac_with({"TITLE=B"});
    const std::string picture = R"({"mime":"image/png","type":3,"description":"d","data":")" + large_cover() + "\"}";
    const JsonValue two = read_back(file, R"({"__artwork":[)" + picture + "," + picture + "]}");
    ASSERT_EQ(two.find("artwork")->size(), 2u) << at(two, "error");
    JsonValue document = JsonValue::object({{"__artwork", JsonValue::array()}});
    document.find("__artwork")->push_back(two.find("artwork")->items()[1]);
    const JsonValue one = read_back(file, write_json(document));
    ASSERT_EQ(one.find("artwork")->size(), 1u);
    EXPECT_EQ(at(one.find("artwork")->items()[0], "data"), at(two.find("artwork")->items()[1], "data"));
    EXPECT_EQ(at(one.find("artwork")->items()[0], "sourceIndex"), "0");
}

TEST(MediaEdits, TakeOutPicturesThatAreTooMany)
{
    using namespace std::string_literals;
    std::string content = flac_with({"TITLE=a"}).text();
    const std::string picture = "\0\0\0\3\0\0\0\x09image/png"s + std::string(20, '\0') + "\0\0\0\1x"s;
    for (int i = 0; i < 65; ++i)
        content.insert(4 + 4 + 34, "\6\0\0"s + static_cast<char>(picture.size()) + picture);
    MemoryFile file(content);
    const std::string refused = "Embedded artwork exceeds 64 pictures/16 MiB inspection bounds";
    EXPECT_EQ(at(read_back(file), "error"), refused);
    EXPECT_EQ(at(read_back(file, R"({"title":"b"})"), "error"), refused);
    EXPECT_EQ(file.text(), content);
    EXPECT_EQ(at(read_back(file, R"({"__artwork":[]})"), "artwork"), "[]");
    EXPECT_EQ(at(read_back(file), "fields", "title"), "a");
}

TEST(MediaEdits, ChangeTheInformationOfCafFiles)
{
    MemoryFile file = encoded("a.caf");
    std::vector<Version> versions{{"a.caf", file.text()}};
    const JsonValue report =
        read_back(file, R"({"title":"New","track":"3/10","__custom":{"KARAOKE_PROVIDER":["SC"],"channel":["one"]}})");
    versions.push_back({"a.caf", file.text()});
    EXPECT_EQ(at(report, "fields", "title"), "New") << at(report, "error");
    EXPECT_EQ(at(report, "fields", "track"), "3/10");
    const std::string custom = R"({"key":"KARAOKE_PROVIDER","value":"SC","values":["SC"],"readOnly":false},)"
                               R"({"key":"channel","value":"one","values":["one"],"readOnly":false}])";
    EXPECT_TRUE(at(report, "custom").ends_with(custom));
    const std::vector<std::string> sounds = sounds_of(versions);
    EXPECT_EQ(sounds[0], sounds[1]);
    file.calls.clear();
    EXPECT_NE(at(read_back(file, R"({"__custom":{"channel":["one","two"]}})"), "error"), "");
    EXPECT_EQ(at(read_back(file, R"({"isrc":"1"})"), "error"), "isrc is not writable in this format");
    EXPECT_EQ(file.count(1), 0);
}

namespace {

// Metadata blocks, ten bytes of sound, and what follows it.
MemoryFile tak_file(std::string_view behind, char last_frame_size = 4)
{
    const auto block = [](char type, std::string_view body) {
        return std::string{type, static_cast<char>(body.size()), 0, 0}.append(body);
    };
    const std::string last_frame = std::string("\6\0\0\0\0", 5) + last_frame_size + std::string(5, '\0');
    return MemoryFile("tBaK" + block(1, "stream info") + block(7, last_frame) + block(0, "") + "ten sounds" +
                      std::string(behind));
}

} // namespace

TEST(MediaEdits, TellWhereTheTagOfATakFileStands)
{
    const std::string old_tag = "TAG" + std::string(125, 'x');
    MemoryFile file = tak_file(old_tag);
    const std::string before = file.text();
    const std::uint64_t sound_end = before.size() - old_tag.size();
    JsonValue report = read_back(file, R"({"title":"Song","__custom":{"KARAOKE_PROVIDER":["SC"]}})");
    EXPECT_EQ(at(report, "format"), "Tak") << at(report, "error");
    EXPECT_EQ(at(report, "fields", "title"), "Song");
    EXPECT_EQ(at(report, "nativeAudioEnd"), std::to_string(sound_end));
    EXPECT_EQ(at(report, "apeOffset"), std::to_string(sound_end));
    EXPECT_EQ(at(report, "apeSize"), std::to_string(file.bytes.size() - before.size()));
    EXPECT_EQ(at(report, "secondaryId3v1Present"), "true");
    EXPECT_TRUE(file.text().ends_with(old_tag));

    report = read_back(file, R"({"title":"","__custom":{"KARAOKE_PROVIDER":[]}})");
    EXPECT_EQ(at(report, "ok"), "true");
    EXPECT_EQ(file.text(), before);
}

TEST(MediaEdits, LeaveADamagedTakFileAlone)
{
    MemoryFile file = tak_file("", 5); // its last frame runs past the end
    const std::string before = file.text();
    EXPECT_EQ(at(read_back(file, R"({"title":"Song"})"), "error"),
              "TAK audio runs into its tag or past the end of the file");
    EXPECT_EQ(file.text(), before);
}
