#pragma once
#include "base/Feature.h"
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

    void start() override;

    bool profilesDialogVisible() const { return m_profilesDialogVisible; }
    QString profileName() const { return settings.profileName; }
    void setProfileName(const QString &value);
    bool showProfileChooserAtStartup() const { return settings.showProfileChooserAtStartup; }
    void setShowProfileChooserAtStartup(bool value);
    /// Nobody has said yet whose night this is.
    bool isProfileChoiceOpen() const { return m_profileChoiceOpen; }
    /// The operator's window waits for that choice.
    bool startupProfileSelectionRequired() const;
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

    /// Copies the current preferences into the selected profile and its loaded venue. The next save stores them.
    void syncActiveProfileSettings();
    void rebuildDJProfileRows();

    /// What stays between nights.
    struct Settings
    {
        QString profileName = u"Default"_s;
        bool showProfileChooserAtStartup = true;
        QJsonArray djProfiles; ///< "id", "name", "settings", "venues" and "defaultVenueId" of each stored profile.
        QString selectedDJProfileId = u"default"_s;
    } settings;

    ProfileSecurityStore security;

private:
    bool mayChangeSelectedProfile() const;

    bool m_profilesDialogVisible = false;
    bool m_profileChoiceOpen = true;
    QVariantList m_djProfileRows;
};

} // namespace kest::qtquick
