#pragma once
// What the benchmarks of the whole program share: its start, and waiting for its windows.
#include "profiles/DjProfiles.h"
#include "shell/KestQtQuickApp.h"

#include <QEventLoop>
#include <QFile>
#include <QGuiApplication>
#include <QQuickStyle>
#include <QQuickWindow>
#include <QSettings>
#include <QTemporaryDir>
#include <QTimer>

#include <ctime>

extern void qml_register_types_KestQtQuick();

/// Before the application is made: settings and data that vanish with the run, and in place of a display a screen of
/// 1920 x 1080 that the processor paints.
inline void leaveTheUserAlone(const QTemporaryDir &home)
{
    QFile screens(home.filePath("screens.json"));
    if (!screens.open(QIODevice::WriteOnly))
        qFatal("%s", qPrintable(screens.errorString()));
    screens.write(R"({"screens": [{"name": "Full HD", "width": 1920, "height": 1080}]})");
    qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + screens.fileName().toUtf8());
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("KEST_UI_SMOKE_DATA_ROOT", home.filePath("data").toUtf8());
    qputenv("KEST_PORTABLE_SETTINGS_PATH", home.filePath("kest.json").toUtf8());
    qputenv("XDG_CACHE_HOME", home.filePath("cache").toUtf8());
    QCoreApplication::setOrganizationName("Tallow Sound");
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, home.path());
}

struct VanishingHome
{
    VanishingHome() { leaveTheUserAlone(home); }

    const QTemporaryDir home;
};

/// The first line of a benchmark.
struct BenchmarkApplication : VanishingHome, QGuiApplication
{
    BenchmarkApplication(int &argc, char **argv) : QGuiApplication(argc, argv)
    {
        QQuickStyle::setStyle("Basic");
        qml_register_types_KestQtQuick();
    }
};

/// The program with its window open, past the choice of a profile.
struct RunningProgram : kest::qtquick::KestQtQuickApp
{
    RunningProgram()
    {
        operatorState().profiles->completeStartupProfileSelection();
        if (!load())
            qFatal("the operator's window did not load");
    }

    QQuickWindow &window() const { return *static_cast<QQuickWindow *>(operatorWindow()); }
};

/// Milliseconds that this thread has worked: other programs on the machine don't count.
inline double threadTime()
{
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}

/// Runs the program until the window has been painted once more.
inline void waitForFrame(QQuickWindow &window)
{
    QEventLoop loop;
    QObject::connect(&window, &QQuickWindow::frameSwapped, &loop, &QEventLoop::quit, Qt::QueuedConnection);
    window.update();
    loop.exec();
}

/// Leaves the program to itself for a while.
inline void stand(int milliseconds)
{
    QEventLoop loop;
    QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
    loop.exec();
}
