#pragma once
#include <QByteArray>
#include <QString>

#include <atomic>

namespace kest::qtquick {

constexpr qint64 maximumMediaFile = 256LL << 20;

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

/// For a worker thread. A file that changes while it is read is refused, and a drive that has stopped answering holds
/// the thread only until it is told to stop.
MediaRead readMediaFile(const QString &path, qint64 limit, const std::atomic_bool &cancel);

/// The work of a background job that reads one file for a player.
inline auto mediaReader(const QString &path, qint64 limit = maximumMediaFile)
{
    return [path, limit](const std::atomic_bool &cancel) { return readMediaFile(path, limit, cancel); };
}

} // namespace kest::qtquick
