#include "updates/UpdatePreparation.h"

#include "base/Version.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "recovery/EventRecovery.h"
#include "settings/Settings.h"
#include "updates/RetainedSettings.h"
#include "updates/UpdateDataSnapshot.h"
#include "updates/UpdateReadiness.h"
#include "updates/UpdateRecords.h"

#include <QDir>
#include <QJsonDocument>
#include <QSettings>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumSourceBytes = 32 << 20;

struct SourceFiles
{
    QString event = QFileInfo(eventRecoveryPaths().recoveryFile).absoluteFilePath();
    QString settings = QFileInfo(portableSettingsFilePath()).absoluteFilePath();
    QString passwords = QFileInfo(profileSecurityStorePath(isolatedDataRoot())).absoluteFilePath();
};

bool readSnapshotSource(SnapshotComponents &components, const QString &name, const QString &path)
{
    const FileContent content = readWholeFile(path, maximumSourceBytes);
    if (content.state == FileContent::Read)
        components.insert(name, content.bytes);
    return content.state == FileContent::Read;
}

QByteArray sourceLocations(const SourceFiles &files, const QString &dataRoot, const QSettings &store)
{
    const EventRecoveryPaths folders = eventRecoveryPaths(dataRoot);
    const QJsonObject backend{{u"organization"_s, store.organizationName()},
                              {u"application"_s, store.applicationName()},
                              {u"format"_s, int(store.format())},
                              {u"scope"_s, int(store.scope())},
                              {u"fileName"_s, store.fileName()}};
    return QJsonDocument(QJsonObject{{u"schemaVersion"_s, 1},
                                     {u"eventRecovery"_s, files.event},
                                     {u"portableSettings"_s, files.settings},
                                     {u"profileSecurity"_s, files.passwords},
                                     {u"sessionHistory"_s, folders.sessionHistoryFolder},
                                     {u"recoveryArchives"_s, folders.archivesFolder},
                                     {u"qtSettings"_s, backend}})
        .toJson(QJsonDocument::Compact);
}

} // namespace

bool prepareForUpdateRestart(Features &features, QString *error)
{
    clearError(error);
    if (const QString reason = updateReadinessBlockReason(features); !reason.isEmpty())
        return refuseWith(error, reason);
    if (!features.settings->saveAndSync())
        return refuseWith(error, u"Could not persist settings for this update"_s);
    if (QString why; !features.recovery->autosaveAndWait(why))
        return refuseWith(error, why.isEmpty() ? u"Could not save the session for this update"_s : why);
    return true;
}

bool prepareUpdateDataSnapshot(Features &features, QString &snapshotPath, QString *error)
{
    snapshotPath.clear();
    if (!prepareForUpdateRestart(features, error))
        return false;
    const SourceFiles files;
    SnapshotComponents components;
    if (!readSnapshotSource(components, u"event-recovery.json"_s, files.event) ||
        !readSnapshotSource(components, u"portable-settings.json"_s, files.settings) ||
        !readSnapshotSource(components, u"profile-security.kest"_s, files.passwords))
        return refuseWith(error, u"Could not read prepared update recovery data"_s);
    QSettings store;
    const std::optional<QByteArray> retained = exportRetainedSettings(store, error);
    if (!retained)
        return false;
    const QString dataRoot = QFileInfo(files.event).dir().canonicalPath();
    components.insert(u"qt-settings.bin"_s, *retained);
    components.insert(snapshotLocationsName, sourceLocations(files, dataRoot, store));
    snapshotPath = createUpdateDataSnapshot(dataRoot, appVersion(), components, error);
    return !snapshotPath.isEmpty() && verifyUpdateDataSnapshot(snapshotPath, appVersion(), error);
}

} // namespace kest::qtquick
