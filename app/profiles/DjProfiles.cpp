#include "profiles/DjProfiles.h"

#include "appearance/ThemePresets.h"
#include "base/Tokens.h"
#include "desk/OperatorWindows.h"
#include "music/MusicPlaylists.h"
#include "profiles/DjVenues.h"
#include "profiles/ProfileList.h"
#include "profiles/ProfilePasswords.h"
#include "remote/RemoteSingers.h"
#include "reports/SessionHistory.h"
#include "settings/Settings.h"
#include "settings/StartupRules.h"

#include <QTimer>

namespace kest::qtquick {

void DjProfiles::start()
{
    m_profileChoiceOpen = startupFlagsAllow(security.isLocked(), settings.showProfileChooserAtStartup);
    rebuildDJProfileRows();
}

void DjProfiles::setProfileName(const QString &value)
{
    const QString name = normalizeProfileName(value);
    change(settings.profileName, name, &OperatorSignals::changed, u"Profile set to %1"_s.arg(name));
}

// --- The choice at the start -----------------------------------------------------------------------------------------

void DjProfiles::setShowProfileChooserAtStartup(bool value)
{
    m_profileChoiceOpen = profileChooserRequiredAtStartup(m_profileChoiceOpen, security.isLocked(), value);
    change(settings.showProfileChooserAtStartup, value, &OperatorSignals::changed,
           value ? u"Profile chooser will show at startup"_s : u"Profile chooser hidden at startup"_s);
}

void DjProfiles::completeStartupProfileSelection()
{
    if (!m_profileChoiceOpen)
        return;
    m_profileChoiceOpen = false;
    Q_EMIT m_notify.changed();
    QTimer::singleShot(0, &m_notify, [this] { m_features.windows->openStartupWindows(); });
}

// --- The stored profiles ---------------------------------------------------------------------------------------------

void DjProfiles::syncActiveProfileSettings()
{
    if (mayChangeSelectedProfile() && storeProfileSettings(settings.djProfiles, settings.selectedDJProfileId,
                                                           m_features.venues->settings.selectedVenueId,
                                                           m_features.settings->currentDJProfileSettings()))
        rebuildDJProfileRows();
}

/// While the choice is open, whoever sits at the desk need not be the DJ of the last run.
bool DjProfiles::mayChangeSelectedProfile() const
{
    return !m_profileChoiceOpen || m_selectedInThisRun;
}

void DjProfiles::rebuildDJProfileRows()
{
    const DjProfileRows built = buildDJProfileRows(
        settings.djProfiles, m_features.settings->defaultDJProfileSettings(), settings.selectedDJProfileId,
        themePresetCollection(), themePresetIds(), [this](const QString &id) { return isProtected(id); },
        settings.shutProfileIds);
    m_djProfileRows = built.rows;
    settings.selectedDJProfileId = built.selectedId;
    m_features.venues->rebuildVenueRows();
}

void DjProfiles::showProfilesDialog()
{
    m_profilesDialogVisible = true;
    rebuildDJProfileRows();
    tell(u"Kest profiles visible"_s);
}

void DjProfiles::hideProfilesDialog()
{
    m_profilesDialogVisible = false;
    tell(u"Kest profiles hidden"_s);
}

// --- What the operations share ---------------------------------------------------------------------------------------

QJsonObject DjProfiles::storedProfile(int index) const
{
    return index > 0 ? settings.djProfiles.at(index - 1).toObject() : QJsonObject();
}

QJsonObject DjProfiles::builtInProfile() const
{
    return {{u"id"_s, defaultProfileId},
            {u"name"_s, u"Default"_s},
            {u"settings"_s, m_features.settings->defaultDJProfileSettings()}};
}

int DjProfiles::selectedIndex() const
{
    return int(positionOfId(settings.djProfiles, settings.selectedDJProfileId)) + 1;
}

void DjProfiles::replaceProfile(int index, const QJsonObject &profile)
{
    settings.djProfiles[index - 1] = profile;
}

bool DjProfiles::isListFull() const
{
    return settings.djProfiles.size() >= maximumProfiles;
}

bool DjProfiles::isProtected(const QString &profileId) const
{
    return hasProfilePassword(security.document, profileId) || settings.shutProfileIds.contains(profileId);
}

QString DjProfiles::profileSecurityStatus() const
{
    if (security.isLocked() || settings.shutProfileIds.isEmpty())
        return security.status();
    return u"Profile security store is missing. Kest cannot load profiles until profile-security.kest is restored."_s;
}

bool DjProfiles::checkPassword(const QJsonObject &profile, const QString &password)
{
    const bool isShut = settings.shutProfileIds.contains(profile[u"id"].toString());
    if (!isShut && verifyProfilePassword(security.document, profile, password))
        return true;
    tell(isShut ? profileSecurityStatus() : u"Profile password is incorrect"_s);
    return false;
}

bool DjProfiles::canKeepPassword(const QString &password)
{
    const bool can = password.isEmpty() || !security.isLocked();
    if (!can)
        tell(security.status());
    return can;
}

void DjProfiles::setPassword(const QString &profileId, const QString &password)
{
    if (security.isLocked())
        return;
    security.setRecord(profileId, makePasswordRecord(password));
    settings.shutProfileIds.removeAll(profileId);
}

bool DjProfiles::mayEdit(const QJsonObject &profile, const QString &password)
{
    return (profile[u"id"] == settings.selectedDJProfileId && mayChangeSelectedProfile()) ||
           checkPassword(profile, password);
}

void DjProfiles::use(const QJsonObject &profile)
{
    settings.selectedDJProfileId = profile[u"id"].toString();
    settings.profileName = profileDisplayName(profile);
    m_selectedInThisRun = true;
}

void DjProfiles::select(const QJsonObject &profile)
{
    m_features.venues->leaveVenue();
    use(profile);
}

/// The loaded venue stays when the profile is the selected one.
void DjProfiles::useEdited(const QJsonObject &profile)
{
    if (profile[u"id"] == settings.selectedDJProfileId)
        return use(profile);
    keepPlaylists();
    select(profile);
}

/// The Music playlists are the DJ's, saved or not: whoever leaves finds them in their profile again.
void DjProfiles::keepPlaylists()
{
    storeProfilePlaylists(settings.djProfiles, settings.selectedDJProfileId,
                          m_features.settings->currentDJProfileSettings());
}

/// Answers those that go along to the next profile: they were made under the built-in one, which stores nothing.
Playlists DjProfiles::leavePlaylists()
{
    keepPlaylists();
    return playlistsOfNoProfile(m_features.playlists->settings.fillerPlaylists, settings.djProfiles);
}

void DjProfiles::commit(const QString &status)
{
    rebuildDJProfileRows();
    if (!status.isEmpty())
        say(status);
    const auto failed = [this] { tell(u"Could not save profiles"_s); };
    if (!m_features.settings->saveOrElse(failed))
        failed();
    refreshPublishedState(); // The regulars and the phones' logins are the venue's.
}

// --- The operations --------------------------------------------------------------------------------------------------

void DjProfiles::createDJProfile(const QString &name, const QString &password)
{
    if (!canKeepPassword(password))
        return;
    if (isListFull())
        return tell(limitMessage());
    const QString id = newUuid();
    const QJsonObject profile{
        {u"id"_s, id},
        {u"name"_s, normalizeDisplayName(name, u"DJ Profile %1"_s.arg(settings.djProfiles.size() + 1))},
        {u"settings"_s, m_features.settings->currentDJProfileSettings()},
        {u"venues"_s, QJsonArray()}};
    keepPlaylists();
    settings.djProfiles.append(profile);
    setPassword(id, password);
    const KestRemoteSingerScope before = m_features.remoteSingers->remoteSingerScope();
    select(profile);
    m_features.remoteSingers->takeSingersFrom(before);
    commit(u"Profile created: %1"_s.arg(settings.profileName));
}

void DjProfiles::renameDJProfile(int index, const QString &name, const QString &currentPassword)
{
    QJsonObject profile = storedProfile(index);
    if (profile.isEmpty())
        return tell(u"Default profile cannot be renamed"_s);
    if (!mayEdit(profile, currentPassword))
        return;
    profile[u"name"] = normalizeDisplayName(name, profileDisplayName(profile));
    replaceProfile(index, profile);
    useEdited(profile);
    commit(u"Profile renamed: %1"_s.arg(settings.profileName));
}

void DjProfiles::saveDJProfile(int index, const QString &name, const QString &password, const QString &currentPassword)
{
    if (index == 0)
        return createDJProfile(name, password);
    QJsonObject profile = storedProfile(index);
    if (!canKeepPassword(password) || profile.isEmpty() || !mayEdit(profile, currentPassword))
        return;
    profile[u"name"] = normalizeDisplayName(name, profileDisplayName(profile));
    profile[u"settings"] = m_features.settings->currentDJProfileSettings();
    replaceProfile(index, profile);
    setPassword(profile.value(u"id").toString(), password);
    useEdited(profile);
    commit(u"Profile saved: %1"_s.arg(settings.profileName));
}

bool DjProfiles::loadDJProfile(int index, const QString &password)
{
    m_features.settings->flushControlSettings();
    if (index != 0 && (storedProfile(index).isEmpty() || !checkPassword(storedProfile(index), password)))
        return false;
    m_features.sessionHistory->forgetUnlock();
    const bool isLastRuns = m_profileChoiceOpen && !m_selectedInThisRun && index == selectedIndex();
    if (isLastRuns) { // The settings are as that run left them, and newer than those that the profile has stored.
        m_selectedInThisRun = true;
        m_features.venues->resumeLastRun();
        commit(u"Profile loaded: %1"_s.arg(settings.profileName));
        return true;
    }
    const Playlists others = leavePlaylists();
    const QJsonObject wanted = index == 0 ? builtInProfile() : storedProfile(index);
    m_features.settings->applyDJProfileSettings(wanted[u"settings"].toObject());
    m_features.playlists->addPlaylists(others);
    const DjVenues::Load venue = m_features.venues->enterProfile(wanted);
    commit(venue == DjVenues::Load::Nothing ? u"Profile loaded: %1"_s.arg(settings.profileName) : QString());
    return true;
}

void DjProfiles::deleteDJProfile(int index, const QString &password)
{
    const QJsonObject profile = storedProfile(index);
    if (profile.isEmpty() || !checkPassword(profile, password))
        return;
    if (index == selectedIndex())
        select(builtInProfile());
    setPassword(profile[u"id"].toString(), {});
    settings.djProfiles.removeAt(index - 1);
    commit(u"Profile deleted: %1"_s.arg(profile[u"name"].toString(u"DJ Profile"_s)));
}

} // namespace kest::qtquick
