#pragma once
#include <QDeadlineTimer>
#include <QObject>
#include <QThreadPool>
#include <QVariant>

#include <array>
#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <vector>

namespace kest::qtquick {

/// Runs the program's background jobs in three lanes, so that slow work never delays what a playback start waits on.
/// Work runs on a pool thread and answers a map; the completion gets it on the GUI thread, never within submit.
class KestMediaWorkQueue : public QObject
{
    Q_OBJECT

public:
    enum Lane { Playback, General, Bulk };
    using Work = std::function<QVariantMap()>;
    using Completion = std::function<void(const QVariantMap &)>;
    using CancelFlag = std::shared_ptr<std::atomic_bool>;

    KestMediaWorkQueue();
    ~KestMediaWorkQueue() override;

    /// A job cancelled before it runs answers {"cancelled": true}; a full lane refuses it with an "error".
    void submit(Work work, Completion completion, Lane lane = General, CancelFlag cancel = {});

    /// Drops what waits, asks running jobs to stop and delivers no more completions.
    void shutdown();
    /// False when a job still ran at the deadline.
    bool waitForDone(QDeadlineTimer deadline = QDeadlineTimer::Forever);

private:
    struct Job
    {
        Work work;
        Completion completion;
        CancelFlag cancel;
    };
    struct LaneState
    {
        int threadLimit;
        std::size_t capacity;
        int running = 0;
        std::deque<Job> waiting;
        QThreadPool pool;
    };

    void pump(Lane lane);
    void start(Job job, Lane lane);
    void answerLater(Completion completion, const QVariantMap &result);

    /// Some of General's threads may be waiting for a drive that hangs.
    std::array<LaneState, 3> m_lanes{LaneState{1, 4}, LaneState{6, 32}, LaneState{1, 20}};
    std::vector<CancelFlag> m_runningFlags;
    bool m_closed = false;
};

} // namespace kest::qtquick
