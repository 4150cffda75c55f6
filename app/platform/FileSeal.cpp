#include "platform/FileSeal.h"

#include <QCryptographicHash>
#include <QFile>

#ifdef Q_OS_LINUX
#include <sys/xattr.h>
#endif

namespace kest::qtquick {

#ifdef Q_OS_LINUX
namespace {

constexpr const char *mark = "user.kest.sha256";

QByteArray sealOf(const QByteArray &bytes)
{
    return QCryptographicHash::hash(bytes, QCryptographicHash::Sha256);
}

} // namespace

void sealFile(const QFileDevice &file, const QByteArray &bytes)
{
    const QByteArray seal = sealOf(bytes);
    ::fsetxattr(file.handle(), mark, seal.constData(), std::size_t(seal.size()), 0);
}

void sealFile(const QString &path)
{
    if (QFile file(path); file.open(QIODevice::ReadOnly))
        sealFile(file, file.readAll());
}

bool isSealBroken(const QString &path, const QByteArray &bytes)
{
    QByteArray seal(QCryptographicHash::hashLength(QCryptographicHash::Sha256), 0);
    const ssize_t size = ::getxattr(QFile::encodeName(path).constData(), mark, seal.data(), std::size_t(seal.size()));
    return size == seal.size() && seal != sealOf(bytes);
}
#else
void sealFile(const QFileDevice &, const QByteArray &) {}
void sealFile(const QString &) {}
bool isSealBroken(const QString &, const QByteArray &)
{
    return false;
}
#endif

} // namespace kest::qtquick
