#include "selftest/startup/LifecycleChecks.h"

#include "base/Clock.h"
#include "selftest/SelfTestSupport.h"
#include "shell/KestQtQuickApp.h"

#include <QTimer>

namespace kest::qtquick {

namespace {

class UpdateCanaryRun : public QObject
{
public:
    UpdateCanaryRun(KestQtQuickApp &app, const QString &reportPath)
        : QObject(&app)
        , m_app(app)
        , m_reportPath(reportPath)
    {
        connect(&m_updates, &KestUpdateController::changed, this, &UpdateCanaryRun::evaluateUpdateCanary);
        m_updates.setEnabled(true);
        m_updates.setChannel("private");
        QTimer::singleShot(0ms, &m_updates, &KestUpdateController::checkForUpdates);
        QTimer::singleShot(30s, this, [this] { finishUpdateCanary(false); });
    }

private:
    void evaluateUpdateCanary()
    {
        const auto says = [this](const char *words) { return m_updates.status().contains(words, Qt::CaseInsensitive); };
        const auto failures = {"failed", "denied", "invalid", "not installed", "required"};
        if (m_finished)
            return;
        // The status of a failed request quotes the server, which can say anything.
        if (says("test passed") && !m_updates.downloadedPath().isEmpty()) {
            finishUpdateCanary(true);
        } else if (m_updates.busy()) {
            return;
        } else if (m_updates.updateAvailable() && !std::exchange(m_downloadAsked, true)) {
            m_updates.downloadUpdate();
        } else if (std::ranges::any_of(failures, says)) {
            finishUpdateCanary(false);
        }
    }

    void finishUpdateCanary(bool passed)
    {
        if (std::exchange(m_finished, true))
            return;
        const bool written = writeJsonReportFile(m_reportPath, {{"ok", passed},
                                                                {"status", m_updates.status()},
                                                                {"version", m_updates.availableVersion()},
                                                                {"installedPath", m_updates.downloadedPath()},
                                                                {"generatedAt", utcStamp()}});
        m_app.finishStartupSelfTest(passed && written ? 0 : selfTestFailed);
    }

    KestQtQuickApp &m_app;
    KestUpdateController &m_updates = m_app.updates();
    const QString m_reportPath;
    bool m_downloadAsked = false; ///< Once only: a download that failed leaves the update available.
    bool m_finished = false;
};

} // namespace

void startUpdateCanarySmoke(KestQtQuickApp &app, const QString &reportPath)
{
    new UpdateCanaryRun(app, reportPath); // goes with the program
}

} // namespace kest::qtquick
