#include "recovery/RecoveryArchives.h"

#include "kest_core.h"
#include "platform/SafeFiles.h"
#include "recovery/KestRecoveryWriter.h"
#include "recovery/SessionDocument.h"
#include "reports/SessionHistoryRows.h"

#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QUuid>

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString eventFileName = QStringLiteral("event-recovery.json");
const QString backupFileName = QStringLiteral("event-recovery.backup.json");

struct ArchivedFile
{
    QString name;
    QByteArray bytes;
};

/// A folder that vanishes unless it is given its final name.
class StagingFolder
{
public:
    StagingFolder(const QString &parent, const QString &id) : m_parent(parent), m_name(QStringLiteral(".pending-") + id)
    {
        m_made = m_parent.mkpath(m_name);
    }
    ~StagingFolder()
    {
        if (m_made)
            QDir(path()).removeRecursively();
    }
    StagingFolder(const StagingFolder &) = delete;
    StagingFolder &operator=(const StagingFolder &) = delete;

    bool isMade() const { return m_made; }
    QString path() const { return m_parent.filePath(m_name); }
    bool moveTo(const QString &name)
    {
        if (!m_parent.rename(m_name, name))
            return false;
        m_made = false;
        return true;
    }

private:
    QDir m_parent;
    QString m_name;
    bool m_made = false;
};

QString newUuid()
{
    return QUuid::createUuid().toString(QUuid::WithoutBraces);
}

bool writeVerified(const QString &path, const QByteArray &bytes)
{
    return writeFileAtomically(path, bytes) && readWholeFile(path, kest_core_max_json_file_bytes()).bytes == bytes;
}

QByteArray manifest(const QList<ArchivedFile> &files)
{
    QJsonArray names;
    for (const ArchivedFile &file : files)
        names.append(file.name);
    return QJsonDocument(
               QJsonObject{{QStringLiteral("archiveFormat"), QStringLiteral("kest.recovery-session")},
                           {QStringLiteral("archivedAt"), QDateTime::currentDateTimeUtc().toString(Qt::ISODateWithMs)},
                           {QStringLiteral("files"), names}})
        .toJson();
}

bool copyFiles(const QString &from, const QString &to)
{
    QDirIterator files(from, QDir::Files | QDir::Hidden | QDir::NoSymLinks, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        const QString source = files.next();
        const QString target = QDir(to).filePath(QDir(from).relativeFilePath(source));
        if (!QFileInfo(target).dir().mkpath(QStringLiteral(".")) || !QFile::copy(source, target))
            return false;
    }
    return true;
}

bool copyToSessionHistory(const QString &archive, const QString &name, const QString &sessionHistoryFolder)
{
    const QString month = QDir(sessionHistoryFolder).filePath(QDate::currentDate().toString(QStringLiteral("yyyy/MM")));
    const QString copy = QDir(month).filePath(name);
    if (QFileInfo(copy).isDir())
        return true;
    StagingFolder staging(month, newUuid());
    return staging.isMade() && copyFiles(archive, staging.path()) && staging.moveTo(name) &&
           QFileInfo(QDir(copy).filePath(eventFileName)).isFile();
}

bool sealArchive(const EventRecoveryPaths &paths, const QList<ArchivedFile> &files, int maximumCount,
                 quint64 maximumBytes, QString &name)
{
    const QString id = newUuid();
    name = QStringLiteral("recovery-%1-%2").arg(QString::number(QDateTime::currentMSecsSinceEpoch()), id);
    StagingFolder staging(paths.archivesFolder, id);
    if (!staging.isMade() || files.isEmpty() || files.first().name != eventFileName)
        return false;
    const QDir folder(staging.path());
    for (const ArchivedFile &file : files) {
        if (!writeVerified(folder.filePath(file.name), file.bytes))
            return false;
    }
    if (!writeVerified(folder.filePath(QStringLiteral("manifest.json")), manifest(files)) || !staging.moveTo(name))
        return false;
    const QString archive = QDir(paths.archivesFolder).filePath(name);
    if (!copyToSessionHistory(archive, name, paths.sessionHistoryFolder))
        return false;
    pruneRecoveryArchives(paths.archivesFolder, maximumCount, maximumBytes);
    return QFileInfo(QDir(archive).filePath(eventFileName)).isFile();
}

quint64 folderBytes(const QString &folder)
{
    quint64 bytes = 0;
    QDirIterator files(folder, QDir::Files | QDir::Hidden | QDir::NoSymLinks, QDirIterator::Subdirectories);
    while (files.hasNext())
        bytes += quint64(files.nextFileInfo().size());
    return bytes;
}

QFileInfoList archiveFolders(const QString &folder)
{
    // Links are left out: removing an archive must not empty the folder that a link names.
    return QDir(folder).entryInfoList({QStringLiteral("recovery-*")},
                                      QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks);
}

QFileInfoList sessionHistoryFolders(const QString &folder)
{
    QFileInfoList sessions;
    QDirIterator folders(folder, QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks, QDirIterator::Subdirectories);
    while (folders.hasNext()) {
        const QFileInfo session = folders.nextFileInfo();
        if (QFileInfo(QDir(session.filePath()).filePath(eventFileName)).isFile())
            sessions.append(session);
    }
    return sessions;
}

QString singerPreview(const QJsonArray &singers)
{
    if (singers.isEmpty())
        return QStringLiteral("No singer names recorded");
    QStringList names;
    for (qsizetype i = 0; i < std::min<qsizetype>(singers.size(), 3); ++i)
        names.append(singers[i][u"name"].toString());
    return names.join(QStringLiteral(", "));
}

void describeDocument(QVariantMap &row, const QJsonObject &document, const QDateTime &modified)
{
    const auto textOr = [&](const char *key, const QString &fallback) {
        const QString text = document[QLatin1StringView(key)].toString();
        return text.isEmpty() ? fallback : text;
    };
    const QJsonArray singers = document[u"singers"].toArray(), history = document[u"history"].toArray();
    row[QStringLiteral("valid")] = true;
    row[QStringLiteral("singers")] = int(singers.size());
    row[QStringLiteral("queue")] = int(document[u"queue"].toArray().size());
    row[QStringLiteral("history")] = int(history.size());
    row[QStringLiteral("hasCurrent")] = !document[u"current"].toObject().isEmpty();
    row[QStringLiteral("preview")] = singerPreview(singers);
    row[QStringLiteral("profileId")] = textOr("profileId", QStringLiteral("default"));
    row[QStringLiteral("profileName")] = textOr("profileName", QStringLiteral("Default"));
    row[QStringLiteral("searchIndex")] = sessionSearchIndex(document, document[u"profileName"].toString());
    // Noted while the file is open, so that the Session History filters its list without reading any.
    const auto [start, end] = auditSessionRange(history, modified);
    row[QStringLiteral("startedAt")] = start;
    row[QStringLiteral("endedAt")] = end;
    row[QStringLiteral("failed")] = countFailedPerformances(history);
}

QVariantMap archiveRow(const QFileInfo &folder, bool sessionHistory)
{
    const QDateTime modified = folder.lastModified();
    QVariantMap row{
        {QStringLiteral("name"), folder.fileName()},
        {QStringLiteral("date"), auditTimestampText(modified)},
        {QStringLiteral("sessionDate"), modified.date().toString(Qt::ISODate)},
        {QStringLiteral("snapshotAt"), modified.toString(Qt::ISODateWithMs)},
        {QStringLiteral("startedAt"), modified},
        {QStringLiteral("endedAt"), modified},
        {QStringLiteral("source"),
         sessionHistory ? QStringLiteral("Session History") : QStringLiteral("Legacy recovery archive")},
        {QStringLiteral("coverage"), QStringLiteral("Snapshot-only")},
        {QStringLiteral("valid"), false},
        {QStringLiteral("singers"), 0},
        {QStringLiteral("queue"), 0},
        {QStringLiteral("history"), 0},
        {QStringLiteral("hasCurrent"), false},
        {QStringLiteral("preview"), QStringLiteral("Could not open this session record")},
    };
    const QString file = QDir(folder.filePath()).filePath(eventFileName);
    QJsonObject document;
    if (readRecoveryDocumentFile(file, document))
        describeDocument(row, document, modified);
    else if (QFileInfo(file).isReadable())
        row[QStringLiteral("preview")] = QStringLiteral("This session record did not validate");
    return row;
}

} // namespace

bool archiveRecoverySession(const EventRecoveryPaths &paths, int maximumCount, quint64 maximumBytes, QString &name)
{
    QList<ArchivedFile> files;
    const bool onlyBackup = !QFileInfo::exists(paths.recoveryFile);
    const ArchivedFile sources[] = {{eventFileName, {}}, {backupFileName, {}}};
    for (const ArchivedFile &source : sources) {
        const bool first = source.name == eventFileName;
        const FileContent content = readWholeFile(first && !onlyBackup ? paths.recoveryFile : paths.backupFile,
                                                  kest_core_max_json_file_bytes());
        if (content.state == FileContent::Missing || (!first && onlyBackup))
            continue;
        if (content.state != FileContent::Read)
            return false;
        files.append({source.name, content.bytes});
    }
    return sealArchive(paths, files, maximumCount, maximumBytes, name);
}

bool archiveEventDocument(const EventRecoveryPaths &paths, const QJsonObject &document, int maximumCount,
                          quint64 maximumBytes, QString &name)
{
    const QByteArray bytes = QJsonDocument(document).toJson(QJsonDocument::Compact);
    return sealArchive(paths, {{eventFileName, bytes}}, maximumCount, maximumBytes, name);
}

void pruneRecoveryArchives(const QString &archivesFolder, int maximumCount, quint64 maximumBytes)
{
    QFileInfoList archives = archiveFolders(archivesFolder);
    std::sort(archives.begin(), archives.end(),
              [](const QFileInfo &a, const QFileInfo &b) { return a.lastModified() < b.lastModified(); });
    quint64 total = 0;
    for (const QFileInfo &archive : std::as_const(archives))
        total += folderBytes(archive.filePath());
    while (!archives.isEmpty() && (archives.size() > maximumCount || total > maximumBytes)) {
        const QString oldest = archives.takeFirst().filePath();
        const quint64 bytes = folderBytes(oldest);
        if (!QDir(oldest).removeRecursively())
            return;
        total -= std::min(bytes, total);
    }
}

void listRecoveryArchives(RecoveryArchiveListing &listing, const QString &folder, bool sessionHistory)
{
    QFileInfoList folders = sessionHistory ? sessionHistoryFolders(folder) : archiveFolders(folder);
    std::sort(folders.begin(), folders.end(),
              [](const QFileInfo &a, const QFileInfo &b) { return a.lastModified() > b.lastModified(); });
    for (const QFileInfo &session : std::as_const(folders)) {
        if (listing.seenNames.contains(session.fileName()))
            continue;
        listing.seenNames.insert(session.fileName());
        listing.rows.append(archiveRow(session, sessionHistory));
        listing.paths.append(session.absoluteFilePath());
    }
}

} // namespace kest::qtquick
