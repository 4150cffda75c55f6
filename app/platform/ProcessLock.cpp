#include "platform/ProcessLock.h"

#include <QCoreApplication>
#include <QFile>
#include <QLockFile>
#include <QSysInfo>

#ifdef Q_OS_UNIX
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#endif

namespace kest::qtquick {

#ifdef Q_OS_UNIX
struct ProcessLock::File
{
    const QByteArray path;
    const int descriptor = ::open(path.constData(), O_RDWR | O_CREAT | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC, 0666);

    ~File()
    {
        if (descriptor >= 0)
            ::close(descriptor);
    }

    /// An owner who leaves removes the name first, so the file that was locked may have none any more.
    /// A pipe in the file's place is removed the same way.
    bool isTheLockFile() const
    {
        struct stat opened = {}, named = {};
        if (::fstat(descriptor, &opened) != 0 || ::lstat(path.constData(), &named) != 0 ||
            opened.st_ino != named.st_ino)
            return false;
        if (!S_ISREG(opened.st_mode))
            ::unlink(path.constData());
        return S_ISREG(opened.st_mode);
    }

    /// For people and for earlier versions, in the form that Qt's lock files have. A full disk takes no lock away.
    void sign() const
    {
        const QByteArray owner = QByteArray::number(QCoreApplication::applicationPid()) + '\n' +
                                 QFile::encodeName(QCoreApplication::applicationName()) + '\n' +
                                 QSysInfo::machineHostName().toUtf8() + '\n';
        if (::ftruncate(descriptor, 0) == 0)
            std::ignore = ::write(descriptor, owner.constData(), std::size_t(owner.size()));
    }
};

ProcessLock::ProcessLock(const QString &path)
{
    for (int attempt = 0; attempt < 8; ++attempt) {
        m_file.reset(new File{QFile::encodeName(path)});
        if (m_file->descriptor < 0)
            break;
        if (::flock(m_file->descriptor, LOCK_EX | LOCK_NB) != 0) {
            m_state = errno == EWOULDBLOCK ? Taken : Failed;
            break;
        }
        if (m_file->isTheLockFile()) {
            m_file->sign();
            m_state = Held;
            return;
        }
    }
    m_file.reset();
}

ProcessLock::~ProcessLock()
{
    if (held())
        ::unlink(m_file->path.constData());
}
#else
/// A file that is open cannot be removed here, so removing it asks whether its owner lives.
struct ProcessLock::File : QLockFile
{
    using QLockFile::QLockFile;
};

ProcessLock::ProcessLock(const QString &path) : m_file(std::make_unique<File>(path))
{
    m_file->setStaleLockTime(0);
    if (m_file->tryLock(0) || (m_file->removeStaleLockFile() && m_file->tryLock(0)))
        m_state = Held;
    else if (m_file->error() == QLockFile::LockFailedError)
        m_state = Taken;
}

ProcessLock::~ProcessLock() = default;
#endif

} // namespace kest::qtquick
