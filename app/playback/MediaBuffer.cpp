#include "playback/MediaBuffer.h"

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
    m_device = new QBuffer(&m_owner);
    m_device->setData(m_bytes);
    m_device->open(QIODevice::ReadOnly);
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
    if (QBuffer *old = std::exchange(m_device, nullptr))
        QTimer::singleShot(3s, old, &QObject::deleteLater);
}

} // namespace kest::qtquick
