#pragma once
#include <atomic>
#include <chrono>
#include <future>
#include <memory>
#include <optional>
#include <thread>
#include <utility>

namespace kest::qtquick {

/// Runs `work` on a thread of its own, because a drive that has stopped answering holds whoever reads it until it is
/// back. Nothing when `givesUp` turns true before there is an answer; the work then ends by itself some day, so it must
/// own all it touches.
template <typename Work, typename GivesUp>
auto askDrive(Work work, GivesUp givesUp) -> std::optional<decltype(work())>
{
    std::packaged_task<decltype(work())()> task(std::move(work));
    auto answer = task.get_future();
    std::thread(std::move(task)).detach();
    while (answer.wait_for(std::chrono::milliseconds(10)) != std::future_status::ready) {
        if (givesUp())
            return std::nullopt;
    }
    return answer.get();
}

/// The same for a background job that may be cancelled. The work gets a flag of its own that says so.
template <typename Work>
auto askDrive(const std::atomic_bool &cancel, Work work)
{
    const auto stop = std::make_shared<std::atomic_bool>(cancel.load());
    return askDrive([work = std::move(work), stop] { return work(*stop); }, [&] { return *stop = cancel.load(); });
}

} // namespace kest::qtquick
