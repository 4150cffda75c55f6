#include "profiles/ProfileFile.h"

#include "base/Literals.h"
#include "base/Tokens.h"
#include "platform/SafeFiles.h"
#include "profiles/ProfileList.h"
#include "profiles/VenueList.h"
#include "profiles/VenueSessions.h"

#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QSaveFile>
#include <QSet>

namespace kest::qtquick {

namespace {

const QString schema = u"kest-dj-profile-v1"_s;
const QString settingsKey = u"settings"_s;
const QString venuesKey = u"venues"_s;
const QString repositoryKey = u"repository"_s;
const QString defaultVenueKey = u"defaultVenueId"_s;

QJsonObject withoutMediaFolders(QJsonObject record)
{
    if (const QJsonValue settings = record.value(settingsKey); settings.isObject())
        record[settingsKey] = stripMediaFolderSettings(settings.toObject());
    return record;
}

ImportedProfile refused(const QString &reason)
{
    return {{}, reason};
}

/// A link to a file is as good as the file, but a pipe would never end.
QString openProfileFile(const QString &path, QFile &file)
{
    const QFileInfo chosen(path);
    switch (openRegularFile(chosen.exists() ? chosen.canonicalFilePath() : path, file)) {
    case FileContent::Read:
        return {};
    case FileContent::Refused:
        return u"Not a regular file"_s;
    default:
        return qt_error_string();
    }
}

/// Adds the file's venues to the profile. Answers the first offence.
QString importVenues(const QJsonObject &source, QJsonObject &profile, const SettingsValidator &validateSettings)
{
    const QString defaultId = source[defaultVenueKey].toString();
    const QJsonArray stored = source[venuesKey].toArray();
    QJsonArray venues;
    for (qsizetype i = 0; i < stored.size() && venues.size() < maximumVenues; ++i) {
        const QJsonObject entry = stored[i].toObject(), settings = stripFillerSettings(entry[settingsKey].toObject());
        if (settings.isEmpty())
            continue;
        const qsizetype number = venues.size() + 1;
        if (const QString offence = validateSettings(settings, u"venues.%1.settings"_s.arg(number)); !offence.isEmpty())
            return offence;
        const QString id = newUuid();
        QJsonObject venue{{u"id"_s, id},
                          {u"name"_s, normalizeDisplayName(entry[u"name"].toString(), u"Venue %1"_s.arg(number))},
                          {settingsKey, settings}};
        if (const QJsonObject session = entry[repositoryKey].toObject(); !session.isEmpty())
            venue[repositoryKey] = session;
        if (!defaultId.isEmpty() && entry[u"id"].toString() == defaultId)
            profile[defaultVenueKey] = id;
        venues.append(venue);
    }
    profile[venuesKey] = venues;
    return {};
}

ImportedProfile validateImportedDJProfile(const QJsonObject &document, const QString &fallbackName,
                                          const SettingsValidator &validateSettings)
{
    if (document[u"schema"] != schema)
        return refused(u"Profile file uses an unsupported format"_s);
    const QJsonObject source = document[u"profile"].toObject();
    if (source.isEmpty())
        return refused(u"Profile file is missing profile data"_s);
    const QJsonObject settings = stripMediaFolderSettings(source[settingsKey].toObject());
    if (settings.isEmpty())
        return refused(u"Profile file is missing saved settings"_s);
    QJsonObject profile{{u"id"_s, newUuid()},
                        {u"name"_s, normalizeDisplayName(source[u"name"].toString(), fallbackName)},
                        {settingsKey, settings}};
    QString offence = validateSettings(settings, settingsKey);
    if (offence.isEmpty())
        offence = importVenues(source, profile, validateSettings);
    return offence.isEmpty() ? ImportedProfile{profile, {}} : refused(offence);
}

} // namespace

QJsonObject buildExportedProfile(QJsonObject profile, const QJsonObject &sharedRepositories)
{
    const QJsonArray stored = profile.value(venuesKey).toArray();
    QJsonArray venues;
    for (const QJsonValue &entry : stored) {
        if (!entry.isObject())
            continue;
        QJsonObject venue = withoutMediaFolders(entry.toObject());
        if (const QJsonObject session = venueSessionDocument(venue, sharedRepositories); !session.isEmpty())
            venue[repositoryKey] = session;
        venue.remove(u"sharedRepositoryId");
        venues.append(venue);
    }
    profile[venuesKey] = venues;
    profile.remove(u"passwordHash");
    return withoutMediaFolders(profile);
}

QString writeProfileFile(const QString &path, const QJsonObject &exportedProfile, qint64 maximumBytes)
{
    const QJsonDocument document(QJsonObject{{u"schema"_s, schema}, {u"profile"_s, exportedProfile}});
    QByteArray bytes = document.toJson(QJsonDocument::Indented);
    if (bytes.size() > maximumBytes)
        bytes = document.toJson(QJsonDocument::Compact);
    if (bytes.size() > maximumBytes)
        return u"the profile is larger than the 32 MiB that an import reads"_s;
    QSaveFile file(path);
    const bool stored = file.open(QIODevice::WriteOnly) && writeAll(file, bytes) && file.commit();
    return stored ? QString() : file.errorString();
}

ImportedProfile readProfileFile(const QString &path, const SettingsValidator &validateSettings)
{
    QFile file;
    if (const QString reason = openProfileFile(path, file); !file.isOpen())
        return refused(u"Could not open profile: %1"_s.arg(reason));
    const QJsonDocument document = QJsonDocument::fromJson(file.read(maximumProfileFileBytes));
    if (!document.isObject())
        return refused(u"Profile file is invalid"_s);
    return validateImportedDJProfile(document.object(), QFileInfo(path).completeBaseName(), validateSettings);
}

QString uniqueImportedProfileName(const QString &requested, const QJsonArray &profiles)
{
    QSet<QString> taken{defaultProfileId};
    for (const QJsonValue &profile : profiles)
        taken.insert(profileDisplayName(profile.toObject()).toCaseFolded());
    const QString base = normalizeDisplayName(requested, u"Imported Profile"_s);
    QString name = base;
    // There are never more names than profiles, so this ends soon.
    for (int number = 2; taken.contains(name.toCaseFolded()); ++number) {
        const QString suffix = u" %1"_s.arg(number);
        name = base.left(80 - suffix.size()) + suffix;
    }
    return name;
}

} // namespace kest::qtquick
