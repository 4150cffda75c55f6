#include "profiles/DjProfiles.h"

namespace kest::qtquick {

void DjProfiles::setProfileName(const QString &value)
{
    change(settings.profileName, value, &OperatorSignals::changed);
}

void DjProfiles::setShowProfileChooserAtStartup(bool value)
{
    change(settings.showProfileChooserAtStartup, value, &OperatorSignals::changed);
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
