#pragma once
#include <QImage>
#include <QPainter>
#include <QPainterPath>

#include <cmath>

namespace kest::qtquick {

/// The outline that all themed pictures share, as `KestCanvasPaths.js` traces it.
QPainterPath roundedRectPath(const QRectF &rect, double radius);

/// A piece of a surface's picture while it is painted. All positions are the whole surface's.
class Sheet
{
public:
    static constexpr QRgb white = 0xFFFFFF, black = 0x000000;

    /// The image, with premultiplied alpha, shows `area`. Nothing of `hole` will be seen.
    Sheet(QImage &image, const QRectF &area, const QRectF &hole, QSizeF surface);

    /// A smooth-edged rectangle. The finest textures have a hundred thousand, which a QPainter takes too long for.
    void bar(double x, double y, double w, double h, QRgb color, double alpha);
    /// A line from left to right that falls by much less than it runs.
    void shallowLine(const QLineF &line, double thickness, QRgb color, double alpha);
    void fill(const QGradient &gradient, double alpha);

    /// Visits the lines `first`, `first + step`... before `end` whose ink, which reaches down so far, can be seen.
    template <typename Visit>
    void rows(double first, double step, double end, double reach, Visit visit) const
    {
        const double last = std::min(end, area.bottom());
        for (int row = firstReaching(area.top(), first, step, reach); first + row * step < last; ++row)
            visit(first + row * step);
    }

    /// The same for the points of a grid over the surface.
    template <typename Visit>
    void cells(QPointF first, QSizeF step, QSizeF reach, Visit visit) const
    {
        rows(first.y(), step.height(), height, reach.height(), [&](double y) {
            const bool besideHole = y >= m_hole.top() && y + reach.height() <= m_hole.bottom();
            int column = firstReaching(area.left(), first.x(), step.width(), reach.width());
            for (double x; (x = first.x() + column * step.width()) < std::min(width, area.right()); ++column) {
                if (!besideHole || x < m_hole.left() || x + reach.width() > m_hole.right())
                    visit(x, y);
            }
        });
    }

    const double width, height; ///< Of the whole surface.
    const QRectF area;
    QPainter painter;

private:
    static int firstReaching(double edge, double first, double step, double reach)
    {
        return std::max(0, int(std::ceil((edge - reach - first) / step)));
    }

    const QRectF m_hole;
    QRgb *const m_pixels;
    const QSize m_pixelSize;
    const double m_ratio;
};

} // namespace kest::qtquick
