#include "kest_core.h"

#include "core/src/operations/parameters.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <memory>
#include <thread>
#include <unistd.h>

using namespace kest::core;

namespace {

using Values = std::vector<std::pair<const char *, std::string>>;

class Operations : public testing::Test
{
protected:
    std::string run(const char *operation, const Values &parameters = {})
    {
        kest_core_operation_parameters_clear(core.get());
        for (const auto &[key, value] : parameters)
            kest_core_operation_parameter_set(core.get(), key, value.c_str());
        kest_core_operation_run(core.get(), operation);
        return kest_core_operation_result_json(core.get());
    }
    int status() const { return kest_core_operation_result_status(core.get()); }
    std::string error() const { return kest_core_last_error(core.get()); }

    std::unique_ptr<kest_core, decltype(&kest_core_destroy)> core{kest_core_create(), kest_core_destroy};
};

TEST_F(Operations, AnEveningByName)
{
    kest_core_add_song(core.get(), "/m/a.mp3", "A", "", "mp3");
    const struct
    {
        const char *operation;
        Values parameters;
        const char *answer;
    } steps[] = {
        {"add_singer", {{"name", "Ann"}}, R"({"status":"ok","singerId":1,"message":"Singer added"})"},
        {"enqueue_for_singer",
         {{"singerId", "1"}, {"songId", "1"}},
         R"({"status":"ok","queueId":1,"message":"Song queued"})"},
        {"enqueue", {{"singer", "Ben"}, {"songId", "1"}}, R"({"status":"ok","queueId":2,"message":"Song queued"})"},
        {"enqueue",
         {{"singer", "Ben"}, {"songId", "9"}},
         R"({"status":"ok","changed":false,"message":"Song was not queued"})"},
        {"move_singer_before", {{"singerId", "1"}}, R"({"status":"ok","changed":true,"message":"Singer moved"})"},
        {"operator_history_undo", {}, R"({"status":"ok","changed":true,"message":"Undo applied"})"},
        {"advance", {}, R"({"status":"ok","changed":true,"message":"Advanced rotation"})"},
        {"play", {}, R"({"status":"ok","changed":true,"message":"Playback started"})"},
        {"set_music_volume", {{"value", " 2.5e-1"}}, R"({"status":"ok","changed":true,"message":"Music volume set"})"},
        {"search",
         {{"query", "a"}, {"limit", "0"}},
         R"({"status":"ok","count":1,"results":[{"id":1,"path":"/m/a.mp3","title":"A","artist":"","format":"mp3",)"
         R"("karaokeProvider":"","cdgPath":""}]})"},
        {"reset_event", {}, R"({"status":"ok","changed":true,"message":"Event reset"})"},
    };
    for (const auto &step : steps) {
        EXPECT_EQ(run(step.operation, step.parameters), step.answer);
        EXPECT_EQ(status(), 200);
    }
    EXPECT_EQ(kest_core_music_volume(core.get()), 0.25);
    EXPECT_EQ(kest_core_undo_count(core.get()), 0);
    EXPECT_NE(run("state").find(R"("operatorHistory":{)"), std::string::npos);
}

TEST_F(Operations, ListsWhatTheWholeProgramUnderstands)
{
    const std::string list = run("operations");
    EXPECT_TRUE(list.starts_with(R"({"status":"ok","operations":["state","operations","add_song",)"));
    EXPECT_TRUE(list.ends_with(R"("operator_history_clear"]})"));
    EXPECT_EQ(std::ranges::count(list, ','), 62);
}

TEST_F(Operations, ARefusalNamesTheReason)
{
    const struct
    {
        std::string operation;
        Values parameters;
        int status;
        std::string message;
    } cases[] = {
        {"filler_play", {}, 404, "Unknown operation: filler_play"},
        {"State", {}, 404, "Unknown operation: State"},
        {"update_singer", {}, 400, "Missing parameter: name"},
        {"search", {{"limit", "abc"}}, 400, "Invalid integer parameter: limit"},
        {"set_music_volume", {{"value", "inf"}}, 400, "Invalid number parameter: value"},
        {"performance_probe", {{"skipWriteTest", "True"}}, 400, "Invalid boolean parameter: skipWriteTest"},
        {"performance_probe", {{"targetDirectory", "\xff"}}, 400, "Invalid UTF-8 path parameter: targetDirectory"},
        {"scan_folder",
         {{"folderPath", "/no/such"}},
         400,
         "Could not resolve media folder: No such file or directory: \"/no/such\""},
        {std::string(129, 'x'), {}, 400, "API operation name is too large"},
    };
    for (const auto &c : cases) {
        run(c.operation.c_str(), c.parameters);
        EXPECT_EQ(status(), c.status);
        EXPECT_EQ(kest_core_operation_result_message(core.get()), c.message);
        EXPECT_EQ(error(), c.message);
        EXPECT_EQ(kest_core_history_transaction_open(core.get()), 0);
    }
    run("state");
    EXPECT_EQ(error(), "");

    kest_core_history_begin(core.get());
    EXPECT_EQ(run("add_singer", {{"name", "Ann"}}),
              R"({"status":"ok","changed":false,"message":"Singer was not added"})");
    EXPECT_EQ(kest_core_singer_count(core.get()), 0);
    EXPECT_EQ(kest_core_history_transaction_open(core.get()), 1);
}

TEST_F(Operations, EveryThreadAndCoreHasItsOwnParameters)
{
    kest_core_operation_parameter_set(core.get(), std::string(129, 'k').c_str(), "v");
    EXPECT_EQ(error(), "API parameter key is too large");
    kest_core_operation_parameter_set(core.get(), "name", std::string(32769, 'v').c_str());
    EXPECT_EQ(error(), "API parameter value is too large");

    kest_core_operation_parameter_set(core.get(), "name", "Ann");
    std::thread([&] {
        EXPECT_EQ(kest_core_operation_run(core.get(), "add_singer"), 0);
        EXPECT_EQ(status(), 400);
    }).join();
    EXPECT_EQ(kest_core_operation_run(core.get(), "add_singer"), 1);
    EXPECT_EQ(kest_core_operation_run(core.get(), "add_singer"), 1) << "they stay until they are cleared";

    // A new core at the address of an old one, which another thread destroyed, starts without parameters.
    for (int i = 0; i < 20; ++i) {
        kest_core *next = kest_core_create();
        EXPECT_EQ(kest_core_operation_run(next, "add_singer"), 0);
        kest_core_operation_parameter_set(next, "name", "Ben");
        std::thread([next] { kest_core_destroy(next); }).join();
    }
}

TEST_F(Operations, FoldersJoinOrReplaceTheLibrary)
{
    const auto folder = std::filesystem::canonical(std::filesystem::temp_directory_path()) /
                        ("kest-operations-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Ann - One.mp4");
    std::ofstream(folder / "Ben - Two.mp4");
    kest_core_add_song(core.get(), "/m/a.mp3", "A", "", "mp3");
    EXPECT_EQ(run("scan_folder", {{"folderPath", folder.string()}}),
              R"({"status":"ok","indexed":2,"message":"Folder scanned"})");
    EXPECT_EQ(kest_core_song_count(core.get()), 3);
    EXPECT_EQ(kest_core_library_generation(core.get()), 3u);
    EXPECT_EQ(run("replace_library_from_folder", {{"folderPath", folder.string()}}),
              R"({"status":"ok","indexed":2,"message":"Library replaced"})");
    EXPECT_EQ(kest_core_song_id(core.get(), 0), 2);
    std::filesystem::remove_all(folder);
}

TEST_F(Operations, TheProbeAnswersWithItsOwnReport)
{
    const auto folder = std::filesystem::temp_directory_path() / ("kest-probe-" + std::to_string(getpid()));
    const std::string report =
        run("performance_probe", {{"diagnosticsDirectory", folder.string()}, {"skipWriteTest", "yes"}});
    EXPECT_NE(report.find(R"("skipWriteTest":true)"), std::string::npos) << report;
    EXPECT_EQ(status(), 200);
    std::filesystem::remove_all(folder);
}

TEST(Parameters, NumbersAreReadToTheirEnd)
{
    const auto reads = [](const std::string &text, auto read) {
        const Parameters::Map values{{"n", text}};
        try {
            (Parameters(values).*read)("n");
            return true;
        } catch (const std::invalid_argument &) {
            return false;
        }
    };
    for (const char *good : {"-2147483648", "2147483647", "007"})
        EXPECT_TRUE(reads(good, &Parameters::integer)) << good;
    for (const char *bad : {"2147483648", "+5", " 5", "5 ", "", "0x10", "-", "1.5"})
        EXPECT_FALSE(reads(bad, &Parameters::integer)) << bad;
    for (const char *good : {"1", " +.5", "-1e3", "0.25", "0x1.8p1", "-0X10"})
        EXPECT_TRUE(reads(good, &Parameters::number)) << good;
    for (const char *bad : {"", " ", "1,5", "nan", "inf", "1e999", "1 ", "+-1", "--1", "0x", "0x-1"})
        EXPECT_FALSE(reads(bad, &Parameters::number)) << bad;
}

class Jobs : public testing::Test
{
protected:
    std::uint64_t submit(const char *operation, const Values &parameters = {})
    {
        kest_operation_job_parameters_clear(queue.get());
        for (const auto &[key, value] : parameters)
            kest_operation_job_parameter_set(queue.get(), key, value.c_str());
        return kest_operation_job_submit(queue.get(), operation);
    }
    std::string jsonWhenDone(std::uint64_t id)
    {
        while (kest_operation_job_status_load(queue.get(), id) && kest_operation_job_status_state(queue.get()) < 2)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return kest_operation_job_status_json(queue.get());
    }
    std::string error() const { return kest_operation_job_queue_last_error(queue.get()); }

    std::unique_ptr<kest_operation_job_queue, decltype(&kest_operation_job_queue_destroy)> queue{
        kest_operation_job_queue_create(), kest_operation_job_queue_destroy};
};

TEST_F(Jobs, WorkOneAfterAnotherOnTheirOwnState)
{
    const std::uint64_t first = submit("add_singer", {{"name", "Ann"}});
    const std::uint64_t second = kest_operation_job_submit(queue.get(), "add_singer");
    EXPECT_EQ(first, 1u);
    EXPECT_EQ(jsonWhenDone(second), R"({"status":"ok","singerId":2,"message":"Singer added"})");
    EXPECT_EQ(kest_operation_job_status_state(queue.get()), 2);
    EXPECT_STREQ(kest_operation_job_status_operation(queue.get()), "add_singer");

    const std::uint64_t unknown = submit("filler_play");
    jsonWhenDone(unknown);
    EXPECT_EQ(kest_operation_job_status_state(queue.get()), 2) << "an error answer is an answer";
    EXPECT_EQ(kest_operation_job_status_code(queue.get()), 404);
    EXPECT_STREQ(kest_operation_job_status_state_name(queue.get()), "error");

    EXPECT_EQ(kest_operation_job_forget(queue.get(), unknown), 1);
    EXPECT_EQ(kest_operation_job_forget(queue.get(), unknown), 0);
    EXPECT_STREQ(kest_operation_job_status_state_name(queue.get()), "missing");
    EXPECT_EQ(kest_operation_job_status_load(queue.get(), unknown), 0);
    EXPECT_EQ(error(), "Operation job not found");
}

TEST_F(Jobs, OnlyTheNewestAreRemembered)
{
    std::uint64_t last = 0;
    for (int i = 0; i < 66; ++i)
        jsonWhenDone(last = submit("play"));
    EXPECT_EQ(kest_operation_job_status_load(queue.get(), 2), 0);
    EXPECT_EQ(kest_operation_job_status_load(queue.get(), 3), 1);
    EXPECT_EQ(kest_operation_job_queue_retained_count(queue.get()), 64u);

    kest_operation_job_queue_close(queue.get());
    EXPECT_EQ(submit("play"), 0u);
    EXPECT_EQ(error(), "OperationJobQueue is closed");
    EXPECT_EQ(kest_operation_job_status_load(queue.get(), last), 1);
}

} // namespace
