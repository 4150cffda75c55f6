#include "FinishPicture.h"

#include "Sheet.h"

namespace kest::qtquick {

void FinishPicture::paint(Sheet &sheet) const
{
    const QColor lit = m_pressed ? Qt::black : Qt::white, shaded = m_pressed ? Qt::white : Qt::black;
    QLinearGradient sheen(0, 0, 0, std::max(1.0, sheet.height));
    sheen.setStops({{0, lit}, {0.4 + 0.2 * m_roughness, QColor(0x808080)}, {1, shaded}});
    sheet.fill(sheen, m_shine);
    paintOutline(sheet, m_thickness / 2, m_thickness, m_trim, m_trimAlpha);
    paintOutline(sheet, m_thickness + 1, std::max(1.0, std::min(m_thickness, m_bevel)), lit, m_bevelAlpha);
    sheet.bar(2, 2, sheet.width - 4, m_highlightHeight, Sheet::white, m_shine * m_highlight);
    if (m_wear > 0)
        paintWear(sheet);
}

/// As the ring between two outlines, which is filled in half the time of a stroke.
void FinishPicture::paintOutline(Sheet &sheet, double inset, double lineWidth, const QColor &color, double alpha) const
{
    if (alpha <= 0)
        return;
    QPainterPath ring;
    for (const double edge : {inset - lineWidth / 2, inset + lineWidth / 2}) {
        if (const QRectF outline = boundingRect().adjusted(edge, edge, -edge, -edge); outline.isValid())
            ring.addPath(roundedRectPath(outline, m_cornerRadius - edge));
    }
    sheet.painter.setOpacity(alpha);
    sheet.painter.fillPath(ring, color);
}

void FinishPicture::paintWear(Sheet &sheet) const
{
    const double alpha = std::min(0.7, m_wear);
    for (int x = 7; x < sheet.width; x += 19) {
        const QRgb color = x % 3 != 0 ? Sheet::white : Sheet::black;
        sheet.bar(x, 1 + x % 5, 3 + x % 7, 1, color, alpha);
        sheet.bar(sheet.width - x, sheet.height - 3 - x % 3, 4, 1, color, alpha);
    }
}

} // namespace kest::qtquick
