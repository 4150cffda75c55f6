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
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "error"), "The written tag could not be read back");
}

TEST(MediaDamage, LeavesFilesWithADamagedTagHeaderAlone)
{
    const std::string content = "ID3\3\0\0\xCC\x1F\0\0"s + encoded("a.mp3", "-id3v2_version 0").text();
    MemoryFile file(content);
    EXPECT_EQ(at(read_back(file), "format"), "Mpeg");
    EXPECT_EQ(at(read_back(file, R"({"title":"A"})"), "error"), "Invalid ID3 syncsafe size");
    EXPECT_EQ(file.text(), content);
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
