#pragma once
#include "base/Feature.h"
#include "profiles/VenueSessions.h"

#include <QString>
#include <QVariant>

#include <QJsonObject>

class QTimer;

namespace kest::qtquick {

/// The venues of a profile.
class DjVenues : public Feature
{
public:
    using Feature::Feature;

    void start() override;

    QVariantList activeDJVenueRows() const { return m_activeDJVenueRows; }
    QString activeDJVenueName() const { return settings.activeDJVenueName; }

    QVariantList djVenueRows(int profileIndex) const;
    void createDJVenue(int profileIndex, const QString &name, const QString &currentPassword);
    /// Stores the present settings and the running event there. An empty event leaves the last night as it is.
    void saveDJVenue(int profileIndex, int venueIndex, const QString &name, const QString &currentPassword);
    bool loadDJVenue(int profileIndex, int venueIndex, const QString &currentPassword);
    bool loadActiveDJVenue(int venueIndex);
    void deleteDJVenue(int profileIndex, int venueIndex, const QString &currentPassword);
    void setDJVenueShared(int profileIndex, int venueIndex, bool shared, const QString &currentPassword);
    void setDefaultDJVenue(int profileIndex, int venueIndex, const QString &currentPassword);

    // For the operations on profiles, which save and announce afterwards
    /// With Done and Refused the status has been said.
    enum class Load { Done, Nothing, Refused };
    /// Selects the profile and loads its default venue. While a restore or the library is under way, the venue follows
    /// once they have ended, without its last night when singers were added meanwhile.
    Load enterProfile(const QJsonObject &profile);
    /// The DJ of the last run is back and finds everything as it was. Where nobody waits to sing, the default venue's
    /// last night returns, unless that run ended at another venue.
    void resumeLastRun();
    void leaveVenue();
    void rebuildVenueRows();

    /// The saved session of the active venue, empty without one.
    QJsonObject activeVenueSession() const;
    /// Answers false when no venue is loaded, or it may not be changed now.
    bool storeActiveVenueSession(const QJsonObject &session);
    /// The running event as a venue keeps it.
    QJsonObject currentEventSessionJson();

    /// What stays between nights.
    struct Settings
    {
        QString selectedVenueId; ///< Of the selected profile; empty while no venue is loaded.
        QString activeDJVenueName;
        QJsonObject sharedVenueRepositories; ///< Saved sessions that several venues use.
    } settings;

private:
    struct Opened;
    enum class Waiting { Nothing, LastNight, DefaultVenue };

    /// Nothing for a malformed index or a wrong password.
    std::optional<Opened> open(int profileIndex, int venueIndex, const QString &password);
    void store(Opened opened);
    void storePresent(Opened opened, const QString &name);
    void select(const QJsonObject &profile, const QJsonObject &venue);
    bool isLoaded(const Opened &opened) const;
    QJsonObject venueOfSelectedProfile(const QString &venueId) const;

    Load loadDefaultVenue();
    bool cameWhileWaiting() const;
    enum class Bring { LastNight, SettingsOnly };
    Load load(const QJsonObject &profile, const QJsonObject &venue, Bring bring = Bring::LastNight);
    bool restoreVenueSession(QJsonObject session);
    bool isHeldByItsVenue();
    void bringLastNight();
    bool isEventSettled() const;
    bool holdsNight() const;
    void followSettledEvent();

    QVariantList m_activeDJVenueRows;
    EventSessionWriter m_sessionWriter;
    QTimer *m_eventWatch = nullptr; ///< Runs while a venue waits for a restore or the library.
    Waiting m_waiting = Waiting::Nothing;
    qint64 m_waitingSince = 0; ///< Of the default venue; milliseconds since 1970.
};

} // namespace kest::qtquick
