#include "platform/SafeFiles.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

#ifdef Q_OS_UNIX
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#endif

using namespace Qt::StringLiterals;

namespace kest::qtquick {

namespace {

#ifdef Q_OS_UNIX
/// Looks at what was opened, not at the name: the name may mean another file a moment later.
FileContent::State openRegularFile(const QString &path, QFile &file)
{
    const int descriptor = ::open(QFile::encodeName(path).constData(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    if (descriptor < 0) {
        if (errno == ENOENT || errno == ENOTDIR)
            return FileContent::Missing;
        return errno == ELOOP || errno == ENXIO ? FileContent::Refused : FileContent::Unreadable;
    }
    struct stat status = {};
    if (::fstat(descriptor, &status) != 0 || !S_ISREG(status.st_mode)) {
        ::close(descriptor);
        return FileContent::Refused;
    }
    return file.open(descriptor, QIODevice::ReadOnly, QFileDevice::AutoCloseHandle) ? FileContent::Read
                                                                                    : FileContent::Unreadable;
}
#else
FileContent::State openRegularFile(const QString &path, QFile &file)
{
    const QFileInfo info(path);
    if (info.isSymLink() || (info.exists() && !info.isFile()))
        return FileContent::Refused;
    if (!info.exists())
        return FileContent::Missing;
    file.setFileName(path);
    return file.open(QIODevice::ReadOnly) ? FileContent::Read : FileContent::Unreadable;
}
#endif

} // namespace

FileContent readWholeFile(const QString &path, qint64 limit)
{
    FileContent content;
    QFile file;
    content.state = openRegularFile(path, file);
    if (content.state != FileContent::Read)
        return content;
    content.modifiedAt = file.fileTime(QFileDevice::FileModificationTime).toMSecsSinceEpoch();
    content.bytes = file.read(limit + 1);
    if (file.error() != QFileDevice::NoError)
        content.state = FileContent::Unreadable;
    else if (content.bytes.size() > limit)
        content.state = FileContent::TooLarge;
    if (content.state != FileContent::Read)
        content.bytes.clear();
    return content;
}

bool replaceWholeFile(const QString &path, const QByteArray &bytes, FileReaders readers)
{
    const QFileInfo present(path);
    if (present.isSymLink() || (present.exists() && !present.isFile()))
        return false;
    if (!present.dir().mkpath(u"."_s))
        return false;
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly))
        return false;
    if (readers == FileReaders::OwnerOnly && !file.setPermissions(QFileDevice::ReadOwner | QFileDevice::WriteOwner))
        return false;
    return file.write(bytes) == bytes.size() && file.commit();
}

QString setFileAside(const QString &path)
{
    const QString stamp = QDateTime::currentDateTime().toString(u"yyyyMMdd-HHmmss"_s);
    for (int attempt = 0; attempt < 100; ++attempt) {
        const QString name = attempt == 0 ? stamp : u"%1-%2"_s.arg(stamp).arg(attempt);
        const QString aside = u"%1.damaged-%2"_s.arg(path, name);
        if (!QFileInfo::exists(aside))
            return QFile::rename(path, aside) ? aside : QString();
    }
    return {};
}

} // namespace kest::qtquick
