#include "library/FilenameCache.h"

#include "library/KestCommonCacheController.h"
#include "library/MediaIndexing.h"
#include "recovery/EventRecovery.h"

#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

void FilenameCache::start()
{
    m_controller = new KestCommonCacheController(&m_notify);
    QObject::connect(m_controller, &KestCommonCacheController::unavailable, &m_notify,
                     [this](const QString &status) { tell(status); });
    QObject::connect(m_controller, &KestCommonCacheController::finished, &m_notify,
                     [this](const CommonCacheFinishResult &result, double elapsedMilliseconds) {
                         onFinished(result, elapsedMilliseconds);
                     });
    QObject::connect(m_controller, &KestCommonCacheController::workerBusyChanged, &m_notify, &OperatorSignals::changed);
}

void FilenameCache::shutdown()
{
    m_controller->waitForIdle();
}

void FilenameCache::setCommonSearchCacheWordLimit(int value)
{
    const int limit = std::clamp(value, commonSearchCacheMinimumWords(), commonSearchCacheMaximumWords());
    if (change(settings.commonSearchCacheWordLimit, limit, &OperatorSignals::changed))
        rebuildCommonSearchCache();
}

QString FilenameCache::commonSearchCacheStatus() const
{
    return commonCacheStatusText(m_features.core.get(), m_features.mediaIndex->songCount());
}

void FilenameCache::rebuildCommonSearchCache()
{
    if (m_controller && !m_features.shuttingDown)
        m_controller->request({m_features.core, m_features.mediaIndex->libraryRevision(),
                               settings.commonSearchCacheWordLimit, m_features.mediaIndex->songCount(),
                               m_features.recovery->isPreparingRestore(), m_features.mediaIndex->mediaIndexing()});
}

bool FilenameCache::isBuilding() const
{
    return m_controller && m_controller->workerBusy();
}

void FilenameCache::onFinished(const CommonCacheFinishResult &result, double elapsedMilliseconds)
{
    recordTiming(u"CommonCache.Build"_s, elapsedMilliseconds, result.songsText);
    if (result.rerun)
        QTimer::singleShot(0, &m_notify, [this] { rebuildCommonSearchCache(); });
    if (!result.current)
        return;
    refreshDiagnostics();
    tell(result.message);
}

} // namespace kest::qtquick
