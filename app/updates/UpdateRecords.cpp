#include "updates/UpdateRecords.h"

#include <QDir>
#include <QFileInfo>
#include <QJsonDocument>
#include <QRegularExpression>

namespace kest::qtquick {

bool refuseWith(QString *error, const QString &reason)
{
    if (error)
        *error = reason;
    return false;
}

void clearError(QString *error)
{
    if (error)
        error->clear();
}

bool hasEntryAt(const QString &path)
{
    const QFileInfo entry(path);
    return entry.exists() || entry.isSymLink();
}

bool isCanonicalFolder(const QString &path)
{
    const QFileInfo folder(path);
    return folder.isDir() && !folder.isSymLink() && folder.canonicalFilePath() == path;
}

bool isCleanAbsolutePath(const QString &path)
{
    return QDir::isAbsolutePath(path) && QDir::cleanPath(path) == path && !path.contains(QChar::Null);
}

QJsonObject parseUpdateRecord(const QByteArray &bytes)
{
    const QJsonObject record = QJsonDocument::fromJson(bytes).object();
    return record[u"schemaVersion"].toInt() == 1 ? record : QJsonObject();
}

std::optional<QVersionNumber> releaseVersion(const QString &text)
{
    // Qt stops reading at a number that is too large, and skips leading zeros: neither comes back as it was.
    const QVersionNumber version = QVersionNumber::fromString(text);
    if (version.segmentCount() != 3 || version.majorVersion() != 1 || version.toString() != text)
        return std::nullopt;
    return version;
}

bool isSha256Text(const QString &text)
{
    static const QRegularExpression form(QRegularExpression::anchoredPattern(u"[a-f0-9]{64}"));
    return form.match(text).hasMatch();
}

} // namespace kest::qtquick
