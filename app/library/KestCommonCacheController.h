#pragma once
#include "base/Clock.h"
#include "base/SharedCore.h"

#include <QObject>
#include <QString>
#include <QThreadPool>

namespace kest::qtquick {

/// What a filename cache is to be built for.
struct CommonCacheRequest
{
    std::weak_ptr<kest_core> core; ///< Only the job keeps it alive.
    quint64 revision = 0;          ///< Of the library.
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

/// Builds the word cache of a large library on a thread of its own, without holding up the event.
class KestCommonCacheController : public QObject
{
    Q_OBJECT

public:
    explicit KestCommonCacheController(QObject *parent = nullptr);

    /// Asks for a cache. While one is built, the next waits for it.
    void request(const CommonCacheRequest &request);
    bool workerBusy() const { return m_workerBusy; }
    void waitForIdle();

Q_SIGNALS:
    void unavailable(const QString &status);
    void finished(const CommonCacheFinishResult &result, double elapsedMilliseconds);
    void workerBusyChanged();

private:
    enum class Build { Unavailable, Failed, Installed };
    static Build build(const SharedCore &event, const CommonCacheRequest &request);

    void start();
    void finishBuild(const CommonCacheRequest &wanted, Build outcome);
    bool isCurrent(const CommonCacheRequest &request) const;

    CommonCacheRequest m_latest;
    bool m_workerBusy = false;
    bool m_rerunPending = false;
    Stopwatch m_clock;
    QThreadPool m_pool;
};

/// "Ready: 812/25000 words, 4711 refs, 3 hits, 1 misses"
QString commonCacheStatusText(kest_core *core, int songCount);

} // namespace kest::qtquick
