#pragma once
#include <QJsonObject>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// The "venues" of a stored profile: "id", "name", "settings", and "repository" or "sharedRepositoryId" of each.

constexpr qsizetype maximumVenues = 100;

/// It has an id and settings. Only such a venue has a row and can be loaded.
bool isUsableVenue(const QJsonValue &venue);
/// The others stand last, so that a row's number is its venue's.
QJsonObject withUsableVenuesFirst(QJsonObject profile);
QString venueName(const QJsonObject &venue);

QVariantList buildDJVenueRows(const QJsonObject &profile, const QJsonObject &sharedRepositories,
                              const QString &selectedVenueId);

/// Venues whose names give the same key share one session.
QString sharedVenueRepositoryKey(const QString &venueName);
/// Merges the session into the repository of the venue's name and links the two, or makes it the venue's own.
void applyVenueSharing(QJsonObject &venue, bool shared, const QJsonObject &session, QJsonObject &sharedRepositories);

} // namespace kest::qtquick
