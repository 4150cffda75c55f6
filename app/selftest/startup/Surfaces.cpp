#include "selftest/startup/Surfaces.h"

#include "desk/OperatorWindows.h"
#include "diagnostics/Diagnostics.h"
#include "selftest/SelfTestSupport.h"
#include "shell/CommandLine.h"
#include "shell/KestQtQuickApp.h"

#include <QDeadlineTimer>
#include <QQuickWindow>
#include <QTimer>

namespace kest::qtquick {

namespace {

/// A window, drawer or menu that the command line can open by name.
struct Surface
{
    enum class Owner { State, Window };
    const char *name;
    const char *title; ///< Of its own window; empty when it lies in the operator's.
    const char *show;  ///< An operation of the operator state; without one, `flag` is set.
    const char *flag;  ///< The property that says it is open.
    Owner owner = Owner::State;
    const char *settingsTab = nullptr;
};
using enum Surface::Owner;

constexpr Surface settingsPane(const char *name, const char *title, const char *tab)
{
    return {name, title, "showSettingsDialog", "settingsDialogVisible", State, tab};
}

constexpr Surface table[] = {
    {"main", "", nullptr, nullptr},
    {"window-menu", "", nullptr, nullptr},
    {"profile-login", "Kest Profile Chooser", nullptr, nullptr},
    {"theme-editor", "", nullptr, "themeEditorVisible", Window},
    {"typography-preview", "Kest Typography Preview", nullptr, "typographyPreviewVisible", Window},
    settingsPane("settings", "Kest Settings - General", "showGeneralTab"),
    settingsPane("settings-search", "Kest Settings - General", "showGeneralTab"),
    settingsPane("theme-settings", "Kest Settings - Theme", "showThemeTab"),
    settingsPane("audio-settings", "Kest Settings - Audio", "showAudioTab"),
    settingsPane("audience-settings", "Kest Settings - Audience", "showAudienceTab"),
    settingsPane("audience-scheduled-ads", "Kest Settings - Ads", "showAdsTab"),
    settingsPane("ads-settings", "Kest Settings - Ads", "showAdsTab"),
    settingsPane("keyboard-settings", "Kest Settings - Keyboard", "showKeyboardTab"),
    settingsPane("recovery-settings", "Kest Settings - Recovery", "showRecoveryTab"),
    {"library", "Kest Library", "showLibraryDialog", "libraryDialogVisible"},
    {"profiles", "Kest Profiles", "showProfilesDialog", "profilesDialogVisible"},
    {"profiles-small", "Kest Profiles", "showProfilesDialog", "profilesDialogVisible"},
    {"remote", "Kest Remote Queue", "showRemoteQueue", "remoteQueueVisible"},
    {"diagnostics", "Kest Diagnostics", "showDiagnostics", "diagnosticsVisible"},
    {"sessions", "Session Properties", "showSessionDialog", "sessionDialogVisible"},
    {"filler", "Kest Music", "showFillerDialog", "fillerDialogVisible"},
    {"recording", "Kest Recording", "showRecordingDialog", "recordingDialogVisible"},
    {"soundboard", "Kest Soundboard", "showSoundboardDialog", "soundboardDialogVisible"},
    {"history", "Kest History", "showHistoryDialog", "historyDialogVisible"},
    {"statistics", "Kest Statistics", "showStatisticsDialog", "statisticsDialogVisible"},
    {"shortcuts", "Kest Keyboard Shortcuts", "showShortcutsDialog", "shortcutsDialogVisible"},
    {"help", "Kest Help", nullptr, "helpDialogVisible", Window},
    {"help-search", "Search Help", nullptr, "helpSearchVisible", Window},
    {"preflight", "Kest Media Preflight", "showMediaPreflightIssues", "mediaPreflightIssuesVisible"},
    {"updates", "", nullptr, nullptr},
    {"about", "About Kest Karaoke", "showAboutDialog", "aboutDialogVisible"},
    {"equalizer", "Kest Equalizer", "showEqualizer", "equalizerVisible"},
    {"remote-requests", "", "showRemoteRequests", "remoteRequestsVisible"},
    {"lyrics", "", "showLyrics", nullptr},
};

/// Tries a quarter of a second from now, and again until it worked or the window is overdue.
void onceItIsThere(QObject &context, std::function<bool()> attempt)
{
    auto *timer = new QTimer(&context);
    timer->callOnTimeout([timer, attempt, deadline = QDeadlineTimer(windowPatience)] {
        if (attempt() || deadline.hasExpired()) {
            timer->stop();
            timer->deleteLater();
        }
    });
    timer->start(250ms);
}

bool openSettingsSurface(QObject &window, const char *tab, const QString &search)
{
    QObject *settings = window.findChild<QObject *>("settingsWindow");
    if (!settings || !settings->property("visible").toBool()) // it is found before it is whole
        return false;
    QMetaObject::invokeMethod(settings, tab);
    if (!search.isEmpty())
        QMetaObject::invokeMethod(settings, "applySettingsSearchForSmoke", QVariant(search));
    return true;
}

bool shrink(const QString &title)
{
    QQuickWindow *window = windowTitled(title);
    if (!window || !window->isExposed())
        return false;
    window->resize(window->minimumSize());
    return true;
}

/// What a row of the table cannot say; false when the surface did not open.
bool finishShowing(KestQtQuickApp &app, QObject &window, const Surface &surface)
{
    const QLatin1StringView name(surface.name);
    const auto child = [&](const char *objectName) { return window.findChild<QObject *>(objectName); };
    if (name == "window-menu") {
        QObject *menu = child("windowMenu");
        if (menu)
            QTimer::singleShot(250ms, menu, [menu] { QMetaObject::invokeMethod(menu, "open"); });
        return menu;
    }
    if (name == "profile-login")
        return window.property("profileLoginVisible").toBool() &&
               waitUntil([&] { return child("profileLoginPanel") != nullptr; }, windowPatience);
    if (name == "updates") {
        app.updates().openReview();
        return window.property("updateReviewVisible").toBool();
    }
    if (name == "lyrics") {
        const OperatorWindows &windows = *app.operatorState().windows;
        return !windows.equalizerVisible() && !windows.remoteRequestsVisible();
    }
    if (name == "profiles-small")
        onceItIsThere(window, [title = surface.title] { return shrink(title); });
    if (QObject *panel = name == "equalizer" ? child("playbackPanel") : nullptr)
        QMetaObject::invokeMethod(panel, "showEqualizerWindow");
    return true;
}

} // namespace

ShownSurface showStartupSurface(KestQtQuickApp &app, const StartupOptions &options)
{
    const Surface *surface =
        std::ranges::find_if(table, [&](const Surface &row) { return options.surface == row.name; });
    if (surface == std::end(table)) {
        qWarning() << "Unknown UI smoke surface:" << options.surface;
        return {{}, false};
    }
    KestQtQuickOperatorState &state = app.operatorState();
    QObject &window = *app.operatorWindow();
    QObject &owner = surface->owner == Window ? window : state;
    if (options.surface == "diagnostics")
        state.diagnostics->setDiagnosticsEnabled(true);
    if (surface->show)
        QMetaObject::invokeMethod(&state, surface->show);
    else if (surface->flag)
        owner.setProperty(surface->flag, true);

    ShownSurface shown{surface->title, finishShowing(app, window, *surface)};
    shown.opened &= !surface->flag || owner.property(surface->flag).toBool();
    if (surface->settingsTab)
        onceItIsThere(window, [&window, surface, search = options.settingsSearch] {
            return openSettingsSurface(window, surface->settingsTab, search);
        });
    if (options.surface == "settings-search" && !options.settingsSearchPane.isEmpty())
        shown.title = "Kest Settings - " + options.settingsSearchPane;
    return shown;
}

} // namespace kest::qtquick
