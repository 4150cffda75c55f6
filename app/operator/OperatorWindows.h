#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>
#include <QVariant>

class QObject;

namespace kest::qtquick {

/// Which windows are open, and on which screen they appear.
class OperatorWindows : public Feature
{
public:
    using Feature::Feature;

    QObject *focusedWindow() const { return m_focusedWindow; }
    QString appVersion() const;
    QString appReleaseDate() const;
    bool showRemainingTime() const { return settings.showRemainingTime; }
    void setShowRemainingTime(bool value);
    bool safetyMode() const { return settings.safetyMode; }
    void setSafetyMode(bool value);
    bool equalizerVisible() const { return m_equalizerVisible; }
    bool remoteRequestsVisible() const { return m_remoteRequestsVisible; }
    bool settingsDialogVisible() const { return m_settingsDialogVisible; }
    bool aboutDialogVisible() const { return m_aboutDialogVisible; }
    QVariantMap startupOpenWindows() const { return m_startupOpenWindows; }
    QStringList dialogScreenNames() const { return m_dialogScreenNames; }
    QVariantList dialogScreenRows() const { return m_dialogScreenRows; }
    int dialogScreenIndex() const { return settings.dialogScreenIndex; }
    void setDialogScreenIndex(int value);
    int settingsPaneIndex() const { return settings.settingsPaneIndex; }
    void setSettingsPaneIndex(int value);
    int dialogScreenX() const { return m_dialogScreenX; }
    int dialogScreenY() const { return m_dialogScreenY; }
    int dialogScreenWidth() const { return m_dialogScreenWidth; }
    int dialogScreenHeight() const { return m_dialogScreenHeight; }
    QString operatorWindowOpenMode() const { return settings.operatorWindowOpenMode; }
    void setOperatorWindowOpenMode(const QString &value);
    bool quitProtectionEnabled() const { return settings.quitProtectionEnabled; }
    void setQuitProtectionEnabled(bool value);

    void toggleKaraokePanelMode();
    void showSettingsDialog();
    void hideSettingsDialog();
    void showAboutDialog();
    void hideAboutDialog();
    void openStartupWindows();
    void bringAllWindowsToFront();
    void setStartupOpenWindow(const QString &key, bool enabled);
    bool startupOpenWindowEnabled(const QString &key);
    void showEqualizer();

    /// What stays between nights.
    struct Settings
    {
        bool showRemainingTime = false;
        bool safetyMode = true;
        int dialogScreenIndex = -1;
        int settingsPaneIndex = 0;
        QString operatorWindowOpenMode = QStringLiteral("maximized");
        bool quitProtectionEnabled = true;
    } settings;

private:
    QObject *m_focusedWindow = nullptr;
    bool m_equalizerVisible = false;
    bool m_remoteRequestsVisible = false;
    bool m_settingsDialogVisible = false;
    bool m_aboutDialogVisible = false;
    QVariantMap m_startupOpenWindows;
    QStringList m_dialogScreenNames;
    QVariantList m_dialogScreenRows;
    int m_dialogScreenX = 0;
    int m_dialogScreenY = 0;
    int m_dialogScreenWidth = 0;
    int m_dialogScreenHeight = 0;
};

} // namespace kest::qtquick
