#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The keyboard actions and their keys.
class Hotkeys : public Feature
{
public:
    using Feature::Feature;

    bool shortcutsDialogVisible() const { return m_shortcutsDialogVisible; }
    QVariantList hotkeyRows() const { return m_hotkeyRows; }
    QVariantList functionKeyHotbarRows() const { return m_functionKeyHotbarRows; }
    bool functionKeyHotbarVisible() const { return settings.functionKeyHotbarVisible; }
    void setFunctionKeyHotbarVisible(bool value);
    bool functionKeyHotbarVisibleAtStartup() const { return settings.functionKeyHotbarVisibleAtStartup; }
    void setFunctionKeyHotbarVisibleAtStartup(bool value);

    void showShortcutsDialog();
    void hideShortcutsDialog();
    QString hotkeySequence(const QString &actionId);
    QStringList shortcutSequences(const QVariant &sequences, bool aliasesOnly = false);
    void setHotkeySequence(const QString &actionId, const QString &sequence);
    void resetHotkeySequence(const QString &actionId);
    void resetAllHotkeys();
    void toggleFunctionKeyHotbar();

    /// What stays between nights.
    struct Settings
    {
        bool functionKeyHotbarVisible = false;
        bool functionKeyHotbarVisibleAtStartup = false;
    } settings;

private:
    bool m_shortcutsDialogVisible = false;
    QVariantList m_hotkeyRows;
    QVariantList m_functionKeyHotbarRows;
};

} // namespace kest::qtquick
