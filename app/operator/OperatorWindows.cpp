#include "operator/OperatorWindows.h"

#include "shell/Version.h"

namespace kest::qtquick {

QString OperatorWindows::appVersion() const
{
    return qtquick::appVersion();
}

QString OperatorWindows::appReleaseDate() const
{
    return qtquick::appReleaseDate();
}

void OperatorWindows::setShowRemainingTime(bool value)
{
    change(settings.showRemainingTime, value, &OperatorSignals::changed);
}

void OperatorWindows::setSafetyMode(bool value)
{
    change(settings.safetyMode, value, &OperatorSignals::changed);
}

void OperatorWindows::setDialogScreenIndex(int value)
{
    change(settings.dialogScreenIndex, value, &OperatorSignals::changed);
}

void OperatorWindows::setSettingsPaneIndex(int value)
{
    change(settings.settingsPaneIndex, value, &OperatorSignals::changed);
}

void OperatorWindows::setOperatorWindowOpenMode(const QString &value)
{
    change(settings.operatorWindowOpenMode, value, &OperatorSignals::operatorWindowOpenModeChanged);
}

void OperatorWindows::setQuitProtectionEnabled(bool value)
{
    change(settings.quitProtectionEnabled, value, &OperatorSignals::changed);
}

void OperatorWindows::toggleKaraokePanelMode() {}

void OperatorWindows::showSettingsDialog() {}

void OperatorWindows::hideSettingsDialog() {}

void OperatorWindows::showAboutDialog() {}

void OperatorWindows::hideAboutDialog() {}

void OperatorWindows::openStartupWindows() {}

void OperatorWindows::bringAllWindowsToFront() {}

void OperatorWindows::setStartupOpenWindow(const QString &, bool) {}

bool OperatorWindows::startupOpenWindowEnabled(const QString &)
{
    return {};
}

void OperatorWindows::showEqualizer() {}

} // namespace kest::qtquick
