#include "profiles/DjProfiles.h"

#include "appearance/ThemePresets.h"
#include "base/Tokens.h"
#include "operator/OperatorWindows.h"
#include "profiles/DjVenues.h"
#include "profiles/ProfileList.h"
#include "profiles/ProfilePasswords.h"
#include "recovery/EventMusic.h"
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
    if (settings.profileName == name)
        return;
    settings.profileName = name;
    say(u"Profile set to %1"_s.arg(name));
    saveNow();
    Q_EMIT m_notify.changed();
}

// --- The choice at the start -----------------------------------------------------------------------------------------

void DjProfiles::setShowProfileChooserAtStartup(bool value)
{
    if (settings.showProfileChooserAtStartup == value)
        return;
    settings.showProfileChooserAtStartup = value;
    m_profileChoiceOpen = profileChooserRequiredAtStartup(m_profileChoiceOpen, security.isLocked(), value);
    say(value ? u"Profile chooser will show at startup"_s : u"Profile chooser hidden at startup"_s);
    saveNow();
    Q_EMIT m_notify.changed();
}

void DjProfiles::completeStartupProfileSelection()
{
    if (!m_profileChoiceOpen || security.isLocked())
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
    const DjProfileRows built =
        buildDJProfileRows(settings.djProfiles, m_features.settings->defaultDJProfileSettings(),
                           settings.selectedDJProfileId, themePresetCollection(), themePresetIds(),
                           [this](const QString &id) { return hasProfilePassword(security.document, id); });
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

bool DjProfiles::ensureUnlocked()
{
    if (security.isLocked())
        tell(security.status());
    return !security.isLocked();
}

bool DjProfiles::checkPassword(const QJsonObject &profile, const QString &password)
{
    if (verifyProfilePassword(security.document, profile, password))
        return true;
    tell(u"Profile password is incorrect"_s);
    return false;
}

bool DjProfiles::mayEdit(const QJsonObject &profile, const QString &password)
{
    return (profile[u"id"] == settings.selectedDJProfileId && mayChangeSelectedProfile()) ||
           checkPassword(profile, password);
}

void DjProfiles::select(const QJsonObject &profile)
{
    settings.selectedDJProfileId = profile[u"id"].toString();
    settings.profileName = profileDisplayName(profile);
    m_selectedInThisRun = true;
    m_features.venues->leaveVenue();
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
    if (!ensureUnlocked())
        return;
    if (isListFull())
        return tell(limitMessage());
    const QString id = newUuid();
    const QJsonObject profile{
        {u"id"_s, id},
        {u"name"_s, normalizeDisplayName(name, u"DJ Profile %1"_s.arg(settings.djProfiles.size() + 1))},
        {u"settings"_s, m_features.settings->currentDJProfileSettings()},
        {u"venues"_s, QJsonArray()}};
    settings.djProfiles.append(profile);
    security.setRecord(id, makePasswordRecord(password));
    select(profile);
    commit(u"Profile created: %1"_s.arg(settings.profileName));
}

void DjProfiles::renameDJProfile(int index, const QString &name, const QString &currentPassword)
{
    if (!ensureUnlocked())
        return;
    QJsonObject profile = storedProfile(index);
    if (profile.isEmpty())
        return tell(u"Default profile cannot be renamed"_s);
    if (!mayEdit(profile, currentPassword))
        return;
    profile[u"name"] = normalizeDisplayName(name, profileDisplayName(profile));
    replaceProfile(index, profile);
    select(profile);
    commit(u"Profile renamed: %1"_s.arg(settings.profileName));
}

void DjProfiles::saveDJProfile(int index, const QString &name, const QString &password, const QString &currentPassword)
{
    if (index == 0)
        return createDJProfile(name, password);
    QJsonObject profile = storedProfile(index);
    if (!ensureUnlocked() || profile.isEmpty() || !mayEdit(profile, currentPassword))
        return;
    profile[u"name"] = normalizeDisplayName(name, profileDisplayName(profile));
    profile[u"settings"] = m_features.settings->currentDJProfileSettings();
    replaceProfile(index, profile);
    security.setRecord(profile.value(u"id").toString(), makePasswordRecord(password));
    select(profile);
    commit(u"Profile saved: %1"_s.arg(settings.profileName));
}

bool DjProfiles::loadDJProfile(int index, const QString &password)
{
    if (!ensureUnlocked())
        return false;
    m_features.settings->flushControlSettings();
    const QJsonObject profile = index == 0 ? builtInProfile() : storedProfile(index);
    if (profile.isEmpty() || (index > 0 && !checkPassword(profile, password)))
        return false;
    DjVenues &venues = *m_features.venues;
    const bool isLastRuns = m_profileChoiceOpen && !m_selectedInThisRun && index == selectedIndex();
    if (isLastRuns && index == 0) { // Default stores nothing: laid over them, it would cost the DJ every preference.
        m_selectedInThisRun = true;
        commit(u"Profile loaded: %1"_s.arg(settings.profileName));
        return true;
    }
    const QString lastVenueId = venues.settings.selectedVenueId;
    const EventMusic lastMusic = eventMusic(m_features);
    // The playlists that the last run left are this DJ's own, and newer than those that the profile has stored.
    const QJsonObject stored = profile[u"settings"].toObject();
    m_features.settings->applyDJProfileSettings(isLastRuns ? stripFillerSettings(stored) : stored);
    m_features.sessionHistory->forgetUnlock();
    if (isLastRuns)
        select(profile);
    const DjVenues::Load venue =
        isLastRuns ? venues.resumeLastNight(lastVenueId, lastMusic) : venues.enterProfile(profile);
    commit(venue == DjVenues::Load::Nothing ? u"Profile loaded: %1"_s.arg(settings.profileName) : QString());
    return true;
}

void DjProfiles::deleteDJProfile(int index, const QString &password)
{
    const QJsonObject profile = storedProfile(index);
    if (!ensureUnlocked() || profile.isEmpty() || !checkPassword(profile, password))
        return;
    if (index == selectedIndex())
        select(builtInProfile());
    security.setRecord(profile[u"id"].toString(), {});
    settings.djProfiles.removeAt(index - 1);
    commit(u"Profile deleted: %1"_s.arg(profile[u"name"].toString(u"DJ Profile"_s)));
}

} // namespace kest::qtquick
