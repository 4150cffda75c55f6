#include "profiles/ProfilePasswords.h"

#include "base/Literals.h"
#include "base/Tokens.h"

#include <QCryptographicHash>
#include <QRandomGenerator>
#include <QRegularExpression>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int saltBytes = 16;
constexpr int maximumIterations = 250'000;

const QString algorithmKey = u"algorithm"_s;
const QString hashKey = u"hash"_s;
const QString saltKey = u"salt"_s;
const QString iterationsKey = u"iterations"_s;
const QString saltedAlgorithm = u"salted-sha256-v1"_s;
const QString legacyAlgorithm = u"legacy-sha256"_s;

QJsonObject recordOf(const QJsonObject &store, const QString &profileId)
{
    return store[u"profiles"].toObject()[profileId].toObject();
}

bool sameHash(const QString &stored, const QString &candidate)
{
    return isSameSecret(stored.toLower().toUtf8(), candidate.toUtf8());
}

} // namespace

QString legacyPasswordHash(const QString &password)
{
    if (password.isEmpty())
        return {};
    return QString::fromLatin1(QCryptographicHash::hash(password.toUtf8(), QCryptographicHash::Sha256).toHex());
}

QString saltedPasswordHash(const QString &password, const QByteArray &salt, int iterations)
{
    if (password.isEmpty() || salt.isEmpty())
        return {};
    const QByteArray saltedPassword = salt + password.toUtf8();
    QCryptographicHash hash(QCryptographicHash::Sha256);
    hash.addData(saltedPassword);
    for (int round = 1; round < std::clamp(iterations, 1, maximumIterations); ++round) {
        const QByteArray previous = hash.result();
        hash.reset();
        hash.addData(previous);
        hash.addData(saltedPassword);
    }
    return QString::fromLatin1(hash.result().toHex());
}

QJsonObject makePasswordRecord(const QString &password, int iterations)
{
    if (password.isEmpty())
        return {};
    QByteArray salt;
    for (int i = 0; i < saltBytes; ++i)
        salt.append(char(QRandomGenerator64::global()->generate() >> 56));
    return {{algorithmKey, saltedAlgorithm},
            {iterationsKey, iterations},
            {saltKey, QString::fromLatin1(salt.toBase64())},
            {hashKey, saltedPasswordHash(password, salt, iterations)}};
}

bool matchesPasswordRecord(const QJsonObject &record, const QString &password)
{
    const QString algorithm = record[algorithmKey].toString();
    if (algorithm == legacyAlgorithm)
        return sameHash(record[hashKey].toString(), legacyPasswordHash(password));
    if (algorithm != saltedAlgorithm)
        return false;
    const QByteArray salt = QByteArray::fromBase64(record[saltKey].toString().toLatin1());
    return sameHash(record[hashKey].toString(),
                    saltedPasswordHash(password, salt, record[iterationsKey].toInt(usualPasswordIterations)));
}

bool verifyProfilePassword(const QJsonObject &store, const QJsonObject &profile, const QString &password)
{
    const QJsonObject record = recordOf(store, profile[u"id"].toString());
    return record.isEmpty() || matchesPasswordRecord(record, password);
}

bool hasProfilePassword(const QJsonObject &store, const QString &profileId)
{
    return !profileId.isEmpty() && !recordOf(store, profileId).isEmpty();
}

QJsonObject legacyPasswordRecord(const QString &hash)
{
    static const QRegularExpression sha256(u"^[0-9a-f]{64}\\z"_s);
    const QString digits = hash.toLower();
    if (!sha256.match(digits).hasMatch())
        return {};
    return {{algorithmKey, legacyAlgorithm}, {hashKey, digits}};
}

} // namespace kest::qtquick
