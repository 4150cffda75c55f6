#include "profiles/ProfileSecurityStore.h"

#include "base/Literals.h"
#include "base/Tokens.h"
#include "platform/DamagedFiles.h"

#include <QCryptographicHash>
#include <QDir>
#include <QJsonDocument>
#include <QMessageAuthenticationCode>
#include <QSysInfo>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumBytes = 1'048'576;

const QString schemaKey = u"schema"_s;
const QString versionKey = u"version"_s;
const QString profilesKey = u"profiles"_s;
const QString cipherKey = u"cipher"_s;
const QString payloadKey = u"payload"_s;
const QString macKey = u"mac"_s;
const QString documentSchema = u"kest-profile-security-v1"_s;
const QString currentEnvelope = u"kest-profile-security-envelope-v2"_s;
const QString earlierEnvelope = u"kest-profile-security-envelope-v1"_s;
const QString cipher = u"xor-sha256-v1"_s;

QByteArray authenticationCode(const QByteArray &ciphertext, const QByteArray &key)
{
    return QMessageAuthenticationCode::hash(ciphertext, key, QCryptographicHash::Sha256);
}

QJsonObject completed(QJsonObject document)
{
    if (document[schemaKey] != documentSchema) {
        document[schemaKey] = documentSchema;
        document[versionKey] = 1;
    }
    if (!document[profilesKey].isObject())
        document[profilesKey] = QJsonObject();
    return document;
}

} // namespace

/// Qt may know only the place where D-Bus keeps a copy, which not every system has.
QByteArray thisMachine()
{
    const QByteArray id = QSysInfo::machineUniqueId();
    return id.isEmpty() ? readWholeFile(u"/etc/machine-id"_s, 4096).bytes.trimmed() : id;
}

QByteArray deriveProfileSecurityKey(MakerIdentity identity, const QByteArray &machine)
{
    QCryptographicHash key(QCryptographicHash::Sha256);
    key.addData("Kest profile security store\n");
    key.addData(machine);
    key.addData("\n");
    key.addData(QDir::homePath().toUtf8());
    key.addData("\n");
    key.addData(identity == MakerIdentity::Current ? "example.tallowsound.kest" : "example.marrowlanestudio.kest");
    return key.result();
}

QByteArray applyProfileSecurityKeystream(const QByteArray &data, const QByteArray &key)
{
    QByteArray result = data, block;
    for (qsizetype i = 0; i < result.size(); ++i) {
        if (i % 32 == 0)
            block = QCryptographicHash::hash(key + QByteArray::number(i / 32), QCryptographicHash::Sha256);
        result[i] = char(result[i] ^ block[i % 32]);
    }
    return result;
}

QJsonObject sealProfileSecurityStore(const QJsonObject &document)
{
    const QByteArray text = QJsonDocument(document).toJson(QJsonDocument::Compact);
    const QByteArray key = deriveProfileSecurityKey(MakerIdentity::Current, thisMachine());
    const QByteArray ciphertext = applyProfileSecurityKeystream(text, key);
    return {{schemaKey, currentEnvelope},
            {cipherKey, cipher},
            {payloadKey, QString::fromLatin1(ciphertext.toBase64())},
            {macKey, QString::fromLatin1(authenticationCode(ciphertext, key).toHex())}};
}

bool isEarlierEnvelope(const QJsonObject &envelope)
{
    return envelope[schemaKey] == earlierEnvelope;
}

QJsonObject openProfileSecurityStore(const QJsonObject &envelope, bool &opened)
{
    opened = false;
    if ((envelope[schemaKey] != currentEnvelope && !isEarlierEnvelope(envelope)) || envelope[cipherKey] != cipher)
        return {};
    const MakerIdentity identity = isEarlierEnvelope(envelope) ? MakerIdentity::Earlier : MakerIdentity::Current;
    const QByteArray ciphertext = QByteArray::fromBase64(envelope[payloadKey].toString().toLatin1());
    const QByteArray mac = QByteArray::fromHex(envelope[macKey].toString().toLatin1());
    const auto fits = [&](const QByteArray &key) { return isSameSecret(authenticationCode(ciphertext, key), mac); };
    QByteArray key = deriveProfileSecurityKey(identity, thisMachine());
    if (!fits(key)) // Sealed where the machine could not be told.
        key = deriveProfileSecurityKey(identity, {});
    if (ciphertext.isEmpty() || !fits(key))
        return {};
    const QJsonObject document = QJsonDocument::fromJson(applyProfileSecurityKeystream(ciphertext, key)).object();
    opened = document[schemaKey] == documentSchema;
    return opened ? document : QJsonObject();
}

bool ProfileSecurityStore::open(const QString &path, const QJsonObject &legacyRecords)
{
    m_path = path;
    m_locked = false;
    m_status.clear();
    const FileContent file = readWholeFile(path, maximumBytes);
    if (file.state == FileContent::Missing || file.state == FileContent::Refused) {
        document = completed({{profilesKey, legacyRecords}});
        return save() || lock(u"Profile security store could not be created. Kest cannot load profiles."_s);
    }
    m_onDisk = file.bytes;
    bool opened = false;
    document = openProfileSecurityStore(QJsonDocument::fromJson(file.bytes).object(), opened);
    if (!opened) {
        noteDamagedFile(path);
        addLegacyRecords(legacyRecords);
        return lock(u"Profile security store is unreadable. Kest cannot load profiles until "
                    "profile-security.kest is restored."_s);
    }
    addLegacyRecords(legacyRecords);
    save(); // When this fails, the next save of the settings tries again.
    return true;
}

bool ProfileSecurityStore::lock(const QString &reason)
{
    m_locked = true;
    m_status = reason;
    return false;
}

void ProfileSecurityStore::addLegacyRecords(const QJsonObject &records)
{
    QJsonObject profiles = document[profilesKey].toObject();
    for (auto record = records.begin(); record != records.end(); ++record) {
        if (!profiles.contains(record.key()) && record->isObject())
            profiles[record.key()] = *record;
    }
    document[profilesKey] = profiles;
}

void ProfileSecurityStore::setRecord(const QString &profileId, const QJsonObject &record)
{
    QJsonObject profiles = document[profilesKey].toObject();
    if (record.isEmpty())
        profiles.remove(profileId);
    else
        profiles[profileId] = record;
    document[profilesKey] = profiles;
}

bool ProfileSecurityStore::save(Replace replace)
{
    if (m_locked || m_path.isEmpty())
        return false;
    const QByteArray envelope =
        QJsonDocument(sealProfileSecurityStore(completed(document))).toJson(QJsonDocument::Indented);
    const QByteArray onDisk = readWholeFile(m_path, maximumBytes).bytes;
    if (onDisk == envelope)
        return true;
    if (replace == Replace::OwnFileOnly && !onDisk.isEmpty() && onDisk != m_onDisk)
        return envelope == m_onDisk; // What was put back counts at the next start. Saved is what the old file held.
    if (!replaceWholeFile(m_path, envelope, FileReaders::OwnerOnly))
        return false;
    m_onDisk = envelope;
    return true;
}

} // namespace kest::qtquick
