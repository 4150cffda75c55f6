#include "tests/core/temporary_folder.h"
#include "tools/kest-indexer/src/commands.h"
#include "velt/json_value.h"

#include <gtest/gtest.h>

using namespace kest;

namespace {

using Arguments = std::vector<std::string>;

struct Outcome
{
    int code;
    std::string output, errors;
};

Outcome run(Arguments arguments)
{
    arguments.insert(arguments.begin(), "kest-indexer");
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    const int code = indexer::run_command(arguments);
    return {code, testing::internal::GetCapturedStdout(), testing::internal::GetCapturedStderr()};
}

class Commands : public testing::Test
{
protected:
    TemporaryFolder folder;
};

} // namespace

TEST_F(Commands, SayWhatTheyMiss)
{
    const std::string media = folder, out = folder / "out";
    const struct
    {
        Arguments arguments;
        int code;
        const char *errors;
    } cases[] = {
        {{}, 2, "usage:\n"},
        {{"help"}, 2, "usage:\n"},
        {{"--help"}, 2, "usage:\n"},
        {{"--version"}, 2, "usage:\n"},
        {{"BUILD"}, 2, "usage:\n"},
        {{"build", "--media-root", media}, 1, "Error: \"--out is required\"\n"},
        {{"build", "--media-root", media, "--out"}, 1, "Error: \"--out is required\"\n"},
        {{"build", "--out", out}, 1, "Error: \"at least one --media-root is required\"\n"},
        {{"build", "--out", out, "--media-root", out}, 1, "Error: {kind: "},
        {{"watch"}, 1, "Error: \"--out is required\"\n"},
        {{"search", "--query", "x"}, 1, "Error: \"--index is required\"\n"},
        {{"search", "--index", out, "--query"}, 1, "Error: \"--query is required\"\n"},
        {{"search", "--index", out, "--query", "x"}, 1, "Error: {kind: "},
        {{"bench"}, 1, "Error: \"--media-root is required\"\n"},
    };
    for (const auto &c : cases) {
        const Outcome result = run(c.arguments);
        const std::string name = testing::PrintToString(c.arguments);
        EXPECT_EQ(result.code, c.code) << name;
        EXPECT_TRUE(result.errors.starts_with(c.errors)) << name << result.errors;
        EXPECT_EQ(result.output, "") << name;
    }
    EXPECT_EQ(run({}).errors.size(), 321u);
    EXPECT_FALSE(folder.exists("out"));
}

TEST_F(Commands, BuildAndSearch)
{
    for (int song = 10; song < 40; ++song)
        folder.write("media/Band - Song " + std::to_string(song) + ".mp3", "");
    folder.write("media/Moon \"River\".mp3", "");
    const std::string index = folder / "root/generations/1";
    const Outcome built = run({"build", "--media-root", folder / "media", "--out", index, "--out", folder / "no"});
    EXPECT_EQ(built.code, 0) << built.errors;
    EXPECT_TRUE(built.output.starts_with("{\"name\":\"kest_indexer_build\",\"tracks\":31,\"keys\":")) << built.output;
    EXPECT_TRUE(velt::parse_json(built.output));

    folder.write("root/current.txt", "generations/1\n");
    const struct
    {
        const char *query, *distance;
        std::uint64_t matches, results;
        const char *label;
    } cases[] = {
        {"Moon River", "0", 1, 1, " - Moon \"River\""}, {"river, moon!", "+0", 1, 1, " - Moon \"River\""},
        {"mon rivr", "x", 1, 1, " - Moon \"River\""},   {"mon rivr", "1", 0, 0, ""},
        {"band song", "0", 30, 25, "Band - Song 10"},
    };
    for (const auto &c : cases) {
        const Outcome found = run({"search", "--index", folder / "root", "--query", c.query, "--distance", c.distance});
        EXPECT_EQ(found.code, 0) << found.errors;
        const auto report = velt::parse_json(found.output);
        ASSERT_TRUE(report) << report.error() << found.output;
        EXPECT_EQ(*report->find("matches"), velt::JsonValue(c.matches)) << c.query;
        const auto results = report->find("results")->items();
        ASSERT_EQ(results.size(), c.results) << c.query;
        if (!results.empty()) {
            EXPECT_EQ(results[0].find("label")->string(), c.label);
        }
    }
    folder.write("root/current.txt", "../x");
    EXPECT_EQ(run({"search", "--index", folder / "root", "--query", "x"}).errors,
              "Error: \"invalid current index pointer\"\n");
}

TEST_F(Commands, BenchLeavesNothingBehind)
{
    folder.write("media/Catalog Artist 42 - Venue Standard 4242.mp3", "");
    folder.write("tmp/keep", "");
    ::setenv("TMPDIR", (folder / "tmp").c_str(), 1);
    const Outcome bench = run({"bench", "--media-root", folder / "media"});
    ::unsetenv("TMPDIR");
    EXPECT_EQ(bench.code, 0) << bench.errors;
    const auto report = velt::parse_json(bench.output);
    ASSERT_TRUE(report) << report.error() << bench.output;
    const auto queries = report->find("queries")->items();
    ASSERT_EQ(queries.size(), 5u);
    EXPECT_GT(*queries[2].find("fuzzyMatches")->to_i64(), 10);
    EXPECT_EQ(*queries[4].find("fuzzyMatches")->to_i64(), 0);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder / "tmp"), {}), 1);
}
