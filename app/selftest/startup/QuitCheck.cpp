#include "selftest/startup/LifecycleChecks.h"

#include "desk/OperatorWindows.h"
#include "diagnostics/Diagnostics.h"
#include "library/MediaIndexing.h"
#include "library/MediaPreflight.h"
#include "music/MusicPlaylists.h"
#include "selftest/SelfTestSupport.h"
#include "shell/CommandLine.h"
#include "shell/KestQtQuickApp.h"

#include <QDir>
#include <QGuiApplication>
#include <QQuickWindow>
#include <QTimer>

#include <cstdio>
#include <thread>

namespace kest::qtquick {

namespace {

enum ExitCode { StillAlive = 3, NotAsked, NotCancelled, NotAskedAgain, NotShown, NotClosed, NotReopened };

struct ToolWindow
{
    const char *show;
    const char *title; ///< One that ends in a blank is followed by a pane's name.
};

constexpr ToolWindow toolWindows[] = {{"showSettingsDialog", "Kest Settings - "},
                                      {"showLibraryDialog", "Kest Library"},
                                      {"showProfilesDialog", "Kest Profiles"},
                                      {"showRemoteQueue", "Kest Remote Queue"},
                                      {"showDiagnostics", "Kest Diagnostics"},
                                      {"showSessionDialog", "Session Properties"},
                                      {"showFillerDialog", "Kest Music"},
                                      {"showRecordingDialog", "Kest Recording"},
                                      {"showSoundboardDialog", "Kest Soundboard"},
                                      {"showHistoryDialog", "Kest History"},
                                      {"showStatisticsDialog", "Kest Statistics"},
                                      {"showShortcutsDialog", "Kest Keyboard Shortcuts"},
                                      {"showMediaPreflightIssues", "Kest Media Preflight"},
                                      {"showAudience", "Kest Audience"}};

QWindow *lastWindowTitled(const QString &title)
{
    QWindow *last = nullptr;
    for (QWindow *window : QGuiApplication::allWindows()) {
        if (title.endsWith(u' ') ? window->title().startsWith(title) : window->title() == title)
            last = window;
    }
    return last;
}

/// On a thread of its own: the one that hangs cannot say so.
void endProcessAfter(std::chrono::milliseconds time)
{
    std::thread([time] {
        std::this_thread::sleep_for(time);
        std::fputs("Quit smoke failed: process remained alive after Quit\n", stderr);
        std::_Exit(StillAlive);
    }).detach();
}

class QuitCheck : public QObject
{
public:
    QuitCheck(KestQtQuickApp &app, const QStringList &arguments) : QObject(&app), m_app(app), m_arguments(arguments) {}

    void start(const QDir &folder)
    {
        connect(qApp, &QCoreApplication::aboutToQuit, this, [this] {
            if (!m_decided)
                qCritical("Quit smoke failed: the program quit before it was allowed to");
        });
        if (asked("--lifecycle-smoke") && !reopenEveryWindow())
            return;
        m_show.windows->setQuitProtectionEnabled(asked("--quit-protected"));
        if (!asked("--quit-protected"))
            allowQuit();
        endProcessAfter(5s);
        if (asked("--quit-busy"))
            quitDuringMediaWork(folder.filePath("busy-media"));
        else
            requestQuitForSmoke();
        if (asked("--quit-protected"))
            QTimer::singleShot(500ms, this, &QuitCheck::verifyQuitConfirmation);
    }

private:
    bool reopenEveryWindow()
    {
        m_show.diagnostics->setDiagnosticsEnabled(true);
        if (!std::ranges::all_of(toolWindows, [this](const ToolWindow &tool) { return reopen(tool); }))
            return false;
        qInfo("Lifecycle smoke: 14 auxiliary windows closed and reopened");
        return true;
    }

    bool reopen(const ToolWindow &tool)
    {
        QPointer<QWindow> window;
        const auto isShown = [&] { return window && window->isVisible(); };
        const auto failed = [&](ExitCode code, const char *line) {
            return fail(code, detailText("%1 \"%2\"", line, tool.title));
        };
        QMetaObject::invokeMethod(&m_show, tool.show);
        if (!waitUntil([&] { return (window = lastWindowTitled(tool.title)) && isShown(); }, windowPatience))
            return failed(NotShown, "Lifecycle show failed");
        window->close();
        if (!waitUntil([&] { return !isShown(); }, windowPatience))
            return failed(NotClosed, "Lifecycle close failed");
        QMetaObject::invokeMethod(&m_show, tool.show);
        return waitUntil(isShown, windowPatience) || failed(NotReopened, "Lifecycle reopen failed");
    }

    void quitDuringMediaWork(const QString &folder)
    {
        QDir().mkpath(folder);
        m_show.preflight->runMediaPreflight();
        m_show.playlists->addFillerFolder(folder);
        m_show.mediaIndex->rebuildMediaIndex(folder, true);
        QTimer::singleShot(0ms, this, [this] {
            qInfo("Quit smoke: UI heartbeat during media work");
            requestQuitForSmoke();
        });
    }

    void requestQuitForSmoke()
    {
        if (asked("--quit-native"))
            QCoreApplication::quit();
        else if (asked("--quit-close"))
            m_window.close();
        else
            QMetaObject::invokeMethod(&m_window, "requestQuit");
    }

    void verifyQuitConfirmation()
    {
        if (!isAsking()) {
            fail(NotAsked, "Quit smoke failed: confirmation was not shown");
            return;
        }
        QMetaObject::invokeMethod(question(), "reject");
        QTimer::singleShot(500ms, this, &QuitCheck::verifyQuitCancelled);
    }

    void verifyQuitCancelled()
    {
        if (isAsking() || !m_window.isVisible()) {
            fail(NotCancelled, "Quit smoke failed: cancelling did not preserve the operator window");
            return;
        }
        requestQuitForSmoke();
        QTimer::singleShot(500ms, this, &QuitCheck::acceptSecondQuitConfirmation);
    }

    void acceptSecondQuitConfirmation()
    {
        if (!isAsking()) {
            fail(NotAskedAgain, "Quit smoke failed: second confirmation was not shown");
            return;
        }
        qInfo("Quit smoke: cancellation verified; accepting Quit");
        allowQuit();
        QMetaObject::invokeMethod(question(), "accept");
    }

    void allowQuit()
    {
        m_decided = true;
        m_app.expectQuit();
    }
    bool fail(ExitCode code, const QString &line)
    {
        m_decided = true;
        qCritical().noquote() << line;
        m_app.finishStartupSelfTest(code);
        return false;
    }
    bool asked(const char *flag) const { return m_arguments.contains(QLatin1StringView(flag)); }
    QObject *question() const { return m_window.findChild<QObject *>("quitConfirmation"); }
    bool isAsking() const { return question() && question()->property("visible").toBool(); }

    KestQtQuickApp &m_app;
    KestQtQuickOperatorState &m_show = m_app.operatorState();
    QWindow &m_window = *static_cast<QWindow *>(m_app.operatorWindow());
    const QStringList m_arguments;
    bool m_decided = false;
};

} // namespace

void startQuitCheck(KestQtQuickApp &app, const StartupOptions &options, const QStringList &arguments)
{
    auto *check = new QuitCheck(app, arguments); // goes with the program
    check->start(QFileInfo(options.uiReport).absoluteDir());
}

} // namespace kest::qtquick
