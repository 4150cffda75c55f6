#include "base/KestMediaWorkQueue.h"

#include "base/Literals.h"

#include <QFutureWatcher>
#include <QTimer>
#include <QtConcurrentRun>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QVariantMap cancelledResult{{u"cancelled"_s, true}};

QVariantMap runGuarded(const KestMediaWorkQueue::Work &work, const KestMediaWorkQueue::CancelFlag &cancel)
{
    if (*cancel)
        return cancelledResult;
    try {
        return work();
    } catch (const std::exception &error) {
        return {{u"error"_s, QString::fromUtf8(error.what())}};
    } catch (...) {
        return {{u"error"_s, u"Media check failed"_s}};
    }
}

} // namespace

KestMediaWorkQueue::KestMediaWorkQueue()
{
    for (LaneState &lane : m_lanes)
        lane.pool.setMaxThreadCount(lane.threadLimit);
}

KestMediaWorkQueue::~KestMediaWorkQueue()
{
    shutdown();
    waitForDone();
}

void KestMediaWorkQueue::submit(Work work, Completion completion, Lane lane, CancelFlag cancel)
{
    if (!cancel)
        cancel = std::make_shared<std::atomic_bool>(false);
    std::deque<Job> &waiting = m_lanes[lane].waiting;
    for (auto job = waiting.begin(); job != waiting.end();) {
        if (!*job->cancel) {
            ++job;
            continue;
        }
        answerLater(std::move(job->completion), cancelledResult);
        job = waiting.erase(job);
    }
    if (m_closed || waiting.size() >= m_lanes[lane].capacity) {
        answerLater(std::move(completion), {{u"error"_s, u"Media work queue is full"_s}, {u"cancelled"_s, m_closed}});
        return;
    }
    waiting.push_back({std::move(work), std::move(completion), std::move(cancel)});
    pump(lane);
}

void KestMediaWorkQueue::pump(Lane lane)
{
    LaneState &state = m_lanes[lane];
    while (!m_closed && state.running < state.threadLimit && !state.waiting.empty()) {
        Job job = std::move(state.waiting.front());
        state.waiting.pop_front();
        if (*job.cancel)
            answerLater(std::move(job.completion), cancelledResult);
        else
            start(std::move(job), lane);
    }
}

void KestMediaWorkQueue::start(Job job, Lane lane)
{
    ++m_lanes[lane].running;
    m_runningFlags.push_back(job.cancel);
    auto *watcher = new QFutureWatcher<QVariantMap>(this);
    connect(watcher, &QFutureWatcherBase::finished, this,
            [this, watcher, lane, completion = std::move(job.completion), cancel = job.cancel] {
                --m_lanes[lane].running;
                std::erase(m_runningFlags, cancel);
                const QVariantMap result = watcher->future().takeResult();
                watcher->deleteLater();
                if (!m_closed)
                    completion(result);
                pump(lane);
            });
    watcher->setFuture(QtConcurrent::run(&m_lanes[lane].pool, runGuarded, std::move(job.work), job.cancel));
}

void KestMediaWorkQueue::answerLater(Completion completion, const QVariantMap &result)
{
    QTimer::singleShot(0, this, [completion = std::move(completion), result] { completion(result); });
}

void KestMediaWorkQueue::shutdown()
{
    if (m_closed)
        return;
    m_closed = true;
    for (LaneState &lane : m_lanes) {
        for (const Job &job : lane.waiting)
            *job.cancel = true;
        lane.waiting.clear();
    }
    for (const CancelFlag &flag : m_runningFlags)
        *flag = true;
}

bool KestMediaWorkQueue::waitForDone(QDeadlineTimer deadline)
{
    return std::ranges::all_of(m_lanes, [&](LaneState &lane) { return lane.pool.waitForDone(deadline); });
}

} // namespace kest::qtquick
