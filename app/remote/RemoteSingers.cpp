#include "remote/RemoteSingers.h"

#include "base/CoreAccess.h"
#include "base/SessionTrace.h"
#include "base/SingerNames.h"
#include "platform/DataLocations.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "remote/RemoteSingerRules.h"

namespace kest::qtquick {

namespace {

const QString sourceDj = u"dj"_s;

KestRemoteSingerStore store()
{
    return KestRemoteSingerStore(remoteSingerStorePath());
}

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
    store().ensureRemoteSinger(remoteSingerScope(), name, {}, sourceDj, 0);
}

bool RemoteSingers::registerRotationSingersForRemote()
{
    kest_core *core = m_features.core.get();
    QList<NewRemoteSinger> rotation;
    for (int index = 0; index < kest_core_singer_count(core); ++index)
        rotation.append({coreText(kest_core_singer_name(core, index)), {}, sourceDj, kest_core_singer_id(core, index)});
    const auto [registered, singers] = store().ensureRemoteSingers(remoteSingerScope(), rotation);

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
    kest_core *core = m_features.core.get();
    const QString key = normalizedSingerKey(name);
    if (key.isEmpty())
        return false;
    for (int index = 0; index < kest_core_singer_count(core); ++index) {
        if (normalizedSingerKey(coreText(kest_core_singer_name(core, index))) == key)
            return true;
    }
    return scopeSingers(document, remoteSingerScope()).contains(key);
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
    return remoteSingerVenueRegular(store().readRemoteSingerDocument(), name);
}

bool RemoteSingers::remoteSingerCodeValid(const QString &name, const QString &code) const
{
    return remoteSingerCodeMatches(store().readRemoteSingerDocument(), name, code);
}

} // namespace kest::qtquick
