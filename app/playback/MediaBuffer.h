#pragma once
#include <QByteArray>
#include <QString>

class QBuffer;
class QIODevice;
class QObject;

namespace kest::qtquick {

/// A media file in memory, as a device for one player. Every `hold` makes a new device, because the player's decoder
/// may still be reading the old one; that one is deleted a few seconds later. GUI thread only.
class MediaBuffer
{
public:
    /// The devices are children of `owner`, which must outlive the player.
    explicit MediaBuffer(QObject &owner) : m_owner(owner) {}
    MediaBuffer(const MediaBuffer &) = delete;
    MediaBuffer &operator=(const MediaBuffer &) = delete;

    /// The bytes are shared, not copied. The device stands at its beginning.
    void hold(const QString &path, const QByteArray &bytes);
    void rewind() { hold(m_path, m_bytes); }
    void release();

    bool holds(const QString &path) const { return m_device && m_path == path; }
    /// Null, and the others empty, while nothing is held.
    QIODevice *device() const;
    const QString &path() const { return m_path; }
    const QByteArray &bytes() const { return m_bytes; }

private:
    void retireDevice();

    QObject &m_owner;
    QBuffer *m_device = nullptr;
    QString m_path;
    QByteArray m_bytes;
};

} // namespace kest::qtquick
