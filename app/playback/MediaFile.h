#pragma once
#include "platform/DriveAccess.h"

#include <QByteArray>
#include <QString>

namespace kest::qtquick {

constexpr qint64 maximumMediaFile = 256LL << 20;

/// Before any player is made, and any thread. A player reads the file it is given and nothing else: some files called
/// videos only name addresses to fetch one from.
void preparePlayers();

/// Video is played from its file, everything else from memory.
bool isVideoMediaPath(const QString &path);

/// A whole media file as a player should get it, or why it is not in memory.
struct MediaRead
{
    QByteArray bytes;
    QString reason; ///< "unreadable", "size", "open", "short-read", "changed" or "read"; empty with the bytes.

    bool ok() const { return reason.isEmpty(); }
    /// For a read that was cancelled or never ran.
    static MediaRead abandoned();
    /// What the operator is told of a refusal.
    QString failureText() const;
};

/// For a worker thread. A file that changes while it is read is refused. A drive that has stopped answering holds the
/// thread only until it is told to stop; without an answer for as long as `patience`, the file is "unreadable".
MediaRead readMediaFile(const QString &path, qint64 limit, const std::atomic_bool &cancel,
                        std::chrono::milliseconds patience = std::chrono::milliseconds::max());

/// The work of a background job that reads one file for a player. What should sound now has `drivePatience`.
inline auto mediaReader(const QString &path, std::chrono::milliseconds patience = std::chrono::milliseconds::max())
{
    return [path, patience](const std::atomic_bool &cancel) {
        return readMediaFile(path, maximumMediaFile, cancel, patience);
    };
}

} // namespace kest::qtquick
