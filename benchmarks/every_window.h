#pragma once
#include "benchmarks/program.h"
#include "selftest/SelfTestSupport.h"
#include "selftest/startup/Surfaces.h"
#include "shell/CommandLine.h"

/// Opens and closes each, as a night does in time.
inline void loadEveryWindow(RunningProgram &program)
{
    using namespace kest::qtquick;
    for (const char *surface : {"settings", "typography-preview", "library", "profiles", "remote", "diagnostics",
                                "sessions", "filler", "recording", "soundboard", "history", "statistics", "shortcuts",
                                "help", "help-search", "preflight", "about", "equalizer"}) {
        StartupOptions options;
        options.surface = surface;
        const QString title = showStartupSurface(program, options).title;
        if (!waitUntil([&] { return windowTitled(title) && windowTitled(title)->isVisible(); }, 30s))
            qFatal("%s did not open", surface);
        windowTitled(title)->close();
    }
}
