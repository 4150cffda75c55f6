#include "recovery/EventRecoveryDocument.h"

#include "base/Literals.h"
#include "kest_core.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"

#include <QDir>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QStandardPaths>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qsizetype maximumSingers = 10000;
constexpr qsizetype maximumEntries = 100000;
constexpr qsizetype maximumFolderBytes = 131072;
constexpr qsizetype maximumNameBytes = 1024;

bool isProviderCode(const QJsonValue &value)
{
    if (value.isUndefined())
        return true;
    const QString code = value.toString();
    return value.isString() && code.size() <= 3 &&
           std::all_of(code.begin(), code.end(), [](QChar c) { return c.unicode() < 128 && c.isLetterOrNumber(); });
}

bool isSinger(const QJsonValue &value)
{
    const qsizetype nameBytes = value[u"name"].toString().trimmed().toUtf8().size();
    return value.isObject() && value[u"id"].toInt() >= 1 && nameBytes >= 1 && nameBytes <= maximumNameBytes;
}

bool isPerformance(const QJsonValue &value, int lowestSingerId)
{
    return value.isObject() && isProviderCode(value[u"karaokeProvider"]) &&
           value[u"singerId"].toInt(-1) >= lowestSingerId &&
           (value[u"songId"].toInt() > 0 || !value[u"path"].toString().isEmpty());
}

bool readObject(const QString &path, QJsonObject &object)
{
    const FileContent content = readWholeFile(path, kest_core_max_json_file_bytes());
    const QJsonDocument parsed = QJsonDocument::fromJson(content.bytes);
    if (!parsed.isObject())
        return false;
    object = parsed.object();
    return true;
}

} // namespace

EventRecoveryPaths eventRecoveryPaths(const QString &root)
{
    QString folder = root.trimmed();
    if (folder.isEmpty())
        folder = QStandardPaths::writableLocation(QStandardPaths::AppDataLocation);
    if (folder.isEmpty())
        folder = QDir::home().filePath(u".kest"_s);
    const QDir data(QDir(folder).absolutePath());
    return {data.filePath(u"event-recovery.json"_s), data.filePath(u"event-recovery.backup.json"_s),
            data.filePath(u"recovery-archives"_s), data.filePath(u"session-history"_s)};
}

EventRecoveryPaths eventRecoveryPaths()
{
    return eventRecoveryPaths(isolatedDataRoot());
}

bool isValidEventRecoveryDocument(const QJsonObject &document)
{
    const qint64 version = document[u"schemaVersion"].toInteger();
    if (version < 1 || version > kest_event_recovery_schema_version())
        return false;
    // Taken for empty, a garbled list would be saved over the good backup.
    const auto isList = [](const QJsonValue &value) {
        return value.isArray() || value.isUndefined() || value.isNull();
    };
    if (!isList(document[u"singers"]) || !isList(document[u"queue"]) || !isList(document[u"history"]))
        return false;
    const QJsonArray singers = document[u"singers"].toArray();
    const QJsonArray queue = document[u"queue"].toArray();
    const QJsonArray history = document[u"history"].toArray();
    if (singers.size() > maximumSingers || queue.size() > maximumEntries || history.size() > maximumEntries)
        return false;
    if (document[u"mediaFolder"].toString().toUtf8().size() > maximumFolderBytes)
        return false;
    const QJsonObject current = document[u"current"].toObject();
    const auto queued = [](const QJsonValue &entry) { return isPerformance(entry, 1); };
    const auto sung = [](const QJsonValue &entry) { return isPerformance(entry, 0); };
    return std::all_of(singers.begin(), singers.end(), isSinger) && std::all_of(queue.begin(), queue.end(), queued) &&
           std::all_of(history.begin(), history.end(), sung) && (current.isEmpty() || queued(current));
}

QString storableSingerName(const QString &name)
{
    constexpr qsizetype alwaysFits = maximumNameBytes / 3;
    if (name.size() <= alwaysFits || name.toUtf8().size() <= maximumNameBytes)
        return name;
    const QString cut = name.trimmed().left(alwaysFits);
    return !cut.isEmpty() && cut.back().isHighSurrogate() ? cut.chopped(1) : cut;
}

QByteArray eventFileContent(QJsonObject document)
{
    const QString historyKey = u"history"_s;
    QJsonArray history = document[historyKey].toArray();
    QByteArray bytes = QJsonDocument(document).toJson(QJsonDocument::Compact);
    while (bytes.size() > kest_core_max_json_file_bytes() && !history.isEmpty()) {
        QJsonArray newer;
        for (qsizetype i = history.size() / 10 + 1; i < history.size(); ++i)
            newer.append(history[i]);
        document[historyKey] = history = newer;
        bytes = QJsonDocument(document).toJson(QJsonDocument::Compact);
    }
    return bytes;
}

bool hasNewerSchema(const QJsonObject &document)
{
    return document[u"schemaVersion"].toInteger() > kest_event_recovery_schema_version();
}

QString newerSchemaMessage()
{
    return u"Saved event uses a newer recovery schema and is protected"_s;
}

QString protectedMessage()
{
    return u"Saved session is protected; restore, archive, or discard it first"_s;
}

bool hasEventContent(const QJsonObject &document)
{
    return !document[u"singers"].toArray().isEmpty() || !document[u"queue"].toArray().isEmpty() ||
           !document[u"history"].toArray().isEmpty() || !document[u"current"].toObject().isEmpty();
}

bool readRecoveryDocumentFile(const QString &path, QJsonObject &document)
{
    QJsonObject object;
    if (!readObject(path, object) || !isValidEventRecoveryDocument(object))
        return false;
    document = object;
    return true;
}

EventRecoveryRead readEventRecovery(const EventRecoveryPaths &paths)
{
    EventRecoveryRead read;
    read.fileExists = QFileInfo::exists(paths.recoveryFile) || QFileInfo::exists(paths.backupFile);
    QJsonObject first;
    if (readObject(paths.recoveryFile, first)) {
        read.newerSchema = hasNewerSchema(first);
        read.ok = isValidEventRecoveryDocument(first);
    }
    if (read.ok)
        read.document = first;
    else
        read.ok = read.usedBackup = readRecoveryDocumentFile(paths.backupFile, read.document);
    return read;
}

RecoveryAvailability eventRecoveryUnavailableMessage(bool fileExists)
{
    if (fileExists)
        return {true, true, u"Saved session is corrupt and protected from overwrite"_s};
    return {false, false, u"No event recovery file"_s};
}

} // namespace kest::qtquick
