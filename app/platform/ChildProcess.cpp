#include "platform/ChildProcess.h"

#include <QProcess>

#ifdef Q_OS_LINUX
#include <csignal>
#include <sys/prctl.h>
#endif

namespace kest::qtquick {

void endWithThisProgram([[maybe_unused]] QProcess &process)
{
#ifdef Q_OS_LINUX
    process.setChildProcessModifier([] { ::prctl(PR_SET_PDEATHSIG, SIGTERM); });
    // With a modifier Qt would fork, which copies the page tables of the whole library while the window waits.
    process.setUnixProcessParameters(QProcess::UnixProcessFlag::UseVFork);
#endif
}

} // namespace kest::qtquick
