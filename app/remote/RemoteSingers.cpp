#include "remote/RemoteSingers.h"

#include "base/SessionTrace.h"
#include "base/SingerNames.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "remote/RemoteSingerRules.h"

namespace kest::qtquick {

namespace {

const QString sourceDj = u"dj"_s;

QString idOrDefault(const QString &id)
{
    return id.isEmpty() ? u"default"_s : id;
}

} // namespace

void RemoteSingers::showRemoteSingerManagement() {}

void RemoteSingers::showRemoteSingerManagementForSinger(const QString &) {}

void RemoteSingers::clearRemoteSingerManagementFocus() {}

void RemoteSingers::hideRemoteSingerManagement() {}

void RemoteSingers::resetRemoteSingerCode(int, const QString &, const QString &) {}

void RemoteSingers::setRemoteSingerVenueRegular(int, bool) {}

void RemoteSingers::setRemoteSingerTags(int, const QString &) {}

void RemoteSingers::deleteRemoteSinger(int) {}

KestRemoteSingerScope RemoteSingers::remoteSingerScope() const
{
    const auto &venue = m_features.venues->settings;
    const bool named = !venue.selectedVenueId.isEmpty() && !venue.activeDJVenueName.isEmpty();
    return {activeProfileIdOrDefault(), m_features.profiles->profileName(), activeVenueIdOrDefault(),
            named ? venue.activeDJVenueName : u"Default Venue"_s};
}

QString RemoteSingers::activeProfileIdOrDefault() const
{
    return idOrDefault(m_features.profiles->selectedDJProfileId());
}

QString RemoteSingers::activeVenueIdOrDefault() const
{
    return idOrDefault(m_features.venues->settings.selectedVenueId);
}

void RemoteSingers::registerSinger(const QString &name)
{
    m_store.ensureRemoteSinger(remoteSingerScope(), name, {}, sourceDj, 0);
}

bool RemoteSingers::registerRotationSingersForRemote()
{
    QList<NewRemoteSinger> rotation;
    for (const Singer &singer : event().singers())
        rotation.append({singer.name, {}, sourceDj, singer.id});
    const auto [registered, singers] = m_store.ensureRemoteSingers(remoteSingerScope(), rotation);

    m_venueRegularKeys.clear();
    for (auto singer = singers.begin(); singer != singers.end(); ++singer) {
        if (singer->toObject().value(u"venueRegular").toBool())
            m_venueRegularKeys.insert(singer.key());
    }
    if (m_rotationRegistered && !registered)
        writeSessionTrace(u"remote.singers.notStored"_s);
    m_rotationRegistered = registered;
    return registered;
}

QJsonObject RemoteSingers::activeScopeSingerEntry(const QJsonObject &document, const QString &name) const
{
    const QString key = normalizedSingerKey(name);
    return key.isEmpty() ? QJsonObject() : scopeSingers(document, remoteSingerScope()).value(key).toObject();
}

bool RemoteSingers::isKnownSingerName(const QJsonObject &document, const QString &name) const
{
    const QString key = normalizedSingerKey(name);
    if (key.isEmpty())
        return false;
    return event().singerNamed(name) || scopeSingers(document, remoteSingerScope()).contains(key);
}

bool RemoteSingers::remoteSingerVenueRegular(const QJsonObject &document, const QString &name) const
{
    return activeScopeSingerEntry(document, name).value(u"venueRegular").toBool();
}

bool RemoteSingers::remoteSingerCodeMatches(const QJsonObject &document, const QString &name, const QString &code) const
{
    return matchesRemoteSingerCode(activeScopeSingerEntry(document, name), code);
}

bool RemoteSingers::remoteSingerIsVenueRegular(const QString &name) const
{
    return remoteSingerVenueRegular(m_store.readRemoteSingerDocument(), name);
}

bool RemoteSingers::remoteSingerCodeValid(const QString &name, const QString &code) const
{
    return remoteSingerCodeMatches(m_store.readRemoteSingerDocument(), name, code);
}

} // namespace kest::qtquick
