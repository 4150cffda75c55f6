#include "Sheet.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

/// An opaque colour over a pixel, by a share of 256; two channels at a time.
QRgb blend(QRgb color, QRgb pixel, uint share)
{
    constexpr uint everyOther = 0x00FF00FF, half = 0x00800080;
    const auto mix = [share](uint over, uint under) {
        return ((over & everyOther) * share + (under & everyOther) * (256 - share) + half) >> 8 & everyOther;
    };
    return mix(color, pixel) | mix(color >> 8, pixel >> 8) << 8;
}

/// How much of the pixel at that place lies between the two edges.
double coverage(int at, double from, double to)
{
    return std::min(to, at + 1.0) - std::max(from, double(at));
}

} // namespace

QPainterPath roundedRectPath(const QRectF &rect, double radius)
{
    const double r = std::max(0.0, std::min({radius, rect.width() / 2, rect.height() / 2}));
    const QPointF across(r, 0), down(0, r);
    QPainterPath path(rect.topLeft() + across);
    path.lineTo(rect.topRight() - across);
    path.quadTo(rect.topRight(), rect.topRight() + down);
    path.lineTo(rect.bottomRight() - down);
    path.quadTo(rect.bottomRight(), rect.bottomRight() - across);
    path.lineTo(rect.bottomLeft() + across);
    path.quadTo(rect.bottomLeft(), rect.bottomLeft() - down);
    path.lineTo(rect.topLeft() + down);
    path.quadTo(rect.topLeft(), rect.topLeft() + across);
    path.closeSubpath();
    return path;
}

Sheet::Sheet(QImage &image, const QRectF &shown, const QRectF &hole, QSizeF surface)
    : width(surface.width())
    , height(surface.height())
    , area(shown)
    , m_hole(hole)
    , m_pixels(reinterpret_cast<QRgb *>(image.bits()))
    , m_pixelSize(image.size())
    , m_ratio(image.devicePixelRatio())
{
    painter.begin(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(-area.topLeft());
}

void Sheet::bar(double x, double y, double w, double h, QRgb color, double alpha)
{
    const double left = std::max(0.0, (x - area.left()) * m_ratio), top = std::max(0.0, (y - area.top()) * m_ratio);
    const double right = std::min(double(m_pixelSize.width()), (x + w - area.left()) * m_ratio);
    const double bottom = std::min(double(m_pixelSize.height()), (y + h - area.top()) * m_ratio);
    if (left >= right || top >= bottom || !(alpha > 0))
        return;
    for (int row = int(top); row < bottom; ++row) {
        const double share = 256 * alpha * coverage(row, top, bottom);
        QRgb *const line = m_pixels + qsizetype(row) * m_pixelSize.width();
        for (int column = int(left); column < right; ++column)
            line[column] = blend(color | 0xFF000000, line[column], uint(share * coverage(column, left, right) + 0.5));
    }
}

void Sheet::shallowLine(const QLineF &line, double thickness, QRgb color, double alpha)
{
    constexpr int run = 2; // of each level piece
    const double slope = line.dy() / line.dx();
    const double start = std::max(line.x1(), area.left()), end = std::min(line.x2(), area.right());
    for (int x = int(start) / run * run; x < end; x += run) {
        const double top = line.y1() + (x + run / 2.0 - line.x1()) * slope - thickness / 2;
        if (top + thickness > area.top() && top < area.bottom() && !m_hole.contains(QRectF(x, top, run, thickness)))
            bar(x, top, run, thickness, color, alpha);
    }
}

void Sheet::fill(const QGradient &gradient, double alpha)
{
    painter.setOpacity(alpha);
    painter.fillRect(area, gradient);
}

} // namespace kest::qtquick
