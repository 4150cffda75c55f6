#pragma once
#include <QString>

#include <optional>

class QFileDevice;

namespace kest::qtquick {

/// Which file it is and how it stood. Two stamps differ once the file was written to or another took its name.
struct FileStamp
{
    quint64 device = 0;
    quint64 number = 0;
    qint64 size = 0;
    qint64 modifiedAtNanoseconds = 0;

    bool operator==(const FileStamp &) const = default;
};

std::optional<FileStamp> fileStamp(const QFileDevice &opened);
/// Of the file that the path leads to now, through links.
std::optional<FileStamp> fileStamp(const QString &path);

} // namespace kest::qtquick
