#include "recovery/RecoveryArchives.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "base/Tokens.h"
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

#include <algorithm>

namespace kest::qtquick {

namespace {

const QString eventFileName = u"event-recovery.json"_s;
const QString backupFileName = u"event-recovery.backup.json"_s;

struct ArchivedFile
{
    QString name;
    QByteArray bytes;
};

/// A folder that vanishes unless it is given its final name.
class StagingFolder
{
public:
    StagingFolder(const QString &parent, const QString &id) : m_parent(parent), m_name(u".pending-"_s + id)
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

bool writeVerified(const QString &path, const QByteArray &bytes)
{
    return writeFileAtomically(path, bytes) && readWholeFile(path, kest_core_max_json_file_bytes()).bytes == bytes;
}

QByteArray manifest(const QList<ArchivedFile> &files)
{
    QJsonArray names;
    for (const ArchivedFile &file : files)
        names.append(file.name);
    return QJsonDocument(QJsonObject{{u"archiveFormat"_s, u"kest.recovery-session"_s},
                                     {u"archivedAt"_s, utcStamp()},
                                     {u"files"_s, names}})
        .toJson();
}

bool copyFiles(const QString &from, const QString &to)
{
    QDirIterator files(from, QDir::Files | QDir::Hidden | QDir::NoSymLinks, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        const QString source = files.next();
        const QString target = QDir(to).filePath(QDir(from).relativeFilePath(source));
        if (!QFileInfo(target).dir().mkpath(u"."_s) || !QFile::copy(source, target))
            return false;
    }
    return true;
}

bool copyToSessionHistory(const QString &archive, const QString &name, const QString &sessionHistoryFolder)
{
    const QString month = QDir(sessionHistoryFolder).filePath(QDate::currentDate().toString(u"yyyy/MM"_s));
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
    name = u"recovery-%1-%2"_s.arg(QString::number(QDateTime::currentMSecsSinceEpoch()), id);
    StagingFolder staging(paths.archivesFolder, id);
    if (!staging.isMade() || files.isEmpty() || files.first().name != eventFileName)
        return false;
    const QDir folder(staging.path());
    for (const ArchivedFile &file : files) {
        if (!writeVerified(folder.filePath(file.name), file.bytes))
            return false;
    }
    if (!writeVerified(folder.filePath(u"manifest.json"_s), manifest(files)) || !staging.moveTo(name))
        return false;
    const QString archive = QDir(paths.archivesFolder).filePath(name);
    if (!copyToSessionHistory(archive, name, paths.sessionHistoryFolder))
        return false;
    pruneRecoveryArchives(paths.archivesFolder, maximumCount, maximumBytes, name);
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
    return QDir(folder).entryInfoList({u"recovery-*"_s}, QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks);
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
        return u"No singer names recorded"_s;
    QStringList names;
    for (qsizetype i = 0; i < std::min<qsizetype>(singers.size(), 3); ++i)
        names.append(singers[i][u"name"].toString());
    return names.join(u", "_s);
}

void describeDocument(QVariantMap &row, const QJsonObject &document, const QDateTime &modified)
{
    const auto textOr = [&](const char *key, const QString &fallback) {
        const QString text = document[QLatin1StringView(key)].toString();
        return text.isEmpty() ? fallback : text;
    };
    const QJsonArray singers = document[u"singers"].toArray(), history = performancesOf(document);
    row[u"valid"_s] = true;
    row[u"singers"_s] = int(singers.size());
    row[u"queue"_s] = int(document[u"queue"].toArray().size());
    row[u"history"_s] = int(history.size());
    row[u"hasCurrent"_s] = !document[u"current"].toObject().isEmpty();
    row[u"preview"_s] = singerPreview(singers);
    row[u"profileId"_s] = textOr("profileId", u"default"_s);
    row[u"profileName"_s] = textOr("profileName", u"Default"_s);
    row[u"searchIndex"_s] = sessionSearchIndex(document, document[u"profileName"].toString());
    // Noted while the file is open, so that the Session History filters its list without reading any.
    const auto [start, end] = auditSessionRange(document, modified);
    row[u"date"_s] = auditTimestampText(end); // It may have been put away on another day.
    row[u"startedAt"_s] = start;
    row[u"endedAt"_s] = end;
    row[u"failed"_s] = countFailedPerformances(history);
}

QVariantMap archiveRow(const QFileInfo &folder, bool sessionHistory)
{
    const QDateTime modified = folder.lastModified();
    QVariantMap row{
        {u"name"_s, folder.fileName()},
        {u"date"_s, auditTimestampText(modified)},
        {u"sessionDate"_s, modified.date().toString(Qt::ISODate)},
        {u"snapshotAt"_s, modified.toString(Qt::ISODateWithMs)},
        {u"startedAt"_s, modified},
        {u"endedAt"_s, modified},
        {u"source"_s, sessionHistory ? u"Session History"_s : u"Legacy recovery archive"_s},
        {u"coverage"_s, u"Snapshot-only"_s},
        {u"valid"_s, false},
        {u"singers"_s, 0},
        {u"queue"_s, 0},
        {u"history"_s, 0},
        {u"hasCurrent"_s, false},
        {u"preview"_s, u"Could not open this session record"_s},
    };
    const QString file = QDir(folder.filePath()).filePath(eventFileName);
    QJsonObject document;
    if (readRecoveryDocumentFile(file, document))
        describeDocument(row, document, modified);
    else if (QFileInfo(file).isReadable())
        row[u"preview"_s] = u"This session record did not validate"_s;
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

bool archiveStoredEvent(const EventRecoveryPaths &paths, QString &name)
{
    const EventRecoveryRead saved = readEventRecovery(paths);
    const bool nothingToKeep = !saved.fileExists || (saved.ok && !saved.usedBackup && !hasEventContent(saved.document));
    return nothingToKeep ||
           archiveRecoverySession(paths, kest_recovery_limit_50(), quint64(kest_recovery_max_archive_bytes()), name);
}

bool archiveEventDocument(const EventRecoveryPaths &paths, const QJsonObject &document, int maximumCount,
                          quint64 maximumBytes, QString &name)
{
    return sealArchive(paths, {{eventFileName, eventFileContent(document)}}, maximumCount, maximumBytes, name);
}

void pruneRecoveryArchives(const QString &archivesFolder, int maximumCount, quint64 maximumBytes, const QString &newest)
{
    const auto age = [&newest](const QFileInfo &archive) {
        return std::pair(archive.fileName() == newest, archive.lastModified());
    };
    QFileInfoList archives = archiveFolders(archivesFolder);
    std::ranges::sort(archives, {}, age);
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
