#include "appearance/Appearance.h"

namespace kest::qtquick {

void Appearance::setAppearanceMode(const QString &value)
{
    change(settings.appearanceMode, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setAnimationMode(const QString &value)
{
    change(settings.animationMode, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setAccentColor(const QString &value)
{
    change(settings.accentColor, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setSkinPreset(const QString &value)
{
    change(settings.skinPreset, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setPlaybackGoColor(const QString &value)
{
    change(settings.playbackGoColor, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setPlaybackNoGoColor(const QString &value)
{
    change(settings.playbackNoGoColor, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setPlaybackHotColor(const QString &value)
{
    change(settings.playbackHotColor, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setChromePreset(const QString &value)
{
    change(settings.chromePreset, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setChromeTrim(const QString &value)
{
    change(settings.chromeTrim, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setChromeTexture(const QString &value)
{
    change(settings.chromeTexture, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setChromeThickness(double value)
{
    change(settings.chromeThickness, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setChromeShading(double value)
{
    change(settings.chromeShading, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setApplicationFontSize(int value)
{
    change(settings.applicationFontSize, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setInterfacePanelControlFontSize(int value)
{
    change(settings.interfacePanelControlFontSize, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setInterfaceCompactControlFontSize(int value)
{
    change(settings.interfaceCompactControlFontSize, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setInterfaceControlHeight(int value)
{
    change(settings.interfaceControlHeight, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setInterfaceControlWidthScale(double value)
{
    change(settings.interfaceControlWidthScale, value, &OperatorSignals::appearanceChanged);
}

void Appearance::setCommandLabelMode(const QString &value)
{
    change(settings.commandLabelMode, value, &OperatorSignals::changed);
}

void Appearance::setToolbarCommandLabelMode(const QString &value)
{
    change(settings.toolbarCommandLabelMode, value, &OperatorSignals::changed);
}

void Appearance::setSingerCommandLabelMode(const QString &value)
{
    change(settings.singerCommandLabelMode, value, &OperatorSignals::changed);
}

void Appearance::setPlaybackCommandLabelMode(const QString &value)
{
    change(settings.playbackCommandLabelMode, value, &OperatorSignals::changed);
}

void Appearance::setFillerCommandLabelMode(const QString &value)
{
    change(settings.fillerCommandLabelMode, value, &OperatorSignals::changed);
}

void Appearance::setLibraryCommandLabelMode(const QString &value)
{
    change(settings.libraryCommandLabelMode, value, &OperatorSignals::changed);
}

void Appearance::setShowAreaLabels(bool value)
{
    change(settings.showAreaLabels, value, &OperatorSignals::changed);
}

double Appearance::contrastRatio(const QString &, const QString &)
{
    return {};
}

QString Appearance::themeTextColor(const QString &)
{
    return {};
}

QString Appearance::surfaceTextColor(const QString &)
{
    return {};
}

QString Appearance::contrastColor(const QString &, const QString &, double)
{
    return {};
}

QVariantMap Appearance::themeDefinitionFor(const QString &)
{
    return {};
}

void Appearance::setCustomSkinColor(const QString &, const QString &) {}

void Appearance::importClassicWinampSkin(const QUrl &) {}

void Appearance::buildMonochromaticSkin() {}

void Appearance::resetCustomSkin() {}

void Appearance::saveThemeEditorSettings() {}

void Appearance::setThemeEffectValue(const QString &, const QString &, double) {}

void Appearance::setThemeComponentMetric(const QString &, const QString &, double) {}

void Appearance::resetThemeMaterialOverrides() {}

void Appearance::publishAppearanceChanged() {}

} // namespace kest::qtquick
