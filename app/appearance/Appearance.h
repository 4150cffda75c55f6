#pragma once
#include "appearance/SkinColors.h"
#include "base/Feature.h"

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

    void start() override { useSettings(); }
    /// Puts the look of the settings on screen; whoever assigns them from outside calls it.
    void useSettings();

    // The theme
    QString appearanceMode() const { return settings.appearanceMode; }
    void setAppearanceMode(const QString &value);
    QStringList skinPresetOptions() const;
    QStringList themePresetOptions() const { return skinPresetOptions(); }
    QString skinPreset() const { return settings.skinPreset; }
    /// Applies a preset in full; the current one again too. "custom" starts from the look on screen.
    void setSkinPreset(const QString &value);
    QString themeBasePreset() const;
    QVariantMap themeDefinitionFor(const QString &preset) const;

    // The operator's own colours
    QString accentColor() const { return settings.accentColor; }
    void setAccentColor(const QString &value);
    QVariantMap customSkinColors() const { return settings.customSkinColors; }
    void setCustomSkinColor(const QString &token, const QString &value);
    void buildMonochromaticSkin();
    void resetCustomSkin();
    void importClassicWinampSkin(const QUrl &url);

    // The skin on screen
    QString canvasColor() const { return m_skin.canvas(); }
    QString surfaceColor() const { return m_skin.surface(); }
    QString raisedColor() const { return m_skin.raised(); }
    QString selectionColor() const { return m_skin.selection(); }
    QString borderColor() const { return m_skin.border(); }
    QString textPrimaryColor() const { return m_skin.textPrimary(); }
    QString textSecondaryColor() const { return m_skin.textSecondary(); }
    QString sunkenSurfaceColor() const { return m_skin.sunkenSurface(settings.appearanceMode); }
    QVariantMap statusColors() const { return m_skin.statusColors(); }

    // Colours that can be read where they stand
    double contrastRatio(const QString &foreground, const QString &background) const;
    QString contrastColor(const QString &preferred, const QString &background, double minimum = 4.55) const;
    QString themeTextColor(const QString &preferred) const { return m_skin.readableText(preferred); }
    QString surfaceTextColor(const QString &background) const;

    // Frames and controls
    QVariantList chromePresetOptions() const;
    QVariantList chromeTrimOptions() const;
    QVariantList chromeTextureOptions() const;
    QString chromePreset() const { return settings.chromePreset; }
    void setChromePreset(const QString &value);
    QString chromeTrim() const { return settings.chromeTrim; }
    void setChromeTrim(const QString &value);
    QString chromeTrimColor() const;
    QString chromeTexture() const { return settings.chromeTexture; }
    void setChromeTexture(const QString &value);
    double chromeThickness() const { return settings.chromeThickness; }
    void setChromeThickness(double value);
    double chromeShading() const { return settings.chromeShading; }
    void setChromeShading(double value);
    QVariantMap themeEffects() const { return settings.themeEffects; }
    void setThemeEffectValue(const QString &group, const QString &key, double value);
    QVariantMap themeComponentMetrics() const { return settings.themeComponentMetrics; }
    void setThemeComponentMetric(const QString &component, const QString &key, double value);
    void resetThemeMaterialOverrides();
    void saveThemeEditorSettings();

    // Sizes, motion, labels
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
    QString animationMode() const { return settings.animationMode; }
    void setAnimationMode(const QString &value);
    QString commandLabelMode() const { return settings.commandLabelMode; }
    /// Sets the mode of every area too.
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

    // The signal of the play button
    QString playbackGoColor() const { return settings.playbackGoColor; }
    void setPlaybackGoColor(const QString &value);
    QString playbackNoGoColor() const { return settings.playbackNoGoColor; }
    void setPlaybackNoGoColor(const QString &value);
    QString playbackHotColor() const { return settings.playbackHotColor; }
    void setPlaybackHotColor(const QString &value);

    /// Recomputes the skin on screen; whoever assigns theme settings from outside calls it.
    void rebuildEffectiveSkin();
    /// Emits appearanceChanged when something the windows paint with differs from what was last announced.
    void publishAppearanceChanged();

    /// What stays between nights.
    struct Settings
    {
        QString appearanceMode = u"system"_s;
        QString animationMode = u"subtle"_s;
        QString accentColor = u"#3f8cff"_s;
        QString skinPreset = u"default"_s;
        QString themeBasePreset = u"default"_s; ///< What a custom skin started from.
        QVariantMap customSkinColors;
        QString playbackGoColor = u"#18A957"_s;
        QString playbackNoGoColor = u"#D33F3F"_s;
        QString playbackHotColor = u"#D33F3F"_s;
        QString chromePreset = u"system"_s;
        QString chromeTrim = u"automatic"_s;
        QString chromeTexture = u"automatic"_s;
        double chromeThickness = 1.0;
        double chromeShading = 0.35;
        QVariantMap themeEffects; ///< The operator's own values over the preset's, by group and key.
        QVariantMap themeComponentMetrics;
        int applicationFontSize = kest_core_default_value_20();
        int interfacePanelControlFontSize = 19;
        int interfaceCompactControlFontSize = 17;
        int interfaceControlHeight = 41;
        double interfaceControlWidthScale = 1.2;
        QString commandLabelMode = u"both"_s;
        QString toolbarCommandLabelMode = u"both"_s;
        QString singerCommandLabelMode = u"both"_s;
        QString playbackCommandLabelMode = u"both"_s;
        QString fillerCommandLabelMode = u"both"_s;
        QString libraryCommandLabelMode = u"both"_s;
        bool showAreaLabels = true;
    } settings;

private:
    void customizeSkinOnScreen();
    void useSkin(const QString &preset, const QString &basePreset, const QVariantMap &colors);
    void useChrome(const QVariantMap &chrome);
    void commit(const QString &status = {});
    void commitStep(const QString &status = {});
    void keep(const QString &status);
    void setChrome(QString &setting, const QString &value, const QStringList &ids, const QString &fallback);
    void setSize(int &setting, int value, const QString &status);
    void setLabelMode(QString &setting, const QString &value);
    void setSignalColor(QString &setting, const QString &value, const QString &status);
    bool setOverride(QVariantMap &overrides, const QString &group, const QString &key, double value);

    SkinColors m_skin;
    QVariantList m_appearanceSnapshot;
};

QString normalizeAnimationMode(const QString &mode);
QString normalizeCommandLabelMode(const QString &mode);

} // namespace kest::qtquick
