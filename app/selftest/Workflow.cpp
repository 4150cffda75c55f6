#include "selftest/Workflow.h"

#include "base/Literals.h"
#include "base/SessionTrace.h"
#include "selftest/ObservedState.h"
#include "selftest/PersistedState.h"
#include "selftest/SyntheticInput.h"

#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QKeySequence>
#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

constexpr int pollInterval = 30;

} // namespace

QJsonObject operator+(QJsonObject all, const QJsonObject &more)
{
    for (auto it = more.begin(); it != more.end(); ++it)
        all[it.key()] = it.value();
    return all;
}

void exitWithFailureSoon()
{
    QTimer::singleShot(0, qApp, [] { QCoreApplication::exit(selfTestFailed); });
}

Workflow::Workflow(KestQtQuickApp &app, const QString &reportPath, const QString &scenario)
    : QObject(&app.operatorState())
    , operatorState(app.operatorState())
    , m_app(app)
    , m_objects(app)
    , m_reportPath(reportPath)
    , m_scenario(scenario)
{
    m_runTimer.start();
    connect(&m_pollTimer, &QTimer::timeout, this, &Workflow::poll);
}

WorkflowStep &Workflow::addStep(const QString &name, const QJsonObject &expected, std::function<void()> action)
{
    return m_steps.emplace_back(name, expected, std::move(action));
}

void Workflow::start()
{
    m_pollTimer.start(pollInterval);
}

// --- The steps -------------------------------------------------------------------------------------------------------

/// Does not run again while an action waits in here: a timer never fires inside its own handler.
void Workflow::poll()
{
    if (m_current < 0) {
        if (windowHasSettled())
            startNextStep();
        return;
    }
    const WorkflowStep &step = m_steps[m_current];
    const QJsonObject observed = observedState();
    const bool matches = matchesExpected(observed, step.expected);
    const qint64 elapsed = m_stepTimer.elapsed();
    if (step.holdMs > 0 ? matches && elapsed < step.holdMs : !matches && elapsed < step.timeoutMs)
        return;
    finishStep(matches, observed);
}

/// The desktop still places and sizes the window when the program has just opened.
bool Workflow::windowHasSettled()
{
    const QQuickWindow *shown = window();
    if (!shown || m_runTimer.hasExpired(10000))
        return true;
    if (!m_stepTimer.isValid() || !shown->isExposed() || shown->geometry() != m_windowGeometry) {
        m_windowGeometry = shown->geometry();
        m_stepTimer.start();
    }
    return m_stepTimer.hasExpired(500);
}

void Workflow::finishStep(bool passed, const QJsonObject &observed)
{
    QJsonObject result = m_results.last().toObject();
    result[u"actual"] = observed;
    result[u"elapsedMs"] = m_stepTimer.elapsed();
    result[u"status"] = passed ? u"passed"_s : u"failed"_s;
    m_results.replace(m_current, result);
    if (!passed) {
        failRun();
        return;
    }
    writeReport(u"running"_s);
    startNextStep();
}

void Workflow::startNextStep()
{
    if (m_current + 1 == int(m_steps.size())) {
        finishRun();
        return;
    }
    const WorkflowStep &step = m_steps[++m_current];
    m_stepTimer.start();
    m_results.append(QJsonObject{{u"name"_s, step.name},
                                 {u"status"_s, u"running"_s},
                                 {u"expected"_s, step.expected},
                                 {u"actual"_s, observedState()}});
    saveScreenshot();
    if (!writeReport(u"running"_s)) {
        m_pollTimer.stop();
        QCoreApplication::exit(selfTestFailed);
        return;
    }
    writeSessionTrace(u"workflow.step"_s, {{u"scenario"_s, m_scenario}, {u"step"_s, step.name}});
    if (step.action)
        step.action();
}

void Workflow::finishRun()
{
    m_pollTimer.stop();
    saveScreenshot();
    m_pictures.waitUntilSaved();
    if (!writeReport(u"passed"_s)) {
        QCoreApplication::exit(selfTestFailed);
        return;
    }
    m_app.expectQuit();
    if (onFinished)
        onFinished();
    else
        QCoreApplication::exit(0);
}

void Workflow::failRun()
{
    m_pollTimer.stop();
    saveScreenshot();
    m_pictures.waitUntilSaved();
    writeReport(u"failed"_s);
    qCritical().noquote() << "Failed step:" << currentStepName();
    QCoreApplication::exit(selfTestFailed);
}

QJsonObject Workflow::observedState()
{
    QJsonObject observed = observeProgram(m_app, operatorState, m_objects);
    if (extraObserver)
        observed = observed + extraObserver();
    if (!m_captureKeys)
        return observed;
    QJsonArray sequences;
    for (const QJsonValue &key : std::as_const(m_capturedKeys))
        sequences.append(key[u"sequence"]);
    observed[u"capturedKeyCount"] = m_capturedKeys.size();
    observed[u"capturedKeySequences"] = sequences;
    observed[u"capturedKeys"] = m_capturedKeys;
    return observed;
}

QJsonObject Workflow::persistedStateSnapshot() const
{
    return qtquick::persistedStateSnapshot(operatorState, m_app.operatorWindow());
}

bool Workflow::leaveExpectedState()
{
    if (writeExpectedState(persistedStateSnapshot()))
        return true;
    failRun();
    return false;
}

QString Workflow::currentStepName() const
{
    return m_current < 0 ? u"setup"_s : m_steps[m_current].name;
}

bool Workflow::writeReport(const QString &status)
{
    const QJsonObject report{
        {u"schemaVersion"_s, 1},
        {u"workflow"_s, m_scenario},
        {u"status"_s, status},
        {u"ok"_s, status == u"passed"},
        {u"currentStep"_s, currentStepName()},
        {u"elapsedMs"_s, m_runTimer.elapsed()},
        {u"steps"_s, m_results},
        {u"qtVersion"_s, QString::fromLatin1(qVersion())},
        {u"sessionLog"_s, sessionTracePath()},
        {u"screenshot"_s, m_reportPath + u".png"_s},
    };
    const bool written = writeJsonReportFile(m_reportPath, report);
    if (!written)
        qCritical().noquote() << "Could not write" << m_reportPath;
    return written;
}

void Workflow::saveScreenshot(const QString &label)
{
    savePicture(window(), label);
}

void Workflow::savePicture(QObject *window, const QString &label)
{
    m_pictures.take(qobject_cast<QQuickWindow *>(window), m_reportPath + label + u".png"_s);
}

// --- The operator's hands --------------------------------------------------------------------------------------------

QQuickWindow *Workflow::window() const
{
    return qobject_cast<QQuickWindow *>(m_app.operatorWindow());
}

QVariant Workflow::valueOf(const QString &name, const char *property)
{
    const QObject *found = object(name);
    return found ? found->property(property) : QVariant();
}

std::function<void()> Workflow::calling(const char *operation)
{
    return [this, operation] { QMetaObject::invokeMethod(&operatorState, operation); };
}

bool Workflow::waitFor(const std::function<bool()> &condition, std::chrono::milliseconds patience)
{
    const QDeadlineTimer deadline(patience);
    while (!condition()) {
        if (deadline.hasExpired() || operatorState.shuttingDown)
            return false;
        QEventLoop loop;
        QTimer::singleShot(10ms, &loop, &QEventLoop::quit);
        loop.exec();
    }
    return true;
}

QQuickItem *Workflow::awaitItem(const QString &name)
{
    waitFor([&] { return m_objects.isVisible(name); });
    return quickItem(name);
}

void Workflow::activate(QWindow *window)
{
    if (!window)
        return;
    // A window that is not on screen yet cannot be given the focus, and one that closes hands it to any other.
    const QPointer<QWindow> wanted(window);
    const auto isSettled = [&wanted] {
        return !wanted || !wanted->isVisible() || QGuiApplication::focusWindow() == wanted;
    };
    for (const QDeadlineTimer patience(windowPatience); !isSettled() && !patience.hasExpired();) {
        wanted->requestActivate();
        waitFor(isSettled, 200ms);
    }
}

QQuickWindow *Workflow::bringToFront(const QString &title)
{
    waitUntil([&title] { return openWindowTitled(title) != nullptr; }, windowPatience);
    activate(openWindowTitled(title));
    return openWindowTitled(title);
}

void Workflow::focusWorkspace()
{
    activate(window());
    if (QQuickItem *workspace = quickItem(u"operatorWorkspace"_s))
        workspace->forceActiveFocus();
}

void Workflow::clickItem(const QString &name)
{
    const QQuickItem *item = awaitItem(name);
    if (window() && item && item->isVisible())
        clickAt(*window(), item->mapToScene({item->width() / 2, item->height() / 2}));
}

void Workflow::clickShownItem(const QString &name)
{
    const auto shownItem = [&] { return qobject_cast<QQuickItem *>(shownObject(name)); };
    if (waitFor(shownItem))
        activate(shownItem()->window());
    if (const QQuickItem *item = shownItem())
        clickAt(*item->window(), item->mapToScene({item->width() / 2, item->height() / 2}));
}

QQuickWindow *Workflow::clickWindowCenter()
{
    if (window())
        clickAt(*window(), {window()->width() / 2.0, window()->height() / 2.0});
    return window();
}

void Workflow::sendKey(int key, const QString &text, Qt::KeyboardModifiers modifiers)
{
    QWindow *target = qobject_cast<QQuickWindow *>(QGuiApplication::focusWindow());
    if (!target)
        target = window();
    for (QWindow *other : QGuiApplication::allWindows()) {
        if (!target)
            target = qobject_cast<QQuickWindow *>(other);
    }
    if (target)
        pressKey(*target, key, text, modifiers);
}

void Workflow::sendKeyToWindow(const QString &title, int key, const QString &text, Qt::KeyboardModifiers modifiers)
{
    activate(openWindowTitled(title));
    if (QQuickWindow *target = openWindowTitled(title))
        pressKey(*target, key, text, modifiers);
    else
        sendKey(key, text, modifiers);
}

void Workflow::invokeQuitConfirmation(const char *method)
{
    if (QObject *question = object(u"quitConfirmation"_s))
        QMetaObject::invokeMethod(question, method);
}

// --- Keys that reach the program -------------------------------------------------------------------------------------

void Workflow::captureKeyPresses()
{
    m_captureKeys = true;
    qApp->installEventFilter(this);
}

/// Only looks. A press is written down once for every object that it is sent to. A key that a shortcut takes
/// never arrives as a press: only the question before it does.
bool Workflow::eventFilter(QObject *watched, QEvent *event)
{
    if (m_captureKeys && (event->type() == QEvent::KeyPress || event->type() == QEvent::ShortcutOverride)) {
        const auto &press = static_cast<const QKeyEvent &>(*event);
        m_capturedKeys.append(QJsonObject{
            {u"sequence"_s, QKeySequence(press.keyCombination()).toString(QKeySequence::PortableText)},
            {u"key"_s, press.key()},
            {u"modifiers"_s, int(press.modifiers())},
            {u"nativeScanCode"_s, qint64(press.nativeScanCode())},
            {u"nativeVirtualKey"_s, qint64(press.nativeVirtualKey())},
            {u"nativeModifiers"_s, qint64(press.nativeModifiers())},
            {u"text"_s, press.text()},
            {u"autoRepeat"_s, press.isAutoRepeat()},
        });
        if (m_current < 0 || m_pollTimer.isActive()) // a key after the last step must not take the verdict back
            writeReport(u"running"_s);
    }
    return QObject::eventFilter(watched, event);
}

} // namespace kest::qtquick
