#pragma once
#include "operator/Feature.h"
#include "profiles/ProfileSecurityStore.h"

#include <QJsonArray>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The DJs' profiles and their passwords.
class DjProfiles : public Feature
{
public:
    using Feature::Feature;

    bool profilesDialogVisible() const { return m_profilesDialogVisible; }
    QString profileName() const { return settings.profileName; }
    void setProfileName(const QString &value);
    bool showProfileChooserAtStartup() const { return settings.showProfileChooserAtStartup; }
    void setShowProfileChooserAtStartup(bool value);
    bool startupProfileSelectionRequired() const { return m_startupProfileSelectionRequired; }
    bool profileSecurityLocked() const { return security.isLocked(); }
    QString profileSecurityStatus() const { return security.status(); }
    QVariantList djProfileRows() const { return m_djProfileRows; }
    QString selectedDJProfileId() const { return settings.selectedDJProfileId; }

    void showProfilesDialog();
    void hideProfilesDialog();
    void completeStartupProfileSelection();
    void createDJProfile(const QString &name, const QString &password);
    void renameDJProfile(int index, const QString &name, const QString &currentPassword);
    void saveDJProfile(int index, const QString &name, const QString &password, const QString &currentPassword);
    bool loadDJProfile(int index, const QString &password);
    void deleteDJProfile(int index, const QString &password);
    void exportDJProfile(int index, const QString &path);
    QVariantMap preflightDJProfileImport(const QString &path);
    bool importDJProfile(const QString &path, bool createNewProfile = false, const QString &newProfileName = {});
    QString suggestedDJProfileImportName(const QString &importedName);

    /// Copies the current preferences into the selected profile.
    void syncActiveProfileSettings();

    /// What stays between nights.
    struct Settings
    {
        QString profileName = QStringLiteral("Default");
        bool showProfileChooserAtStartup = true;
        QJsonArray djProfiles; ///< "id", "name", "settings", "venues" and "defaultVenueId" of each stored profile.
        QString selectedDJProfileId = QStringLiteral("default");
    } settings;

    ProfileSecurityStore security;

private:
    bool m_profilesDialogVisible = false;
    bool m_startupProfileSelectionRequired = false;
    QVariantList m_djProfileRows;
};

} // namespace kest::qtquick
