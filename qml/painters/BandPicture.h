#pragma once
#include <QImage>
#include <QQuickItem>

namespace kest::qtquick {

class Sheet;

/// A still picture that shows in a band along the edges of a rounded surface. Of a large surface only the four strips
/// of that band exist: its middle costs nothing, neither to paint nor in the frames that follow.
class BandPicture : public QQuickItem
{
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(double cornerRadius MEMBER m_cornerRadius NOTIFY lookChanged)
    Q_PROPERTY(double rail MEMBER m_rail NOTIFY lookChanged) ///< The band's width; with 0 the whole surface shows.
    Q_PROPERTY(double headerHeight MEMBER m_headerHeight NOTIFY lookChanged) ///< For a higher band along the top.

public:
    explicit BandPicture(QQuickItem *parent);

    /// Paints anew before the next frame in which it is seen.
    Q_INVOKABLE void requestPaint();

Q_SIGNALS:
    void lookChanged();

protected:
    /// May paint anywhere; what lies outside the band is taken away afterwards.
    virtual void paint(Sheet &sheet) const = 0;

    double m_cornerRadius = 0;

private:
    struct Strip
    {
        QRectF area;
        QImage image;
    };

    void geometryChange(const QRectF &now, const QRectF &before) override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    void updatePolish() override;
    QSGNode *updatePaintNode(QSGNode *node, UpdatePaintNodeData *) override;

    QRectF interior() const;
    QList<QRect> stripPixels(double ratio) const;
    Strip paintStrip(const QRect &pixels, double ratio) const;
    void trim(QPainter &painter) const;

    double m_rail = 0, m_headerHeight = 0;
    QList<Strip> m_strips;
    bool m_outdated = true;
    bool m_repainted = false; ///< The scene graph still has the strips before these.
};

} // namespace kest::qtquick
