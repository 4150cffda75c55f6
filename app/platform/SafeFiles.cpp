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

bool writeAll(QFileDevice &file, QByteArrayView bytes)
{
    while (!bytes.isEmpty()) {
        const qint64 written = file.write(bytes.data(), bytes.size());
        if (written <= 0)
            return false;
        bytes = bytes.sliced(written);
    }
    return true;
}

bool replaceWholeFile(const QString &path, const QByteArray &bytes, FileReaders readers, QString *reason)
{
    const auto fail = [reason](const QString &why) {
        if (reason)
            *reason = why;
        return false;
    };
    const QFileInfo present(path);
    if (present.isSymLink() || (present.exists() && !present.isFile()))
        return fail(u"%1 is not a regular file"_s.arg(present.fileName()));
    if (!present.dir().mkpath(u"."_s))
        return fail(u"its folder cannot be made"_s);
    QSaveFile file(path);
    const bool stored =
        file.open(QIODevice::WriteOnly) &&
        (readers == FileReaders::AsUsual || file.setPermissions(QFileDevice::ReadOwner | QFileDevice::WriteOwner)) &&
        writeAll(file, bytes) && file.commit();
    return stored || fail(file.errorString());
}

} // namespace kest::qtquick
