#pragma once
#include "selftest/SelfTestSupport.h"
#include "selftest/WindowObjects.h"
#include "selftest/WindowPictures.h"
#include "shell/KestQtQuickApp.h"

#include <QElapsedTimer>
#include <QJsonArray>
#include <QJsonObject>
#include <QRect>
#include <QTimer>

#include <functional>
#include <vector>

class QQuickItem;
class QQuickWindow;
class QWindow;

namespace kest::qtquick {

/// One line of a scripted night: do this, and then the program must show that.
struct WorkflowStep
{
    QString name;
    QJsonObject expected;
    std::function<void()> action;
    int timeoutMs = 8000; ///< How long the program may take to get there.
    int holdMs = 0;       ///< Above 0: it must show it at once and for that long.
};

/// Plays a scripted night in the real window, writes a report after every step, and ends the program: with exit code 0
/// when every step passed, else with 2.
class Workflow : public QObject
{
    Q_OBJECT

public:
    Workflow(KestQtQuickApp &app, const QString &reportPath, const QString &scenario);

    // Writing the script
    WorkflowStep &addStep(const QString &name, const QJsonObject &expected, std::function<void()> action = {});
    /// Adds to what every step observes; a key of the same name replaces the runner's.
    std::function<QJsonObject()> extraObserver;
    /// Ends the program itself once every step passed.
    std::function<void()> onFinished;
    void start();

    // What steps work with
    KestQtQuickOperatorState &operatorState;
    const QString &reportPath() const { return m_reportPath; }
    const QString &scenario() const { return m_scenario; }
    QQuickWindow *window() const;
    QObject *object(const QString &name) { return m_objects.find(name); }
    QQuickItem *quickItem(const QString &name) { return m_objects.item(name); }
    QObject *shownObject(const QString &name) { return m_objects.shown(name); }
    /// A property of the named object; invalid while there is none.
    QVariant valueOf(const QString &name, const char *property);
    /// An action that calls an operation of the operator state by the name that the window knows it by.
    std::function<void()> calling(const char *operation);
    /// Lets the program run on meanwhile; false when the time is up.
    bool waitFor(const std::function<bool()> &condition, std::chrono::milliseconds patience = windowPatience);
    /// For what a window shows only once it has loaded: waits until it is visible, or overdue.
    QQuickItem *awaitItem(const QString &name);
    /// Saves a picture of the window beside the report; the label tells it from others.
    void saveScreenshot(const QString &label = {});
    /// The same of any window; of null, nothing.
    void savePicture(QObject *window, const QString &label);

    // Nights that span two runs
    QJsonObject persistedStateSnapshot() const;
    /// For `onFinished`: leaves what the next run must find. False when it could not; the run has failed then.
    bool leaveExpectedState();

    // Hands of the operator. What does not exist or is hidden cannot be touched, and nothing happens.
    void clickItem(const QString &name);
    /// In whichever window shows it.
    void clickShownItem(const QString &name);
    QQuickWindow *clickWindowCenter();
    void sendKey(int key, const QString &text = {}, Qt::KeyboardModifiers modifiers = Qt::NoModifier);
    void sendKeyToWindow(const QString &title, int key, const QString &text = {},
                         Qt::KeyboardModifiers modifiers = Qt::NoModifier);
    void invokeQuitConfirmation(const char *method);
    /// Gives the window the focus and waits until the desktop agreed.
    void activate(QWindow *window);
    /// Waits for the window to open, too.
    QQuickWindow *bringToFront(const QString &title);
    void focusWorkspace();

    /// Records every key that reaches the program, from now on, in the report and in what steps observe.
    void captureKeyPresses();
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QJsonObject observedState();
    void poll();
    bool windowHasSettled();
    void startNextStep();
    void finishStep(bool passed, const QJsonObject &observed);
    void finishRun();
    void failRun();
    QString currentStepName() const;
    bool writeReport(const QString &status);

    KestQtQuickApp &m_app;
    WindowObjects m_objects;
    WindowPictures m_pictures;
    const QString m_reportPath;
    const QString m_scenario;
    std::vector<WorkflowStep> m_steps;
    QJsonArray m_results;
    int m_current = -1; ///< -1 until the first step starts.
    QElapsedTimer m_runTimer;
    QElapsedTimer m_stepTimer;
    QRect m_windowGeometry;
    QTimer m_pollTimer;
    bool m_captureKeys = false;
    QJsonArray m_capturedKeys;
};

/// What both expect.
QJsonObject operator+(QJsonObject all, const QJsonObject &more);

/// Ends the program with exit code 2 as soon as its event loop runs.
void exitWithFailureSoon();

} // namespace kest::qtquick
