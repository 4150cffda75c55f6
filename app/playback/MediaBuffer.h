#pragma once
#include <QByteArray>
#include <QString>

class QIODevice;
class QObject;

namespace kest::qtquick {

class DecodedSound;
class DriveFile;

/// The sound of a media file, as a device for one player. It plays from memory, a video from its drive. Every call
/// makes a new device, because the player's decoder may still be reading the old one; that one is deleted a few seconds
/// later. GUI thread only.
class MediaBuffer
{
public:
    /// The devices are children of `owner`, which must outlive the player.
    explicit MediaBuffer(QObject &owner) : m_owner(owner) {}
    MediaBuffer(const MediaBuffer &) = delete;
    MediaBuffer &operator=(const MediaBuffer &) = delete;

    /// The bytes are shared, not copied. The device stands at its beginning.
    void hold(const QString &path, const QByteArray &bytes);
    void playFromDrive(const QString &path);
    void release();

    /// In memory.
    bool holds(const QString &path) const { return m_device && !m_drive && m_path == path; }
    /// The drive was gone, or the file, when the player needed more of it.
    bool hasLostItsFile() const;
    /// Null, and the others empty, while nothing is held.
    QIODevice *device() const;
    const QString &path() const { return m_path; }
    const QByteArray &bytes() const { return m_bytes; }

private:
    void retireDevice();

    QObject &m_owner;
    DecodedSound *m_device = nullptr;
    DriveFile *m_drive = nullptr; ///< What the device reads, unless that is in memory.
    QString m_path;
    QByteArray m_bytes;
};

} // namespace kest::qtquick
