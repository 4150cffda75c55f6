#pragma once
#include <QStringList>

namespace kest::qtquick {

class KestQtQuickApp;
struct StartupOptions;

/// Each follows one of the program's paths to its end, and ends the program.

/// Looks for the test package on the private channel and installs it.
void startUpdateCanarySmoke(KestQtQuickApp &app, const QString &reportPath);
/// Quits as the --quit-… arguments say.
void startQuitCheck(KestQtQuickApp &app, const StartupOptions &options, const QStringList &arguments);
/// Records a take, with no window; the answer is the exit code.
int runRecordingSmoke(const StartupOptions &options);

} // namespace kest::qtquick
