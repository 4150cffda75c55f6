#include "profiles/DjVenues.h"

#include "profiles/DjProfiles.h"
#include "profiles/VenueSessions.h"

namespace kest::qtquick {

QVariantList DjVenues::djVenueRows(int)
{
    return {};
}

void DjVenues::createDJVenue(int, const QString &, const QString &) {}

void DjVenues::saveDJVenue(int, int, const QString &, const QString &) {}

bool DjVenues::loadDJVenue(int, int, const QString &)
{
    return {};
}

bool DjVenues::loadActiveDJVenue(int)
{
    return {};
}

void DjVenues::deleteDJVenue(int, int, const QString &) {}

void DjVenues::setDJVenueShared(int, int, bool, const QString &) {}

void DjVenues::setDefaultDJVenue(int, int, const QString &) {}

QJsonObject DjVenues::activeVenueSession() const
{
    const auto &profiles = m_features.profiles->settings;
    return venueSessionDocument(findVenue(profiles.djProfiles, profiles.selectedDJProfileId, settings.selectedVenueId),
                                settings.sharedVenueRepositories);
}

bool DjVenues::storeActiveVenueSession(const QJsonObject &session)
{
    auto &profiles = m_features.profiles->settings;
    if (!storeProfileVenueSession(profiles.djProfiles, profiles.selectedDJProfileId, settings.selectedVenueId, session,
                                  settings.sharedVenueRepositories))
        return false;
    m_features.profiles->rebuildDJProfileRows();
    return true;
}

QJsonObject DjVenues::currentEventSessionJson() const
{
    return eventSessionJson(m_features.core.get());
}

} // namespace kest::qtquick
