#include "platform/FileStamp.h"

#include <QFile>

#include <sys/stat.h>

namespace kest::qtquick {

namespace {

FileStamp stampOf(const struct stat &status)
{
    return {status.st_dev, status.st_ino, status.st_size,
            status.st_mtim.tv_sec * 1'000'000'000 + status.st_mtim.tv_nsec};
}

} // namespace

std::optional<FileStamp> fileStamp(const QFileDevice &opened)
{
    struct stat status;
    return ::fstat(opened.handle(), &status) == 0 ? std::optional(stampOf(status)) : std::nullopt;
}

std::optional<FileStamp> fileStamp(const QString &path)
{
    struct stat status;
    return ::stat(QFile::encodeName(path), &status) == 0 ? std::optional(stampOf(status)) : std::nullopt;
}

} // namespace kest::qtquick
