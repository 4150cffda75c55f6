#include "playback/MediaBuffer.h"

#include "playback/DecodedSound.h"
#include "playback/DriveFile.h"

#include <QBuffer>
#include <QTimer>

#include <chrono>
#include <utility>

using namespace std::chrono_literals;

namespace kest::qtquick {

void MediaBuffer::hold(const QString &path, const QByteArray &bytes)
{
    retireDevice();
    m_path = path;
    m_bytes = bytes;
    auto buffer = std::make_unique<QBuffer>();
    buffer->setData(m_bytes);
    buffer->open(QIODevice::ReadOnly);
    m_device = new DecodedSound(std::move(buffer), path, &m_owner);
}

void MediaBuffer::playFromDrive(const QString &path)
{
    retireDevice();
    m_path = path;
    m_bytes.clear();
    auto file = std::make_unique<DriveFile>(path);
    m_drive = file.get();
    m_device = new DecodedSound(std::move(file), path, &m_owner);
}

bool MediaBuffer::hasLostItsFile() const
{
    return m_drive && m_drive->hasFailed();
}

void MediaBuffer::release()
{
    retireDevice();
    m_path.clear();
    m_bytes.clear();
}

QIODevice *MediaBuffer::device() const
{
    return m_device;
}

void MediaBuffer::retireDevice()
{
    if (DriveFile *file = std::exchange(m_drive, nullptr))
        file->abandon();
    if (DecodedSound *old = std::exchange(m_device, nullptr)) {
        old->abandon();
        QTimer::singleShot(3s, old, &QObject::deleteLater);
    }
}

} // namespace kest::qtquick
