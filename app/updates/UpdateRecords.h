#pragma once
#include <QJsonObject>
#include <QString>
#include <QVersionNumber>

#include <optional>

namespace kest::qtquick {

/// What the readers of the records around an update have in common.

/// Hands the reason to a caller that asked for one. Always false.
bool refuseWith(QString *error, const QString &reason);
void clearError(QString *error);

/// True for a link that leads nowhere, too.
bool hasEntryAt(const QString &path);
/// An existing folder that is named without a link or a detour.
bool isCanonicalFolder(const QString &path);
bool isCleanAbsolutePath(const QString &path);

/// Empty unless the bytes are a JSON object of schema version 1.
QJsonObject parseUpdateRecord(const QByteArray &bytes);
/// Three numbers without leading zeros, the first of them 1.
std::optional<QVersionNumber> releaseVersion(const QString &text);
/// 64 hexadecimal digits in lower case.
bool isSha256Text(const QString &text);

} // namespace kest::qtquick
