#pragma once
#include <QColor>
#include <QList>
#include <QString>
#include <QVariant>

namespace kest::qtquick {

/// Colours as texts ("#RRGGBB") and the arithmetic that keeps them readable. A skin maps role names to such texts.

/// The trimmed value in upper case when it is "#RRGGBB", else the fallback in upper case.
QString normalizeHexColor(const QString &value, const QString &fallback);
bool isHexColor(const QString &value);
/// Moves from one colour towards another by a fraction of the way.
QString mixHexColors(const QString &from, const QString &to, double amount);

double relativeLuminance(const QColor &color);
double colorContrastRatio(const QColor &a, const QColor &b);
/// The lowest ratio against any of the backgrounds.
double minimumContrastRatio(const QList<QColor> &backgrounds, const QColor &color);
/// The smallest move towards black or white that reaches the minimum on every background; the best one when none does.
QColor readableColorAgainst(const QColor &color, const QList<QColor> &backgrounds, double minimum);
QColor mostVividColor(const QList<QColor> &colors, const QColor &fallback);

struct SkinInputs
{
    QVariantMap palette;     ///< The base preset's own roles.
    QVariantMap darkVariant; ///< Laid over it in the dark appearance.
    QVariantMap customColors;
    QString preset;
    QString appearanceMode;
    QString accentColor;
};
/// The skin the window is painted with.
QVariantMap deriveEffectiveSkin(const SkinInputs &inputs);
/// A whole skin from one colour.
QVariantMap monochromaticSkin(const QString &color);

} // namespace kest::qtquick
