#include "base/Feature.h"

#include "base/Feedback.h"
#include "platform/FileReveal.h"

#include <QThread>

namespace kest::qtquick {

Feature::Feature(Features &features, OperatorSignals &notify) : m_features(features), m_notify(notify)
{
    features.made.push_back(this);
}

void Feature::tell(const QString &status)
{
    say(status);
    Q_EMIT m_notify.changed();
}

void Feature::say(const QString &status)
{
    Q_ASSERT(onGuiThread());
    m_features.feedback->say(status);
}

void Feature::recordTiming(const QString &name, double milliseconds, const QString &detail)
{
    m_features.recordTiming(name, milliseconds, detail);
}

void Feature::refreshDiagnostics()
{
    m_features.refreshDiagnostics();
}

void Feature::showFiles(const QStringList &paths, const QString &opened)
{
    showInFileManager(paths, &m_notify, [this, opened, first = paths.value(0)](bool shown) {
        tell(shown ? opened : u"No file manager could open %1"_s.arg(first));
    });
}

void Feature::openFolder(const QString &folder, const QString &opened)
{
    showFolderInFileManager(folder, &m_notify, [this, opened, folder](bool shown) {
        tell(shown ? opened : u"No file manager could open %1"_s.arg(folder));
    });
}

void Feature::saveSoon()
{
    m_features.saveSettingsSoon();
}

void Feature::refreshPublishedState()
{
    m_features.refreshPublishedState();
}

void Feature::refreshRotation()
{
    m_features.refreshRotation();
}

void Feature::publishDerivedState()
{
    m_features.publishDerivedState();
}

void Feature::submitJob(LatestJob *latest, std::function<void(const std::atomic_bool &)> work,
                        std::function<void()> apply, JobFailed failed, Lane lane)
{
    Q_ASSERT(onGuiThread());
    if (m_features.shuttingDown)
        return;
    const auto cancel = std::make_shared<std::atomic_bool>(false);
    if (latest) {
        latest->cancel();
        latest->m_cancel = cancel;
    }
    // The queue's own answers are never empty, so the empty map says that the work ran to its end.
    auto run = [work = std::move(work), cancel] {
        work(*cancel);
        return QVariantMap();
    };
    auto whenDone = [&features = m_features, latest, cancel, apply = std::move(apply),
                     failed = std::move(failed)](const QVariantMap &refusal) {
        --features.mediaWorkInFlight;
        if (features.shuttingDown || (latest && *cancel))
            return;
        if (latest)
            latest->m_cancel.reset();
        if (refusal.isEmpty())
            apply();
        else
            failed(refusal.value(u"error"_s, u"Media work was cancelled"_s).toString());
    };
    ++m_features.mediaWorkInFlight;
    m_features.workQueue->submit(std::move(run), std::move(whenDone), lane, cancel);
}

bool Feature::onGuiThread() const
{
    return QThread::currentThread() == m_notify.thread();
}

} // namespace kest::qtquick
