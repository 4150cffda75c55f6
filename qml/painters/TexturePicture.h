#pragma once
#include "BandPicture.h"

namespace kest::qtquick {

/// One of the twelve chrome textures. Each is a fixed function of the position, so painting again gives the same
/// picture. An unknown name draws nothing.
class TexturePicture : public BandPicture
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString pattern MEMBER m_pattern NOTIFY lookChanged)
    Q_PROPERTY(double coarseness MEMBER m_coarseness NOTIFY lookChanged) ///< Counts from 0.25 to 6.
    Q_PROPERTY(double ink MEMBER m_ink NOTIFY lookChanged)               ///< The opacity of its marks.

public:
    explicit TexturePicture(QQuickItem *parent = nullptr) : BandPicture(parent) {}

private:
    void paint(Sheet &sheet) const override;

    QString m_pattern;
    double m_coarseness = 1, m_ink = 0;
};

} // namespace kest::qtquick
