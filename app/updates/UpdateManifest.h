#pragma once
#include <QDateTime>
#include <QJsonObject>
#include <QUrl>

#include <optional>

namespace kest::qtquick {

/// The publisher's signed word on the newest version of a channel (docs/formats/update-manifest.md).

inline constexpr qint64 maximumManifestBytes = 512 << 10;

/// Empty unless the text is canonical and has no padding.
QByteArray decodeBase64Url(const QString &text);

/// True when a key that is trusted for the payload's channel has signed it, and the envelope says nothing else.
bool verifySignedUpdateEnvelope(const QJsonObject &envelope, const QJsonObject &trustedKeys,
                                QJsonObject *payload = nullptr, QString *error = nullptr);

/// This computer's processor, as artifacts spell it.
QString updateArchitectureName();
/// The first download that runs on the platform and this processor; empty when none does.
QJsonObject selectUpdateArtifact(const QJsonObject &payload, const QString &platform);

/// HTTPS, with a host and without a login.
bool isPlainHttpsUrl(const QUrl &url);

/// A version, and the file that brings it to this computer.
struct UpdateOffer
{
    QString version;
    QDateTime expiresAt;
    QUrl url;
    qint64 sizeBytes = 0;
    QString sha256;   ///< In lower case.
    QString fileName; ///< Never a path; may be empty.
    QString packageType;
    QString archiveSignature;
};

/// What was asked for, where, and by whom.
struct UpdateQuery
{
    QString channel;
    QUrl feed;
    QString runningVersion;
    QString platform;
};

/// Every check between the feed's answer and belief. The offer may be of a version that is not newer.
std::optional<UpdateOffer> readUpdateManifest(const QByteArray &body, const QJsonObject &trustedKeys,
                                              const UpdateQuery &query, QString *error = nullptr);

} // namespace kest::qtquick
