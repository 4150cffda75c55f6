#pragma once
#include <QByteArray>
#include <QString>

class QFile;
class QFileDevice;

namespace kest::qtquick {

/// The program's own files: read whole within a limit, and replaced whole. Neither way follows a link or opens a pipe
/// or a device that lies at the path.

struct FileContent
{
    enum State { Missing, Read, TooLarge, Refused, Unreadable };

    State state = Missing;
    QByteArray bytes;
    qint64 modifiedAt = -1; ///< Milliseconds since 1970.
};
FileContent readWholeFile(const QString &path, qint64 limit);
/// Opens it for a reader that cannot hold it whole. The answer is Read when that succeeded.
FileContent::State openRegularFile(const QString &path, QFile &file);

/// When it fails, the file's `errorString` says why. A plain write that meets a full disk halfway gives no reason.
[[nodiscard]] bool writeAll(QFileDevice &file, QByteArrayView bytes);

enum class FileReaders { AsUsual, OwnerOnly };
/// The old content stays until the new one is complete. Makes the folder when it is missing.
bool replaceWholeFile(const QString &path, const QByteArray &bytes, FileReaders readers = FileReaders::AsUsual,
                      QString *reason = nullptr);

} // namespace kest::qtquick
