#include "platform/CrashHandler.h"

#ifdef Q_OS_UNIX
#include <atomic>
#include <chrono>
#include <climits>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <fcntl.h>
#include <string_view>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>
#endif

namespace kest::qtquick {

#ifdef Q_OS_UNIX

namespace {

constexpr int fatalSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGTRAP};

struct sigaction formerActions[NSIG];
/// Whoever takes the pointer out owns the report.
std::atomic<PreparedCrashReport *> preparedReport;
std::atomic_flag crashed;
static_assert(decltype(preparedReport)::is_always_lock_free);

// Everything down to crashReportFilter runs inside a signal handler: no allocation, no lock, no formatted output.

std::string_view view(const QByteArray &bytes)
{
    return {bytes.constData(), std::size_t(bytes.size())};
}

/// A text on the stack, always terminated. What does not fit is cut off.
template <std::size_t Capacity>
class FixedText
{
public:
    FixedText &add(std::string_view text)
    {
        m_size += text.copy(m_bytes + m_size, Capacity - m_size);
        return *this;
    }
    FixedText &add(long number, int leastDigits)
    {
        if (number > 9 || leastDigits > 1)
            add(number / 10, leastDigits - 1);
        const char digit = char('0' + number % 10);
        return add({&digit, 1});
    }
    const char *text() const { return m_bytes; }

private:
    char m_bytes[Capacity + 1] = {};
    std::size_t m_size = 0;
};

/// The C library's calendar takes a lock; this one only computes.
FixedText<32> utcText(const timespec &now, const char *inDate, const char *beforeHour, const char *inTime,
                      const char *beforeMilliseconds)
{
    constexpr long day = 24 * 3600;
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(now.tv_sec / day))};
    const long seconds = now.tv_sec % day;
    FixedText<32> text;
    text.add(int(date.year()), 4).add(inDate).add(unsigned(date.month()), 2).add(inDate).add(unsigned(date.day()), 2);
    text.add(beforeHour).add(seconds / 3600, 2).add(inTime).add(seconds / 60 % 60, 2).add(inTime).add(seconds % 60, 2);
    return text.add(beforeMilliseconds).add(now.tv_nsec / 1000000, 3);
}

bool writeAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = ::write(file, bytes.data(), bytes.size());
        if (written <= 0)
            return false;
        bytes.remove_prefix(std::size_t(written));
    }
    return true;
}

/// The report gets its name only when it is whole.
void writeCrashReport(const PreparedCrashReport &report, int signalNumber)
{
    timespec now = {};
    ::clock_gettime(CLOCK_REALTIME, &now);
    FixedText<PATH_MAX> path;
    path.add(view(report.pathBeforeTime)).add(utcText(now, "", "-", "", "-").text()).add(view(report.pathAfterTime));
    FixedText<PATH_MAX> draft = path;
    draft.add(".part");
    const int file = ::open(draft.text(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0)
        return;
    const bool written =
        writeAll(file, view(report.beforeCode)) && writeAll(file, FixedText<8>().add(signalNumber, 1).text()) &&
        writeAll(file, view(report.beforeTime)) && writeAll(file, utcText(now, "-", "T", ":", ".").add("Z").text()) &&
        writeAll(file, view(report.afterTime));
    if (::close(file) != 0 || !written || ::rename(draft.text(), path.text()) != 0)
        ::unlink(draft.text());
}

void crashReportFilter(int signalNumber)
{
    // One fault often fells several threads. The first one reports and ends the process; the others wait for that.
    if (crashed.test_and_set()) {
        ::sleep(5);
    } else if (const PreparedCrashReport *report = preparedReport.exchange(nullptr)) {
        writeCrashReport(*report, signalNumber);
    }
    ::sigaction(signalNumber, &formerActions[signalNumber], nullptr);
    ::raise(signalNumber); // arrives when this handler returns, with the stack of the fault for the core file
}

void installCrashReportFilter()
{
    // A stack that has overflowed has no room for the handler.
    static char spareStack[128 * 1024];
    stack_t stack = {};
    stack.ss_sp = spareStack;
    stack.ss_size = sizeof spareStack;
    ::sigaltstack(&stack, nullptr);

    struct sigaction action = {};
    action.sa_handler = crashReportFilter;
    action.sa_flags = SA_ONSTACK;
    ::sigfillset(&action.sa_mask);
    for (const int signalNumber : fatalSignals)
        ::sigaction(signalNumber, &action, &formerActions[signalNumber]);
}

} // namespace

void writeOnCrash(PreparedCrashReport report)
{
    delete preparedReport.exchange(new PreparedCrashReport(std::move(report)));
    static bool installed = false;
    if (!std::exchange(installed, true))
        installCrashReportFilter();
}

#else

void writeOnCrash(PreparedCrashReport) {}

#endif

} // namespace kest::qtquick
