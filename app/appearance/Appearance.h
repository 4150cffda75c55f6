#pragma once
#include "operator/Feature.h"

#include <QString>
#include <QStringList>
#include <QUrl>
#include <QVariant>

namespace kest::qtquick {

/// Theme, colours and sizes of the operator's window.
class Appearance : public Feature
{
public:
    using Feature::Feature;

    QString appearanceMode() const { return settings.appearanceMode; }
    void setAppearanceMode(const QString &value);
    QString animationMode() const { return settings.animationMode; }
    void setAnimationMode(const QString &value);
    QString accentColor() const { return settings.accentColor; }
    void setAccentColor(const QString &value);
    QString themeBasePreset() const { return m_themeBasePreset; }
    QString skinPreset() const { return settings.skinPreset; }
    void setSkinPreset(const QString &value);
    QVariantMap customSkinColors() const { return m_customSkinColors; }
    QVariantMap statusColors() const { return m_statusColors; }
    QString playbackGoColor() const { return settings.playbackGoColor; }
    void setPlaybackGoColor(const QString &value);
    QString playbackNoGoColor() const { return settings.playbackNoGoColor; }
    void setPlaybackNoGoColor(const QString &value);
    QString playbackHotColor() const { return settings.playbackHotColor; }
    void setPlaybackHotColor(const QString &value);
    QString canvasColor() const { return m_canvasColor; }
    QString sunkenSurfaceColor() const { return m_sunkenSurfaceColor; }
    QString surfaceColor() const { return m_surfaceColor; }
    QString raisedColor() const { return m_raisedColor; }
    QString selectionColor() const { return m_selectionColor; }
    QString borderColor() const { return m_borderColor; }
    QString textPrimaryColor() const { return m_textPrimaryColor; }
    QString textSecondaryColor() const { return m_textSecondaryColor; }
    QString chromePreset() const { return settings.chromePreset; }
    void setChromePreset(const QString &value);
    QString chromeTrim() const { return settings.chromeTrim; }
    void setChromeTrim(const QString &value);
    QString chromeTexture() const { return settings.chromeTexture; }
    void setChromeTexture(const QString &value);
    QString chromeTrimColor() const { return m_chromeTrimColor; }
    double chromeThickness() const { return settings.chromeThickness; }
    void setChromeThickness(double value);
    double chromeShading() const { return settings.chromeShading; }
    void setChromeShading(double value);
    QVariantMap themeEffects() const { return m_themeEffects; }
    QVariantMap themeComponentMetrics() const { return m_themeComponentMetrics; }
    int applicationFontSize() const { return settings.applicationFontSize; }
    void setApplicationFontSize(int value);
    int interfacePanelControlFontSize() const { return settings.interfacePanelControlFontSize; }
    void setInterfacePanelControlFontSize(int value);
    int interfaceCompactControlFontSize() const { return settings.interfaceCompactControlFontSize; }
    void setInterfaceCompactControlFontSize(int value);
    int interfaceControlHeight() const { return settings.interfaceControlHeight; }
    void setInterfaceControlHeight(int value);
    double interfaceControlWidthScale() const { return settings.interfaceControlWidthScale; }
    void setInterfaceControlWidthScale(double value);
    QStringList themePresetOptions() const { return m_themePresetOptions; }
    QStringList skinPresetOptions() const { return m_skinPresetOptions; }
    QVariantList chromePresetOptions() const { return m_chromePresetOptions; }
    QVariantList chromeTrimOptions() const { return m_chromeTrimOptions; }
    QVariantList chromeTextureOptions() const { return m_chromeTextureOptions; }
    QString commandLabelMode() const { return settings.commandLabelMode; }
    void setCommandLabelMode(const QString &value);
    QString toolbarCommandLabelMode() const { return settings.toolbarCommandLabelMode; }
    void setToolbarCommandLabelMode(const QString &value);
    QString singerCommandLabelMode() const { return settings.singerCommandLabelMode; }
    void setSingerCommandLabelMode(const QString &value);
    QString playbackCommandLabelMode() const { return settings.playbackCommandLabelMode; }
    void setPlaybackCommandLabelMode(const QString &value);
    QString fillerCommandLabelMode() const { return settings.fillerCommandLabelMode; }
    void setFillerCommandLabelMode(const QString &value);
    QString libraryCommandLabelMode() const { return settings.libraryCommandLabelMode; }
    void setLibraryCommandLabelMode(const QString &value);
    bool showAreaLabels() const { return settings.showAreaLabels; }
    void setShowAreaLabels(bool value);

    double contrastRatio(const QString &foreground, const QString &background);
    QString themeTextColor(const QString &preferred);
    QString surfaceTextColor(const QString &background);
    QString contrastColor(const QString &preferred, const QString &background, double minimum = 4.5);
    QVariantMap themeDefinitionFor(const QString &preset);
    void setCustomSkinColor(const QString &token, const QString &value);
    void importClassicWinampSkin(const QUrl &url);
    void buildMonochromaticSkin();
    void resetCustomSkin();
    void saveThemeEditorSettings();
    void setThemeEffectValue(const QString &group, const QString &key, double value);
    void setThemeComponentMetric(const QString &component, const QString &key, double value);
    void resetThemeMaterialOverrides();

    void publishAppearanceChanged();

    /// What stays between nights.
    struct Settings
    {
        QString appearanceMode = QStringLiteral("system");
        QString animationMode = QStringLiteral("subtle");
        QString accentColor = QStringLiteral("#3f8cff");
        QString skinPreset = QStringLiteral("default");
        QString playbackGoColor = QStringLiteral("#18A957");
        QString playbackNoGoColor = QStringLiteral("#D33F3F");
        QString playbackHotColor = QStringLiteral("#D33F3F");
        QString chromePreset = QStringLiteral("system");
        QString chromeTrim = QStringLiteral("automatic");
        QString chromeTexture = QStringLiteral("automatic");
        double chromeThickness = 1.0;
        double chromeShading = 0.35;
        int applicationFontSize = 20;
        int interfacePanelControlFontSize = 19;
        int interfaceCompactControlFontSize = 17;
        int interfaceControlHeight = 41;
        double interfaceControlWidthScale = 1.2;
        QString commandLabelMode = QStringLiteral("both");
        QString toolbarCommandLabelMode = QStringLiteral("both");
        QString singerCommandLabelMode = QStringLiteral("both");
        QString playbackCommandLabelMode = QStringLiteral("both");
        QString fillerCommandLabelMode = QStringLiteral("both");
        QString libraryCommandLabelMode = QStringLiteral("both");
        bool showAreaLabels = true;
    } settings;

private:
    QString m_themeBasePreset = QStringLiteral("default");
    QVariantMap m_customSkinColors;
    QVariantMap m_statusColors;
    QString m_canvasColor;
    QString m_sunkenSurfaceColor;
    QString m_surfaceColor;
    QString m_raisedColor;
    QString m_selectionColor;
    QString m_borderColor;
    QString m_textPrimaryColor;
    QString m_textSecondaryColor;
    QString m_chromeTrimColor;
    QVariantMap m_themeEffects;
    QVariantMap m_themeComponentMetrics;
    QStringList m_themePresetOptions;
    QStringList m_skinPresetOptions;
    QVariantList m_chromePresetOptions;
    QVariantList m_chromeTrimOptions;
    QVariantList m_chromeTextureOptions;
};

} // namespace kest::qtquick
