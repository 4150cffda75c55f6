#pragma once
// How long the program's event loop is held, on a machine that has other work too.
#include "benchmarks/program.h"

#include <QThread>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <utility>
#include <vector>

/// Milliseconds that this thread could have run while other programs had the processors.
inline double timeWithoutProcessor()
{
    double running = 0, waiting = 0;
    std::ifstream("/proc/thread-self/schedstat") >> running >> waiting;
    return waiting / 1e6;
}

/// How long the window was held: by its own work, and in all, which adds the waits for locks and other processes.
struct Hold
{
    double work = 0;
    double whole = 0;

    static Hold clocks()
    {
        const std::chrono::duration<double, std::milli> now = std::chrono::steady_clock::now().time_since_epoch();
        return {threadTime(), now.count() - timeWithoutProcessor()};
    }
};

/// Milliseconds by the clock, less the time in which others had the processor.
inline double ownClock()
{
    return Hold::clocks().whole;
}

/// From a change to the window's next frame.
template <typename Change>
double untilDrawn(QQuickWindow &window, Change change)
{
    const double before = ownClock();
    change();
    waitForFrame(window);
    return ownClock() - before;
}

/// Of so many steps, the time that the given share stays under.
template <typename Step>
double percentile(int percent, int steps, Step timeOfStep)
{
    std::vector<double> times;
    for (int step = 0; step < steps; ++step)
        times.push_back(timeOfStep(step));
    std::ranges::sort(times);
    return times[(times.size() - 1) * std::size_t(percent) / 100];
}

/// What one `changed` costs.
inline double notification(kest::qtquick::KestQtQuickOperatorState &state)
{
    return percentile(50, 100, [&](int) {
        const double before = ownClock();
        Q_EMIT state.changed();
        return ownClock() - before;
    });
}

inline void print(const QString &what, double time, double aim)
{
    std::printf("%-52s %7.1f ms (aim: under %g ms)\n", qPrintable(what), time, aim);
}

/// Adds up the time in which the window handles events. The pauses between them must not count: a busy virtual machine
/// now and then books a tenth of a second as work of a thread that only sleeps.
struct TimedApplication : BenchmarkApplication
{
    using BenchmarkApplication::BenchmarkApplication;

    bool notify(QObject *receiver, QEvent *event) override
    {
        if (!QThread::isMainThread() || !pulse || receiver == pulse || inEvent)
            return QGuiApplication::notify(receiver, event);
        inEvent = true;
        const Hold before = Hold::clocks();
        const bool handled = QGuiApplication::notify(receiver, event);
        const Hold after = Hold::clocks();
        turn.work += after.work - before.work;
        turn.whole += after.whole - before.whole;
        inEvent = false;
        return handled;
    }

    static inline const QTimer *pulse = nullptr; ///< Marks the turns while they are measured.
    static inline Hold turn;
    bool inEvent = false;
};

/// Begins something and runs the window until the condition holds; answers the longest turn of its event loop.
template <typename Begin, typename Condition>
Hold longestTurn(Begin begin, Condition reached)
{
    QEventLoop loop;
    QTimer pulse;
    Hold longest;
    QTimer::singleShot(std::chrono::minutes(4), &loop, [] { qFatal("what was waited for did not happen"); });
    QObject::connect(&pulse, &QTimer::timeout, &loop, [&] {
        const Hold turn = std::exchange(TimedApplication::turn, {});
        longest = {std::max(longest.work, turn.work), std::max(longest.whole, turn.whole)};
        if (reached())
            loop.quit();
    });
    QTimer::singleShot(0, &loop, [&] {
        begin();
        pulse.start(1);
    });
    TimedApplication::pulse = &pulse;
    TimedApplication::turn = {};
    loop.exec();
    TimedApplication::pulse = nullptr;
    return longest;
}
