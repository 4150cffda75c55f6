#include "core/src/operations/performance_probe.h"
#include "kest_core.h"
#include "tests/core/temporary_folder.h"

#include <gtest/gtest.h>

#include <limits>

using namespace kest::core;
namespace fs = std::filesystem;

namespace {

class StorageProbe : public testing::Test
{
protected:
    PerformanceProbeOutcome run(std::uint64_t writeBytes, std::uint64_t blockBytes, bool skip = false)
    {
        return runStoragePerformanceProbe({diagnostics, target / "new/folder", writeBytes, blockBytes, skip});
    }

    TemporaryFolder diagnostics;
    TemporaryFolder target;
};

bool holds(const std::string &text, const std::string &part)
{
    return text.find(part) != std::string::npos;
}

} // namespace

TEST_F(StorageProbe, MeasuresAndReportsWithinItsLimits)
{
    const PerformanceProbeOutcome outcome = run(0, 1000);
    ASSERT_TRUE(outcome.ok) << outcome.message;
    EXPECT_EQ(outcome.statusCode, 200);
    EXPECT_TRUE(
        holds(outcome.json, R"("configuration":{"writeBytes":1048576,"blockBytes":65536,"skipWriteTest":false})"))
        << outcome.json;
    EXPECT_EQ(diagnostics.read("dated-timings.json"), outcome.json + '\n');
    EXPECT_EQ(std::distance(fs::directory_iterator(diagnostics.path()), {}), 2) << "the latest run and the dated one";
    EXPECT_TRUE(fs::is_empty(target.path() / "new/folder"));

    ASSERT_EQ(kest_performance_probe_parse_result(outcome.json.c_str()), 1);
    EXPECT_EQ(kest_performance_probe_ok(), 1);
    EXPECT_STREQ(kest_performance_probe_message(), "Performance probe completed");
    EXPECT_EQ(kest_performance_probe_exported_path(), diagnostics / "dated-timings.json");
    EXPECT_STREQ(kest_performance_probe_payload_label(), "1 MiB");
    EXPECT_EQ(kest_performance_probe_write_present(), 1);
    EXPECT_GT(kest_performance_probe_read_bytes_per_second(), 0);
    EXPECT_GT(kest_performance_probe_total_milliseconds(), 0);
}

TEST_F(StorageProbe, CanLeaveTheDriveAlone)
{
    const PerformanceProbeOutcome outcome = run(0, 0, true);
    EXPECT_TRUE(outcome.ok);
    EXPECT_TRUE(holds(outcome.json, "PerformanceProbe.DiskStat"));
    EXPECT_FALSE(holds(outcome.json, "PerformanceProbe.DiskWrite"));
    EXPECT_FALSE(parsePerformanceProbeSummary(outcome.json).write.present);
}

TEST_F(StorageProbe, PlantedLinksKeepTheirTargets)
{
    TemporaryFolder elsewhere;
    elsewhere.write("precious", "keep");
    fs::create_directories(target.path() / "new/folder");
    fs::create_symlink(elsewhere / "precious", target.path() / "new/folder/.kest-performance-probe.tmp");
    fs::create_symlink(elsewhere / "precious", diagnostics.path() / "dated-timings.json");
    EXPECT_TRUE(run(0, 0).ok);
    EXPECT_EQ(elsewhere.read("precious"), "keep");
    EXPECT_FALSE(fs::is_symlink(diagnostics.path() / "dated-timings.json"));
}

TEST_F(StorageProbe, AReportThatCannotBeKeptIsAFailure)
{
    fs::create_directories(diagnostics.path() / "dated-timings.json/occupied");
    const PerformanceProbeOutcome outcome = run(0, 0);
    EXPECT_EQ(outcome.statusCode, 500);
    EXPECT_EQ(outcome.message, "Performance probe completed but export failed");
    const PerformanceProbeSummary summary = parsePerformanceProbeSummary(outcome.json);
    EXPECT_EQ(summary.status, "error");
    EXPECT_EQ(summary.exportedPath, "");
    EXPECT_FALSE(summary.write.present) << "figures of a failed run mislead";
}

TEST(StorageProbeSummary, IsFoundInUntidyDocuments)
{
    const struct
    {
        const char *json;
        int found;
        const char *message, *identity;
        double total;
    } cases[] = {
        {R"({"message":"\"summary\"","summary" : {"status":"ok","ok":true,"message":"a \"}\" b\\","totalMilliseconds":1.5}})",
         1, "a \"}\" b\\", "core-managed", 1.5},
        {R"({"summary":{"probeIdentity":"","message":"x\ty","totalMilliseconds":nan}})", 1, "x\ty", "core-managed", 0},
        {R"({"summary":{"probeIdentity":"mine","totalMilliseconds":1e999}})", 1, "", "mine", 0},
        {R"({"summary":{"message":"cut off)", 0, "", "core-managed", 0},
        {R"({"summary":"text"})", 0, "", "core-managed", 0},
        {nullptr, 0, "", "core-managed", 0},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(kest_performance_probe_parse_result(c.json), c.found) << (c.json ? c.json : "null");
        EXPECT_STREQ(kest_performance_probe_message(), c.message);
        EXPECT_STREQ(kest_performance_probe_identity(), c.identity);
        EXPECT_EQ(kest_performance_probe_total_milliseconds(), c.total);
    }
}

TEST(NumberFormat, FiguresAreShort)
{
    const struct
    {
        std::uint64_t bytes;
        const char *text;
    } sizes[] = {
        {0, "0 B"},
        {1023, "1023 B"},
        {1024, "1 KiB"},
        {1100, "1.1 KiB"},
        {1536, "1.5 KiB"},
        {2047, "2 KiB"},
        {104857600, "100 MiB"},
        {1ull << 40, "1 TiB"},
        {1ull << 50, "1024 TiB"},
        {UINT64_MAX, "16777216 TiB"},
    };
    for (const auto &c : sizes)
        EXPECT_STREQ(kest_format_bytes(c.bytes), c.text);
    constexpr double infinity = std::numeric_limits<double>::infinity();
    const struct
    {
        double value;
        const char *rate, *time;
    } values[] = {
        {1500, "1.5 KiB/s", "1.50 s"},
        {12.4, "12 B/s", "12 ms"},
        {999.6, "1000 B/s", "1000 ms"},
        {-5, "0 B/s", "-5 ms"},
        {infinity, "0 B/s", "0 ms"},
        {-infinity, "0 B/s", "0 ms"},
        {infinity - infinity, "0 B/s", "0 ms"},
    };
    for (const auto &c : values) {
        EXPECT_STREQ(kest_format_bytes_per_second(c.value), c.rate);
        EXPECT_STREQ(kest_format_milliseconds(c.value), c.time);
    }
    EXPECT_STREQ(kest_format_bytes_per_second(1e300), "16777216 TiB/s");
}
