#pragma once
#include <QByteArray>
#include <QString>
#include <QVariant>

#include <atomic>

namespace kest::qtquick {

constexpr qint64 maximumMediaFile = 256LL << 20;

/// Video is played from its file, everything else from memory.
bool isVideoMediaPath(const QString &path);

/// Reads a whole media file on a worker thread. {"ok": true, "bytes": ...}, {"ok": false, "reason": ...} or
/// {"cancelled": true}; a file that changes while it is read is refused.
QVariantMap readMediaFile(const QString &path, qint64 limit, const std::atomic_bool &cancel);

} // namespace kest::qtquick
