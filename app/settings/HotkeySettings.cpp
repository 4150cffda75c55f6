#include "settings/HotkeySettings.h"

#include "base/Features.h"
#include "base/Literals.h"
#include "hotkeys/ActionKeys.h"
#include "hotkeys/HotkeyActions.h"
#include "hotkeys/Hotkeys.h"

#include <QUrl>

namespace kest::qtquick {

namespace {

const QString aliasGroup = u"actionKeyAliases"_s;

QString shortcutKey(const QString &actionId)
{
    return u"shortcuts/"_s + actionId;
}

ShortcutMap storedShortcuts(const QSettings &store)
{
    ShortcutMap stored;
    for (const HotkeyAction &action : hotkeyActions()) {
        const QString id = QString::fromLatin1(action.id);
        if (store.contains(shortcutKey(id)))
            stored.insert(id, store.value(shortcutKey(id)).toString());
    }
    return stored;
}

/// One key per action. The keys of actions this version does not know stay where they are.
SettingRow shortcut(Hotkeys::Settings &hotkeys, const QString &id)
{
    SettingRow row{shortcutKey(id)};
    row.stored = [&hotkeys, id] { return QVariant(hotkeys.shortcutMap.value(id)); };
    return row;
}

QVariant bindings(const ShortcutMap &shortcuts)
{
    QVariantMap members;
    for (auto action = shortcuts.cbegin(); action != shortcuts.cend(); ++action)
        members.insert(action.key(), *action);
    return members;
}

/// A profile keeps all keys in one object.
SettingRow shortcutsOfProfile(Hotkeys::Settings &hotkeys)
{
    SettingRow row;
    row.profileKey = u"hotkeys"_s;
    row.captured = [&hotkeys] { return bindings(hotkeys.shortcutMap); };
    row.ofDefaultProfile = [] { return bindings(defaultHotkeySequences()); };
    row.fromProfile = [&hotkeys](const DocumentPlace &at) {
        if (!at.value().isObject())
            return;
        const QJsonObject named = at.value().toObject();
        for (auto action = hotkeys.shortcutMap.begin(); action != hotkeys.shortcutMap.end(); ++action)
            *action = usableSequence(action.key(), named[action.key()].toString(*action));
    };
    return row.checked(check::hotkeys());
}

/// Key texts hold spaces, slashes and brackets, so they are percent-encoded.
SettingRow actionKeyAliases(ActionKeys::Settings &actionKeys)
{
    SettingRow row{aliasGroup};
    row.isGroup = true;
    row.load = [&actionKeys](const QSettings &store) {
        actionKeys.persistedActionKeyAliases.clear();
        const QStringList keys = store.allKeys();
        for (const QString &key : keys) {
            if (key.section(u'/', 0, -2) != aliasGroup)
                continue;
            const QString keyText = QUrl::fromPercentEncoding(key.section(u'/', -1).toUtf8()).trimmed();
            const QString functionKey = store.value(key).toString().trimmed().toUpper();
            if (isStorableAlias(keyText, functionKey))
                actionKeys.persistedActionKeyAliases.insert(keyText, functionKey);
        }
    };
    row.stored = [&actionKeys] {
        QVariantMap members;
        const auto &aliases = actionKeys.persistedActionKeyAliases;
        for (auto alias = aliases.cbegin(); alias != aliases.cend(); ++alias) {
            if (isStorableAlias(alias.key(), *alias))
                members.insert(QString::fromLatin1(QUrl::toPercentEncoding(alias.key())), *alias);
        }
        return QVariant(members);
    };
    return row;
}

} // namespace

SettingsTable hotkeySettings(Features &features)
{
    Hotkeys::Settings &hotkeys = features.hotkeys->settings;
    SettingsTable rows;
    for (const HotkeyAction &action : hotkeyActions())
        rows.push_back(shortcut(hotkeys, QString::fromLatin1(action.id)));
    // The repairs look at all keys together.
    rows.front().load = [&hotkeys](const QSettings &store) {
        hotkeys.shortcutMap = repairedShortcuts(storedShortcuts(store));
    };
    rows.push_back(shortcutsOfProfile(hotkeys));
    rows.push_back(actionKeyAliases(features.actionKeys->settings));
    return rows;
}

} // namespace kest::qtquick
