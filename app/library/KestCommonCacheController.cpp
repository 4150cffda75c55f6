#include "library/KestCommonCacheController.h"

#include <QFuture>
#include <QTimer>
#include <QtConcurrentRun>

#include <algorithm>

namespace kest::qtquick {

namespace {

/// Large enough to finish soon, small enough to go unnoticed between two frames.
int songsPerTurn(int songCount)
{
    return std::clamp(songCount / 64, 2000, 16000);
}

} // namespace

KestCommonCacheController::KestCommonCacheController(QObject *parent) : QObject(parent)
{
    m_pool.setMaxThreadCount(1);
}

void KestCommonCacheController::request(const CommonCacheRequest &request)
{
    m_latest = request;
    if (request.restoring)
        return;
    if (m_build)
        m_rerunPending = true;
    else if (request.core && !request.indexing)
        start();
}

void KestCommonCacheController::waitForIdle()
{
    m_pool.waitForDone();
}

void KestCommonCacheController::start()
{
    const auto build = std::make_shared<Build>();
    build->clock.start();
    build->request = m_latest;
    build->snapshot.reset(kest_common_cache_snapshot_create(m_latest.core.get()), kest_common_cache_snapshot_destroy);
    if (!build->snapshot) {
        Q_EMIT unavailable(QStringLiteral("Common search cache snapshot unavailable"));
        return;
    }
    m_build = build;
    m_rerunPending = false;
    onWorker(
        [build] {
            kest_common_cache_snapshot_release_previous(build->snapshot.get());
            return kest_common_cache_snapshot_reserve(build->snapshot.get()) == 1;
        },
        [this](bool reserved) { reserved ? continueSnapshot() : finishBuild(false); });
}

void KestCommonCacheController::onWorker(std::function<bool()> work, std::function<void(bool)> next)
{
    m_workerBusy = true;
    Q_EMIT workerBusyChanged();
    QtConcurrent::run(&m_pool, std::move(work)).then(this, [this, next = std::move(next)](bool result) {
        m_workerBusy = false;
        Q_EMIT workerBusyChanged();
        next(result);
    });
}

void KestCommonCacheController::continueSnapshot()
{
    const auto build = m_build;
    const CommonCacheRequest &wanted = build->request;
    const int copied = isCurrent(wanted) ? kest_common_cache_snapshot_copy_songs(
                                               wanted.core.get(), build->snapshot.get(), songsPerTurn(wanted.songCount))
                                         : -1;
    if (copied > 0)
        QTimer::singleShot(0, this, &KestCommonCacheController::continueSnapshot);
    else if (copied < 0)
        finishBuild(false);
    else
        onWorker(
            [build] {
                return build->request.songCount == 0 ||
                       kest_common_cache_snapshot_build(build->snapshot.get(), build->request.wordLimit) == 1;
            },
            [this](bool built) { finishBuild(built); });
}

void KestCommonCacheController::finishBuild(bool built)
{
    auto build = std::exchange(m_build, nullptr);
    const CommonCacheRequest &wanted = build->request;
    const bool installed =
        built && (wanted.songCount == 0 || kest_common_cache_install(wanted.core.get(), build->snapshot.get()) == 1);
    CommonCacheFinishResult result;
    result.current = isCurrent(wanted);
    result.installed = result.current && installed;
    result.rerun =
        std::exchange(m_rerunPending, false) || (m_latest.wordLimit != wanted.wordLimit && m_latest.isSettled());
    if (result.current)
        result.message = wanted.songCount == 0 ? QStringLiteral("No songs to cache")
                         : installed           ? QStringLiteral("Common filename cache ready")
                                               : QStringLiteral("Common filename cache build failed");
    result.songsText = QStringLiteral("%1 songs").arg(wanted.songCount);
    Q_EMIT finished(result, double(build->clock.nsecsElapsed()) / 1e6);
    // Giving back the copy of a large library takes a while too.
    onWorker([build = std::move(build)]() mutable { return build.reset(), true; }, [](bool) {});
}

bool KestCommonCacheController::isCurrent(const CommonCacheRequest &request) const
{
    return m_latest.isSettled() && m_latest.core == request.core && m_latest.revision == request.revision &&
           m_latest.wordLimit == request.wordLimit;
}

QString commonCacheStatusText(kest_core *core, int songCount)
{
    if (!core || songCount == 0)
        return QStringLiteral("No songs to cache");
    if (kest_common_cache_ready(core) != 1)
        return QStringLiteral("Not built");
    return QStringLiteral("Ready: %1/%2 words, %3 refs, %4 hits, %5 misses")
        .arg(kest_common_cache_word_count(core))
        .arg(kest_common_cache_word_limit(core))
        .arg(kest_common_cache_reference_count(core))
        .arg(kest_common_cache_hits(core))
        .arg(kest_common_cache_misses(core));
}

} // namespace kest::qtquick
