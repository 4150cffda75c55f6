#include "hotkeys/Hotkeys.h"

#include "hotkeys/ActionKeys.h"

#include <QJSValue>
#include <QKeySequence>

#include <algorithm>

namespace kest::qtquick {

namespace {

int functionKeyNumber(const QVariant &row)
{
    return row.toMap().value(u"key"_s).toString().mid(1).toInt();
}

QList<QKeySequence> keySequences(const QVariant &value)
{
    const int type = value.typeId();
    if (type == QMetaType::Int || type == QMetaType::Double)
        return QKeySequence::keyBindings(QKeySequence::StandardKey(value.toInt()));
    if (type == QMetaType::QKeySequence)
        return {value.value<QKeySequence>()};
    return {QKeySequence::fromString(value.toString(), QKeySequence::PortableText)};
}

} // namespace

void Hotkeys::rebuildHotkeyRows()
{
    m_hotkeyRows.clear();
    m_functionKeyHotbarRows.clear();
    for (const HotkeyAction &action : hotkeyActions()) {
        const QString id = QString::fromLatin1(action.id);
        const QString title = QString::fromLatin1(action.title);
        const QString sequence = hotkeySequence(id);
        m_hotkeyRows.append(QVariantMap{{u"id"_s, id},
                                        {u"title"_s, title},
                                        {u"scope"_s, QString::fromLatin1(action.scope)},
                                        {u"detail"_s, QString::fromLatin1(action.detail)},
                                        {u"sequence"_s, sequence}});
        if (!isFunctionKey(sequence))
            continue;
        const QString label = action.shortLabel ? QString::fromLatin1(action.shortLabel) : title;
        m_functionKeyHotbarRows.append(QVariantMap{
            {u"key"_s, sequence}, {u"label"_s, sequence + u' ' + label}, {u"title"_s, title}, {u"id"_s, id}});
    }
    std::stable_sort(m_functionKeyHotbarRows.begin(), m_functionKeyHotbarRows.end(),
                     [](const QVariant &a, const QVariant &b) { return functionKeyNumber(a) < functionKeyNumber(b); });
}

QStringList Hotkeys::shortcutSequences(const QVariant &sequences, bool aliasesOnly) const
{
    QStringList result;
    appendSequences(sequences, aliasesOnly, result);
    result.removeAll(QString());
    result.removeDuplicates();
    return result;
}

void Hotkeys::appendSequences(const QVariant &value, bool aliasesOnly, QStringList &result) const
{
    if (value.metaType() == QMetaType::fromType<QJSValue>())
        return appendSequences(value.value<QJSValue>().toVariant(), aliasesOnly, result);
    if (value.typeId() == QMetaType::QVariantList || value.typeId() == QMetaType::QStringList) {
        const QVariantList list = value.toList();
        for (const QVariant &element : list)
            appendSequences(element, aliasesOnly, result);
        return;
    }
    for (const QKeySequence &sequence : keySequences(value)) {
        const QString text = sequence.toString(QKeySequence::PortableText);
        if (text.isEmpty())
            continue;
        if (!aliasesOnly) {
            result.append(text);
            // Where Shift makes the plus sign, X11 and Wayland report the sign without it.
            result.append(QString(text).replace(u"Shift++"_s, u"+"_s));
        }
        result.append(m_features.actionKeys->aliasesOf(text));
    }
}

bool Hotkeys::isTaken(const QString &sequence, const QString &actionId) const
{
    const ShortcutMap &map = settings.shortcutMap;
    const auto hasIt = [&](const QString &id) { return id != actionId && map.value(id) == sequence; };
    return !sequence.isEmpty() && (std::any_of(map.keyBegin(), map.keyEnd(), hasIt) || isFixedKey(sequence));
}

void Hotkeys::setHotkeySequence(const QString &actionId, const QString &sequence)
{
    ShortcutMap &map = settings.shortcutMap;
    if (!map.contains(actionId))
        return;
    const std::optional<QString> wanted = normalizedSequence(sequence);
    QString refusal;
    if (!wanted)
        refusal = u"Invalid keyboard shortcut"_s;
    else if (*wanted == u"Ctrl+Q" || *wanted == u"Meta+Q")
        refusal = u"Shortcut is reserved for Quit"_s;
    else if (isTaken(*wanted, actionId))
        refusal = u"Shortcut is already assigned"_s;
    if (!refusal.isEmpty()) {
        tell(refusal);
        return;
    }
    if (map.value(actionId) == *wanted)
        return;
    map[actionId] = *wanted;
    commit(wanted->isEmpty() ? u"Shortcut cleared"_s : u"Shortcut updated"_s);
}

void Hotkeys::resetHotkeySequence(const QString &actionId)
{
    const ShortcutMap defaults = defaultHotkeySequences();
    if (!defaults.contains(actionId))
        return;
    settings.shortcutMap[actionId] = defaults.value(actionId);
    commit(u"Shortcut reset"_s);
}

void Hotkeys::resetAllHotkeys()
{
    settings.shortcutMap = defaultHotkeySequences();
    m_features.actionKeys->forgetEverything();
    commit(u"All shortcuts reset"_s);
    Q_EMIT m_notify.actionKeyCalibrationChanged();
    Q_EMIT m_notify.actionKeyLearningChanged();
}

void Hotkeys::commit(const QString &status)
{
    rebuildHotkeyRows();
    saveSoon();
    tell(status);
}

void Hotkeys::showShortcutsDialog()
{
    m_shortcutsDialogVisible = true;
    tell(u"Keyboard shortcuts visible"_s);
}

void Hotkeys::hideShortcutsDialog()
{
    m_shortcutsDialogVisible = false;
    tell(u"Keyboard shortcuts hidden"_s);
}

void Hotkeys::setFunctionKeyHotbarVisible(bool value)
{
    if (settings.functionKeyHotbarVisible == value)
        return;
    settings.functionKeyHotbarVisible = value;
    Q_EMIT m_notify.changed();
}

void Hotkeys::setFunctionKeyHotbarVisibleAtStartup(bool value)
{
    if (settings.functionKeyHotbarVisibleAtStartup != value)
        settings.functionKeyHotbarVisible = value;
    change(settings.functionKeyHotbarVisibleAtStartup, value, &OperatorSignals::changed);
}

} // namespace kest::qtquick
