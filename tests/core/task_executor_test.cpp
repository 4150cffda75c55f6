#include "core/src/operations/task_executor.h"

#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <optional>
#include <stdexcept>

using namespace kest::core;

namespace {

std::string refusal(TaskExecutor &executor, TaskExecutor::Body body)
{
    try {
        executor.submit(std::move(body));
        return {};
    } catch (const std::exception &error) {
        return error.what();
    }
}

const TaskExecutor::Body nothing = [](std::stop_token) {};

} // namespace

TEST(TaskExecutor, RunsEveryAcceptedTaskInOrderAndRefusesTheRest)
{
    std::vector<int> order;
    std::vector<std::future<void>> done;
    std::promise<void> started;
    std::promise<void> release;
    std::optional<TaskExecutor> executor(std::in_place, 1, 3);
    done.push_back(executor->submit([&](std::stop_token) {
        started.set_value();
        release.get_future().wait();
    }));
    started.get_future().wait();
    for (int i = 0; i < 3; ++i)
        done.push_back(executor->submit([&order, i](std::stop_token) {
            order.push_back(i);
            if (i == 1)
                throw std::runtime_error("broken string");
        }));
    EXPECT_EQ(executor->statistics().queued, 3u) << "the running task does not wait";
    EXPECT_EQ(refusal(*executor, nothing), "TaskExecutor queue is full");
    executor->close();
    EXPECT_EQ(refusal(*executor, nothing), "TaskExecutor is closed");
    EXPECT_EQ(refusal(*executor, {}), "TaskExecutor task is empty");
    release.set_value();
    executor.reset();

    EXPECT_EQ(order, (std::vector{0, 1, 2}));
    EXPECT_THROW(done[2].get(), std::runtime_error);
    EXPECT_NO_THROW(done[3].get());
}

TEST(TaskExecutor, WorkersShareTheWork)
{
    TaskExecutor executor(4);
    std::atomic<int> met = 0;
    std::vector<std::future<void>> done;
    for (int i = 0; i < 4; ++i)
        done.push_back(executor.submit([&](std::stop_token) {
            ++met;
            met.notify_all();
            for (int seen = met; seen < 4; seen = met)
                met.wait(seen);
        }));
    for (std::future<void> &task : done)
        task.get();
    EXPECT_EQ(executor.statistics().workers, 4u);
}

TEST(TaskExecutor, ARunningTaskHearsThatTheExecutorEnds)
{
    std::future<void> done;
    {
        TaskExecutor executor(1);
        done = executor.submit([](std::stop_token stop) {
            while (!stop.stop_requested())
                std::this_thread::yield();
        });
    }
    EXPECT_EQ(done.wait_for(std::chrono::seconds(0)), std::future_status::ready);
}
