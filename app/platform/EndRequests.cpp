#include "platform/EndRequests.h"

#include <QGuiApplication>
#include <QSocketNotifier>

#ifdef Q_OS_UNIX
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <unistd.h>
#endif

namespace kest::qtquick {

#ifdef Q_OS_UNIX
namespace {

int requests[2] = {-1, -1};

/// Writing to a pipe is about all that a signal handler may do.
void noteRequest(int)
{
    const int interrupted = errno;
    std::ignore = ::write(requests[1], "!", 1);
    errno = interrupted;
}

/// When the display is gone, as after some logouts, the X library calls exit() on the thread that has noticed it. The
/// others still run, and nothing may be taken down below them. The last save is a moment old.
void leaveWithoutDisplay()
{
    if (QCoreApplication::instance())
        ::_exit(EXIT_FAILURE);
}

} // namespace

void deferEndRequests()
{
    if (::pipe2(requests, O_CLOEXEC | O_NONBLOCK) != 0)
        return;
    struct sigaction action = {};
    action.sa_handler = noteRequest;
    action.sa_flags = SA_RESTART;
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        struct sigaction inherited = {};
        ::sigaction(signal, nullptr, &inherited);
        // Whoever started the program may have decided that it outlives its terminal.
        if (signal != SIGHUP || inherited.sa_handler != SIG_IGN)
            ::sigaction(signal, &action, nullptr);
    }
}

void onEndRequest(QObject *context, std::function<void()> end)
{
    auto *notifier = new QSocketNotifier(requests[0], QSocketNotifier::Read, context);
    QObject::connect(notifier, &QSocketNotifier::activated, context, [notifier, end = std::move(end)] {
        notifier->setEnabled(false);
        end();
    });
    std::atexit(leaveWithoutDisplay); // here, since what was made later is taken down before it is called
}
#else
void deferEndRequests() {}

void onEndRequest(QObject *context, std::function<void()> end)
{
    QObject::connect(qGuiApp, &QGuiApplication::commitDataRequest, context, std::move(end));
}
#endif

} // namespace kest::qtquick
