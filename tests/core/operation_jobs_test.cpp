#include "core/src/operations/operation_jobs.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>

using namespace kest::core;

namespace {

TEST(OperationJobQueue, IsFullWhileEightJobsAreUnfinished)
{
    std::atomic<int> ran = 0;
    std::promise<void> gate;
    {
        OperationJobQueue queue;
        const auto wait = [&, open = gate.get_future().share()](const OperationRequest &, std::stop_token) {
            open.wait();
            ++ran;
            return OperationResult{};
        };
        for (std::uint64_t id = 1; id <= 8; ++id)
            EXPECT_EQ(queue.submit({"x"}, wait), id);
        EXPECT_THROW(queue.submit({"x"}, wait), std::runtime_error);
        EXPECT_FALSE(queue.forget(8));
        EXPECT_EQ(queue.statistics().unfinished, 8u);
        EXPECT_EQ(queue.statistics().executorWorkers, 1u);
        gate.set_value();
        while (queue.statistics().succeeded == 0)
            std::this_thread::yield();
        EXPECT_EQ(queue.submit({"x"}, wait), 9u) << "a refused job uses no id";
    }
    EXPECT_EQ(ran, 9) << "accepted jobs run though the queue goes";
}

TEST(OperationJobQueue, AThrowingJobFailsAlone)
{
    OperationJobQueue queue;
    const std::pair<OperationJobQueue::Handler, const char *> cases[] = {
        {[](auto &, auto) -> OperationResult { throw std::runtime_error("no disk"); }, "no disk"},
        {[](auto &, auto) -> OperationResult { throw 5; }, "Unknown operation job failure"},
    };
    for (const auto &[handler, error] : cases) {
        const std::uint64_t id = queue.submit({"x"}, handler);
        while (!queue.snapshot(id)->finished())
            std::this_thread::yield();
        EXPECT_EQ(queue.snapshot(id)->state, OperationJobState::failed);
        EXPECT_EQ(queue.snapshot(id)->error, error);
        EXPECT_EQ(queue.snapshot(id)->result.responseJson, R"({"status":"error","message":"Operation job failed"})");
    }
}

} // namespace
