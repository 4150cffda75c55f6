#pragma once
// Signs update manifests with keys that are made for the run, one for each channel.
#include "base/Literals.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QTemporaryFile>

#include <array>
#include <map>
#include <sodium.h>

namespace kest::test {

class UpdatePublisher
{
public:
    UpdatePublisher()
    {
        if (sodium_init() < 0 || !m_trustFile.open())
            qFatal("The test publisher cannot begin");
        for (const QString &channel : {u"stable"_s, u"private"_s}) {
            QByteArray key(crypto_sign_PUBLICKEYBYTES, 0);
            crypto_sign_keypair(bytes(key), m_secrets[channel].data());
            m_keys[channel] = QJsonObject{{"publicKey", base64Url(key)}, {"channels", QJsonArray{channel}}};
        }
        m_trustFile.write(text({{"keys", m_keys}}));
        m_trustFile.close();
    }

    const QJsonObject &keys() const { return m_keys; }
    QString trustFile() const { return m_trustFile.fileName(); }

    static QJsonObject artifact(const QString &url, const QByteArray &package)
    {
        return {{"url", url},
                {"sizeBytes", package.size()},
                {"sha256", QString(QCryptographicHash::hash(package, QCryptographicHash::Sha256).toHex())}};
    }
    /// Offers version 1.999.0 until tomorrow.
    static QJsonObject payload(const QJsonObject &artifact, const QString &channel = u"stable"_s)
    {
        return {{"schemaVersion", 2},
                {"product", "kest"},
                {"channel", channel},
                {"version", "1.999.0"},
                {"minimumCompatibleVersion", "1.0.0"},
                {"expiresAt", QDateTime::currentDateTimeUtc().addDays(1).toString(Qt::ISODate)},
                {"artifacts", QJsonArray{artifact}}};
    }
    /// The envelope around the payload; a key has the name of its channel.
    QJsonObject sign(QJsonObject payload, const QString &keyId = u"stable"_s) const
    {
        QByteArray message = text(payload), seal(crypto_sign_BYTES, 0);
        crypto_sign_detached(bytes(seal), nullptr, bytes(message), quint64(message.size()), m_secrets.at(keyId).data());
        payload["signedPayload"] = base64Url(message);
        payload["signature"] = QJsonObject{{"keyId", keyId}, {"algorithm", "ed25519"}, {"value", base64Url(seal)}};
        return payload;
    }

    static QByteArray text(const QJsonObject &object) { return QJsonDocument(object).toJson(QJsonDocument::Compact); }
    static QString base64Url(const QByteArray &data)
    {
        return data.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
    }

private:
    static unsigned char *bytes(QByteArray &data) { return reinterpret_cast<unsigned char *>(data.data()); }

    std::map<QString, std::array<unsigned char, crypto_sign_SECRETKEYBYTES>> m_secrets;
    QJsonObject m_keys;
    QTemporaryFile m_trustFile;
};

} // namespace kest::test
