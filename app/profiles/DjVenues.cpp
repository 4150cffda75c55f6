#include "profiles/DjVenues.h"

#include "base/Tokens.h"
#include "desk/SessionIdentity.h"
#include "library/MediaIndexing.h"
#include "playback/CurrentSong.h"
#include "profiles/DjProfiles.h"
#include "profiles/ProfileList.h"
#include "profiles/StoredSession.h"
#include "profiles/VenueList.h"
#include "profiles/VenueSessions.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventRecoveryDocument.h"
#include "recovery/EventSnapshot.h"
#include "remote/RemoteSingers.h"
#include "rotation/SingerRotation.h"
#include "settings/Settings.h"

#include <QDateTime>
#include <QTimer>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

const QString venuesKey = u"venues"_s;
const QString settingsKey = u"settings"_s;
const QString defaultVenueKey = u"defaultVenueId"_s;

QJsonObject defaultVenueOf(const QJsonObject &profile)
{
    return findVenue(QJsonArray{profile}, profile[u"id"].toString(), profile[defaultVenueKey].toString());
}

} // namespace

/// A copy of one venue and of its profile, to be changed and stored.
struct DjVenues::Opened
{
    int profileIndex;
    int venueIndex;
    QJsonObject profile;
    QJsonObject venue;

    QString id() const { return venue[u"id"].toString(); }
};

void DjVenues::start()
{
    m_eventWatch = new QTimer(&m_notify);
    m_eventWatch->setInterval(100ms);
    QObject::connect(m_eventWatch, &QTimer::timeout, &m_notify, [this] { followSettledEvent(); });
}

// --- The list --------------------------------------------------------------------------------------------------------

QVariantList DjVenues::djVenueRows(int profileIndex) const
{
    return buildDJVenueRows(m_features.profiles->storedProfile(profileIndex), settings.sharedVenueRepositories,
                            settings.selectedVenueId);
}

void DjVenues::rebuildVenueRows()
{
    m_activeDJVenueRows = djVenueRows(m_features.profiles->selectedIndex());
}

std::optional<DjVenues::Opened> DjVenues::open(int profileIndex, int venueIndex, const QString &password)
{
    const QJsonObject profile = m_features.profiles->storedProfile(profileIndex);
    if (profile.isEmpty() || !m_features.profiles->mayEdit(profile, password))
        return std::nullopt;
    const QJsonValue venue = profile[venuesKey].toArray().at(venueIndex);
    return venue.isObject() ? std::optional(Opened{profileIndex, venueIndex, profile, venue.toObject()}) : std::nullopt;
}

void DjVenues::store(Opened opened)
{
    QJsonArray venues = opened.profile.value(venuesKey).toArray();
    if (opened.venueIndex < venues.size())
        venues[opened.venueIndex] = opened.venue;
    else
        venues.append(opened.venue);
    opened.profile[venuesKey] = venues;
    m_features.profiles->replaceProfile(opened.profileIndex, withUsableVenuesFirst(opened.profile));
}

void DjVenues::select(const QJsonObject &profile, const QJsonObject &venue)
{
    leaveVenue();
    m_features.profiles->use(profile);
    settings.selectedVenueId = venue[u"id"].toString();
    settings.activeDJVenueName = venueName(venue);
}

void DjVenues::leaveVenue()
{
    m_waiting = Waiting::Nothing;
    settings.selectedVenueId.clear();
    settings.activeDJVenueName.clear();
}

void DjVenues::storePresent(Opened opened, const QString &name)
{
    opened.venue[u"name"] = name;
    opened.venue[settingsKey] = stripFillerSettings(m_features.settings->currentDJProfileSettings());
    const bool hasNight = hasEventContent(m_features.core.get());
    if (hasNight || venueSessionDocument(opened.venue, settings.sharedVenueRepositories).isEmpty()) {
        m_features.currentSong->fileCompletedPerformance(); // The night's last song has no next one to file it.
        storeVenueSession(opened.venue, currentEventSessionJson(), settings.sharedVenueRepositories);
    }
    store(opened);
    const KestRemoteSingerScope before = m_features.remoteSingers->remoteSingerScope();
    select(opened.profile, opened.venue);
    m_features.remoteSingers->takeSingersFrom(before);
}

void DjVenues::createDJVenue(int profileIndex, const QString &name, const QString &currentPassword)
{
    const QJsonObject profile = m_features.profiles->storedProfile(profileIndex);
    if (profile.isEmpty())
        return tell(u"Select a saved DJ profile before creating venues"_s);
    if (!m_features.profiles->mayEdit(profile, currentPassword))
        return;
    const int count = int(profile[venuesKey].toArray().size());
    if (count >= maximumVenues)
        return tell(u"Venue limit reached"_s);
    storePresent({profileIndex, count, profile, {{u"id"_s, newUuid()}}},
                 normalizeDisplayName(name, u"Venue %1"_s.arg(count + 1)));
    m_features.profiles->commit(u"Venue created: %1"_s.arg(settings.activeDJVenueName));
}

void DjVenues::saveDJVenue(int profileIndex, int venueIndex, const QString &name, const QString &currentPassword)
{
    const auto opened = open(profileIndex, venueIndex, currentPassword);
    if (!opened)
        return;
    const bool keepsLastNight = !hasEventContent(m_features.core.get()) &&
                                hasEventContent(venueSessionDocument(opened->venue, settings.sharedVenueRepositories));
    storePresent(*opened, normalizeDisplayName(name, venueName(opened->venue)));
    const QString status = keepsLastNight ? u"Venue saved: %1. Its last night is kept"_s : u"Venue saved: %1"_s;
    m_features.profiles->commit(status.arg(settings.activeDJVenueName));
}

void DjVenues::deleteDJVenue(int profileIndex, int venueIndex, const QString &currentPassword)
{
    auto opened = open(profileIndex, venueIndex, currentPassword);
    if (!opened)
        return;
    QJsonArray venues = opened->profile.value(venuesKey).toArray();
    venues.removeAt(venueIndex);
    opened->profile[venuesKey] = venues;
    if (opened->profile.value(defaultVenueKey) == opened->id())
        opened->profile.remove(defaultVenueKey);
    m_features.profiles->replaceProfile(profileIndex, opened->profile);
    if (isLoaded(*opened))
        leaveVenue();
    m_features.profiles->commit(u"Venue deleted: %1"_s.arg(venueName(opened->venue)));
}

void DjVenues::setDefaultDJVenue(int profileIndex, int venueIndex, const QString &currentPassword)
{
    auto opened = open(profileIndex, venueIndex, currentPassword);
    if (!opened || opened->id().isEmpty())
        return;
    opened->profile[defaultVenueKey] = opened->id();
    store(*opened);
    m_features.profiles->commit(u"Default venue set: %1"_s.arg(venueName(opened->venue)));
}

void DjVenues::setDJVenueShared(int profileIndex, int venueIndex, bool shared, const QString &currentPassword)
{
    auto opened = open(profileIndex, venueIndex, currentPassword);
    if (!opened)
        return;
    QJsonObject session = venueSessionDocument(opened->venue, settings.sharedVenueRepositories);
    // Tonight's singers have nothing to do with another place, and an empty event would take the last night's songs.
    if (isLoaded(*opened) && hasEventContent(m_features.core.get()))
        session = mergeVenueSession(session, currentEventSessionJson());
    applyVenueSharing(opened->venue, shared, session, settings.sharedVenueRepositories);
    store(*opened);
    const QString status = shared ? u"Venue sharing enabled: %1"_s : u"Venue sharing disabled: %1"_s;
    m_features.profiles->commit(status.arg(venueName(opened->venue)));
}

bool DjVenues::isLoaded(const Opened &opened) const
{
    return opened.profileIndex == m_features.profiles->selectedIndex() && !opened.id().isEmpty() &&
           opened.id() == settings.selectedVenueId;
}

// --- Loading ---------------------------------------------------------------------------------------------------------

bool DjVenues::loadDJVenue(int profileIndex, int venueIndex, const QString &currentPassword)
{
    const auto opened = open(profileIndex, venueIndex, currentPassword);
    if (!opened || load(opened->profile, opened->venue) != Load::Done)
        return false;
    m_features.profiles->commit();
    return true;
}

bool DjVenues::loadActiveDJVenue(int venueIndex)
{
    if (const int profileIndex = m_features.profiles->selectedIndex(); profileIndex > 0)
        return loadDJVenue(profileIndex, venueIndex, {});
    tell(u"Default profile has no saved venues"_s);
    return false;
}

DjVenues::Load DjVenues::load(const QJsonObject &profile, const QJsonObject &venue, Bring bring)
{
    if (!isUsableVenue(venue))
        return Load::Nothing;
    if (bring == Bring::LastNight &&
        !restoreVenueSession(venueSessionDocument(venue, settings.sharedVenueRepositories)))
        return Load::Refused;
    m_features.settings->applyDJProfileSettings(stripFillerSettings(venue[settingsKey].toObject()));
    select(profile, venue);
    m_features.recovery->autosaveNow(); // Else a crash would bring the other place's night back under this name.
    say(u"Venue loaded: %1"_s.arg(settings.activeDJVenueName));
    return Load::Done;
}

/// A venue where no night was ever saved leaves the event as it is.
bool DjVenues::restoreVenueSession(QJsonObject session)
{
    session.remove(removedQueuesKey); // These wait there all the same.
    if (session.isEmpty())
        return true;
    const int selectedId = m_features.rotation->selectedSingerId();
    const int selectedRow = m_features.rotation->selectedSingerIndex();
    return m_features.recovery->replaceEvent(isHeldByItsVenue(), [&] {
        const int singerId = restoreStoredSession(m_features.core.get(), session, selectedId);
        m_features.rotation->selectSinger(std::min(selectedRow, event().singerCount() - 1));
        m_features.rotation->selectSingerById(singerId);
    });
}

/// The event is the last night that the loaded venue has stored, and nothing has happened in it since.
bool DjVenues::isHeldByItsVenue()
{
    const SessionIdentity &session = *m_features.session;
    const double startedAt = double(session.sessionStartedAt().toMSecsSinceEpoch()) / 1000;
    const auto isTonights = [&](const HistoryEntry &performance) { return performance.playedAt >= startedAt; };
    const auto cameOrWent = [&](int singerId) {
        return m_features.rotation->marks.singerEnteredAt.contains(singerId) || !m_features.rotation->isReady(singerId);
    };
    if (!session.sessionCustomName().isEmpty() || m_features.currentSong->performance().beganAt > 0 ||
        std::ranges::any_of(event().history(1), isTonights) || std::ranges::any_of(event().singerIds(), cameOrWent))
        return false;
    return isSameNight(activeVenueSession(), currentEventSessionJson());
}

QJsonObject DjVenues::venueOfSelectedProfile(const QString &venueId) const
{
    const auto &profiles = m_features.profiles->settings;
    return findVenue(profiles.djProfiles, profiles.selectedDJProfileId, venueId);
}

bool DjVenues::isEventSettled() const
{
    return !m_features.recovery->isPreparingRestore() && !m_features.mediaIndex->mediaIndexing();
}

/// A protected night could not be restored yet, but may be once its songs are there.
bool DjVenues::holdsNight() const
{
    return hasEventContent(m_features.core.get()) || m_features.recovery->recoveryProtected();
}

/// The selection changes last, so that the night which gives way is archived under the DJ who ran it.
DjVenues::Load DjVenues::enterProfile(const QJsonObject &profile)
{
    if (!isEventSettled()) {
        m_features.profiles->select(profile);
        return loadDefaultVenue();
    }
    const Load outcome = load(profile, defaultVenueOf(profile));
    if (outcome != Load::Done)
        m_features.profiles->select(profile);
    return outcome;
}

DjVenues::Load DjVenues::loadDefaultVenue()
{
    const QJsonObject profile = m_features.profiles->selectedProfile(), venue = defaultVenueOf(profile);
    if (!isUsableVenue(venue) || isEventSettled())
        return load(profile, venue, cameWhileWaiting() ? Bring::SettingsOnly : Bring::LastNight);
    m_waiting = Waiting::DefaultVenue;
    m_waitingSince = QDateTime::currentMSecsSinceEpoch();
    m_eventWatch->start();
    return Load::Nothing;
}

/// Somebody was added. The singers of a restored night were there before.
bool DjVenues::cameWhileWaiting() const
{
    const auto &enteredAt = m_features.rotation->marks.singerEnteredAt;
    return std::ranges::any_of(event().singerIds(), [&](int id) { return enteredAt.value(id) >= m_waitingSince; });
}

void DjVenues::resumeLastRun()
{
    if (!isUsableVenue(venueOfSelectedProfile(settings.selectedVenueId)))
        leaveVenue();
    if (isEventSettled())
        return bringLastNight();
    m_waiting = Waiting::LastNight;
    m_eventWatch->start();
}

void DjVenues::bringLastNight()
{
    const QJsonObject profile = m_features.profiles->selectedProfile(), venue = defaultVenueOf(profile);
    const bool isElsewhere = !settings.selectedVenueId.isEmpty() && settings.selectedVenueId != venue[u"id"].toString();
    if (!isUsableVenue(venue) || isElsewhere || holdsNight())
        return;
    if (restoreVenueSession(venueSessionDocument(venue, settings.sharedVenueRepositories)))
        select(profile, venue);
}

void DjVenues::followSettledEvent()
{
    if (!isEventSettled() || m_features.shuttingDown)
        return;
    m_eventWatch->stop();
    const Waiting waiting = std::exchange(m_waiting, Waiting::Nothing);
    if (waiting == Waiting::LastNight)
        bringLastNight();
    else if (waiting == Waiting::DefaultVenue)
        loadDefaultVenue();
    m_features.profiles->commit();
}

// --- The loaded venue's session --------------------------------------------------------------------------------------

QJsonObject DjVenues::activeVenueSession() const
{
    return venueSessionDocument(venueOfSelectedProfile(settings.selectedVenueId), settings.sharedVenueRepositories);
}

bool DjVenues::storeActiveVenueSession(const QJsonObject &session)
{
    auto &profiles = m_features.profiles->settings;
    if (!m_features.profiles->mayChangeSelectedProfile() ||
        !storeProfileVenueSession(profiles.djProfiles, profiles.selectedDJProfileId, settings.selectedVenueId, session,
                                  settings.sharedVenueRepositories))
        return false;
    rebuildVenueRows();
    return true;
}

QJsonObject DjVenues::currentEventSessionJson()
{
    QJsonObject session = m_sessionWriter.sessionJson(event());
    if (m_features.currentSong->performance().currentPerformanceCompleted) // It must not wait for Play another night.
        session[u"current"] = QJsonObject();
    return session;
}

} // namespace kest::qtquick
