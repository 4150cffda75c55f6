#pragma once
#include "base/Feature.h"
#include "music/PlaylistRules.h"
#include "profiles/ProfileSecurityStore.h"

#include <QJsonArray>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

struct ImportedProfile;

/// The DJs' profiles and their passwords. A profile's index is its row: 0 is the built-in one, which is not stored.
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
    /// Nobody has said yet whose night this is, and the operator's window waits for that.
    bool startupProfileSelectionRequired() const { return m_profileChoiceOpen; }
    /// New passwords cannot be kept.
    bool profileSecurityLocked() const { return security.isLocked(); }
    /// Why profiles stay shut and what helps; empty while every password is known.
    QString profileSecurityStatus() const;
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
    QVariantMap preflightDJProfileImport(const QString &path) const;
    bool importDJProfile(const QString &path, bool createNewProfile = false, const QString &newProfileName = {});
    QString suggestedDJProfileImportName(const QString &importedName) const;

    /// Copies the current preferences into the selected profile and its loaded venue. The next save stores them.
    void syncActiveProfileSettings();
    void rebuildDJProfileRows();

    bool isProtected(const QString &profileId) const;

    // For the operations on venues
    /// Empty for the built-in profile and for a malformed index.
    QJsonObject storedProfile(int index) const;
    QJsonObject selectedProfile() const { return storedProfile(selectedIndex()); }
    int selectedIndex() const;
    void replaceProfile(int index, const QJsonObject &profile);
    /// The selected profile needs no password for this. Says so when it is the wrong one.
    bool mayEdit(const QJsonObject &profile, const QString &password);
    bool mayChangeSelectedProfile() const;
    /// From now on this is the profile in use. Its settings are not applied.
    void use(const QJsonObject &profile);
    /// The same with no venue loaded.
    void select(const QJsonObject &profile);
    /// How every change of profiles or venues ends: rows, disk, windows. An empty status leaves what was said.
    void commit(const QString &status = {});

    /// What stays between nights.
    struct Settings
    {
        QString profileName = u"Default"_s;
        bool showProfileChooserAtStartup = true;
        QJsonArray djProfiles; ///< "id", "name", "settings", "venues" and "defaultVenueId" of each stored profile.
        QString selectedDJProfileId = u"default"_s;
        QStringList shutProfileIds; ///< They have a password, and nobody knows it any more.
    } settings;

    ProfileSecurityStore security;

private:
    static QString limitMessage() { return u"Profile limit reached"_s; }
    bool isListFull() const;
    bool checkPassword(const QJsonObject &profile, const QString &password);
    /// Says so when a new password cannot be kept.
    bool canKeepPassword(const QString &password);
    void setPassword(const QString &profileId, const QString &password);
    QJsonObject builtInProfile() const;
    void useEdited(const QJsonObject &profile);
    void keepPlaylists();
    Playlists leavePlaylists();
    ImportedProfile readImport(const QString &path) const;

    bool m_profilesDialogVisible = false;
    bool m_profileChoiceOpen = true;
    bool m_selectedInThisRun = false; ///< Else the selection is that of the last run.
    QVariantList m_djProfileRows;
};

} // namespace kest::qtquick
