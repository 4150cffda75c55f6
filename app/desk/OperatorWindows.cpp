#include "desk/OperatorWindows.h"

#include "audience/AudienceDisplay.h"
#include "base/Version.h"
#include "desk/ChooserPlaces.h"
#include "diagnostics/Displays.h"
#include "library/FolderListing.h"
#include "library/LibraryPages.h"
#include "music/MusicDecks.h"
#include "platform/DriveAccess.h"
#include "profiles/DjProfiles.h"
#include "remote/RemoteRequests.h"
#include "remote/RemoteSingers.h"
#include "settings/StartupRules.h"
#include "soundboard/Soundboard.h"

#include <QDir>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QTimer>
#include <QWindow>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int lastSettingsPane = 13;
/// One timer of 0.7 s would run out before a program that was busy has read its keys.
constexpr auto quietTick = 100ms;
constexpr int quietTicks = 7;

} // namespace

QString normalizeWindowOpenMode(const QString &mode)
{
    return mode.trimmed() == u"fullscreen" ? u"fullscreen"_s : u"maximized"_s;
}

void OperatorWindows::start()
{
    QObject::connect(qGuiApp, &QGuiApplication::focusWindowChanged, &m_notify, &OperatorSignals::focusedWindowChanged);
    // QML's list of screens follows the same signals, and has to be right by then.
    const auto added = [this] {
        m_features.audience->screenAdded();
        Q_EMIT m_notify.changed();
        // A desktop that remembers where windows stood moves them back a moment later.
        QTimer::singleShot(1s, &m_notify, &OperatorSignals::changed);
    };
    const auto removed = [this] {
        if (settings.dialogScreenIndex >= QGuiApplication::screens().size())
            settings.dialogScreenIndex = -1;
        m_features.audience->screenRemoved();
        Q_EMIT m_notify.changed();
    };
    QObject::connect(qGuiApp, &QGuiApplication::screenAdded, &m_notify, added, Qt::QueuedConnection);
    QObject::connect(qGuiApp, &QGuiApplication::screenRemoved, &m_notify, removed, Qt::QueuedConnection);
    QTimer::singleShot(250ms, &m_notify, [this] { openStartupWindows(); });
    m_quietTimer = new QTimer(&m_notify);
    m_quietTimer->setInterval(quietTick);
    QObject::connect(m_quietTimer, &QTimer::timeout, &m_notify, [this] {
        if (--m_quietTicksLeft == 0)
            m_quietTimer->stop();
    });
}

QObject *OperatorWindows::focusedWindow() const
{
    return QGuiApplication::focusWindow();
}

QString OperatorWindows::appVersion() const
{
    return qtquick::appVersion();
}

QString OperatorWindows::appReleaseDate() const
{
    return qtquick::appReleaseDate();
}

QVariantList OperatorWindows::chooserPlaces() const
{
    return placesOfThisMachine();
}

QString OperatorWindows::pathKind(const QString &path) const
{
    const auto kind = [path] {
        const QFileInfo entry(path);
        if (entry.exists())
            return entry.isDir() ? u"folder"_s : u"file"_s;
        return entry.dir().exists() ? u"new"_s : QString();
    };
    return askDriveBriefly(QString(), kind, 1s); // for a path that was typed, which may be on a slow network
}

QObject *OperatorWindows::newFolderListing(QObject *owner) const
{
    return new FolderListing(owner);
}

void OperatorWindows::setVisible(bool &flag, bool visible, const QString &status)
{
    flag = visible;
    tell(status);
}

void OperatorWindows::showSettingsDialog()
{
    setVisible(m_settingsDialogVisible, true, u"Settings visible"_s);
}

void OperatorWindows::hideSettingsDialog()
{
    setVisible(m_settingsDialogVisible, false, u"Settings hidden"_s);
}

void OperatorWindows::showAboutDialog()
{
    setVisible(m_aboutDialogVisible, true, u"About Kest Karaoke visible"_s);
}

void OperatorWindows::hideAboutDialog()
{
    setVisible(m_aboutDialogVisible, false, u"About Kest Karaoke hidden"_s);
}

void OperatorWindows::setSettingsPaneIndex(int value)
{
    change(settings.settingsPaneIndex, std::clamp(value, 0, lastSettingsPane), &OperatorSignals::changed);
}

void OperatorWindows::bringAllWindowsToFront()
{
    const auto windows = QGuiApplication::topLevelWindows();
    for (QWindow *window : windows) {
        if (!window->isVisible() || window->type() == Qt::Popup || window->type() == Qt::ToolTip)
            continue;
        if (window->windowState() == Qt::WindowMinimized)
            window->showNormal();
        window->raise();
    }
}

void OperatorWindows::bringOperatorWindowForward()
{
    const auto windows = QGuiApplication::topLevelWindows();
    for (QWindow *window : windows) {
        if (window->metaObject()->indexOfMethod("bringKestForward()") >= 0)
            QMetaObject::invokeMethod(window, "bringKestForward", Qt::QueuedConnection);
    }
}

void OperatorWindows::setDialogScreenIndex(int value)
{
    const int index = std::clamp(value, -1, int(QGuiApplication::screens().size()) - 1);
    change(settings.dialogScreenIndex, index, &OperatorSignals::changed,
           index < 0 ? u"Dialogs will open automatically"_s : u"Dialogs will open on monitor %1"_s.arg(index + 1));
}

QStringList OperatorWindows::dialogScreenNames() const
{
    return QStringList{u"Auto"_s} + qtquick::dialogScreenNames(listDisplays());
}

QVariantList OperatorWindows::dialogScreenRows() const
{
    return qtquick::dialogScreenRows(listDisplays());
}

int OperatorWindows::dialogScreenX() const
{
    return screenGeometry(settings.dialogScreenIndex).x();
}

int OperatorWindows::dialogScreenY() const
{
    return screenGeometry(settings.dialogScreenIndex).y();
}

int OperatorWindows::dialogScreenWidth() const
{
    return screenGeometry(settings.dialogScreenIndex).width();
}

int OperatorWindows::dialogScreenHeight() const
{
    return screenGeometry(settings.dialogScreenIndex).height();
}

void OperatorWindows::setOperatorWindowOpenMode(const QString &value)
{
    const QString mode = normalizeWindowOpenMode(value);
    if (change(settings.operatorWindowOpenMode, mode, &OperatorSignals::operatorWindowOpenModeChanged,
               u"Kest will open %1"_s.arg(mode)))
        Q_EMIT m_notify.changed();
}

bool OperatorWindows::startupOpenWindowEnabled(const QString &key) const
{
    return isStartupOpenWindowEnabled(settings.startupOpenWindows, key);
}

void OperatorWindows::setStartupOpenWindow(const QString &key, bool enabled)
{
    if (!isKnownStartupWindow(key) || startupOpenWindowEnabled(key) == enabled)
        return;
    settings.startupOpenWindows[key] = enabled;
    saveSoon();
    tell(enabled ? u"Startup window enabled"_s : u"Startup window disabled"_s);
}

void OperatorWindows::openStartupWindows()
{
    if (m_startupWindowsOpened || m_features.profiles->startupProfileSelectionRequired())
        return;
    m_startupWindowsOpened = true;
    const auto wanted = [this](const char *key) { return startupOpenWindowEnabled(QLatin1StringView(key)); };
    if (wanted("library"))
        m_features.libraryPages->showLibraryDialog();
    if (wanted("music"))
        m_features.music->showFillerDialog();
    if (wanted("soundboard"))
        m_features.soundboardClips->showSoundboardDialog();
    if (wanted("profiles"))
        m_features.profiles->showProfilesDialog();
    if (wanted("remoteQueue"))
        m_features.remoteRequests->showRemoteQueue();
    if (wanted("manageSingers"))
        m_features.remoteSingers->showRemoteSingerManagement();
}

void OperatorWindows::setQuitProtectionEnabled(bool value)
{
    change(settings.quitProtectionEnabled, value, &OperatorSignals::changed,
           value ? u"Quit protection enabled"_s : u"Quit protection disabled"_s);
}

void OperatorWindows::toggleKaraokePanelMode()
{
    if (m_equalizerVisible)
        showPanel(false, true, u"Remote requests visible"_s);
    else if (m_remoteRequestsVisible)
        showPanel(false, false, u"Playback lyrics visible"_s);
    else
        showPanel(true, false, u"15 band EQ visible"_s);
}

void OperatorWindows::showEqualizer()
{
    if (!m_equalizerVisible || m_remoteRequestsVisible)
        showPanel(true, false, u"15 band EQ visible"_s);
}

void OperatorWindows::showPanel(bool equalizer, bool remoteRequests, const QString &status)
{
    m_equalizerVisible = equalizer;
    m_remoteRequestsVisible = remoteRequests;
    tell(status);
}

void OperatorWindows::keepTypingFromQuestion(bool open)
{
    if (open)
        awaitQuietKeys();
    else
        m_quietTimer->stop();
}

void OperatorWindows::awaitQuietKeys()
{
    m_quietTicksLeft = quietTicks;
    m_quietTimer->start();
}

bool OperatorWindows::withholdKey(const QKeyEvent &key)
{
    if (key.type() == QEvent::KeyRelease) {
        m_lastRelease = key.timestamp();
    } else {
        // X11 does not mark every repeat, but lets the key go and presses it at the same moment.
        const bool held = key.isAutoRepeat() || key.timestamp() == m_lastRelease;
        // Who sees the question and taps Enter, and again, gets an answer.
        if (m_quietTimer->isActive() && (held || key.key() != m_lastKey))
            awaitQuietKeys();
        m_lastKey = key.key();
    }
    return m_quietTimer->isActive();
}

void OperatorWindows::setSafetyMode(bool value)
{
    change(settings.safetyMode, value, &OperatorSignals::changed, value ? u"Safety Mode on"_s : u"Safety Mode off"_s);
}

void OperatorWindows::setShowRemainingTime(bool value)
{
    change(settings.showRemainingTime, value, &OperatorSignals::changed);
}

} // namespace kest::qtquick
