#pragma once
#include <QImage>
#include <QMutex>
#include <QQuickImageProvider>

namespace kest::qtquick {

/// Hands the latest lyrics picture to the windows. The address only changes so that they fetch it again.
class KestCdgImageProvider : public QQuickImageProvider
{
public:
    KestCdgImageProvider() : QQuickImageProvider(QQuickImageProvider::Image) {}

    QImage requestImage(const QString &id, QSize *size, const QSize &requestedSize) override;
    void setFrame(const QImage &frame);
    void clearFrame() { setFrame({}); }

private:
    QMutex m_mutex;
    QImage m_latestFrame;
};

} // namespace kest::qtquick
