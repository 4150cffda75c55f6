#pragma once
#include "operator/KestQtQuickOperatorState.h"
#include "reports/KestPerformanceSyncController.h"
#include "shell/KestQtQuickLayoutModel.h"
#include "shell/SteadyIncubation.h"
#include "updates/KestUpdateController.h"

#include <QQmlEngine>

#include <memory>

namespace kest::qtquick {

/// Owns the controllers and the window's engine, and sees to it that a quit always passes the window's question.
class KestQtQuickApp : public QObject
{
    Q_OBJECT

public:
    KestQtQuickApp();
    ~KestQtQuickApp() override;

    KestQtQuickOperatorState &operatorState() { return m_operatorState; }
    KestUpdateController &updates() { return m_updates; }

    /// Opens the operator's window; false when its document could not be loaded.
    bool load();
    /// The operator's window, null while none is loaded.
    QObject *operatorWindow() const { return m_window.get(); }
    /// The exit code of a quit that was asked for before the event loop ran; -1 without one.
    int earlyExitCode() const { return m_exitCode; }

    /// Before `load`. Nothing is sent by itself then, and a quit before the verdict is a failure.
    void beginSelfTest();
    /// The self-test has passed if the program quits now.
    void expectQuit() { m_quitCode = 0; }
    /// Shuts down and ends the program; the first code holds.
    void finishStartupSelfTest(int code);
    /// After the event loop: closes the window and answers the code, with everything saved. When a drive that hangs
    /// still holds a job, a picture or the indexer, or a sound server a sound path, the process ends here: taking
    /// things down would wait for them.
    int end(int exitCode);

    bool eventFilter(QObject *watched, QEvent *event) override;

public Q_SLOTS:
    /// The quit, once it is confirmed.
    void finishQuit();

private:
    void mentionDamagedFiles();
    void connectUpdates();
    void confirmHealthyStartup();

    bool m_updateRestartPrepared = false;
    bool m_selfTest = false;
    int m_quitCode = 0;
    int m_exitCode = -1;
    QStringList m_damageNotices;
    KestQtQuickLayoutModel m_layout;
    KestQtQuickOperatorState m_operatorState;
    KestPerformanceSyncController m_performanceSync;
    KestUpdateController m_updates;
    SteadyIncubation m_incubation;
    /// Not a QQmlApplicationEngine: that one looks for variants of every picture, on the window's own thread, and a
    /// picture may lie on a drive that hangs.
    QQmlEngine m_engine;
    std::unique_ptr<QObject> m_window;
};

} // namespace kest::qtquick
