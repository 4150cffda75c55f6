#include "profiles/DjProfiles.h"

#include "appearance/ThemePresets.h"
#include "operator/OperatorWindows.h"
#include "profiles/DjVenues.h"
#include "profiles/ProfileList.h"
#include "profiles/ProfilePasswords.h"
#include "settings/Settings.h"
#include "settings/StartupRules.h"

#include <QTimer>

namespace kest::qtquick {

namespace {

/// The program has no window yet in which a profile can be chosen. An operator's window that waited for it could
/// neither be used nor closed, so the run goes on with the profile of the last one.
constexpr bool hasProfileChooserWindow = false;

} // namespace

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
    m_features.settings->saveSettings();
    Q_EMIT m_notify.changed();
}

// --- The choice at the start -----------------------------------------------------------------------------------------

bool DjProfiles::startupProfileSelectionRequired() const
{
    return hasProfileChooserWindow && m_profileChoiceOpen;
}

void DjProfiles::setShowProfileChooserAtStartup(bool value)
{
    if (settings.showProfileChooserAtStartup == value)
        return;
    settings.showProfileChooserAtStartup = value;
    m_profileChoiceOpen = profileChooserRequiredAtStartup(m_profileChoiceOpen, security.isLocked(), value);
    say(value ? u"Profile chooser will show at startup"_s : u"Profile chooser hidden at startup"_s);
    m_features.settings->saveSettings();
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

/// While the choice is open the selection is only that of the last run, and whoever sits at the desk has given no
/// password for it.
bool DjProfiles::mayChangeSelectedProfile() const
{
    const QString &id = settings.selectedDJProfileId;
    if (id == defaultProfileId || startupProfileSelectionRequired())
        return false;
    return !m_profileChoiceOpen || !hasProfilePassword(security.document, id);
}

void DjProfiles::rebuildDJProfileRows()
{
    const DjProfileRows built =
        buildDJProfileRows(settings.djProfiles, m_features.settings->defaultDJProfileSettings(),
                           settings.selectedDJProfileId, themePresetCollection(), themePresetIds(),
                           [this](const QString &id) { return hasProfilePassword(security.document, id); });
    m_djProfileRows = built.rows;
    settings.selectedDJProfileId = built.selectedId;
}

void DjProfiles::showProfilesDialog()
{
    m_profilesDialogVisible = true;
    rebuildDJProfileRows();
    tell(u"Kest profiles visible"_s);
}

void DjProfiles::hideProfilesDialog() {}

void DjProfiles::createDJProfile(const QString &, const QString &) {}

void DjProfiles::renameDJProfile(int, const QString &, const QString &) {}

void DjProfiles::saveDJProfile(int, const QString &, const QString &, const QString &) {}

bool DjProfiles::loadDJProfile(int, const QString &)
{
    return {};
}

void DjProfiles::deleteDJProfile(int, const QString &) {}

void DjProfiles::exportDJProfile(int, const QString &) {}

QVariantMap DjProfiles::preflightDJProfileImport(const QString &)
{
    return {};
}

bool DjProfiles::importDJProfile(const QString &, bool, const QString &)
{
    return {};
}

QString DjProfiles::suggestedDJProfileImportName(const QString &)
{
    return {};
}

} // namespace kest::qtquick
