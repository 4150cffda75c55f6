#include "settings/MediaFolderSettings.h"

#include "base/Features.h"
#include "base/Literals.h"
#include "library/MediaFolders.h"
#include "platform/LocalPaths.h"

#include <QDir>

namespace kest::qtquick {

namespace {

/// Stores from before the lists know one folder, which is then the only known and active one.
void settle(MediaFolders::Settings &media, const QString &folder, bool hasActiveList)
{
    if (!folder.isEmpty() && !media.mediaFolders.contains(folder))
        media.mediaFolders.append(folder);
    if (!folder.isEmpty() && !hasActiveList && !media.activeMediaFolders.contains(folder))
        media.activeMediaFolders.append(folder);
    media.mediaFolder = media.activeMediaFolders.value(0, media.mediaFolders.value(0, folder));
}

void applyMediaSection(MediaFolders::Settings &media, const QJsonObject &section)
{
    const QJsonObject byPlatform = jsonObject(section, "foldersByPlatform");
    const QString any = jsonString(section, "folder", media.mediaFolder);
    const QString folder = jsonString(byPlatform, platformKey(), any).trimmed();
    if (isLocalAbsolutePath(folder))
        media.mediaFolder = QDir::cleanPath(folder);
    media.mediaFolders = normalizedMediaFolderList(jsonStringList(section, "folders"));
    media.activeMediaFolders = normalizedMediaFolderList(jsonStringList(section, "activeFolders"));
    settle(media, media.mediaFolder, section.contains(u"activeFolders"));
}

SettingRow currentFolder(QString &member)
{
    SettingRow row = setting(member, "library/mediaFolder", "");
    row.put = [&member](QVariantMap &document) {
        const QString folder = isLocalAbsolutePath(member) ? QDir::cleanPath(member) : u""_s;
        putInDocument(document, "media/folder", folder);
        putInDocument(document, onThisPlatform("media/foldersByPlatform"), folder);
    };
    return row;
}

SettingRow folderList(QStringList &member, const QString &key, const QString &place)
{
    SettingRow row{key};
    row.load = [&member, key](const QSettings &store) {
        member = normalizedMediaFolderList(store.value(key).toStringList());
    };
    row.stored = [&member] { return member; };
    row.put = [&member, place](QVariantMap &document) { putInDocument(document, place, member); };
    return row;
}

} // namespace

SettingsTable mediaFolderSettings(Features &features)
{
    MediaFolders::Settings &media = features.mediaFolders->settings;
    SettingRow active = folderList(media.activeMediaFolders, "library/activeMediaFolders", "media/activeFolders");
    active.load = [&media, load = active.load, key = active.key](const QSettings &store) {
        load(store);
        settle(media, normalizedMediaFolderPath(media.mediaFolder), store.contains(key));
    };
    active.apply = [&media](const QJsonObject &document) { applyMediaSection(media, jsonObject(document, "media")); };
    constexpr int mostFolders = 64;
    return {currentFolder(media.mediaFolder),
            folderList(media.mediaFolders, "library/mediaFolders", "media/folders")
                .toleratedInProfiles("mediaFolders")
                .checked(check::pathList(1, mostFolders)),
            active.toleratedInProfiles("activeMediaFolders").checked(check::pathList(2, mostFolders))};
}

} // namespace kest::qtquick
