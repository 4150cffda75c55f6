#pragma once
// For benchmarks of the whole program: no display, and settings and data that vanish with the run.
#include <QCoreApplication>
#include <QSettings>
#include <QTemporaryDir>

#include <ctime>

/// Before the application is made.
inline void leaveTheUserAlone(const QTemporaryDir &home)
{
    qputenv("KEST_UI_SMOKE_DATA_ROOT", home.filePath("data").toUtf8());
    qputenv("KEST_PORTABLE_SETTINGS_PATH", home.filePath("kest.json").toUtf8());
    qputenv("XDG_CACHE_HOME", home.filePath("cache").toUtf8());
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QCoreApplication::setOrganizationName("Tallow Sound");
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, home.path());
}

/// Milliseconds that this thread has worked: other programs on the machine don't count.
inline double threadTime()
{
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}
