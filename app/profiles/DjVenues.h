#pragma once
#include "base/Feature.h"

#include <QString>
#include <QVariant>

#include <QJsonObject>

namespace kest::qtquick {

/// The venues of a profile.
class DjVenues : public Feature
{
public:
    using Feature::Feature;

    QVariantList activeDJVenueRows() const { return m_activeDJVenueRows; }
    QString activeDJVenueName() const { return settings.activeDJVenueName; }

    QVariantList djVenueRows(int profileIndex);
    void createDJVenue(int profileIndex, const QString &name, const QString &currentPassword);
    void saveDJVenue(int profileIndex, int venueIndex, const QString &name, const QString &currentPassword);
    bool loadDJVenue(int profileIndex, int venueIndex, const QString &currentPassword);
    bool loadActiveDJVenue(int venueIndex);
    void deleteDJVenue(int profileIndex, int venueIndex, const QString &currentPassword);
    void setDJVenueShared(int profileIndex, int venueIndex, bool shared, const QString &currentPassword);
    void setDefaultDJVenue(int profileIndex, int venueIndex, const QString &currentPassword);

    /// The saved session of the active venue, empty without one.
    QJsonObject activeVenueSession() const;
    bool storeActiveVenueSession(const QJsonObject &session);
    /// The running event as a venue keeps it.
    QJsonObject currentEventSessionJson() const;

    /// What stays between nights.
    struct Settings
    {
        QString selectedVenueId; ///< Of the selected profile; empty while no venue is loaded.
        QString activeDJVenueName;
        QJsonObject sharedVenueRepositories; ///< Saved sessions that several venues use.
    } settings;

private:
    QVariantList m_activeDJVenueRows;
};

} // namespace kest::qtquick
