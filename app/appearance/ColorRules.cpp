#include "appearance/ColorRules.h"

#include "base/Literals.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

constexpr double textContrast = 5.15;
constexpr double borderContrast = 3.05;

const QStringList backgroundRoles{u"canvas"_s, u"surface"_s, u"raised"_s, u"selectionSurface"_s};

QString colorText(const QColor &color)
{
    return color.name().toUpper();
}

double linear(double channel)
{
    return channel <= 0.04045 ? channel / 12.92 : std::pow((channel + 0.055) / 1.055, 2.4);
}

double lightness(const QVariant &color)
{
    return double(QColor(color.toString()).lightnessF());
}

void overlay(QVariantMap &skin, const QVariantMap &colors)
{
    for (auto color = colors.cbegin(); color != colors.cend(); ++color) {
        if (const auto role = skin.find(color.key()); role != skin.end())
            *role = normalizeHexColor(color.value().toString(), role->toString());
    }
}

/// Pulls a skin drawn for the other appearance over to this one.
void forceAppearance(QVariantMap &skin, bool light)
{
    const QString target = light ? u"#EFEFEF"_s : u"#000000"_s;
    const std::pair<QString, double> weights[] = {{u"canvas"_s, 0.88},
                                                  {u"surface"_s, 0.84},
                                                  {u"raised"_s, 0.78},
                                                  {u"selectionSurface"_s, 0.68},
                                                  {u"border"_s, light ? 0.42 : 0.48}};
    for (const auto &[role, weight] : weights)
        skin[role] = mixHexColors(skin.value(role).toString(), target, weight);
    skin[u"textPrimary"_s] = light ? u"#141414"_s : u"#F4F6FA"_s;
    skin[u"textSecondary"_s] = light ? u"#51565D"_s : u"#AEB7C5"_s;
}

void ensureReadableSkinText(QVariantMap &skin)
{
    QList<QColor> backgrounds;
    for (const QString &role : backgroundRoles)
        backgrounds.append(QColor(skin.value(role).toString()));
    const std::pair<QString, double> texts[] = {
        {u"textPrimary"_s, textContrast}, {u"textSecondary"_s, textContrast}, {u"border"_s, borderContrast}};
    for (const auto &[role, minimum] : texts)
        skin[role] = colorText(readableColorAgainst(QColor(skin.value(role).toString()), backgrounds, minimum));
}

} // namespace

bool isHexColor(const QString &value)
{
    static const QRegularExpression pattern(u"^#[0-9A-Fa-f]{6}\\z"_s);
    return pattern.match(value).hasMatch();
}

QString normalizeHexColor(const QString &value, const QString &fallback)
{
    const QString trimmed = value.trimmed();
    return (isHexColor(trimmed) ? trimmed : fallback).toUpper();
}

QString mixHexColors(const QString &from, const QString &to, double amount)
{
    const double t = std::isfinite(amount) ? std::clamp(amount, 0.0, 1.0) : 0.5;
    const QColor a(from), b(to);
    const auto mix = [t](int x, int y) { return std::clamp(int(std::lround(x + (y - x) * t)), 0, 255); };
    return colorText(QColor(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue())));
}

double relativeLuminance(const QColor &color)
{
    return 0.2126 * linear(double(color.redF())) + 0.7152 * linear(double(color.greenF())) +
           0.0722 * linear(double(color.blueF()));
}

double colorContrastRatio(const QColor &a, const QColor &b)
{
    const auto [darker, lighter] = std::minmax({relativeLuminance(a), relativeLuminance(b)});
    return (lighter + 0.05) / (darker + 0.05);
}

double minimumContrastRatio(const QList<QColor> &backgrounds, const QColor &color)
{
    double lowest = 21;
    for (const QColor &background : backgrounds)
        lowest = std::min(lowest, colorContrastRatio(color, background));
    return lowest;
}

QColor readableColorAgainst(const QColor &color, const QList<QColor> &backgrounds, double minimum)
{
    QColor best = color;
    double bestRatio = minimumContrastRatio(backgrounds, color);
    if (bestRatio >= minimum)
        return color;
    for (int step = 1; step <= 100; ++step) {
        for (const float target : {0.0f, 1.0f}) {
            const auto move = [&](float channel) { return channel + (target - channel) * float(step) / 100; };
            const QColor candidate = QColor::fromRgbF(move(color.redF()), move(color.greenF()), move(color.blueF()));
            const double ratio = minimumContrastRatio(backgrounds, candidate);
            if (ratio >= minimum)
                return candidate;
            if (ratio > bestRatio) {
                best = candidate;
                bestRatio = ratio;
            }
        }
    }
    return best;
}

QColor mostVividColor(const QList<QColor> &colors, const QColor &fallback)
{
    const auto score = [](const QColor &color) {
        return 2 * double(color.hslSaturationF()) - std::abs(double(color.lightnessF()) - 0.48);
    };
    const auto best = std::max_element(colors.begin(), colors.end(),
                                       [&](const QColor &a, const QColor &b) { return score(a) < score(b); });
    return best == colors.end() ? fallback : *best;
}

QVariantMap deriveEffectiveSkin(const SkinInputs &inputs)
{
    QVariantMap skin = inputs.palette;
    if (inputs.preset == u"custom")
        overlay(skin, inputs.customColors);
    else if (inputs.appearanceMode == u"dark")
        overlay(skin, inputs.darkVariant);
    skin[u"accent"_s] = inputs.accentColor;
    const double canvas = lightness(skin.value(u"canvas"_s));
    const bool lightFix = inputs.appearanceMode == u"light" && canvas < 0.5;
    if (lightFix || (inputs.appearanceMode == u"dark" && canvas > 0.58))
        forceAppearance(skin, lightFix);
    ensureReadableSkinText(skin);
    return skin;
}

QVariantMap monochromaticSkin(const QString &color)
{
    const QString base = normalizeHexColor(color, u"#4F9BFF"_s);
    const QString black = u"#000000"_s, white = u"#FFFFFF"_s, grey = u"#6B7280"_s;
    return {
        {u"canvas"_s, mixHexColors(base, black, 0.88)},        {u"surface"_s, mixHexColors(base, black, 0.78)},
        {u"raised"_s, mixHexColors(base, black, 0.68)},        {u"selectionSurface"_s, mixHexColors(base, grey, 0.28)},
        {u"border"_s, mixHexColors(base, grey, 0.46)},         {u"textPrimary"_s, mixHexColors(base, white, 0.84)},
        {u"textSecondary"_s, mixHexColors(base, white, 0.56)}, {u"accent"_s, base},
        {u"geometryPin"_s, mixHexColors(base, white, 0.82)},   {u"geometryCurve"_s, base},
        {u"geometryFill"_s, mixHexColors(base, black, 0.58)}};
}

} // namespace kest::qtquick
