#include "updates/UpdateTransaction.h"

#include "base/Literals.h"
#include "platform/SafeFiles.h"
#include "updates/UpdateRecords.h"

#include <QDateTime>
#include <QDir>
#include <QJsonDocument>
#include <QRegularExpression>
#include <QSaveFile>
#include <QUuid>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumRecordBytes = 8192;

/// Qt's parser overlooks what follows the last digit.
bool isTransactionId(const QString &text)
{
    const QUuid id = QUuid::fromString(text);
    const QString spelled = text.toLower();
    return !id.isNull() && (spelled == id.toString(QUuid::WithBraces) || spelled == id.toString(QUuid::WithoutBraces));
}

bool isValidTransaction(const QJsonObject &record)
{
    const QString state = record[u"state"].toString();
    return isTransactionVersion(record[u"installedVersion"].toString()) &&
           isTransactionVersion(record[u"targetVersion"].toString()) && isTransactionId(record[u"id"].toString()) &&
           isSha256Text(record[u"sha256"].toString()) &&
           (isHandoffPending(record) || state == u"cancelled" || state == u"startup-confirmed");
}

/// Empty when the file was read and is not empty.
QString readingError(const QString &path, const FileContent &content)
{
    if (content.state == FileContent::Read && !content.bytes.isEmpty())
        return {};
    if (content.state != FileContent::Unreadable)
        return u"The update transaction must be a regular unlinked bounded file; preserve it for repair"_s;
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? u"The update transaction record is invalid; preserve it for repair"_s
                                          : file.errorString();
}

} // namespace

QString updateTransactionFilePath(const QString &directory)
{
    return QDir(directory).filePath(u"update-transaction.json"_s);
}

bool isTransactionVersion(const QString &text)
{
    static const QRegularExpression form(QRegularExpression::anchoredPattern(uR"(1\.[0-9]+\.[0-9]+)"));
    return form.match(text).hasMatch();
}

QJsonObject readUpdateTransaction(const QString &directory, QString *error)
{
    clearError(error);
    const QString path = updateTransactionFilePath(directory);
    if (!hasEntryAt(path))
        return {};
    const FileContent content = readWholeFile(path, maximumRecordBytes);
    if (const QString reason = readingError(path, content); !reason.isEmpty()) {
        refuseWith(error, reason);
        return {};
    }
    const QJsonObject record = parseUpdateRecord(content.bytes);
    if (isValidTransaction(record))
        return record;
    refuseWith(error, u"The update transaction record is invalid; preserve it for repair"_s);
    return {};
}

bool isHandoffPending(const QJsonObject &record)
{
    return record[u"state"].toString() == u"handoff-pending";
}

bool writeUpdateTransaction(const QString &directory, QJsonObject record, QString *error)
{
    clearError(error);
    if (!QDir().mkpath(directory))
        return refuseWith(error, u"Cannot create the update transaction directory"_s);
    record[u"updatedAt"] = QDateTime::currentDateTimeUtc().toString(Qt::ISODate);
    const QByteArray bytes = QJsonDocument(record).toJson(QJsonDocument::Compact);
    QSaveFile file(updateTransactionFilePath(directory));
    if (file.open(QIODevice::WriteOnly) && file.setPermissions(QFileDevice::ReadOwner | QFileDevice::WriteOwner) &&
        file.write(bytes) == bytes.size() && file.commit())
        return true;
    return refuseWith(error, file.errorString());
}

bool confirmUpdateTransaction(const QString &directory, const QString &runningVersion, QString *error)
{
    clearError(error);
    QString reason;
    QJsonObject record = readUpdateTransaction(directory, &reason);
    if (!reason.isEmpty())
        return refuseWith(error, reason);
    if (!isHandoffPending(record))
        return true;
    const QString target = record.value(u"targetVersion").toString();
    if (target != runningVersion)
        return refuseWith(error, u"Update to %1 has not completed; running %2. Preserve the saved "
                                 "session and repair the application."_s.arg(target, runningVersion));
    record[u"state"] = u"startup-confirmed"_s;
    return writeUpdateTransaction(directory, record, error);
}

} // namespace kest::qtquick
