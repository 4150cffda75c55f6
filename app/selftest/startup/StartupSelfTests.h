#pragma once
#include "selftest/startup/UiSurfaceReport.h"

namespace kest::qtquick {

/// What the command line asks for at the stations of the start. Without such options none does anything.
class StartupSelfTests
{
public:
    StartupSelfTests(KestQtQuickApp &app, const StartupOptions &options, const QStringList &arguments);

    void checkOperatorState();
    void prepareWindow();
    void showSurfaces();
    /// Once the splash has gone.
    void start();

private:
    void report();
    bool checksWindows() const { return !m_options.uiReport.isEmpty(); }

    KestQtQuickApp &m_app;
    const QStringList m_arguments;
    UiSurfaceReportRequest m_request;
    const StartupOptions &m_options = m_request.options;
};

} // namespace kest::qtquick
