#pragma once
#include <QElapsedTimer>
#include <QString>

namespace kest::qtquick {

/// The present moment as documents carry it: UTC, ISO 8601, with milliseconds.
QString utcStamp();

/// Milliseconds since 1970 by a clock that nobody sets: the time of the first call, and what has passed since.
qint64 steadyMilliseconds();

/// Runs from the moment it is made.
class Stopwatch
{
public:
    Stopwatch() { restart(); }

    void restart() { m_timer.start(); }
    double elapsedMilliseconds() const { return double(m_timer.nsecsElapsed()) / 1e6; }

private:
    QElapsedTimer m_timer;
};

} // namespace kest::qtquick
