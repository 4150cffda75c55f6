#pragma once
#include "base/Feature.h"

#include <QString>
#include <QStringList>
#include <QVariant>

class QKeyEvent;
class QTimer;

namespace kest::qtquick {

/// Which windows are open, and on which screen they appear.
class OperatorWindows : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    QObject *focusedWindow() const;
    QString appVersion() const;
    QString appReleaseDate() const;

    // Dialogs
    bool settingsDialogVisible() const { return m_settingsDialogVisible; }
    void showSettingsDialog();
    void hideSettingsDialog();
    int settingsPaneIndex() const { return settings.settingsPaneIndex; }
    void setSettingsPaneIndex(int value);
    bool aboutDialogVisible() const { return m_aboutDialogVisible; }
    void showAboutDialog();
    void hideAboutDialog();
    void bringAllWindowsToFront();
    void bringOperatorWindowForward();

    // For the file and folder choosers
    QVariantList chooserPlaces() const;
    /// "folder", "file", "new" for a free name in a folder that exists, else empty, as on a drive that does not answer.
    QString pathKind(const QString &path) const;
    /// A FolderListing that lives as long as its owner.
    QObject *newFolderListing(QObject *owner) const;

    // The monitor for dialogs; -1 is automatic
    int dialogScreenIndex() const { return settings.dialogScreenIndex; }
    void setDialogScreenIndex(int value);
    QStringList dialogScreenNames() const;
    QVariantList dialogScreenRows() const;
    int dialogScreenX() const;
    int dialogScreenY() const;
    int dialogScreenWidth() const;
    int dialogScreenHeight() const;

    // How the program opens and closes
    QString operatorWindowOpenMode() const { return settings.operatorWindowOpenMode; }
    void setOperatorWindowOpenMode(const QString &value);
    QVariantMap startupOpenWindows() const { return settings.startupOpenWindows; }
    bool startupOpenWindowEnabled(const QString &key) const;
    void setStartupOpenWindow(const QString &key, bool enabled);
    /// Opens the windows chosen for the start, once in a run and never before the start-up profile is chosen.
    void openStartupWindows();
    bool quitProtectionEnabled() const { return settings.quitProtectionEnabled; }
    void setQuitProtectionEnabled(bool value);

    // The karaoke panel shows the lyrics, the equalizer or the remote requests
    bool equalizerVisible() const { return m_equalizerVisible; }
    bool remoteRequestsVisible() const { return m_remoteRequestsVisible; }
    void toggleKaraokePanelMode();
    void showEqualizer();
    void showPanel(bool equalizer, bool remoteRequests, const QString &status);

    // A question that opens while the operator types on
    /// What was typed for something else is no answer: no key counts until none was pressed for a moment.
    void keepTypingFromQuestion(bool open);
    /// Looks at every key of the program, also while no such question is open.
    bool withholdKey(const QKeyEvent &key);

    bool safetyMode() const { return settings.safetyMode; }
    void setSafetyMode(bool value);
    bool showRemainingTime() const { return settings.showRemainingTime; }
    void setShowRemainingTime(bool value);

    /// What stays between nights.
    struct Settings
    {
        bool showRemainingTime = false;
        bool safetyMode = true;
        int dialogScreenIndex = -1;
        int settingsPaneIndex = 0;
        QString operatorWindowOpenMode = u"maximized"_s;
        QVariantMap startupOpenWindows;
        bool quitProtectionEnabled = true;
    } settings;

private:
    void setVisible(bool &flag, bool visible, const QString &status);
    void awaitQuietKeys();

    QTimer *m_quietTimer = nullptr; ///< Runs while a question gets no key.
    int m_quietTicksLeft = 0;
    int m_lastKey = 0;
    quint64 m_lastRelease = 0;
    bool m_equalizerVisible = false;
    bool m_remoteRequestsVisible = false;
    bool m_settingsDialogVisible = false;
    bool m_aboutDialogVisible = false;
    bool m_startupWindowsOpened = false;
};

QString normalizeWindowOpenMode(const QString &mode);

} // namespace kest::qtquick
