#include "profiles/DjProfiles.h"

#include "settings/Settings.h"

namespace kest::qtquick {

void DjProfiles::setProfileName(const QString &value)
{
    change(settings.profileName, value, &OperatorSignals::changed);
}

void DjProfiles::setShowProfileChooserAtStartup(bool value)
{
    if (settings.showProfileChooserAtStartup == value)
        return;
    settings.showProfileChooserAtStartup = value;
    // Switching it off releases a choice that is still open, unless nobody may choose.
    m_startupProfileSelectionRequired = m_startupProfileSelectionRequired && (value || security.isLocked());
    say(value ? QStringLiteral("Profile chooser will show at startup")
              : QStringLiteral("Profile chooser hidden at startup"));
    m_features.settings->saveSettings();
    Q_EMIT m_notify.changed();
}

void DjProfiles::showProfilesDialog() {}

void DjProfiles::hideProfilesDialog() {}

void DjProfiles::completeStartupProfileSelection() {}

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

void DjProfiles::syncActiveProfileSettings() {}

} // namespace kest::qtquick
