#include "shell/DataRootMigration.h"

#include "base/Literals.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QFileInfo>
#include <QLockFile>
#include <QTemporaryDir>

#include <memory>
#include <vector>

namespace kest::qtquick {

namespace {

constexpr std::size_t maximumEntries = 10'000;
/// Sockets and pipes of a program that ran are no data.
const QDir::Filters data = QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot;

struct Entry
{
    QString path;
    bool isFolder;
    qint64 size;
    QDateTime modified;
};

/// What is to be copied, and the locks that keep the earlier program out meanwhile.
struct Legacy
{
    std::vector<Entry> entries;
    std::vector<std::unique_ptr<QLockFile>> locks;
};

QString listLegacy(const QString &root, Legacy &legacy)
{
    QDirIterator files(root, data, QDirIterator::Subdirectories);
    for (std::size_t count = 1; files.hasNext(); ++count) {
        const QFileInfo info = files.nextFileInfo();
        if (count > maximumEntries || info.isSymLink() || (!info.isDir() && !info.isFile()))
            return u"Legacy data contains links, special files or too many entries."_s;
        if (info.isDir() || !info.fileName().endsWith(u".lock")) {
            legacy.entries.push_back({info.filePath(), info.isDir(), info.size(), info.lastModified()});
            continue;
        }
        auto lock = std::make_unique<QLockFile>(info.filePath());
        if (!lock->tryLock(0))
            return u"Close the legacy application before migrating its data."_s;
        legacy.locks.push_back(std::move(lock));
    }
    return {};
}

QByteArray digestOf(const QString &path)
{
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    return file.open(QIODevice::ReadOnly) && hash.addData(&file) ? hash.result() : QByteArray();
}

bool isUnchanged(const Entry &entry, const QString &copy)
{
    const QFileInfo now(entry.path);
    const QByteArray digest = digestOf(entry.path);
    return now.size() == entry.size && now.lastModified() == entry.modified && !digest.isEmpty() &&
           digest == digestOf(copy);
}

QString copyEntry(const Entry &entry, const QString &target)
{
    if (entry.isFolder)
        return QDir().mkpath(target) ? QString() : u"Cannot stage legacy data directory."_s;
    if (!QDir().mkpath(QFileInfo(target).path()) || !QFile::copy(entry.path, target))
        return u"Cannot copy legacy data file."_s;
    return isUnchanged(entry, target) ? QString() : u"Legacy data changed during migration."_s;
}

/// The answer is what went wrong; empty when all is well.
QString migrate(const QString &legacyRoot, const QString &newRoot)
{
    const QFileInfo from(legacyRoot), to(newRoot);
    if (legacyRoot == newRoot || (!from.exists() && !from.isSymLink()))
        return {};
    if (from.isSymLink() || !from.isDir())
        return u"Legacy data root is not a regular directory."_s;
    if (to.isSymLink())
        return u"New data root is a symbolic link."_s;
    if (to.exists() && !to.isDir())
        return u"New data root is not a directory."_s;
    if (to.exists() && !QDir(newRoot).isEmpty(data | QDir::System))
        return {};
    const QString parent = to.absolutePath();
    if (!QDir().mkpath(parent))
        return u"Cannot create migration parent."_s;
    QTemporaryDir staging(parent + u"/.tallow-migration-XXXXXX"_s);
    if (!staging.isValid())
        return u"Cannot stage identity migration."_s;
    Legacy legacy;
    if (const QString problem = listLegacy(legacyRoot, legacy); !problem.isEmpty())
        return problem;
    const QDir root(legacyRoot);
    for (const Entry &entry : legacy.entries) {
        const QString target = staging.filePath(root.relativeFilePath(entry.path));
        if (const QString problem = copyEntry(entry, target); !problem.isEmpty())
            return problem;
    }
    if (to.exists() && !QDir().rmdir(newRoot))
        return u"New data root changed during migration."_s;
    if (!QDir().rename(staging.path(), newRoot))
        return u"Cannot publish migrated data."_s;
    staging.setAutoRemove(false);
    return {};
}

} // namespace

bool migrateLegacyDataRoot(const QString &legacyRoot, const QString &newRoot, QString *error)
{
    const QString problem = migrate(legacyRoot, newRoot);
    if (error && !problem.isEmpty())
        *error = problem;
    return problem.isEmpty();
}

} // namespace kest::qtquick
