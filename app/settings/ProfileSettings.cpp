#include "settings/ProfileSettings.h"

#include "base/Features.h"
#include "base/Feedback.h"
#include "base/Literals.h"
#include "platform/DamagedFiles.h"
#include "platform/DataLocations.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "profiles/ProfileList.h"
#include "profiles/ProfilePasswords.h"
#include "profiles/VenueList.h"
#include "profiles/VenueSessions.h"
#include "settings/SettingsWriter.h"

#include <QJsonDocument>
#include <QSet>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

const QString itemsKey = u"profiles/items"_s;
const QString sharedKey = u"profiles/sharedVenueRepositories"_s;
const QString protectedKey = u"profiles/protectedIds"_s;
const QString initializedKey = u"profiles/securityStoreInitialized"_s;
const QString beforeLock = u"BeforeLock"_s;
const QString hashKey = u"passwordHash"_s;

QJsonDocument storedJson(const QSettings &store, const QString &key)
{
    return QJsonDocument::fromJson(store.value(key).toByteArray());
}

bool isUsableProfile(const QJsonValue &profile)
{
    const QString id = profile[u"id"].toString();
    return !id.isEmpty() && id != u"default" && profile[u"settings"].isObject();
}

QJsonArray usableProfiles(const QJsonArray &stored)
{
    QJsonArray profiles;
    for (const QJsonValue &element : stored) {
        if (!element.isObject())
            break;
        if (isUsableProfile(element))
            profiles.append(withUsableVenuesFirst(element.toObject()));
    }
    return profiles;
}

/// Earlier versions stored the built-in profile too; nothing is lost with it.
bool isSoundProfile(const QJsonValue &profile)
{
    static const QJsonObject venue{{u"id"_s, u""_s}, {u"settings"_s, QJsonObject()}, {u"repository"_s, QJsonObject()}};
    static const QJsonObject model{{u"name"_s, u""_s}, {u"venues"_s, QJsonArray{venue}}};
    return profile[u"id"] == u"default"_s || (isUsableProfile(profile) && hasTypesOf(profile, model));
}

SettingRow profileList(QJsonArray &member)
{
    SettingRow row{itemsKey};
    row.encode = jsonText;
    row.fits = [](const QVariant &found) {
        const QJsonDocument stored = QJsonDocument::fromJson(found.toByteArray());
        const QJsonArray profiles = stored.array();
        return stored.isArray() && std::all_of(profiles.begin(), profiles.end(), isSoundProfile);
    };
    row.load = [&member](const QSettings &store) {
        const QJsonDocument stored = storedJson(store, itemsKey);
        if (stored.isArray())
            member = usableProfiles(stored.array());
        while (member.size() > maximumProfiles)
            member.removeLast();
    };
    row.stored = [&member] { return QVariant::fromValue(member); };
    return row;
}

SettingRow sharedRepositories(QJsonObject &member)
{
    SettingRow row{sharedKey};
    row.encode = jsonText;
    row.load = [&member](const QSettings &store) {
        const QJsonDocument stored = storedJson(store, sharedKey);
        if (stored.isObject())
            member = stored.object();
    };
    row.stored = [&member] { return QVariant::fromValue(member); };
    return row;
}

/// Outlives the store of passwords, so that its loss strips no profile of its own.
SettingRow protectedIds(const DjProfiles &profiles)
{
    SettingRow row{protectedKey};
    row.stored = [&profiles] {
        QStringList ids;
        for (const QJsonValue &profile : profiles.settings.djProfiles) {
            if (const QString id = profile[u"id"].toString(); hasProfilePassword(profiles.security.document, id))
                ids.append(id);
        }
        return QVariant(ids);
    };
    return row;
}

QJsonObject legacyRecords(const QJsonArray &profiles)
{
    QJsonObject records;
    for (const QJsonValue &profile : profiles) {
        const QJsonObject record = legacyPasswordRecord(profile[hashKey].toString());
        if (!record.isEmpty())
            records[profile[u"id"].toString()] = record;
    }
    return records;
}

/// Copies both lists, because profiles link to the shared repositories. What was put away before stays with them.
void putListsAway(QSettings &store)
{
    QJsonArray profiles = storedJson(store, itemsKey).array();
    const QJsonArray away = storedJson(store, itemsKey + beforeLock).array();
    if (profiles.isEmpty())
        return;
    QSet<QString> ids;
    for (const QJsonValue &profile : std::as_const(profiles))
        ids.insert(profile[u"id"].toString());
    // Where nothing says who had a password, anybody may have had one.
    QStringList guarded = store.value(protectedKey, QStringList(ids.values())).toStringList() +
                          store.value(protectedKey + beforeLock).toStringList();
    guarded.removeDuplicates();
    for (const QJsonValue &profile : away) {
        if (!ids.contains(profile[u"id"].toString()))
            profiles.append(profile);
    }
    QJsonObject shared = storedJson(store, sharedKey + beforeLock).object();
    const QJsonObject newer = storedJson(store, sharedKey).object();
    for (auto repository = newer.begin(); repository != newer.end(); ++repository)
        shared[repository.key()] = *repository;
    store.setValue(itemsKey + beforeLock, jsonText(profiles));
    store.setValue(sharedKey + beforeLock, jsonText(shared));
    store.setValue(protectedKey + beforeLock, guarded);
    store.sync();
}

/// Copies the repositories that the profile's venues share into the present ones, which are the newer.
void takeRepositoriesBack(const QJsonValue &profile, const QJsonObject &away, QJsonObject &shared)
{
    const QJsonArray venues = profile[u"venues"].toArray();
    for (const QJsonValue &venue : venues) {
        const QString key = venue[u"sharedRepositoryId"].toString();
        const QJsonObject older = away[key].toObject();
        if (!older.isEmpty())
            shared[key] = shared.contains(key) ? mergeVenueSession(older, shared[key].toObject()) : older;
    }
}

/// A profile that had a password waits on until the store knows it again.
void takeProfilesBack(Features &features, QSettings &store)
{
    const QJsonArray away = usableProfiles(storedJson(store, itemsKey + beforeLock).array());
    if (away.isEmpty())
        return;
    QJsonArray &profiles = features.profiles->settings.djProfiles;
    QJsonObject &shared = features.venues->settings.sharedVenueRepositories;
    ProfileSecurityStore &security = features.profiles->security;
    const QJsonObject awayShared = storedJson(store, sharedKey + beforeLock).object();
    const QStringList guarded = store.value(protectedKey + beforeLock).toStringList();
    security.addLegacyRecords(legacyRecords(away));
    QJsonArray waiting;
    for (const QJsonValue &profile : away) {
        const QString id = profile[u"id"].toString();
        if (positionOfId(profiles, id) >= 0)
            continue;
        if (profiles.size() >= maximumProfiles ||
            (guarded.contains(id) && !hasProfilePassword(security.document, id))) {
            waiting.append(profile);
            continue;
        }
        profiles.append(profile);
        takeRepositoriesBack(profile, awayShared, shared);
    }
    if (waiting.size() == away.size())
        return;
    store.setValue(itemsKey, jsonText(profiles));
    store.setValue(sharedKey, jsonText(shared));
    store.setValue(protectedKey, protectedIds(*features.profiles).stored());
    store.setValue(itemsKey + beforeLock, jsonText(waiting));
    if (waiting.isEmpty()) {
        for (const QString &key : {itemsKey, sharedKey, protectedKey})
            store.remove(key + beforeLock);
    }
    store.sync();
}

void forgetProfiles(Features &features)
{
    auto &profiles = features.profiles->settings;
    profiles.djProfiles = {};
    profiles.selectedDJProfileId = u"default"_s;
    profiles.profileName = u"Default"_s;
    features.venues->settings = {};
}

} // namespace

SettingsTable profileSettings(Features &features)
{
    auto &profiles = features.profiles->settings;
    auto &venues = features.venues->settings;
    const Rule<QString> name = [](const QString &text) { return text.trimmed().left(80); };
    return {profileList(profiles.djProfiles),
            setting(profiles.selectedDJProfileId, "profiles/selectedId", ""),
            setting(venues.selectedVenueId, "profiles/selectedVenueId", ""),
            setting(venues.activeDJVenueName, "profiles/activeVenueName", "", name),
            sharedRepositories(venues.sharedVenueRepositories),
            protectedIds(*features.profiles)};
}

void openProfileSecurity(Features &features, QSettings &store)
{
    QJsonArray &profiles = features.profiles->settings.djProfiles;
    ProfileSecurityStore &security = features.profiles->security;
    if (!security.open(profileSecurityStorePath(isolatedDataRoot()), legacyRecords(profiles),
                       store.value(initializedKey).toBool(), !profiles.isEmpty())) {
        putListsAway(store);
        forgetProfiles(features);
        features.feedback->say(security.status());
        return;
    }
    writeSettingIfChanged(store, initializedKey, true);
    takeProfilesBack(features, store);
}

bool saveProfileSecurity(Features &features)
{
    if (!features.profiles->security.save())
        return false;
    QJsonArray &profiles = features.profiles->settings.djProfiles;
    for (qsizetype i = 0; i < profiles.size(); ++i) {
        QJsonObject profile = profiles[i].toObject();
        if (!profile.contains(hashKey))
            continue;
        profile.remove(hashKey);
        profiles[i] = profile;
    }
    return true;
}

} // namespace kest::qtquick
