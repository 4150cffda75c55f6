#include "library/KestCommonCacheController.h"

#include "base/Literals.h"

#include <QFuture>
#include <QtConcurrentRun>

#include <algorithm>
#include <chrono>
#include <thread>

namespace kest::qtquick {

KestCommonCacheController::KestCommonCacheController(QObject *parent) : QObject(parent)
{
    m_pool.setMaxThreadCount(1);
}

void KestCommonCacheController::request(const CommonCacheRequest &request)
{
    m_latest = request;
    if (request.restoring)
        return;
    if (m_workerBusy)
        m_rerunPending = true;
    else if (!request.core.expired() && !request.indexing)
        start();
}

void KestCommonCacheController::waitForIdle()
{
    m_pool.waitForDone();
}

void KestCommonCacheController::start()
{
    m_clock.restart();
    m_rerunPending = false;
    m_workerBusy = true;
    Q_EMIT workerBusyChanged();
    QtConcurrent::run(&m_pool, build, m_latest.core.lock(), m_latest)
        .then(this, [this, wanted = m_latest](Build outcome) { finishBuild(wanted, outcome); });
}

/// Runs on the worker. The event is locked for a few songs at a time, with pauses in which the window gets its turn.
KestCommonCacheController::Build KestCommonCacheController::build(const SharedCore &event,
                                                                  const CommonCacheRequest &request)
{
    const int songsAtOnce = std::clamp(request.songCount / 64, 2000, 16000);
    constexpr std::chrono::microseconds pause(200);
    kest_core *core = event.get();
    const std::unique_ptr<kest_common_cache_snapshot, decltype(&kest_common_cache_snapshot_destroy)> snapshot(
        kest_common_cache_snapshot_create(core), kest_common_cache_snapshot_destroy);
    if (!snapshot)
        return Build::Unavailable;
    if (request.songCount == 0)
        return Build::Installed;
    kest_common_cache_snapshot_release_previous(snapshot.get());
    if (kest_common_cache_snapshot_reserve(snapshot.get()) != 1)
        return Build::Failed;
    int copied = 0;
    while ((copied = kest_common_cache_snapshot_copy_songs(core, snapshot.get(), songsAtOnce)) > 0)
        std::this_thread::sleep_for(pause);
    const bool installed = copied == 0 && kest_common_cache_snapshot_build(snapshot.get(), request.wordLimit) == 1 &&
                           kest_common_cache_install(core, snapshot.get()) == 1;
    return installed ? Build::Installed : Build::Failed;
}

void KestCommonCacheController::finishBuild(const CommonCacheRequest &wanted, Build outcome)
{
    m_workerBusy = false;
    Q_EMIT workerBusyChanged();
    if (outcome == Build::Unavailable) {
        Q_EMIT unavailable(u"Common search cache snapshot unavailable"_s);
        return;
    }
    CommonCacheFinishResult result;
    result.current = isCurrent(wanted);
    result.installed = result.current && outcome == Build::Installed;
    result.rerun =
        std::exchange(m_rerunPending, false) || (m_latest.wordLimit != wanted.wordLimit && m_latest.isSettled());
    if (result.current)
        result.message = wanted.songCount == 0 ? u"No songs to cache"_s
                         : result.installed    ? u"Common filename cache ready"_s
                                               : u"Common filename cache build failed"_s;
    result.songsText = u"%1 songs"_s.arg(wanted.songCount);
    Q_EMIT finished(result, m_clock.elapsedMilliseconds());
}

bool KestCommonCacheController::isCurrent(const CommonCacheRequest &request) const
{
    return m_latest.isSettled() && m_latest.core.lock() == request.core.lock() &&
           m_latest.revision == request.revision && m_latest.wordLimit == request.wordLimit;
}

QString commonCacheStatusText(kest_core *core, int songCount)
{
    if (!core || songCount == 0)
        return u"No songs to cache"_s;
    if (kest_common_cache_ready(core) != 1)
        return u"Not built"_s;
    return u"Ready: %1/%2 words, %3 refs, %4 hits, %5 misses"_s.arg(kest_common_cache_word_count(core))
        .arg(kest_common_cache_word_limit(core))
        .arg(kest_common_cache_reference_count(core))
        .arg(kest_common_cache_hits(core))
        .arg(kest_common_cache_misses(core));
}

} // namespace kest::qtquick
