#pragma once
#include "BandPicture.h"

#include <QColor>

namespace kest::qtquick {

/// The sheen, trim line, bevel, highlight and wear of a `ThemeMaterial`, which explains the numbers.
class FinishPicture : public BandPicture
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool pressed MEMBER m_pressed NOTIFY lookChanged)
    Q_PROPERTY(double shine MEMBER m_shine NOTIFY lookChanged)
    Q_PROPERTY(double roughness MEMBER m_roughness NOTIFY lookChanged)
    Q_PROPERTY(double thickness MEMBER m_thickness NOTIFY lookChanged)
    Q_PROPERTY(QColor trim MEMBER m_trim NOTIFY lookChanged)
    Q_PROPERTY(double trimAlpha MEMBER m_trimAlpha NOTIFY lookChanged)
    Q_PROPERTY(double bevel MEMBER m_bevel NOTIFY lookChanged)
    Q_PROPERTY(double bevelAlpha MEMBER m_bevelAlpha NOTIFY lookChanged)
    Q_PROPERTY(double highlight MEMBER m_highlight NOTIFY lookChanged)
    Q_PROPERTY(double highlightHeight MEMBER m_highlightHeight NOTIFY lookChanged)
    Q_PROPERTY(double wear MEMBER m_wear NOTIFY lookChanged)

public:
    explicit FinishPicture(QQuickItem *parent = nullptr) : BandPicture(parent) {}

private:
    void paint(Sheet &sheet) const override;
    void paintOutline(Sheet &sheet, double inset, double lineWidth, const QColor &color, double alpha) const;
    void paintWear(Sheet &sheet) const;

    bool m_pressed = false;
    QColor m_trim;
    double m_shine = 0, m_roughness = 1, m_thickness = 1, m_trimAlpha = 0, m_bevel = 0, m_bevelAlpha = 0;
    double m_highlight = 0, m_highlightHeight = 0, m_wear = 0;
};

} // namespace kest::qtquick
