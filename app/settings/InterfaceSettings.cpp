#include "settings/InterfaceSettings.h"

#include "appearance/Appearance.h"
#include "appearance/ChromeOptions.h"
#include "base/Features.h"
#include "base/Literals.h"
#include "desk/OperatorWindows.h"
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

/// The stores forgive blanks around the mode; a profile does not.
SettingRow labels(QString &member, const QString &key, const QString &place)
{
    SettingRow row = setting(member, key, place, normalizeCommandLabelMode);
    row.fromProfile = [&member](const DocumentPlace &at) {
        const QString mode = jsonMember(at, member);
        member = normalizeCommandLabelMode(mode == mode.trimmed() ? mode : QString());
    };
    return row;
}

/// An area without a mode of its own follows the window.
SettingRow areaLabels(QString &member, const QString &window, const QString &key, const QString &area)
{
    const QString place = u"application/commandLabelAreas/"_s + area;
    SettingRow row = labels(member, key, place);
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
    const QStringList labelModes{u"both"_s, u"text"_s, u"icon"_s};
    // clang-format off
    return {
        setting(look.applicationFontSize, "application/fontSize", "application/fontSize", kest_settings_clamp_application_font_size).inProfiles("applicationFontSize").checked(check::wholeNumber(3)),
        setting(look.interfacePanelControlFontSize, "interface/panelControlFontSize", "interface/panelControlFontSize", clampControlFontSize).inProfiles("interfacePanelControlFontSize").checked(check::wholeNumber(4)),
        setting(look.interfaceCompactControlFontSize, "interface/compactControlFontSize", "interface/compactControlFontSize", clampControlFontSize).inProfiles("interfaceCompactControlFontSize").checked(check::wholeNumber(5)),
        setting(look.interfaceControlHeight, "interface/controlHeight", "interface/controlHeight", clampControlHeight).inProfiles("interfaceControlHeight").checked(check::wholeNumber(6)),
        setting(look.interfaceControlWidthScale, "interface/controlWidthScale", "interface/controlWidthScale", clampControlWidthScale).inProfiles("interfaceControlWidthScale").checked(check::number(7)),
        setting(windows.operatorWindowOpenMode, "application/windowOpenMode", "application/windowOpenMode", normalizeWindowOpenMode).inProfiles("operatorWindowOpenMode").checked(check::choice(3, {"maximized", "fullscreen"})),
        setting(windows.dialogScreenIndex, "application/dialogScreenIndex", "application/dialogScreenIndex", existingScreen).inProfiles("dialogScreenIndex").checked(check::wholeNumber(8, -1, 64)),
        startupWindows(windows.startupOpenWindows),
        setting(windows.settingsPaneIndex, "application/settingsPaneIndex", "", within(0, 13)),
        labels(look.commandLabelMode, "application/commandLabelMode", "application/commandLabels").inProfiles("commandLabelMode").checked(check::choice(8, labelModes)),
        areaLabels(look.toolbarCommandLabelMode, look.commandLabelMode, "application/toolbarCommandLabelMode", "toolbar").inProfiles("toolbarCommandLabelMode").checked(check::choice(9, labelModes)),
        areaLabels(look.singerCommandLabelMode, look.commandLabelMode, "application/singerCommandLabelMode", "singers").inProfiles("singerCommandLabelMode").checked(check::choice(10, labelModes)),
        areaLabels(look.playbackCommandLabelMode, look.commandLabelMode, "application/playbackCommandLabelMode", "playback").inProfiles("playbackCommandLabelMode").checked(check::choice(11, labelModes)),
        areaLabels(look.fillerCommandLabelMode, look.commandLabelMode, "application/fillerCommandLabelMode", "filler").inProfiles("fillerCommandLabelMode").checked(check::choice(12, labelModes)),
        areaLabels(look.libraryCommandLabelMode, look.commandLabelMode, "application/libraryCommandLabelMode", "library").inProfiles("libraryCommandLabelMode").checked(check::choice(13, labelModes)),
    };
    // clang-format on
}

} // namespace kest::qtquick
