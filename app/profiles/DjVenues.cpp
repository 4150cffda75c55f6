#include "profiles/DjVenues.h"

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

bool DjVenues::storeActiveVenueSession(const QJsonObject &)
{
    return false;
}

} // namespace kest::qtquick
