#pragma once
#include <QByteArray>

namespace kest::qtquick {

/// A crash report that lacks only what the crash itself will tell. A program that has crashed can trust neither its
/// heap nor its locks, so everything else is put together beforehand.
struct PreparedCrashReport
{
    // The file's path is: pathBeforeTime, the UTC time as "yyyyMMdd-HHmmss-zzz", pathAfterTime.
    QByteArray pathBeforeTime;
    QByteArray pathAfterTime;
    // Its text is: beforeCode, the number of the signal, beforeTime, the UTC time in ISO 8601, afterTime.
    QByteArray beforeCode;
    QByteArray beforeTime;
    QByteArray afterTime;
};

/// From now on a fatal fault of any thread writes this report, and then ends the process as it would have without.
/// A later call replaces the report. For the main thread.
void writeOnCrash(PreparedCrashReport report);

} // namespace kest::qtquick
