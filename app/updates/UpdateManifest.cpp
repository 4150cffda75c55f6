#include "updates/UpdateManifest.h"

#include "base/Literals.h"
#include "kest_index.h"
#include "updates/UpdateRecords.h"

#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSysInfo>

namespace kest::qtquick {

namespace {

constexpr int schemaVersion = 2;
constexpr qsizetype publicKeyBytes = 32;
constexpr qsizetype signatureBytes = 64;
constexpr qsizetype maximumPayloadBytes = 256 << 10;
constexpr qint64 maximumArtifactBytes = qint64(2) << 30;

const uint8_t *bytesOf(const QByteArray &bytes)
{
    return reinterpret_cast<const uint8_t *>(bytes.constData());
}

bool isOnHostOf(const QUrl &feed, const QUrl &artifact)
{
    constexpr int httpsPort = 443;
    return artifact.host().compare(feed.host(), Qt::CaseInsensitive) == 0 &&
           artifact.port(httpsPort) == feed.port(httpsPort);
}

bool adoptArtifact(const QJsonObject &artifact, const QUrl &feed, UpdateOffer &offer, QString *error)
{
    offer.sizeBytes = artifact[u"sizeBytes"].toInteger();
    if (offer.sizeBytes < 1 || offer.sizeBytes > maximumArtifactBytes)
        return refuseWith(error, u"Update artifact size is invalid"_s);
    offer.url = QUrl(artifact[u"url"].toString());
    offer.sha256 = artifact[u"sha256"].toString().toLower();
    offer.fileName = QFileInfo(artifact[u"fileName"].toString()).fileName();
    if (offer.fileName.isEmpty())
        offer.fileName = QFileInfo(offer.url.path(QUrl::FullyDecoded)).fileName();
    offer.packageType = artifact[u"packageType"].toString();
    offer.archiveSignature = artifact[u"archiveSignature"].toString();
    if (!isPlainHttpsUrl(offer.url) || !isOnHostOf(feed, offer.url) || !isSha256Text(offer.sha256))
        return refuseWith(error, u"Update manifest has no valid artifact for this computer"_s);
    return true;
}

bool adoptPayload(const QJsonObject &payload, const UpdateQuery &query, UpdateOffer &offer, QString *error)
{
    offer.version = payload[u"version"].toString();
    if (payload[u"product"] != u"kest"_s || payload[u"channel"] != query.channel || !releaseVersion(offer.version))
        return refuseWith(error, u"Signed manifest has an invalid product, channel, or version"_s);
    offer.expiresAt = QDateTime::fromString(payload[u"expiresAt"].toString(), Qt::ISODate);
    const auto oldest = releaseVersion(payload[u"minimumCompatibleVersion"].toString());
    if (!offer.expiresAt.isValid() || offer.expiresAt <= QDateTime::currentDateTimeUtc() || !oldest ||
        *oldest > QVersionNumber::fromString(query.runningVersion))
        return refuseWith(error, u"Update metadata expired or requires a different upgrade path"_s);
    return adoptArtifact(selectUpdateArtifact(payload, query.platform), query.feed, offer, error);
}

} // namespace

QByteArray decodeBase64Url(const QString &text)
{
    // Only canonical text comes back from the round trip as it was.
    const QByteArray bytes = QByteArray::fromBase64(text.toLatin1(), QByteArray::Base64UrlEncoding);
    const QByteArray canonical = bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
    return QLatin1StringView(canonical) == text ? bytes : QByteArray();
}

bool verifySignedUpdateEnvelope(const QJsonObject &envelope, const QJsonObject &trustedKeys, QJsonObject *payload,
                                QString *error)
{
    if (payload)
        *payload = {};
    if (envelope[u"schemaVersion"].toInt() != schemaVersion)
        return refuseWith(error, u"A signed update manifest is required"_s);
    const QJsonValue signature = envelope[u"signature"];
    const QJsonValue signer = trustedKeys[signature[u"keyId"].toString()];
    const QByteArray key = decodeBase64Url(signer[u"publicKey"].toString());
    const QByteArray seal = decodeBase64Url(signature[u"value"].toString());
    const QByteArray message = decodeBase64Url(envelope[u"signedPayload"].toString());
    if (signature[u"algorithm"] != u"ed25519"_s || key.size() != publicKeyBytes || seal.size() != signatureBytes ||
        message.isEmpty() || message.size() > maximumPayloadBytes)
        return refuseWith(error, u"Update signature or trusted key is invalid"_s);
    if (!kest_index_verify_ed25519(bytesOf(key), bytesOf(seal), bytesOf(message), size_t(message.size())))
        return refuseWith(error, u"Update signature verification failed"_s);
    const QJsonObject signedFields = QJsonDocument::fromJson(message).object();
    if (signedFields[u"schemaVersion"].toInt() != schemaVersion)
        return refuseWith(error, u"Signed update payload is invalid"_s);
    QJsonObject plainFields = envelope;
    plainFields.remove(u"signature");
    plainFields.remove(u"signedPayload");
    if (plainFields != signedFields)
        return refuseWith(error, u"Update envelope does not match its signed payload"_s);
    if (!signer[u"channels"].toArray().contains(signedFields[u"channel"]))
        return refuseWith(error, u"Signing key is not authorized for this channel"_s);
    if (payload)
        *payload = signedFields;
    return true;
}

QString updateArchitectureName()
{
    const QString name = QSysInfo::currentCpuArchitecture().toLower();
    if (name == u"x86_64" || name == u"amd64")
        return u"x64"_s;
    return name == u"aarch64" ? u"arm64"_s : name;
}

QJsonObject selectUpdateArtifact(const QJsonObject &payload, const QString &platform)
{
    const QJsonArray artifacts = payload[u"artifacts"].toArray();
    if (artifacts.isEmpty() && payload[u"url"].isString())
        return payload;
    const auto fits = [](const QJsonValue &offered, const QString &ours) {
        return offered.toString().isEmpty() || offered.toString().toLower() == ours;
    };
    for (const QJsonValue artifact : artifacts) {
        if (fits(artifact[u"platform"], platform) && fits(artifact[u"architecture"], updateArchitectureName()))
            return artifact.toObject();
    }
    return {};
}

bool isPlainHttpsUrl(const QUrl &url)
{
    return url.isValid() && url.scheme() == u"https" && !url.host().isEmpty() && url.userInfo().isEmpty();
}

std::optional<UpdateOffer> readUpdateManifest(const QByteArray &body, const QJsonObject &trustedKeys,
                                              const UpdateQuery &query, QString *error)
{
    const QJsonDocument envelope = QJsonDocument::fromJson(body);
    if (!envelope.isObject()) {
        refuseWith(error, u"Update manifest is invalid"_s);
        return std::nullopt;
    }
    QJsonObject payload;
    UpdateOffer offer;
    if (!verifySignedUpdateEnvelope(envelope.object(), trustedKeys, &payload, error) ||
        !adoptPayload(payload, query, offer, error))
        return std::nullopt;
    return offer;
}

} // namespace kest::qtquick
