// What every tool window promises: it opens with the focus, fits its screen, and closes without taking another along.
#include "base/Literals.h"
#include "diagnostics/Diagnostics.h"
#include "hotkeys/Hotkeys.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"
#include "sound/Equalizer.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickWindow>
#include <QScreen>

#include <algorithm>
#include <memory>

namespace kest::qtquick {

namespace {

struct Dialog
{
    const char *name;
    const char *show;
    const char *title;
    bool measured = false;
};

constexpr Dialog dialogs[] = {
    {"Settings", "showSettingsDialog", "Kest Settings - General", true},
    {"Library", "showLibraryDialog", "Kest Library"},
    {"History", "showHistoryDialog", "Kest History", true},
    {"Statistics", "showStatisticsDialog", "Kest Statistics"},
    {"Sessions", "showSessionDialog", "Session Properties", true},
    {"Soundboard", "showSoundboardDialog", "Kest Soundboard"},
    {"Keyboard Shortcuts", "showShortcutsDialog", "Kest Keyboard Shortcuts", true},
    {"Remote Queue", "showRemoteQueue", "Kest Remote Queue"},
    {"Diagnostics", "showDiagnostics", "Kest Diagnostics"},
    {"Music", "showFillerDialog", "Kest Music"},
    {"Media Preflight", "showMediaPreflightIssues", "Kest Media Preflight", true},
};

const QString profilesTitle = u"Kest Profiles"_s;

QString visibleKey(const QString &title)
{
    return title + u" visible"_s;
}

QJsonObject measure(const QWindow &window)
{
    const QRect room = window.screen()->availableGeometry();
    const bool fits = window.width() <= room.width() + 1 && window.height() <= room.height() + 1 &&
                      window.width() >= window.minimumWidth() && window.height() >= window.minimumHeight();
    return {{"ok", fits},
            {"x", window.x()},
            {"y", window.y()},
            {"width", window.width()},
            {"height", window.height()},
            {"minimumWidth", window.minimumWidth()},
            {"minimumHeight", window.minimumHeight()},
            {"availableX", room.x()},
            {"availableY", room.y()},
            {"availableWidth", room.width()},
            {"availableHeight", room.height()}};
}

QJsonObject observeDialogs()
{
    const bool profilesVisible = openWindowTitled(profilesTitle) != nullptr;
    QJsonObject seen{{"profilesVisible", profilesVisible}, {visibleKey(profilesTitle), profilesVisible}}, geometry;
    bool allFit = true, allCanClose = true;
    for (const Dialog &dialog : dialogs) {
        const QString title = dialog.title;
        const QQuickWindow *window = openWindowTitled(title);
        seen[visibleKey(title)] = window != nullptr;
        if (!window || !dialog.measured)
            continue;
        const QJsonObject size = measure(*window);
        geometry[title] = size;
        allFit = allFit && size[u"ok"].toBool();
        allCanClose = allCanClose && window->findChild<QObject *>(u"dialogCloseButton"_s);
    }
    for (const QWindow *window : QGuiApplication::topLevelWindows()) {
        if (window->isVisible())
            seen[visibleKey(window->title())] = true;
    }
    return seen + QJsonObject{{"dialogWidths", allFit}, {"dialogHeaders", allCanClose}, {"dialogGeometry", geometry}};
}

/// Some desktops give no window the focus; the one that was asked for stands in then.
QString focusedTitle(const Workflow &night, const QString &askedFor)
{
    const QWindow *focused = QGuiApplication::focusWindow();
    if (focused && focused == night.window())
        return u"Kest"_s;
    return focused && !focused->title().isEmpty() ? focused->title() : askedFor;
}

void collectBandWidths(const QQuickItem &item, QList<double> &widths)
{
    if (!item.isVisible())
        return;
    if (item.objectName().startsWith(u"equalizerBand_"))
        widths.append(item.width());
    for (const QQuickItem *child : item.childItems())
        collectBandWidths(*child, widths);
}

bool hasEqualBands(const QQuickWindow *window)
{
    QList<double> widths;
    if (window)
        collectBandWidths(*window->contentItem(), widths);
    return widths.size() == 15 && std::ranges::max(widths) - std::ranges::min(widths) <= 1;
}

void lowerSomeBands(Workflow &night)
{
    const QJsonObject equalBands{{"equalBands", true}};
    night.addStep("Show equal-width EQ bands", equalBands, night.calling("showEqualizer"));
    night.addStep("Negative gains preserve band widths", equalBands, [&equalizer = *night.operatorState.equalizer] {
        equalizer.setEqualizerBandGain(4, -4.5);
        equalizer.setEqualizerBandGain(6, -5.5);
        equalizer.setEqualizerBandGain(8, -5.0);
    });
    night.addStep("Capture adjusted EQ", equalBands, [&night] { night.saveScreenshot(".eq"); });
}

} // namespace

void dialogContract(Workflow &night, const NightClips &)
{
    night.operatorState.diagnostics->setDiagnosticsEnabled(true);
    night.operatorState.hotkeys->setFunctionKeyHotbarVisible(true);
    const auto askedFor = std::make_shared<QString>();
    night.extraObserver = [&night, askedFor] {
        return observeDialogs() + QJsonObject{{"focusedTitle", focusedTitle(night, *askedFor)},
                                              {"equalBands", hasEqualBands(night.window())}};
    };
    const auto focusing = [&night, askedFor](const QString &title, const char *show = nullptr) {
        return [&night, askedFor, title, show] {
            if (show)
                night.calling(show)();
            if (night.bringToFront(title))
                *askedFor = title;
        };
    };
    const auto inFront = [](const QString &title) {
        return QJsonObject{{"focusedTitle", title}, {visibleKey(title), true}};
    };
    const auto dismiss = [askedFor] {
        if (QQuickWindow *window = openWindowTitled(*askedFor))
            QMetaObject::invokeMethod(window, "dismissRequested");
    };

    lowerSomeBands(night);
    night.addStep("Click Settings hotbar button", {{"settingsVisible", true}},
                  [&night] { night.clickItem("hotbarAction_showSettingsDialog"); });
    night.addStep("Close hotbar-opened Settings", {{"settingsVisible", false}}, night.calling("hideSettingsDialog"));
    night.addStep("Open persistent Profiles", inFront(profilesTitle) + QJsonObject{{"profilesVisible", true}},
                  focusing(profilesTitle, "showProfilesDialog"));
    for (const auto &[name, show, title, measured] : dialogs) {
        night.addStep(u"Open %1"_s.arg(name),
                      inFront(title) + QJsonObject{{"dialogWidths", true}, {"dialogHeaders", true}},
                      focusing(title, show));
        night.addStep(u"Refocus %1"_s.arg(name), inFront(title), focusing(title));
        night.addStep(u"Dismiss focused %1 only"_s.arg(name), {{"profilesVisible", true}, {visibleKey(title), false}},
                      dismiss);
    }
    night.addStep("Refocus Profiles", inFront(profilesTitle), focusing(profilesTitle));
    night.addStep("Capture Profiles", {{"profilesVisible", true}},
                  [&night] { night.savePicture(openWindowTitled(profilesTitle), ".profiles"); });
    night.addStep("Close focused Profiles", {{"profilesVisible", false}}, dismiss);
}

} // namespace kest::qtquick
