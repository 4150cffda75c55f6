#include "playback/KestCdgImageProvider.h"

namespace kest::qtquick {

QImage KestCdgImageProvider::requestImage(const QString &, QSize *size, const QSize &requestedSize)
{
    QMutexLocker lock(&m_mutex);
    const QImage frame = m_latestFrame;
    lock.unlock();
    if (size)
        *size = frame.size();
    return requestedSize.isEmpty() || frame.isNull() ? frame : frame.scaled(requestedSize, Qt::KeepAspectRatio);
}

void KestCdgImageProvider::setFrame(const QImage &frame)
{
    const QMutexLocker lock(&m_mutex);
    m_latestFrame = frame;
}

} // namespace kest::qtquick
