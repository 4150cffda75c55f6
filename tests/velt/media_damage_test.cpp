// Damaged and odd files that a fuzzer found.
#include "media_files.h"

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
