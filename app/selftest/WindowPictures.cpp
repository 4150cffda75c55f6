#include "selftest/WindowPictures.h"

#include <QQuickWindow>

namespace kest::qtquick {

WindowPictures::WindowPictures()
{
    m_encoder.setMaxThreadCount(1); // pictures of one name must not overtake each other
}

QImage WindowPictures::take(QQuickWindow *window, const QString &path)
{
    constexpr int quickly = 80; // of a PNG this sets only how hard it is packed
    const QImage picture = window ? window->grabWindow() : QImage();
    if (!picture.isNull())
        m_encoder.start([picture, path] { picture.save(path, "PNG", quickly); });
    return picture;
}

} // namespace kest::qtquick
