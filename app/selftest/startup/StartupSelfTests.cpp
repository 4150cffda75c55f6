#include "selftest/startup/StartupSelfTests.h"

#include "audience/AudienceDisplay.h"
#include "desk/OperatorWindows.h"
#include "profiles/DjProfiles.h"
#include "selftest/DemoEvent.h"
#include "selftest/Scenarios.h"
#include "selftest/playback/PlaybackSmoke.h"
#include "selftest/startup/LifecycleChecks.h"
#include "shell/KestQtQuickApp.h"

#include <QQuickWindow>
#include <QTimer>

namespace kest::qtquick {

StartupSelfTests::StartupSelfTests(KestQtQuickApp &app, const StartupOptions &options, const QStringList &arguments)
    : m_app(app)
    , m_arguments(arguments)
    , m_request{options, {}, {}, arguments.contains("--remote-queue")}
{
    if (!selfTestOutput(options).isEmpty())
        app.beginSelfTest();
    clearPlaybackSmokeOutputs(options.mediaReport);
    clearOutput(options.updateCanaryReport);
    if (!options.workflowReport.isEmpty()) {
        clearOutput(options.workflowReport);
        clearOutput(options.workflowReport + ".png");
    }
    if (!checksWindows())
        return;
    for (const QString &output :
         {options.uiReport, options.uiReport + ".json", options.uiReport + ".operator.png", options.audienceReport})
        clearOutput(output);
}

void StartupSelfTests::checkOperatorState()
{
    KestQtQuickOperatorState &show = m_app.operatorState();
    const QString &expected = m_options.settingsExpect;
    m_request.results.settings = {expected.isEmpty() || show.profiles->profileName() == expected};
    if (checksWindows())
        runUiSmokeChecks(show, m_options, m_request.results);
}

void StartupSelfTests::prepareWindow()
{
    if (!checksWindows())
        return;
    KestQtQuickOperatorState &show = m_app.operatorState();
    if (!m_options.themePreset.isEmpty())
        runThemeSmoke(show, m_options, m_request.results);
    // Last: the theme's checks load profiles, which bring their own mode and name.
    if (!m_options.windowMode.isEmpty())
        show.windows->setOperatorWindowOpenMode(m_options.windowMode);
    if (!m_options.settingsSet.isEmpty())
        show.profiles->setProfileName(m_options.settingsSet);
    if (m_options.surface == "window-menu")
        QCoreApplication::setAttribute(Qt::AA_DontUseNativeMenuBar);
}

void StartupSelfTests::showSurfaces()
{
    KestQtQuickOperatorState &show = m_app.operatorState();
    if (!m_options.updateCanaryReport.isEmpty())
        startUpdateCanarySmoke(m_app, m_options.updateCanaryReport);
    if (checksWindows()) {
        if (m_options.surface != "profile-login")
            show.profiles->completeStartupProfileSelection();
        applyRequestedTheme(show, m_options);
    }
    m_request.surface = showStartupSurface(m_app, m_options);
    if (!m_options.audienceReport.isEmpty())
        show.audience->showAudience();
}

void StartupSelfTests::start()
{
    if (checksWindows()) {
        auto *window = qobject_cast<QQuickWindow *>(m_app.operatorWindow());
        if (!window) {
            qCritical("Qt Quick UI smoke could not find the operator window");
            m_app.finishStartupSelfTest(selfTestFailed);
            return;
        }
        if (!window->isVisible())
            window->show();
        QTimer::singleShot(m_options.uiReportDelay, &m_app, [this] { report(); });
    }
    if (!m_options.mediaReport.isEmpty())
        startPlaybackSmoke(m_app, m_options.mediaReport, m_options.mediaCdgFile);
    if (!m_options.workflowReport.isEmpty())
        startWorkflowSmoke(m_app, m_options.workflowReport, m_options.workflowScenario);
}

void StartupSelfTests::report()
{
    if (!runUiSurfaceReport(m_app, m_request))
        m_app.finishStartupSelfTest(selfTestFailed);
    else if (m_arguments.contains("--quit-smoke"))
        startQuitCheck(m_app, m_options, m_arguments);
    else
        m_app.finishStartupSelfTest(0);
}

} // namespace kest::qtquick
