#pragma once
#include "base/Feature.h"
#include "hotkeys/HotkeyActions.h"

#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The keyboard actions and their keys.
class Hotkeys : public Feature
{
public:
    using Feature::Feature;

    void start() override { rebuildHotkeyRows(); }

    QVariantList hotkeyRows() const { return m_hotkeyRows; }
    QVariantList functionKeyHotbarRows() const { return m_functionKeyHotbarRows; }
    QString hotkeySequence(const QString &actionId) const { return settings.shortcutMap.value(actionId); }
    /// What a shortcut of the window listens to: the given sequences and the action keys that stand for them.
    QStringList shortcutSequences(const QVariant &sequences, bool aliasesOnly = false) const;

    void setHotkeySequence(const QString &actionId, const QString &sequence);
    void resetHotkeySequence(const QString &actionId);
    void resetAllHotkeys();

    bool shortcutsDialogVisible() const { return m_shortcutsDialogVisible; }
    void showShortcutsDialog();
    void hideShortcutsDialog();

    bool functionKeyHotbarVisible() const { return settings.functionKeyHotbarVisible; }
    void setFunctionKeyHotbarVisible(bool value);
    void toggleFunctionKeyHotbar() { setFunctionKeyHotbarVisible(!settings.functionKeyHotbarVisible); }
    bool functionKeyHotbarVisibleAtStartup() const { return settings.functionKeyHotbarVisibleAtStartup; }
    void setFunctionKeyHotbarVisibleAtStartup(bool value);

    /// For whoever assigns the map from outside.
    void rebuildHotkeyRows();

    /// What stays between nights.
    struct Settings
    {
        ShortcutMap shortcutMap = defaultHotkeySequences();
        bool functionKeyHotbarVisibleAtStartup = false;
        bool functionKeyHotbarVisible = false; ///< Not stored: follows the choice above whenever that comes in.
    } settings;

private:
    /// Somebody has that key already, and not only the action itself.
    bool isTaken(const QString &sequence, const QString &actionId) const;
    void appendSequences(const QVariant &value, bool aliasesOnly, QStringList &result) const;
    void commit(const QString &status);

    bool m_shortcutsDialogVisible = false;
    QVariantList m_hotkeyRows;
    QVariantList m_functionKeyHotbarRows;
};

} // namespace kest::qtquick
