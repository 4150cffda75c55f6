#include "profiles/ProfileSecurityStore.h"

#include "base/Literals.h"
#include "base/Tokens.h"
#include "platform/DamagedFiles.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFileInfo>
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

QByteArray authenticationCode(const QByteArray &ciphertext, MakerIdentity identity)
{
    return QMessageAuthenticationCode::hash(ciphertext, deriveProfileSecurityKey(identity), QCryptographicHash::Sha256);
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

QByteArray deriveProfileSecurityKey(MakerIdentity identity)
{
    QCryptographicHash key(QCryptographicHash::Sha256);
    key.addData("Kest profile security store\n");
    key.addData(QSysInfo::machineUniqueId());
    key.addData("\n");
    key.addData(QDir::homePath().toUtf8());
    key.addData("\n");
    key.addData(identity == MakerIdentity::Current ? "example.tallowsound.kest" : "example.marrowlanestudio.kest");
    return key.result();
}

QByteArray applyProfileSecurityKeystream(const QByteArray &data, MakerIdentity identity)
{
    const QByteArray key = deriveProfileSecurityKey(identity);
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
    const QByteArray ciphertext = applyProfileSecurityKeystream(text, MakerIdentity::Current);
    return {{schemaKey, currentEnvelope},
            {cipherKey, cipher},
            {payloadKey, QString::fromLatin1(ciphertext.toBase64())},
            {macKey, QString::fromLatin1(authenticationCode(ciphertext, MakerIdentity::Current).toHex())}};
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
    if (ciphertext.isEmpty() || !isSameSecret(authenticationCode(ciphertext, identity), mac))
        return {};
    const QJsonObject document = QJsonDocument::fromJson(applyProfileSecurityKeystream(ciphertext, identity)).object();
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
        return save() || lock(u"%1 cannot be written. Mend that and start Kest again."_s);
    }
    const QJsonObject envelope = QJsonDocument::fromJson(file.bytes).object();
    bool opened = false;
    document = openProfileSecurityStore(envelope, opened);
    if (!opened) {
        noteDamagedFile(path);
        addLegacyRecords(legacyRecords);
        return lock(u"%1 is damaged or comes from another computer. Put back a good copy of it and start Kest again, "
                    "or export the profile on the other computer and import it here."_s);
    }
    if (!isEarlierEnvelope(envelope))
        m_written = document;
    addLegacyRecords(legacyRecords);
    save(); // When this fails, the next save of the settings tries again.
    return true;
}

bool ProfileSecurityStore::lock(const QString &reason)
{
    m_locked = true;
    m_status = reason.arg(m_path);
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

bool ProfileSecurityStore::save()
{
    if (m_locked || m_path.isEmpty())
        return false;
    const QJsonObject complete = completed(document);
    if (complete == m_written && QFileInfo::exists(m_path))
        return true;
    const QByteArray envelope = QJsonDocument(sealProfileSecurityStore(complete)).toJson(QJsonDocument::Indented);
    if (!replaceWholeFile(m_path, envelope, FileReaders::OwnerOnly))
        return false;
    m_written = complete;
    return true;
}

} // namespace kest::qtquick
