#include "shell/IdentityMigration.h"

#include "base/Literals.h"
#include "platform/DataLocations.h"
#include "platform/ProcessLock.h"
#include "platform/SafeFiles.h"
#include "profiles/ProfileSecurityStore.h"
#include "shell/DataRootMigration.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QJsonDocument>
#include <QMap>
#include <QSettings>
#include <QStandardPaths>

#include <algorithm>
#include <cstdio>

namespace kest::qtquick {

namespace {

constexpr int failed = 2;
const QString receiptKey = u"migration/tallowIdentityV2"_s;

void setIdentity(const QString &organization, const QString &domain)
{
    QCoreApplication::setOrganizationName(organization);
    QCoreApplication::setOrganizationDomain(domain);
}

QStringList dataFolders()
{
    return {QStandardPaths::writableLocation(QStandardPaths::AppDataLocation),
            QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation),
            QStandardPaths::writableLocation(QStandardPaths::AppConfigLocation)};
}

struct LegacyIdentity
{
    QMap<QString, QVariant> settings;
    QStringList folders;
    bool isReadable = false;

    bool isEmpty() const
    {
        return settings.isEmpty() &&
               std::ranges::none_of(folders, [](const QString &path) { return QFileInfo::exists(path); });
    }
};

LegacyIdentity readLegacyIdentity(const QString &domain)
{
    setIdentity(u"Marrow Lane Studio"_s, domain);
    LegacyIdentity legacy;
    {
        const QSettings store;
        const QStringList keys = store.allKeys();
        for (const QString &key : keys)
            legacy.settings.insert(key, store.value(key));
        legacy.isReadable = store.status() == QSettings::NoError;
    }
    legacy.folders = dataFolders();
    setMakerIdentity();
    return legacy;
}

/// What is set under the new name wins. The receipt comes last, so that an interrupted migration starts over.
bool storeMigrated(QSettings &store, const QMap<QString, QVariant> &settings, QString &error)
{
    for (auto setting = settings.cbegin(); setting != settings.cend(); ++setting) {
        if (!store.contains(setting.key()))
            store.setValue(setting.key(), *setting);
    }
    store.sync();
    if (store.status() != QSettings::NoError) {
        error = u"Cannot persist migrated settings."_s;
        return false;
    }
    store.setValue(receiptKey, true);
    store.sync();
    if (store.status() != QSettings::NoError)
        error = u"Cannot persist migration receipt."_s;
    return store.status() == QSettings::NoError;
}

} // namespace

void setMakerIdentity()
{
    setIdentity(u"Tallow Sound"_s, u"tallowsound.example"_s);
}

void setProgramIdentity()
{
    setMakerIdentity();
    QCoreApplication::setApplicationName(u"Kest Karaoke"_s);
}

bool migrateSettingsIdentity(const QString &legacyDomain, bool isolated, QString &error)
{
    setMakerIdentity();
    if (isolated)
        return true;
    QSettings store;
    if (store.value(receiptKey).toBool() || store.status() != QSettings::NoError)
        return true; // settings that cannot be read are no new ones
    const LegacyIdentity legacy = readLegacyIdentity(legacyDomain);
    if (!legacy.isReadable) {
        error = u"Cannot read legacy settings."_s;
        return false;
    }
    if (legacy.isEmpty()) { // a full disk keeps nobody from starting
        store.setValue(receiptKey, true);
        return true;
    }
    const QDir folder = QFileInfo(store.fileName()).dir();
    if (!folder.mkpath(u"."_s)) {
        error = u"Cannot create settings directory."_s;
        return false;
    }
    const ProcessLock lock(folder.filePath(QCoreApplication::applicationName() + u".tallow-migration.lock"_s));
    if (!lock.held()) {
        error = lock.state() == ProcessLock::Taken ? u"Another identity migration is active."_s
                                                   : u"Cannot persist migrated settings."_s;
        return false;
    }
    store.sync();
    if (store.value(receiptKey).toBool())
        return true;
    const QStringList folders = dataFolders();
    for (qsizetype i = 0; i < folders.size(); ++i) {
        if (!migrateLegacyDataRoot(legacy.folders[i], folders[i], &error))
            return false;
    }
    return storeMigrated(store, legacy.settings, error);
}

int migrateProfileSecurity()
{
    const QString path = profileSecurityStorePath({});
    if (QFileInfo::exists(path)) {
        const FileContent file = readWholeFile(path, 1'048'576);
        if (file.state == FileContent::Unreadable || file.state == FileContent::Refused)
            return failed;
        const QJsonObject envelope = QJsonDocument::fromJson(file.bytes).object();
        bool opened = false;
        const QJsonObject document = openProfileSecurityStore(envelope, opened);
        if (!opened) {
            std::fputs("Profile security migration refused an unreadable envelope.\n", stderr);
            return failed;
        }
        const QByteArray sealed = QJsonDocument(sealProfileSecurityStore(document)).toJson(QJsonDocument::Compact);
        if (isEarlierEnvelope(envelope) && !replaceWholeFile(path, sealed, FileReaders::OwnerOnly))
            return failed;
    }
    std::printf("Tallow identity migration complete: %s\n", qPrintable(QSettings().fileName()));
    return 0;
}

} // namespace kest::qtquick
