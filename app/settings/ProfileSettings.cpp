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
#include "settings/StartupRules.h"

#include <QFileInfo>
#include <QJsonDocument>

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
const QString guessed = u"*"_s; ///< Stands among the shut profiles while nobody knows which of them had a password.
const QString replacesLost = u"replacesLost"_s; ///< In a store that was begun meanwhile, and knows nothing of them.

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
            if (const QString id = profile[u"id"].toString(); profiles.isProtected(id))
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

/// An earlier version put all profiles away when their passwords were lost.
void takeProfilesBack(Features &features, QSettings &store)
{
    const QJsonArray away = usableProfiles(storedJson(store, itemsKey + beforeLock).array());
    if (away.isEmpty())
        return;
    QJsonArray &profiles = features.profiles->settings.djProfiles;
    QJsonObject &shared = features.venues->settings.sharedVenueRepositories;
    const QJsonObject awayShared = storedJson(store, sharedKey + beforeLock).object();
    QJsonArray waiting;
    for (const QJsonValue &profile : away) {
        if (positionOfId(profiles, profile[u"id"].toString()) >= 0)
            continue;
        if (profiles.size() >= maximumProfiles) {
            waiting.append(profile);
            continue;
        }
        profiles.append(profile);
        takeRepositoriesBack(profile, awayShared, shared);
    }
    store.setValue(itemsKey, jsonText(profiles));
    store.setValue(sharedKey, jsonText(shared));
    store.setValue(itemsKey + beforeLock, jsonText(waiting));
    if (waiting.isEmpty()) {
        store.remove(itemsKey + beforeLock);
        store.remove(sharedKey + beforeLock);
    }
    store.sync();
}

/// Where nothing says who had a password, as in settings of another version, anybody may have had one.
QStringList profilesWithPassword(const QJsonArray &profiles, const QSettings &store)
{
    if (store.contains(protectedKey))
        return store.value(protectedKey).toStringList();
    QStringList ids;
    for (const QJsonValue &profile : profiles)
        ids.append(profile[u"id"].toString());
    return ids.isEmpty() ? ids : ids << guessed;
}

/// Whoever sits at the desk goes on with what the last run has left, without its profile.
void leaveShutProfile(Features &features)
{
    auto &profiles = features.profiles->settings;
    if (!startupFlagsAllow(features.profiles->security.isLocked(), profiles.showProfileChooserAtStartup) ||
        !profiles.shutProfileIds.contains(profiles.selectedDJProfileId))
        return;
    profiles.selectedDJProfileId = defaultProfileId;
    profiles.profileName = u"Default"_s;
    features.venues->settings.selectedVenueId.clear();
    features.venues->settings.activeDJVenueName.clear();
}

/// A store that knows the profiles also knows who has no password.
void endGuess(QStringList &shut, ProfileSecurityStore &security, bool isNew)
{
    if (!shut.contains(guessed))
        return;
    if (isNew) {
        security.document[replacesLost] = true;
        security.save();
    }
    if (!security.document.contains(replacesLost))
        shut.clear();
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
            protectedIds(*features.profiles),
            setting(profiles.shutProfileIds, protectedKey + beforeLock, "")};
}

void openProfileSecurity(Features &features, QSettings &store)
{
    takeProfilesBack(features, store);
    auto &profiles = features.profiles->settings;
    ProfileSecurityStore &security = features.profiles->security;
    const QString path = profileSecurityStorePath(isolatedDataRoot());
    const bool isThere = QFileInfo::exists(path), wasInitialized = store.value(initializedKey).toBool();
    const QStringList guarded =
        isThere || wasInitialized ? profilesWithPassword(profiles.djProfiles, store) : QStringList();
    if (!isThere && !guarded.isEmpty()) { // On disk before there is a new store, which knows none of them.
        profiles.shutProfileIds += guarded;
        store.setValue(protectedKey + beforeLock, profiles.shutProfileIds);
        store.sync();
    }
    if (!security.open(path, legacyRecords(profiles.djProfiles))) {
        profiles.shutProfileIds += guarded;
    } else {
        writeSettingIfChanged(store, initializedKey, true);
        endGuess(profiles.shutProfileIds, security, !isThere);
    }
    profiles.shutProfileIds.removeDuplicates();
    profiles.shutProfileIds.removeIf(
        [&security](const QString &id) { return hasProfilePassword(security.document, id); });
    leaveShutProfile(features);
    if (const QString status = features.profiles->profileSecurityStatus(); !status.isEmpty())
        features.feedback->say(status);
}

bool saveProfileSecurity(Features &features)
{
    if (features.profiles->security.isLocked()) // Nothing new was let in, and what is older stays in the list.
        return true;
    // Whose profile is shut may put the right file back while the program runs.
    using Replace = ProfileSecurityStore::Replace;
    const bool anyShut = !features.profiles->settings.shutProfileIds.isEmpty();
    if (!features.profiles->security.save(anyShut ? Replace::OwnFileOnly : Replace::AnyFile))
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
