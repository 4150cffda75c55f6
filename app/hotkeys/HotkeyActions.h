#pragma once
#include <QMap>
#include <QString>
#include <QStringList>

#include <optional>
#include <span>

namespace kest::qtquick {

/// What can be done by key. The order is that of the shortcuts window.
struct HotkeyAction
{
    const char *id;
    const char *sequence; ///< The key it comes with.
    const char *title;
    const char *scope;
    const char *detail;
    const char *shortLabel; ///< For the hotbar; null takes the title.
};
std::span<const HotkeyAction> hotkeyActions();

/// Action id to key sequence; an empty one means no key.
using ShortcutMap = QMap<QString, QString>;
ShortcutMap defaultHotkeySequences();
/// The map that stored keys make: damaged and outdated ones give way to the defaults.
ShortcutMap repairedShortcuts(const ShortcutMap &stored);
/// What a stored text binds this action to: its default when the text is damaged or outdated.
QString usableSequence(const QString &actionId, const QString &text);
/// A key that the action once had, and that no profile file may give it again.
bool isReservedShortcut(const QString &actionId, const QString &sequence);

/// The window has given this key to something for good, in its menus or as a second key.
bool isFixedKey(const QString &sequence);

/// F1 to F12 and nothing else.
bool isFunctionKey(const QString &sequence);
/// The one spelling under which a sequence is stored; nothing for a text that names no key.
std::optional<QString> normalizedSequence(const QString &text);

} // namespace kest::qtquick
