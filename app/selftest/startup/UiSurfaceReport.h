#pragma once
#include "selftest/startup/Surfaces.h"
#include "selftest/startup/UiSmokeChecks.h"
#include "shell/CommandLine.h"

namespace kest::qtquick {

struct UiSurfaceReportRequest
{
    StartupOptions options;
    UiSmokeResults results;
    ShownSurface surface;
    bool remoteQueueRequested = false;
};

/// Takes the pictures, judges the windows and writes the report; true when it passed and was written.
bool runUiSurfaceReport(KestQtQuickApp &app, const UiSurfaceReportRequest &request);

} // namespace kest::qtquick
