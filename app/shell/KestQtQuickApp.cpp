#include "shell/KestQtQuickApp.h"

#include "base/Feedback.h"
#include "base/KestMediaWorkQueue.h"
#include "base/SessionTrace.h"
#include "library/MediaIndexing.h"
#include "platform/DamagedFiles.h"
#include "playback/CdgFeed.h"
#include "playback/KestCdgImageProvider.h"
#include "profiles/DjProfiles.h"
#include "recovery/EventRecovery.h"
#include "remote/LocalControl.h"
#include "reports/Statistics.h"
#include "settings/Settings.h"
#include "sound/AudioRoutes.h"
#include "updates/UpdatePreparation.h"
#include "updates/UpdateReadiness.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QEvent>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQuickStyle>
#include <QQuickWindow>
#include <QThread>
#include <QTimer>

#include <algorithm>
#include <cstdlib>

namespace kest::qtquick {

namespace {

constexpr auto damageWatchInterval = 2s;
constexpr auto toastTime = 4s;
constexpr auto jobPatience = 5s;
constexpr auto soundPatience = 2s;
constexpr auto picturePatience = 2s;

bool hangs(const AudioRoutes &sound)
{
    const QDeadlineTimer patience(soundPatience);
    return std::ranges::any_of(sound.all(), [patience](auto *processor) { return !processor->closesOutput(patience); });
}

/// The engine reads pictures on threads of its own, and would wait for them without end.
bool hangs(const QQmlEngine &engine)
{
    const QDeadlineTimer patience(picturePatience);
    const auto readers = engine.findChildren<QThread *>();
    return std::ranges::any_of(readers, [patience](QThread *reader) {
        reader->quit();
        return !reader->wait(patience);
    });
}

/// Nobody touches the laptop while a song is sung. The desktop forgets the wish when this program ends.
void keepScreensAwake()
{
    QDBusMessage wish =
        QDBusMessage::createMethodCall(u"org.freedesktop.ScreenSaver"_s, u"/org/freedesktop/ScreenSaver"_s,
                                       u"org.freedesktop.ScreenSaver"_s, u"Inhibit"_s);
    wish << u"Kest Karaoke"_s << u"A karaoke night is running"_s;
    QDBusConnection::sessionBus().send(wish);
}

} // namespace

KestQtQuickApp::KestQtQuickApp()
{
    QQuickStyle::setStyle(u"Basic"_s);
    m_engine.setIncubationController(&m_incubation);
    m_operatorState.localControl->setQuit([this] { finishQuit(); });
}

KestQtQuickApp::~KestQtQuickApp()
{
    // The engine takes the picture provider with it, and the operator state has yet to shut down then.
    m_operatorState.cdgFeed->setCdgImageProvider(nullptr);
}

bool KestQtQuickApp::load()
{
    auto *pictures = new KestCdgImageProvider; // the engine takes it
    m_operatorState.cdgFeed->setCdgImageProvider(pictures);
    m_engine.addImageProvider(u"kest-cdg"_s, pictures);
    QQmlContext *context = m_engine.rootContext();
    context->setContextProperty(u"layout"_s, &m_layout);
    context->setContextProperty(u"operatorState"_s, &m_operatorState);
    context->setContextProperty(u"updates"_s, &m_updates);
    context->setContextProperty(u"uiSmokeMode"_s, qEnvironmentVariableIsSet("KEST_UI_SMOKE_DATA_ROOT") &&
                                                      !qEnvironmentVariableIsSet("KEST_REAL_MEDIA_SMOKE"));
    QQmlComponent document(&m_engine, QUrl(u"qrc:/qt/qml/KestQtQuick/qml/Main.qml"_s));
    m_window.reset(document.create());
    for (const QQmlError &error : document.errors())
        qWarning().noquote() << error.toString();
    if (!m_window)
        return false;
    connect(operatorWindow(), SIGNAL(quitAccepted()), this, SLOT(finishQuit()));
    connectUpdates();
    QTimer::singleShot(damageWatchInterval, this, &KestQtQuickApp::mentionDamagedFiles);
    qApp->installEventFilter(this);
    if (!m_selfTest) {
        m_performanceSync.start([this] { return m_operatorState.statistics->performanceSyncPayload(); });
        keepScreensAwake();
    }
    return true;
}

/// They are found before there is a window, and by jobs that have no way to one. Each has a toast to itself, and waits
/// while the DJ is choosing a profile.
void KestQtQuickApp::mentionDamagedFiles()
{
    for (const DamagedFile &file : takeDamagedFiles()) {
        writeSessionTrace(u"file.damaged"_s, {{u"keptAs"_s, file.keptAs}});
        m_damageNotices.append(file.notice);
    }
    const bool isChoosing = m_operatorState.profiles->startupProfileSelectionRequired();
    const bool tells = !m_damageNotices.isEmpty() && !isChoosing;
    if (tells)
        m_operatorState.feedback->showToast(m_damageNotices.takeFirst());
    QTimer::singleShot(tells ? toastTime : damageWatchInterval, this, &KestQtQuickApp::mentionDamagedFiles);
}

void KestQtQuickApp::connectUpdates()
{
    m_updates.setRestartLifecycle({
        .snapshotData = [this](QString &location,
                               QString &error) { return prepareUpdateDataSnapshot(m_operatorState, location, &error); },
        .prepareRestart =
            [this] {
                m_updateRestartPrepared = true;
                m_performanceSync.stop();
                m_operatorState.beginShutdown();
            },
        .quit = [this] { finishQuit(); },
        .readiness = [this] { return updateReadinessBlockReason(m_operatorState); },
    });
    if (m_updates.enabled() && !m_selfTest)
        QTimer::singleShot(2000ms, &m_updates, &KestUpdateController::checkForUpdates);
    auto *window = qobject_cast<QQuickWindow *>(operatorWindow());
    if (window && m_updates.awaitsHealthyStartup())
        connect(window, &QQuickWindow::frameSwapped, this, &KestQtQuickApp::confirmHealthyStartup,
                Qt::QueuedConnection);
}

/// An update has succeeded once the new build shows its window with the event safe and at rest.
void KestQtQuickApp::confirmHealthyStartup()
{
    const auto *window = qobject_cast<QQuickWindow *>(operatorWindow());
    if (!window || !window->isExposed() || !updateReadinessBlockReason(m_operatorState).isEmpty())
        return;
    disconnect(window, &QQuickWindow::frameSwapped, this, &KestQtQuickApp::confirmHealthyStartup);
    m_updates.confirmHealthyStartup();
}

bool KestQtQuickApp::eventFilter(QObject *watched, QEvent *event)
{
    QObject *window = watched == qApp ? operatorWindow() : nullptr;
    if (!window)
        return QObject::eventFilter(watched, event);
    if (event->type() == QEvent::Quit) {
        if (m_updateRestartPrepared)
            finishQuit();
        else
            QMetaObject::invokeMethod(window, "requestQuit", Qt::QueuedConnection);
        event->accept();
        return true;
    }
    if (event->type() == QEvent::ApplicationActivate || (event->type() == QEvent::ApplicationStateChange &&
                                                         QGuiApplication::applicationState() == Qt::ApplicationActive))
        QMetaObject::invokeMethod(window, "bringKestForward", Qt::QueuedConnection);
    return QObject::eventFilter(watched, event);
}

void KestQtQuickApp::beginSelfTest()
{
    m_selfTest = true;
    m_quitCode = 2;
}

void KestQtQuickApp::finishStartupSelfTest(int code)
{
    m_quitCode = code;
    finishQuit();
}

void KestQtQuickApp::finishQuit()
{
    if (m_exitCode < 0)
        m_exitCode = m_quitCode;
    if (!m_updateRestartPrepared)
        m_updates.cancelInstallation();
    m_performanceSync.stop();
    m_operatorState.beginShutdown();
    QCoreApplication::exit(m_exitCode);
}

int KestQtQuickApp::end(int exitCode)
{
    m_window.reset();
    m_operatorState.beginShutdown();
    m_operatorState.settings->saveSettings();
    if (!m_operatorState.workQueue->waitForDone(jobPatience) || m_operatorState.mediaIndex->indexerHangs() ||
        hangs(m_engine) || hangs(*m_operatorState.sound)) {
        m_operatorState.recovery.reset(); // the next start needs the event
        std::_Exit(exitCode);
    }
    return exitCode;
}

} // namespace kest::qtquick
