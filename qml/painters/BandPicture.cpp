#include "BandPicture.h"

#include "Sheet.h"

#include <QQuickWindow>
#include <QSGImageNode>

#include <utility>

namespace kest::qtquick {

namespace {
/// A smaller middle, in pixels, costs less than three more images do.
constexpr int leastSparedArea = 16'000;
} // namespace

BandPicture::BandPicture(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    connect(this, &BandPicture::lookChanged, this, &BandPicture::requestPaint);
}

void BandPicture::requestPaint()
{
    m_outdated = true;
    if (isVisible())
        polish();
}

void BandPicture::geometryChange(const QRectF &now, const QRectF &before)
{
    QQuickItem::geometryChange(now, before);
    if (now.size() != before.size())
        requestPaint();
}

void BandPicture::itemChange(ItemChange change, const ItemChangeData &data)
{
    QQuickItem::itemChange(change, data);
    if (change == ItemDevicePixelRatioHasChanged || change == ItemSceneChange ||
        (change == ItemVisibleHasChanged && m_outdated))
        requestPaint();
}

void BandPicture::updatePolish()
{
    if (!m_outdated || !isVisible())
        return;
    const double ratio = window()->effectiveDevicePixelRatio();
    m_strips.clear();
    for (const QRect &pixels : stripPixels(ratio)) {
        if (!pixels.isEmpty())
            m_strips.append(paintStrip(pixels, ratio));
    }
    m_outdated = false;
    m_repainted = true;
    update();
}

QSGNode *BandPicture::updatePaintNode(QSGNode *node, UpdatePaintNodeData *)
{
    if (!std::exchange(m_repainted, false) && node)
        return node;
    delete node;
    node = new QSGNode;
    for (const Strip &strip : std::as_const(m_strips)) {
        QSGImageNode *picture = window()->createImageNode();
        picture->setTexture(window()->createTextureFromImage(strip.image, QQuickWindow::TextureCanUseAtlas));
        picture->setOwnsTexture(true);
        picture->setSourceRect(strip.image.rect());
        picture->setRect(strip.area);
        node->appendChildNode(picture);
    }
    return node;
}

QRectF BandPicture::interior() const
{
    const QRectF inside = boundingRect().adjusted(m_rail, std::max(m_rail, m_headerHeight), -m_rail, -m_rail);
    return m_rail > 0 && inside.isValid() ? inside : QRectF();
}

/// The strips along the top and the bottom hold the corners.
QList<QRect> BandPicture::stripPixels(double ratio) const
{
    const auto up = [ratio](double length) { return int(std::ceil(length * ratio)); };
    const auto down = [ratio](double length) { return int(std::floor(length * ratio)); };
    const QRectF inside = interior();
    const double corner = std::max(0.0, m_cornerRadius - m_rail);
    const int w = up(width()), h = up(height());
    const int left = up(inside.left()), right = down(inside.right());
    const int top = up(inside.top() + corner), bottom = down(inside.bottom() - corner);
    if (right <= left || (right - left) * (bottom - top) < leastSparedArea)
        return {{0, 0, w, h}};
    return {{0, 0, w, top},
            {0, bottom, w, h - bottom},
            {0, top, left, bottom - top},
            {right, top, w - right, bottom - top}};
}

BandPicture::Strip BandPicture::paintStrip(const QRect &pixels, double ratio) const
{
    Strip strip{{QPointF(pixels.topLeft()) / ratio, QSizeF(pixels.size()) / ratio},
                {pixels.size(), QImage::Format_ARGB32_Premultiplied}};
    strip.image.setDevicePixelRatio(ratio);
    strip.image.fill(Qt::transparent);
    const double margin = 1 + std::max(0.0, m_cornerRadius - m_rail) / 4; // how far a corner bulges inwards
    Sheet sheet(strip.image, strip.area, interior().adjusted(margin, margin, -margin, -margin), size());
    paint(sheet);
    trim(sheet.painter);
    return strip;
}

/// Erasing gives smooth edges where a clip would leave steps.
void BandPicture::trim(QPainter &painter) const
{
    QPainterPath unseen = roundedRectPath(boundingRect(), m_cornerRadius);
    unseen.addRect(boundingRect().adjusted(-2, -2, 2, 2));
    const QRectF inside = interior();
    if (!inside.isEmpty())
        unseen.addPath(roundedRectPath(inside, m_cornerRadius - m_rail));
    painter.setOpacity(1);
    painter.setCompositionMode(QPainter::CompositionMode_Clear);
    painter.fillPath(unseen, Qt::black);
    if (m_headerHeight > m_rail) // below a header the corners are square
        painter.fillRect(QRectF(inside.topLeft(), QSizeF(inside.width(), inside.height() / 2)), Qt::black);
}

} // namespace kest::qtquick
