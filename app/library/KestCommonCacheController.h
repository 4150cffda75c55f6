#pragma once
#include "operator/SharedCore.h"

#include <QElapsedTimer>
#include <QObject>
#include <QString>
#include <QThreadPool>

#include <functional>

namespace kest::qtquick {

/// What a filename cache is to be built for.
struct CommonCacheRequest
{
    SharedCore core;
    quint64 revision = 0; ///< Of the library.
    int wordLimit = 0;
    int songCount = 0;
    bool restoring = false;
    bool indexing = false;

    /// No change of the library is on its way.
    bool isSettled() const { return !restoring && !indexing; }
};

struct CommonCacheFinishResult
{
    bool current = false; ///< Nobody asked for another one meanwhile.
    bool installed = false;
    bool rerun = false; ///< Another request has to follow at once.
    QString message;
    QString songsText;
};

/// Builds the word cache of a large library without holding up the event: the songs are copied in small portions
/// between the turns of the event loop, the long work runs on a thread of its own.
class KestCommonCacheController : public QObject
{
    Q_OBJECT

public:
    explicit KestCommonCacheController(QObject *parent = nullptr);

    void request(const CommonCacheRequest &request);
    bool workerBusy() const { return m_workerBusy; }
    void waitForIdle();

Q_SIGNALS:
    void unavailable(const QString &status);
    void finished(const CommonCacheFinishResult &result, double elapsedMilliseconds);
    void workerBusyChanged();

private:
    struct Build
    {
        CommonCacheRequest request;
        std::shared_ptr<kest_common_cache_snapshot> snapshot;
        QElapsedTimer clock;
    };

    void start();
    void onWorker(std::function<bool()> work, std::function<void(bool)> next);
    void continueSnapshot();
    void finishBuild(bool built);
    bool isCurrent(const CommonCacheRequest &request) const;

    CommonCacheRequest m_latest;
    std::shared_ptr<Build> m_build; ///< The one that is under way.
    bool m_rerunPending = false;
    bool m_workerBusy = false;
    QThreadPool m_pool;
};

/// "Ready: 812/25000 words, 4711 refs, 3 hits, 1 misses"
QString commonCacheStatusText(kest_core *core, int songCount);

} // namespace kest::qtquick
