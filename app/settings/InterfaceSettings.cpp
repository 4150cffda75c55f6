#include "settings/InterfaceSettings.h"

#include "appearance/Appearance.h"
#include "appearance/ChromeOptions.h"
#include "base/Features.h"
#include "base/Literals.h"
#include "operator/OperatorWindows.h"
#include "settings/StartupRules.h"

#include "kest_core.h"

#include <QGuiApplication>

namespace kest::qtquick {

namespace {

int existingScreen(int index)
{
    return std::clamp(index, -1, int(QGuiApplication::screens().size()) - 1);
}

/// A document that names no windows opens none.
SettingRow startupWindows(QVariantMap &member)
{
    const QString key = u"application/startupOpenWindows"_s;
    SettingRow row = setting(member, key, {}, normalizeStartupOpenWindows);
    row.apply = [&member, key](const QJsonObject &document) {
        const DocumentPlace at = findInDocument(document, key);
        member = normalizeStartupOpenWindows(jsonObject(at.parent, at.key).toVariantMap());
    };
    row.put = [&member, key](QVariantMap &document) {
        putInDocument(document, key, normalizeStartupOpenWindows(member));
    };
    return row;
}

/// An area without a mode of its own follows the window.
SettingRow areaLabels(QString &member, const QString &window, const QString &key, const QString &area)
{
    const QString place = u"application/commandLabelAreas/"_s + area;
    SettingRow row = setting(member, key, place);
    row.load = [&member, &window, key](const QSettings &store) {
        member = normalizeCommandLabelMode(store.value(key, window).toString());
    };
    row.apply = [&member, &window, place](const QJsonObject &document) {
        member = normalizeCommandLabelMode(jsonMember(findInDocument(document, place), window));
    };
    return row;
}

} // namespace

SettingsTable interfaceSettings(Features &features)
{
    auto &look = features.appearance->settings;
    auto &windows = features.windows->settings;
    // clang-format off
    return {
        setting(look.applicationFontSize, "application/fontSize", "application/fontSize", kest_settings_clamp_application_font_size).inProfiles("applicationFontSize"),
        setting(look.interfacePanelControlFontSize, "interface/panelControlFontSize", "interface/panelControlFontSize", clampControlFontSize).inProfiles("interfacePanelControlFontSize"),
        setting(look.interfaceCompactControlFontSize, "interface/compactControlFontSize", "interface/compactControlFontSize", clampControlFontSize).inProfiles("interfaceCompactControlFontSize"),
        setting(look.interfaceControlHeight, "interface/controlHeight", "interface/controlHeight", clampControlHeight).inProfiles("interfaceControlHeight"),
        setting(look.interfaceControlWidthScale, "interface/controlWidthScale", "interface/controlWidthScale", clampControlWidthScale).inProfiles("interfaceControlWidthScale"),
        setting(windows.operatorWindowOpenMode, "application/windowOpenMode", "application/windowOpenMode", normalizeWindowOpenMode).inProfiles("operatorWindowOpenMode"),
        setting(windows.dialogScreenIndex, "application/dialogScreenIndex", "application/dialogScreenIndex", existingScreen).inProfiles("dialogScreenIndex"),
        startupWindows(windows.startupOpenWindows),
        setting(windows.settingsPaneIndex, "application/settingsPaneIndex", "", within(0, 13)),
        setting(look.commandLabelMode, "application/commandLabelMode", "application/commandLabels", normalizeCommandLabelMode).inProfiles("commandLabelMode"),
        areaLabels(look.toolbarCommandLabelMode, look.commandLabelMode, "application/toolbarCommandLabelMode", "toolbar").inProfiles("toolbarCommandLabelMode"),
        areaLabels(look.singerCommandLabelMode, look.commandLabelMode, "application/singerCommandLabelMode", "singers").inProfiles("singerCommandLabelMode"),
        areaLabels(look.playbackCommandLabelMode, look.commandLabelMode, "application/playbackCommandLabelMode", "playback").inProfiles("playbackCommandLabelMode"),
        areaLabels(look.fillerCommandLabelMode, look.commandLabelMode, "application/fillerCommandLabelMode", "filler").inProfiles("fillerCommandLabelMode"),
        areaLabels(look.libraryCommandLabelMode, look.commandLabelMode, "application/libraryCommandLabelMode", "library").inProfiles("libraryCommandLabelMode"),
    };
    // clang-format on
}

} // namespace kest::qtquick
