// Damaged and odd files, and disks that fail during an edit.
#include "media_files.h"

using kest::velt::stream_failed;
using namespace std::string_literals;

TEST(MediaDamage, FindsATagOfAnySizeBehindJunk)
{
    MemoryFile file("\x20\x49"s + "ID3\4\0\0\0\0\x10\x12TIT2\0\0\0\2\0\0\3A"s + std::string(2048 + 6, '\0') +
                    std::string(100, 'x'));
    EXPECT_EQ(at(read_back(file), "format"), "Mpeg");
    EXPECT_EQ(at(read_back(file), "fields", "title"), "A");
}

TEST(MediaDamage, DoesNotClaimAnEditThatTheFileSwallowed)
{
    MemoryFile file("FORM\0\0\3\xFC"s + "AIFFN\0\0\x09\xFDI"s); // its only chunk is longer than the file
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "error"), "Damaged chunks; original file was preserved");
}

TEST(MediaDamage, LeavesFilesWithADamagedTagHeaderAlone)
{
    const std::string content = "ID3\3\0\0\xCC\x1F\0\0"s + encoded("a.mp3", "-id3v2_version 0").text();
    MemoryFile file(content);
    EXPECT_EQ(at(read_back(file), "format"), "Mpeg");
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "error"), "Invalid ID3 syncsafe size");
    EXPECT_EQ(file.text(), content);
}

TEST(MediaDamage, TagsAFlacFileThatHasOnlyItsStreamInformation)
{
    const std::string information = "\0\0\x22"s + std::string(34, 'i');
    MemoryFile file("fLaC\x80" + information + "sound");
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "fields", "title"), "A");
    EXPECT_TRUE(file.text().starts_with("fLaC\0"s + information + "\4"));
    EXPECT_TRUE(file.text().ends_with("\0sound"s));
}

TEST(MediaDamage, DoesNotDropTheMp4AtomsBehindADamagedOne)
{
    const auto atom = [](const std::string &name, const std::string &body) {
        return "\0\0\0"s + static_cast<char>(body.size() + 8) + name + body;
    };
    const std::string meta = atom("meta", "\0\0\0\0"s + atom("ilst", "") + "\0\0\0\3bad!"s + atom("xml ", "kept"));
    MemoryFile file(atom("ftyp", "M4A 0000") + atom("moov", atom("udta", meta)));
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "error"), "Damaged MP4 atoms; original file was preserved");
}

TEST(MediaDamage, AnApeHeaderThatIsOnlyPromisedCostsNoSound)
{
    const std::string sound = "wvpk" + std::string(60, 's');
    const std::string item = "\4\0\0\0\0\0\0\0Title\0Song"s, has_header = "\0\0\0\x80"s;
    const char size = static_cast<char>(item.size() + 32);
    MemoryFile file(sound + item + "APETAGEX\xD0\7\0\0"s + size + "\0\0\0\1\0\0\0"s + has_header +
                    std::string(8, '\0'));
    EXPECT_EQ(at(read_back(file), "fields", "title"), "Song");
    EXPECT_EQ(at(read_back(file, R"({"title":"Other"})"), "fields", "title"), "Other");
    EXPECT_TRUE(file.text().starts_with(sound + "APETAGEX"));
}

TEST(MediaDamage, AnApeTagThatClaimsTheSoundBeforeItIsLeftAlone)
{
    const std::string sound = "wvpk" + std::string(60, 's');
    MemoryFile file(sound + "APETAGEX\xD0\7\0\0\x40\0\0\0"s + std::string(16, '\0'));
    EXPECT_EQ(at(read_back(file, R"({"title":"Song"})"), "error"), "APE tag holds more than its items");
    EXPECT_TRUE(file.text().starts_with(sound + "APETAGEX"));
}

TEST(MediaDamage, AnApeCoverThatStaysKeepsItsBytes)
{
    const std::string front = "\7\0\0\0\2\0\0\0Cover Art (Front)\0caf\xE9\0\xFF\xD8"s;
    const std::string back = "\3\0\0\0\2\0\0\0Cover Art (Back)\0\0\xFF\xD8"s;
    const char size = static_cast<char>(front.size() + back.size() + 32);
    MemoryFile file("wvpk" + std::string(60, 's') + front + back + "APETAGEX\xD0\7\0\0"s + size + "\0\0\0\2\0\0\0"s +
                    std::string(12, '\0'));
    const std::string first = write_json(read_back(file).find("artwork")->items().front());
    EXPECT_EQ(read_back(file, R"({"__artwork":[)" + first + "]}").find("artwork")->size(), 1u);
    EXPECT_NE(file.text().find(front), std::string::npos);
}

namespace {

// Lets one write after another fail, until the edit succeeds, and gives the edited file.
MemoryFile edited_on_a_bad_disk(const MemoryFile &before, const std::string &name, const std::string &document)
{
    for (int writes = 0;; ++writes) {
        MemoryFile file = before;
        file.changesUntilFailure = writes;
        if (at(read_back(file, document), "ok") == "true") {
            EXPECT_GT(writes, 0) << name;
            file.changesUntilFailure = -1;
            return file;
        }
        EXPECT_TRUE(file.bytes == before.bytes) << name << " " << writes;
    }
}

} // namespace

TEST(MediaDamage, AnEditThatFailsHalfwayIsTakenBack)
{
    const std::vector<Encoding> encodings{
        {"a.mp3", ""},  {"a.wav", ""}, {"a.aiff", ""}, {"a.flac", ""}, {"a.ogg", "-c:a libvorbis"},
        {"a.opus", ""}, {"a.wv", ""},  {"a.wma", ""},  {"a.caf", ""},  {"a.m4a", "-movflags +faststart"},
    };
    const std::string text(25'000, 't');
    const std::string longer = R"({"comment":")" + text + R"(","copyright":")" + text + R"(","composer":")" + text;
    const std::vector<MemoryFile> files = encoded(encodings);
    for (std::size_t i = 0; i < files.size(); ++i) {
        const std::string &name = encodings[i].name;
        MemoryFile full_disk = files[i];
        full_disk.room = full_disk.bytes.size() + 10;
        EXPECT_EQ(at(read_back(full_disk, longer + "\"}"), "error"), stream_failed) << name;
        EXPECT_TRUE(full_disk.bytes == files[i].bytes) << name;

        const MemoryFile edited = edited_on_a_bad_disk(files[i], name, longer + "\"}");
        edited_on_a_bad_disk(edited, name, R"({"comment":"","copyright":"","composer":""})");
    }
}
