#include "updates/UpdateDataSnapshot.h"

#include "base/Literals.h"
#include "platform/SafeFiles.h"
#include "updates/UpdateRecords.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QJsonDocument>
#include <QRegularExpression>
#include <QTemporaryDir>

namespace kest::qtquick {

namespace {

constexpr qsizetype maximumComponents = 32;
constexpr qsizetype maximumSnapshots = 32;
constexpr qint64 maximumDataBytes = 64 << 20;
constexpr qint64 chunkBytes = 256 << 10;

bool isComponentName(const QString &name)
{
    static const QRegularExpression form(QRegularExpression::anchoredPattern(u"[a-z0-9][a-z0-9._-]{0,95}"));
    return name != snapshotReceiptName && form.match(name).hasMatch();
}

// --- Making ----------------------------------------------------------------------------------------------------------

bool fitsIntoSnapshot(const QString &installedVersion, const SnapshotComponents &components, QString *error)
{
    if (!releaseVersion(installedVersion) || components.isEmpty() || components.size() > maximumComponents)
        return refuseWith(error, u"Invalid update snapshot identity or file count"_s);
    qint64 total = 0;
    for (const auto &[name, bytes] : components.asKeyValueRange()) {
        if (!isComponentName(name))
            return refuseWith(error, u"Invalid update snapshot filename"_s);
        total += bytes.size();
        if (total > maximumDataBytes)
            return refuseWith(error, u"Update snapshot exceeds 64 MiB"_s);
    }
    return true;
}

bool prepareStore(const QString &dataRoot, const QString &store, QString *error)
{
    if (!isCleanAbsolutePath(dataRoot))
        return refuseWith(error, u"Update snapshot root must be an absolute clean directory"_s);
    if (!isCanonicalFolder(dataRoot))
        return refuseWith(error, u"Update snapshot root contains an unavailable or linked directory"_s);
    if (QFileInfo(store).isSymLink() || !QDir().mkpath(store) ||
        !QFile::setPermissions(store, QFileDevice::ReadOwner | QFileDevice::WriteOwner | QFileDevice::ExeOwner))
        return refuseWith(error, u"Cannot prepare private update snapshot storage"_s);
    if (QDir(store).entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot).size() >= maximumSnapshots)
        return refuseWith(error, u"Update snapshot retention limit reached; preserve existing recovery data"_s);
    return true;
}

bool fillSnapshot(const QTemporaryDir &folder, const QString &installedVersion, const SnapshotComponents &components,
                  QString *error)
{
    if (!folder.isValid())
        return refuseWith(error, u"Cannot allocate update snapshot"_s);
    const auto writeSnapshotFile = [&](const QString &name, const QByteArray &bytes) {
        return replaceWholeFile(folder.filePath(name), bytes, FileReaders::OwnerOnly);
    };
    QJsonObject written;
    for (const auto &[name, bytes] : components.asKeyValueRange()) {
        if (!writeSnapshotFile(name, bytes))
            return refuseWith(error, u"Could not retain prepared update data"_s);
        const QByteArray sha256 = QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex();
        written.insert(name, QJsonObject{{u"size"_s, bytes.size()}, {u"sha256"_s, QLatin1StringView(sha256)}});
    }
    const QJsonObject receipt{{u"schemaVersion"_s, 1},
                              {u"installedVersion"_s, installedVersion},
                              {u"createdAt"_s, QDateTime::currentDateTimeUtc().toString(Qt::ISODate)},
                              {u"components"_s, written}};
    return writeSnapshotFile(snapshotReceiptName, QJsonDocument(receipt).toJson(QJsonDocument::Compact)) ||
           refuseWith(error, u"Could not retain update snapshot receipt"_s);
}

// --- Verifying -------------------------------------------------------------------------------------------------------

bool verifyComponentFile(const QString &path, qint64 size, const QString &sha256, QString *error)
{
    const QFileInfo entry(path);
    QFile file(path);
    if (!entry.isFile() || entry.isSymLink() || !file.open(QIODevice::ReadOnly) || file.size() != size)
        return refuseWith(error, u"Update snapshot component is unavailable or changed"_s);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    qint64 read = 0;
    while (!file.atEnd()) {
        const QByteArray chunk = file.read(chunkBytes);
        if (chunk.isEmpty() || file.error() != QFileDevice::NoError)
            return refuseWith(error, u"Update snapshot component could not be read"_s);
        read += chunk.size();
        if (read > size)
            return refuseWith(error, u"Update snapshot component grew during validation"_s);
        hash.addData(chunk);
    }
    if (read < size || QLatin1StringView(hash.result().toHex()) != sha256)
        return refuseWith(error, u"Update snapshot component hash differs"_s);
    return true;
}

bool verifyComponents(const QDir &folder, const QJsonObject &components, QString *error)
{
    qint64 total = 0;
    for (const QString &name : components.keys()) {
        const QJsonValue component = components[name];
        if (!isComponentName(name) || !component.isObject())
            return refuseWith(error, u"Update snapshot component is invalid"_s);
        const qint64 size = component[u"size"].toInteger(-1);
        const QString sha256 = component[u"sha256"].toString();
        if (size < 0 || size > maximumDataBytes || !isSha256Text(sha256))
            return refuseWith(error, u"Update snapshot component limits are invalid"_s);
        total += size;
        if (total > maximumDataBytes)
            return refuseWith(error, u"Update snapshot exceeds its data limit"_s);
        if (!verifyComponentFile(folder.filePath(name), size, sha256, error))
            return false;
    }
    return true;
}

bool verifySettingsBackend(const QJsonObject &backend, QString *error)
{
    for (const char16_t *key : {u"organization", u"application", u"fileName"}) {
        const QString text = backend[QStringView(key)].toString();
        if (text.isEmpty() || text.contains(QChar::Null))
            return refuseWith(error, u"Update settings backend identity is invalid"_s);
    }
    for (const char16_t *key : {u"format", u"scope"}) {
        const int number = backend[QStringView(key)].toInt(-1);
        if (number != 0 && number != 1)
            return refuseWith(error, u"Update settings backend type is unsupported"_s);
    }
    return true;
}

bool verifySourceLocations(const QDir &folder, QString *error)
{
    const FileContent content = readWholeFile(folder.filePath(snapshotLocationsName), maximumSnapshotRecordBytes);
    if (content.state != FileContent::Read)
        return refuseWith(error, u"Update source locations exceed their limits"_s);
    const QJsonObject locations = parseUpdateRecord(content.bytes);
    if (locations.isEmpty())
        return refuseWith(error, u"Update source locations schema is invalid"_s);
    for (const char16_t *key :
         {u"eventRecovery", u"portableSettings", u"profileSecurity", u"sessionHistory", u"recoveryArchives"}) {
        if (!isCleanAbsolutePath(locations[QStringView(key)].toString()))
            return refuseWith(error, u"Update source location is invalid"_s);
    }
    return verifySettingsBackend(locations[u"qtSettings"].toObject(), error);
}

} // namespace

QString createUpdateDataSnapshot(const QString &dataRoot, const QString &installedVersion,
                                 const SnapshotComponents &components, QString *error)
{
    clearError(error);
    const QDir store(QDir(dataRoot).filePath(u"update-data-snapshots"_s));
    if (!fitsIntoSnapshot(installedVersion, components, error) || !prepareStore(dataRoot, store.path(), error))
        return {};
    QTemporaryDir folder(store.filePath(u"prepared-XXXXXX"_s));
    if (!fillSnapshot(folder, installedVersion, components, error))
        return {};
    folder.setAutoRemove(false);
    return folder.path();
}

bool verifyUpdateDataSnapshot(const QString &folder, const QString &installedVersion, QString *error)
{
    clearError(error);
    if (!isCanonicalFolder(folder))
        return refuseWith(error, u"Update data snapshot path is invalid"_s);
    const QDir snapshot(folder);
    const FileContent content = readWholeFile(snapshot.filePath(snapshotReceiptName), maximumSnapshotRecordBytes);
    if (content.state != FileContent::Read)
        return refuseWith(error, u"Update data receipt is unavailable"_s);
    const QJsonObject receipt = parseUpdateRecord(content.bytes);
    const QJsonObject components = receipt[u"components"].toObject();
    if (receipt[u"installedVersion"] != installedVersion || components.isEmpty() ||
        components.size() > maximumComponents)
        return refuseWith(error, u"Update data receipt identity is invalid"_s);
    const auto everything = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;
    if (snapshot.entryList(everything).size() != components.size() + 1)
        return refuseWith(error, u"Update snapshot contains unexpected files"_s);
    if (!verifyComponents(snapshot, components, error))
        return false;
    return !components.contains(snapshotLocationsName) || verifySourceLocations(snapshot, error);
}

} // namespace kest::qtquick
