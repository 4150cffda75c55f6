#include "kest_index.h"
#include "tests/core/temporary_folder.h"
#include "tools/kest-indexer/src/watch_index.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <set>
#include <sys/wait.h>
#include <unistd.h>

using namespace kest::indexer;
namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {

class WatchIndex : public testing::Test
{
protected:
    WatchIndex() { folder.write("media/One.mp3", "one"); }

    /// The folder of the published generation.
    std::string current() const
    {
        std::string pointer = folder.read("root/current.txt");
        EXPECT_TRUE(pointer.ends_with('\n'));
        pointer.pop_back();
        return "root/" + pointer;
    }
    std::set<std::string> generations() const
    {
        std::set<std::string> names;
        for (const auto &entry : fs::directory_iterator(folder / "root/generations"))
            names.insert(entry.path().filename());
        return names;
    }
    bool linked(const std::string &a, const std::string &b) const
    {
        return fs::equivalent(folder / (a + "/keys.fst"), folder / (b + "/keys.fst"));
    }

    TemporaryFolder folder;
    std::vector<std::string> media{folder / "media"};
};

} // namespace

TEST_F(WatchIndex, PublishesOnlyWhatIsComplete)
{
    IndexWatch watch(media, folder / "root");
    ASSERT_TRUE(watch.sweep());
    const std::string first = current();
    fs::rename(folder / "media", folder / "unplugged");
    EXPECT_EQ(watch.sweep().error(), "No such file or directory");
    EXPECT_EQ(current(), first);
    fs::rename(folder / "unplugged", folder / "media");
    folder.write("media/Two.mp3", "two");
    ASSERT_EQ(watch.sweep()->tracks, 2u);
    EXPECT_GT(current(), first);
    EXPECT_EQ(generations().size(), 2u);
    EXPECT_FALSE(folder.exists("root/current.txt.tmp"));
}

TEST_F(WatchIndex, ADriveThatIsAwayKeepsItsSongsWhileOthersGetNewOnes)
{
    folder.write("drive/Away [SC].mp3", "");
    folder.write("drive/Away [SC].CDG", "");
    fs::create_directory_symlink(folder / "drive", folder / "link");
    IndexWatch watch({folder / "link", folder / "media"}, folder / "root");
    ASSERT_EQ(watch.sweep()->tracks, 2u);
    const std::string before = current();
    const std::string tracks = folder.read(before + "/tracks.tsv");
    fs::rename(folder / "drive", folder / "unplugged");
    const auto away = watch.sweep();
    ASSERT_TRUE(away);
    EXPECT_EQ(away->unlisted, std::vector{folder / "drive"});
    EXPECT_EQ(folder.read(current() + "/tracks.tsv"), tracks);
    EXPECT_TRUE(linked(before, current()));

    folder.write("media/Two.mp3", "two");
    EXPECT_EQ(watch.sweep()->tracks, 3u);
    fs::rename(folder / "unplugged", folder / "drive");
    fs::remove(folder / "drive/Away [SC].mp3");
    const auto back = watch.sweep();
    EXPECT_EQ(back->tracks, 2u);
    EXPECT_TRUE(back->unlisted.empty());
}

TEST_F(WatchIndex, TakesOverWhatHasNotChanged)
{
    IndexWatch watch(media, folder / "root");
    ASSERT_TRUE(watch.sweep());
    const std::string first = current();
    const auto again = watch.sweep();
    ASSERT_TRUE(again);
    EXPECT_EQ(again->keys, 1u);
    EXPECT_EQ(again->index_bytes, fs::file_size(folder / (first + "/keys.fst")));
    const std::string second = current();
    EXPECT_NE(second, first);
    EXPECT_TRUE(linked(first, second));

    folder.write("media/One.cdg", "");
    ASSERT_TRUE(watch.sweep());
    const std::string third = current();
    EXPECT_FALSE(linked(second, third)) << "a CD+G file has come";
    fs::last_write_time(folder / "media/One.mp3", fs::file_time_type::clock::now() + 1h);
    ASSERT_TRUE(watch.sweep());
    EXPECT_FALSE(linked(third, current())) << "the tags may have changed";
}

TEST_F(WatchIndex, BuildsAnewWhenThePreviousGenerationIsDamaged)
{
    IndexWatch watch(media, folder / "root");
    for (const char *file : {"keys.fst", "tracks.tsv", "postings.tsv"}) {
        ASSERT_TRUE(watch.sweep());
        const std::string damaged = current();
        fs::remove(folder / (damaged + '/' + file));
        folder.write(damaged + '/' + file, "damaged");
        ASSERT_TRUE(watch.sweep()) << file;
        EXPECT_FALSE(linked(damaged, current())) << file;
        kest_index *index = kest_index_open((folder / "root").c_str());
        EXPECT_TRUE(index) << file;
        kest_index_close(index);
    }
}

TEST_F(WatchIndex, HoldsItsRootAlone)
{
    std::optional<IndexWatch> first(std::in_place, media, folder / "root");
    IndexWatch second(media, folder / "root");
    ASSERT_TRUE(first->sweep());
    const std::string published = current();
    EXPECT_FALSE(second.sweep());
    EXPECT_EQ(current(), published);
    first.reset();
    EXPECT_TRUE(second.sweep());
}

TEST_F(WatchIndex, RemovesOldGenerations)
{
    const auto now = std::chrono::nanoseconds(std::chrono::system_clock::now().time_since_epoch()).count();
    const std::string recent = std::to_string(now - std::chrono::nanoseconds(9min).count()),
                      old = std::to_string(now - std::chrono::nanoseconds(11min).count());
    folder.write("elsewhere/song.mp3", "");
    for (const std::string &name : {std::string("1"), std::string("notes1"), old, recent})
        folder.write("root/generations/" + name + "/tracks.tsv", "");
    fs::create_directory_symlink(folder / "elsewhere", folder / "root/generations/2");
    fs::create_directory_symlink(folder / "elsewhere", folder / "root/generations/1/link");

    IndexWatch watch(media, folder / "root");
    ASSERT_TRUE(watch.sweep());
    const std::string first = fs::path(current()).filename();
    EXPECT_EQ(generations(), (std::set<std::string>{"2", "notes1", old, recent, first})) << "the newest three stay";
    ASSERT_TRUE(watch.sweep());
    const std::string second = fs::path(current()).filename();
    EXPECT_EQ(generations(), (std::set<std::string>{"2", "notes1", recent, first, second}));
    EXPECT_TRUE(folder.exists("elsewhere/song.mp3"));
}

TEST_F(WatchIndex, ReportsEverySweepAndEndsWhenAsked)
{
    int output[2];
    ASSERT_EQ(::pipe(output), 0);
    const pid_t child = ::fork();
    if (child == 0) {
        ::dup2(output[1], STDOUT_FILENO);
        ::close(output[0]);
        ::close(output[1]);
        watch_index(media, folder / "root", 0);
    }
    ::close(output[1]);
    const auto read_line = [&] {
        std::string line;
        for (char c; ::read(output[0], &c, 1) == 1 && c != '\n';)
            line += c;
        return line;
    };
    const std::string updated = read_line();
    EXPECT_TRUE(updated.starts_with("UPDATED\ttracks=1\tkeys=1\tindexBytes=")) << updated;
    EXPECT_NE(updated.find("\tscanMs="), updated.npos);
    fs::rename(folder / "media", folder / "unplugged");
    EXPECT_EQ(read_line(), "FAILED");
    ::kill(child, SIGTERM);
    int status = -1;
    ASSERT_EQ(::waitpid(child, &status, 0), child);
    EXPECT_TRUE(WIFEXITED(status));
    EXPECT_EQ(WEXITSTATUS(status), 0);
    ::close(output[0]);
}
