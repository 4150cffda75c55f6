// A profile on its way to another computer, and from one.
#include "base/Feedback.h"
#include "music/MusicPlaylists.h"
#include "platform/LocalPaths.h"
#include "profiles/DjProfiles.h"
#include "profiles/DjVenues.h"
#include "profiles/ProfileFile.h"
#include "profiles/ProfileList.h"
#include "reports/ReportFiles.h"
#include "settings/Settings.h"

#include <QFileInfo>

namespace kest::qtquick {

namespace {

/// How many the sessions of all venues have of these: "singers" or "history".
int countInVenues(const QJsonArray &venues, QStringView list)
{
    qsizetype count = 0;
    for (const QJsonValue &venue : venues)
        count += venue[u"repository"][list].toArray().size();
    return int(count);
}

/// Empty for an unknown one.
QString nameOfVenue(const QJsonArray &venues, const QString &id)
{
    const qsizetype at = positionOfId(venues, id);
    return at < 0 ? QString() : venues[at][u"name"].toString();
}

QVariantMap refusedPreflight(const QString &reason)
{
    return {{u"valid"_s, false}, {u"message"_s, reason}};
}

} // namespace

void DjProfiles::exportDJProfile(int index, const QString &path)
{
    const QJsonObject profile = storedProfile(index);
    if (profile.isEmpty())
        return;
    const QString target = exportTargetPath(path, u"kest-profile.json"_s), fileName = QFileInfo(target).fileName();
    const auto finished = [this, fileName](const QString &failure) {
        tell(failure.isEmpty() ? u"Profile exported: %1"_s.arg(fileName)
                               : u"Could not finish profile export: %1"_s.arg(failure));
    };
    tell(u"Exporting profile: %1"_s.arg(fileName));
    inBackground<QString>(
        [target, exported = buildExportedProfile(profile, m_features.venues->settings.sharedVenueRepositories)] {
            return writeProfileFile(target, exported);
        },
        finished, finished);
}

ImportedProfile DjProfiles::readImport(const QString &path) const
{
    return readProfileFile(localPathFromUrlText(path), [this](const QJsonObject &document, const QString &label) {
        return m_features.settings->validateImportedDJProfileSettings(document, label);
    });
}

QVariantMap DjProfiles::preflightDJProfileImport(const QString &path) const
{
    const bool canReplace = selectedIndex() > 0;
    if (isListFull() && !canReplace)
        return refusedPreflight(limitMessage());
    const ImportedProfile imported = readImport(path);
    if (!imported.error.isEmpty())
        return refusedPreflight(imported.error);
    const QString localPath = localPathFromUrlText(path), name = imported.profile[u"name"].toString();
    const QJsonArray venues = imported.profile[u"venues"].toArray();
    return {{u"valid"_s, true},
            {u"path"_s, localPath},
            {u"fileName"_s, QFileInfo(localPath).fileName()},
            {u"name"_s, name},
            {u"sourceName"_s, name},
            {u"protected"_s, false},
            {u"venueCount"_s, int(venues.size())},
            {u"defaultVenue"_s, nameOfVenue(venues, imported.profile[u"defaultVenueId"].toString())},
            {u"singerCount"_s, countInVenues(venues, u"singers")},
            {u"historyCount"_s, countInVenues(venues, u"history")},
            {u"canReplace"_s, canReplace},
            {u"canCreateNew"_s, !isListFull()},
            {u"message"_s, u"Profile ready to import"_s}};
}

bool DjProfiles::importDJProfile(const QString &path, bool createNewProfile, const QString &newProfileName)
{
    const int replaced = selectedIndex();
    if (createNewProfile ? isListFull() : replaced == 0) {
        tell(createNewProfile ? limitMessage()
                              : u"Create or load your own profile before importing profile settings"_s);
        return false;
    }
    auto [profile, error] = readImport(path);
    if (!error.isEmpty()) {
        tell(error);
        return false;
    }
    Playlists others;
    if (createNewProfile) {
        const QString requested = normalizeDisplayName(newProfileName, profile.value(u"name").toString());
        profile[u"name"] = suggestedDJProfileImportName(requested);
        others = leavePlaylists();
        settings.djProfiles.append(profile);
    } else {
        profile[u"id"] = settings.selectedDJProfileId;
        profile[u"name"] =
            normalizeDisplayName(storedProfile(replaced).value(u"name").toString(), settings.profileName);
        replaceProfile(replaced, profile);
    }
    m_features.settings->applyDJProfileSettings(profile.value(u"settings").toObject());
    m_features.playlists->addPlaylists(others);
    const DjVenues::Load venue = m_features.venues->enterProfile(profile);
    const QString imported = u"Profile imported: %1"_s.arg(settings.profileName);
    m_features.feedback->showToast(imported);
    commit(venue == DjVenues::Load::Refused ? QString() : imported);
    return true;
}

QString DjProfiles::suggestedDJProfileImportName(const QString &importedName) const
{
    return uniqueImportedProfileName(importedName, settings.djProfiles);
}

} // namespace kest::qtquick
