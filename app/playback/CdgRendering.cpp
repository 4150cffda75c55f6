#include "playback/CdgRendering.h"

#include "base/Literals.h"

#include <QBuffer>

namespace kest::qtquick {

QImage cdgPicture(kest_cdg_renderer *renderer)
{
    constexpr int largestSide = 4096;
    constexpr int contentShare = 80;
    const int width = kest_cdg_renderer_width(renderer);
    const int height = kest_cdg_renderer_height(renderer);
    const unsigned char *pixels = kest_cdg_renderer_pixels(renderer);
    if (!pixels || width < 1 || height < 1 || width > largestSide || height > largestSide ||
        kest_cdg_renderer_pixels_size(renderer) != width * height * 4 ||
        kest_cdg_renderer_content_pixels(renderer) < width * height / contentShare)
        return {};
    return QImage(pixels, width, height, width * 4, QImage::Format_RGBA8888).copy();
}

QString renderCdgThumbnail(const QString &cdgPath)
{
    const CdgRenderer renderer(kest_cdg_renderer_create());
    if (cdgPath.isEmpty() || kest_cdg_renderer_load(renderer.get(), cdgPath.toUtf8()) != 1)
        return {};
    QImage best;
    int mostContent = 0;
    for (const double seconds : {1.0, 2.5, 4.0, 6.0, 8.0, 10.0, 12.0}) {
        if (kest_cdg_renderer_render(renderer.get(), seconds) != 1)
            continue;
        const int content = kest_cdg_renderer_content_pixels(renderer.get());
        if (content <= mostContent)
            continue;
        if (const QImage picture = cdgPicture(renderer.get()); !picture.isNull()) {
            best = picture;
            mostContent = content;
        }
    }
    if (best.isNull())
        return {};
    QBuffer png;
    png.open(QIODevice::WriteOnly);
    best.save(&png, "PNG");
    return u"data:image/png;base64,"_s + QString::fromLatin1(png.data().toBase64());
}

} // namespace kest::qtquick
