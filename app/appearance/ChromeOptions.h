#pragma once
#include <QJsonObject>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// The decorative treatment of frames and controls: what may be chosen, and what is offered.
const QStringList &chromePresetIds();
const QStringList &chromeTextureIds();
const QStringList &chromeTrimIds();

QVariantList chromePresetOptions();
QVariantList chromeTextureOptions();
QVariantList chromeTrimOptions();

/// A stored chrome value that may be kept: an accepted id, or what the stored base preset itself names under this key
/// of its "chrome" ("preset", "trim", "texture"). Anything else becomes the fallback.
QString acceptedChromeValue(const QString &value, const QStringList &ids, const QString &basePreset, const QString &key,
                            const QString &fallback);

/// Groups of named numbers between 0 and the limit; everything else is dropped.
QVariantMap normalizeThemeComponentMetrics(const QJsonObject &object, double limit);
bool isThemeName(const QString &name);

int clampControlFontSize(int value);
int clampControlHeight(int value);
double clampControlWidthScale(double value);

} // namespace kest::qtquick
