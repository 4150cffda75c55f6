#include "updates/UpdateRepair.h"

#include "base/Literals.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"
#include "updates/UpdateDataSnapshot.h"
#include "updates/UpdateRecords.h"
#include "updates/UpdateTransaction.h"

#include <QCryptographicHash>
#include <QDir>
#include <QSettings>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumRepairRecordBytes = 16384;

QString repairMessage(const FileContent &content)
{
    if (content.state != FileContent::Read)
        return u"The update repair record cannot be read. Preserve the saved recovery data and review "
               "the repair before opening the show."_s;
    const QJsonObject record = parseUpdateRecord(content.bytes);
    if (record.isEmpty())
        return u"The update repair record is invalid. Preserve it and the saved recovery data for repair."_s;
    const QString state = record[u"state"].toString();
    if (state == u"restoring")
        return u"An update repair was interrupted. Complete the repair before opening the show. Your "
               "previous and current recovery snapshots remain saved."_s;
    if (state == u"data-restored")
        return u"The saved checkpoint has been restored. Application repair and confirmation must "
               "finish before opening the show."_s;
    return u"An update repair needs review before opening the show. Your current recovery data has been preserved."_s;
}

/// Links on the way to the folder are resolved. The folder itself must not be one, and resolving it would hide that.
QString inspectedRoot(const QString &folder)
{
    if (!QDir::isAbsolutePath(folder) || QFileInfo(QDir::cleanPath(folder)).isSymLink())
        return {};
    return QFileInfo(folder).canonicalFilePath();
}

bool liesInSnapshotStore(const QString &snapshot, const QString &root)
{
    const QString canonicalRoot = QFileInfo(root).canonicalFilePath();
    const QString store = QDir(canonicalRoot).filePath(u"update-data-snapshots"_s);
    const QFileInfo entry(snapshot);
    return !canonicalRoot.isEmpty() && !snapshot.isEmpty() && !entry.isSymLink() &&
           entry.canonicalFilePath() == snapshot && entry.absolutePath() == store && !QFileInfo(store).isSymLink();
}

QString canonicalParent(const QString &path)
{
    return QFileInfo(QFileInfo(path).absolutePath()).canonicalFilePath();
}

bool isFolderOfEvent(const QJsonValue &retained, const QString &eventFolder, QStringView name)
{
    const QString path = retained.toString();
    if (!isCleanAbsolutePath(path))
        return false;
    const QFileInfo entry(path);
    return !entry.isSymLink() && canonicalParent(path) == eventFolder && entry.fileName() == name &&
           (!entry.exists() || entry.isDir());
}

bool namesStore(const QJsonObject &backend, const QSettings &store)
{
    return backend[u"organization"] == store.organizationName() && backend[u"application"] == store.applicationName() &&
           backend[u"format"].toInt(-1) == store.format() && backend[u"scope"].toInt(-1) == store.scope() &&
           backend[u"fileName"] == store.fileName();
}

bool belongsToThisInstallation(const QString &root, QString *error)
{
    const QMap<QString, QString> destinations{{u"eventRecovery"_s, QDir(root).filePath(u"event-recovery.json"_s)},
                                              {u"portableSettings"_s, portableSettingsFilePath()},
                                              {u"profileSecurity"_s, profileSecurityStorePath({})}};
    const QString snapshot = readUpdateTransaction(root).value(u"previousDataPath").toString();
    return validateRetainedSourceLocations(snapshot, destinations, QSettings(), error);
}

} // namespace

bool readUpdateRepairRecord(const QString &dataRoot, QString &message)
{
    message.clear();
    const QString path = QDir(dataRoot).filePath(u"update-data-repair.json"_s);
    if (!hasEntryAt(path))
        return false;
    message = repairMessage(readWholeFile(path, maximumRepairRecordBytes));
    return true;
}

QJsonObject inspectUpdateRepair(const QString &folder)
{
    const QString root = inspectedRoot(folder);
    QString error, destinationsError;
    const std::unique_ptr<ProcessLock> lock = acquireRepairRootLock(root, &error);
    const bool dataVerified = lock && verifyUpdateRecoveryData(root, &error);
    const bool destinationsVerified = dataVerified && belongsToThisInstallation(root, &destinationsError);
    return {{u"applicationError"_s, u"Native application repair verification is not available on this platform"_s},
            {u"applicationVerified"_s, false},
            {u"dataVerified"_s, dataVerified},
            {u"destinationsError"_s, destinationsError},
            {u"destinationsVerified"_s, destinationsVerified},
            {u"error"_s, error},
            {u"restored"_s, false}};
}

std::unique_ptr<ProcessLock> acquireRepairRootLock(const QString &root, QString *error)
{
    clearError(error);
    if (!isCanonicalFolder(root)) {
        refuseWith(error, u"Update repair root is invalid"_s);
        return nullptr;
    }
    auto lock = std::make_unique<ProcessLock>(QDir(root).filePath(u"event-recovery.json.lock"_s));
    if (lock->held())
        return lock;
    refuseWith(error, u"Close the Kest process that owns this event before repair"_s);
    return nullptr;
}

bool verifyUpdateRecoveryData(const QString &root, QString *error)
{
    clearError(error);
    QString reason;
    const QJsonObject record = readUpdateTransaction(root, &reason);
    if (!reason.isEmpty())
        return refuseWith(error, reason);
    if (!isHandoffPending(record))
        return refuseWith(error, u"No interrupted update is pending repair"_s);
    const QString snapshot = record[u"previousDataPath"].toString();
    const QString receiptSha256 = record[u"previousDataReceiptSha256"].toString();
    if (!liesInSnapshotStore(snapshot, root) || !isSha256Text(receiptSha256))
        return refuseWith(error, u"Update recovery data lacks a verified transaction binding"_s);
    const FileContent receipt = readWholeFile(QDir(snapshot).filePath(snapshotReceiptName), maximumSnapshotRecordBytes);
    if (receipt.bytes.isEmpty())
        return refuseWith(error, u"Update recovery receipt is unavailable"_s);
    if (QLatin1StringView(QCryptographicHash::hash(receipt.bytes, QCryptographicHash::Sha256).toHex()) != receiptSha256)
        return refuseWith(error, u"Update recovery receipt differs from the recorded transaction"_s);
    return verifyUpdateDataSnapshot(snapshot, record[u"installedVersion"].toString(), error);
}

bool validateRetainedSourceLocations(const QString &snapshot, const QMap<QString, QString> &destinations,
                                     const QSettings &store, QString *error)
{
    clearError(error);
    const FileContent content =
        readWholeFile(QDir(snapshot).filePath(snapshotLocationsName), maximumSnapshotRecordBytes);
    if (content.state != FileContent::Read)
        return refuseWith(error, u"Retained source locations are required for repair"_s);
    const QJsonObject retained = parseUpdateRecord(content.bytes);
    if (retained.isEmpty())
        return refuseWith(error, u"Retained source locations are invalid"_s);
    for (const QString &key : {u"eventRecovery"_s, u"portableSettings"_s, u"profileSecurity"_s}) {
        const QString expected = canonicalPathWithin(destinations.value(key));
        if (expected.isEmpty() || expected != canonicalPathWithin(retained[key].toString()))
            return refuseWith(error, u"Retained %1 location does not match the current repair destination"_s.arg(key));
    }
    const QString eventFolder = canonicalParent(destinations.value(u"eventRecovery"_s));
    if (!isFolderOfEvent(retained[u"sessionHistory"], eventFolder, u"session-history") ||
        !isFolderOfEvent(retained[u"recoveryArchives"], eventFolder, u"recovery-archives"))
        return refuseWith(error, u"Retained history location does not belong to this event"_s);
    if (!namesStore(retained[u"qtSettings"].toObject(), store))
        return refuseWith(error, u"Retained settings backend does not match this Kest configuration"_s);
    return true;
}

QString canonicalPathWithin(const QString &path)
{
    if (!isCleanAbsolutePath(path))
        return {};
    const QFileInfo entry(path);
    if (entry.isSymLink() || (entry.exists() && !entry.isFile()))
        return {};
    const QString parent = canonicalParent(path);
    return parent.isEmpty() ? parent : QDir(parent).filePath(entry.fileName());
}

} // namespace kest::qtquick
