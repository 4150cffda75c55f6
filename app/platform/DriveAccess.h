#pragma once
#include <QDeadlineTimer>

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

/// A song waits so long for its drive to answer. A disk that only has to wake up is faster.
constexpr std::chrono::seconds drivePatience(15);
/// The window waits only so long.
constexpr std::chrono::milliseconds briefPatience(100);

/// Tells the work on a drive when to stop. Whoever asks has just heard from the drive.
class StopSign
{
public:
    explicit StopSign(bool stop) : m_stop(stop) {}

    operator bool() const
    {
        m_wasAsked = true;
        return m_stop;
    }
    bool set(bool stop) { return m_stop = stop; }
    /// Since this was last called.
    bool wasAsked() { return m_wasAsked.exchange(false); }

private:
    std::atomic_bool m_stop;
    mutable std::atomic_bool m_wasAsked = false;
};

/// The same for a background job, which may be cancelled or lose its patience with the drive. The work gets a sign of
/// its own that says so.
template <typename Work>
auto askDrive(const std::atomic_bool &cancel, Work work,
              std::chrono::milliseconds patience = std::chrono::milliseconds::max())
{
    const auto stop = std::make_shared<StopSign>(cancel);
    QDeadlineTimer answerBy(patience);
    return askDrive([work = std::move(work), stop] { return work(*stop); },
                    [&] {
                        if (stop->wasAsked())
                            answerBy.setRemainingTime(patience);
                        return stop->set(cancel || answerBy.hasExpired());
                    });
}

/// For the window: `otherwise` is what it gets from a drive that does not answer at once.
template <typename Answer, typename Work>
Answer askDriveBriefly(Answer otherwise, Work work, std::chrono::milliseconds patience = briefPatience)
{
    const QDeadlineTimer answerBy(patience);
    return askDrive(std::move(work), [&] { return answerBy.hasExpired(); }).value_or(std::move(otherwise));
}

/// `work` as a whole background job. Nobody hears its empty answer, for it was cancelled.
template <typename Work>
auto askingDrive(Work work)
{
    return [work = std::move(work)](const std::atomic_bool &cancel) {
        using Answer = decltype(work(StopSign(false)));
        return askDrive(cancel, work).value_or(Answer());
    };
}

} // namespace kest::qtquick
