#include "hotkeys/Hotkeys.h"

namespace kest::qtquick {

void Hotkeys::setFunctionKeyHotbarVisible(bool value)
{
    change(settings.functionKeyHotbarVisible, value, &OperatorSignals::changed);
}

void Hotkeys::setFunctionKeyHotbarVisibleAtStartup(bool value)
{
    change(settings.functionKeyHotbarVisibleAtStartup, value, &OperatorSignals::changed);
}

void Hotkeys::showShortcutsDialog() {}

void Hotkeys::hideShortcutsDialog() {}

QString Hotkeys::hotkeySequence(const QString &)
{
    return {};
}

QStringList Hotkeys::shortcutSequences(const QVariant &, bool)
{
    return {};
}

void Hotkeys::setHotkeySequence(const QString &, const QString &) {}

void Hotkeys::resetHotkeySequence(const QString &) {}

void Hotkeys::resetAllHotkeys() {}

void Hotkeys::toggleFunctionKeyHotbar() {}

} // namespace kest::qtquick
