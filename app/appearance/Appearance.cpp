#include "appearance/Appearance.h"

#include "appearance/ChromeOptions.h"
#include "appearance/ClassicSkin.h"
#include "appearance/ColorRules.h"
#include "appearance/ThemePresets.h"
#include "profiles/DjProfiles.h"

#include <QFont>
#include <QGuiApplication>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

constexpr double sameNumber = 0.001;
const QString custom = u"custom"_s;
const QString automatic = u"automatic"_s;

double finiteOr(double value, double fallback)
{
    return std::isfinite(value) ? value : fallback;
}

void useApplicationFontSize(int size)
{
    QFont font = QGuiApplication::font();
    if (font.pixelSize() == size)
        return;
    font.setPixelSize(size);
    QGuiApplication::setFont(font);
}

} // namespace

QString normalizeAnimationMode(const QString &value)
{
    static const QStringList modes{u"off"_s, u"quick"_s, u"subtle"_s, u"standard"_s, u"long"_s};
    const QString mode = value.trimmed();
    return modes.contains(mode) ? mode : u"subtle"_s;
}

QString normalizeCommandLabelMode(const QString &value)
{
    const QString mode = value.trimmed();
    return mode == u"text" || mode == u"icon" ? mode : u"both"_s;
}

void Appearance::useSettings()
{
    if (settings.customSkinColors.isEmpty())
        settings.customSkinColors = defaultSkinPalette(u"default"_s);
    rebuildEffectiveSkin();
    useApplicationFontSize(settings.applicationFontSize);
}

// --- The theme -------------------------------------------------------------------------------------------------------

void Appearance::setAppearanceMode(const QString &value)
{
    const QString mode = value == u"light" || value == u"dark" ? value : u"system"_s;
    if (mode == settings.appearanceMode)
        return;
    settings.appearanceMode = mode;
    rebuildEffectiveSkin();
    commit(u"Appearance mode set to %1"_s.arg(mode));
}

QStringList Appearance::skinPresetOptions() const
{
    return themePresetIds();
}

void Appearance::setSkinPreset(const QString &value)
{
    const QString id = themePresetIds().contains(value) ? value : u"default"_s;
    if (id == custom) {
        if (settings.skinPreset == custom)
            return;
        customizeSkinOnScreen();
    } else {
        useSkin(id, id, defaultSkinPalette(id));
        useChrome(themeDefinition(id).value(u"chrome"_s).toMap());
    }
    rebuildEffectiveSkin();
    commit(u"Theme set to %1"_s.arg(id));
}

void Appearance::customizeSkinOnScreen()
{
    settings.themeBasePreset = settings.skinPreset;
    settings.customSkinColors = m_skin.roles();
    settings.skinPreset = custom;
}

void Appearance::useSkin(const QString &preset, const QString &basePreset, const QVariantMap &colors)
{
    settings.skinPreset = preset;
    settings.themeBasePreset = basePreset;
    settings.customSkinColors = colors;
    settings.accentColor = colors.value(u"accent"_s).toString();
}

/// What a theme says about its frames and controls, without the operator's own values over it.
void Appearance::useChrome(const QVariantMap &chrome)
{
    settings.chromePreset = chrome.value(u"preset"_s, u"system"_s).toString();
    settings.chromeTrim = chrome.value(u"trim"_s, automatic).toString();
    settings.chromeTexture = chrome.value(u"texture"_s, automatic).toString();
    settings.chromeThickness = chrome.value(u"thickness"_s, 1.0).toDouble();
    settings.chromeShading = chrome.value(u"shading"_s, 0.35).toDouble();
    settings.themeEffects.clear();
    settings.themeComponentMetrics.clear();
}

QString Appearance::themeBasePreset() const
{
    return settings.skinPreset == custom ? settings.themeBasePreset : settings.skinPreset;
}

QVariantMap Appearance::themeDefinitionFor(const QString &preset) const
{
    return themeDefinition(preset);
}

void Appearance::rebuildEffectiveSkin()
{
    const QString base = themeBasePreset();
    m_skin = SkinColors(deriveEffectiveSkin(
        {defaultSkinPalette(base), themeDefinition(base).value(u"darkSkin"_s).toMap(), settings.customSkinColors,
         settings.skinPreset, settings.appearanceMode, settings.accentColor}));
    QGuiApplication::setPalette(m_skin.palette(settings.accentColor));
}

void Appearance::publishAppearanceChanged()
{
    const Settings &s = settings;
    const QVariantList snapshot{s.appearanceMode,
                                s.accentColor,
                                s.playbackGoColor,
                                s.playbackNoGoColor,
                                s.playbackHotColor,
                                s.skinPreset,
                                s.themeBasePreset,
                                s.customSkinColors,
                                m_skin.roles(),
                                s.chromePreset,
                                s.chromeTrim,
                                s.chromeTexture,
                                s.chromeThickness,
                                s.chromeShading,
                                s.themeEffects,
                                s.themeComponentMetrics,
                                s.animationMode,
                                s.applicationFontSize,
                                s.interfacePanelControlFontSize,
                                s.interfaceCompactControlFontSize,
                                s.interfaceControlHeight,
                                s.interfaceControlWidthScale};
    if (snapshot == m_appearanceSnapshot)
        return;
    m_appearanceSnapshot = snapshot;
    Q_EMIT m_notify.appearanceChanged();
}

/// Every theme change ends here: into the DJ's profile, to disk, to the windows.
void Appearance::commit(const QString &status)
{
    keep(status);
    Q_EMIT m_notify.changed();
}

/// The same for each step of a slider, which leaves out what only the full refresh needs.
void Appearance::commitStep(const QString &status)
{
    keep(status);
    publishDerivedState();
    publishAppearanceChanged();
}

void Appearance::keep(const QString &status)
{
    if (!status.isEmpty())
        say(status);
    m_features.profiles->syncActiveProfileSettings();
    saveSoon();
}

// --- The operator's own colours --------------------------------------------------------------------------------------

void Appearance::setAccentColor(const QString &value)
{
    const QString color = value.trimmed().toUpper();
    if (!isHexColor(color)) {
        tell(u"Accent color must be #RRGGBB"_s);
        return;
    }
    if (color == settings.accentColor)
        return;
    settings.accentColor = color;
    rebuildEffectiveSkin();
    commit(u"Accent color updated"_s);
}

void Appearance::setCustomSkinColor(const QString &token, const QString &value)
{
    if (!paletteRoles().contains(token))
        return;
    if (settings.skinPreset != custom)
        customizeSkinOnScreen();
    const QVariant fallback = defaultSkinPalette(u"default"_s).value(token);
    const QString color = normalizeHexColor(value, settings.customSkinColors.value(token, fallback).toString());
    settings.customSkinColors[token] = color;
    if (token == u"accent")
        settings.accentColor = color;
    rebuildEffectiveSkin();
    commit(u"Theme palette updated"_s);
}

void Appearance::buildMonochromaticSkin()
{
    useSkin(custom, u"default"_s, monochromaticSkin(settings.accentColor));
    rebuildEffectiveSkin();
    commit(u"Monochromatic theme built"_s);
}

void Appearance::resetCustomSkin()
{
    setSkinPreset(u"default"_s);
}

void Appearance::importClassicWinampSkin(const QUrl &url)
{
    const SkinArchive skin = readClassicSkin(url);
    if (!skin.error.isEmpty())
        return tell(skin.error);
    useSkin(custom, u"default"_s, classicSkinPalette(skin.files));
    useChrome({});
    rebuildEffectiveSkin();
    commit(u"Imported classic Winamp skin as a custom theme"_s);
}

// --- Readable colours ------------------------------------------------------------------------------------------------

double Appearance::contrastRatio(const QString &foreground, const QString &background) const
{
    return colorContrastRatio(QColor(foreground), QColor(background));
}

QString Appearance::contrastColor(const QString &preferred, const QString &background, double minimum) const
{
    return readableColorAgainst(QColor(preferred), {QColor(background)}, std::clamp(minimum, 1.0, 21.0)).name();
}

QString Appearance::surfaceTextColor(const QString &background) const
{
    const QColor surface(background);
    return colorContrastRatio(Qt::black, surface) >= colorContrastRatio(Qt::white, surface) ? u"#000000"_s
                                                                                            : u"#FFFFFF"_s;
}

// --- Frames and controls ---------------------------------------------------------------------------------------------

QVariantList Appearance::chromePresetOptions() const
{
    return qtquick::chromePresetOptions();
}

QVariantList Appearance::chromeTrimOptions() const
{
    return qtquick::chromeTrimOptions();
}

QVariantList Appearance::chromeTextureOptions() const
{
    return qtquick::chromeTextureOptions();
}

void Appearance::setChromePreset(const QString &value)
{
    setChrome(settings.chromePreset, value, chromePresetIds(), u"system"_s);
}

void Appearance::setChromeTrim(const QString &value)
{
    setChrome(settings.chromeTrim, value, chromeTrimIds(), automatic);
}

void Appearance::setChromeTexture(const QString &value)
{
    setChrome(settings.chromeTexture, value, chromeTextureIds(), automatic);
}

void Appearance::setChrome(QString &setting, const QString &value, const QStringList &ids, const QString &fallback)
{
    const QString &id = ids.contains(value) ? value : fallback;
    if (setting == id)
        return;
    setting = id;
    commit();
}

QString Appearance::chromeTrimColor() const
{
    static const QMap<QString, QString> colors{{u"chrome"_s, u"#B8C2CC"_s},
                                               {u"cream"_s, u"#F0E3C2"_s},
                                               {u"gold"_s, u"#D4A72C"_s},
                                               {u"turquoise"_s, u"#2EC4B6"_s},
                                               {u"cherry"_s, u"#C84A62"_s}};
    return colors.value(settings.chromeTrim, settings.accentColor);
}

void Appearance::setChromeThickness(double value)
{
    const double thickness = std::clamp(finiteOr(value, 1), 1.0, 5.0);
    if (std::abs(thickness - settings.chromeThickness) < sameNumber)
        return;
    settings.chromeThickness = thickness;
    commitStep();
}

void Appearance::setChromeShading(double value)
{
    const double shading = std::clamp(finiteOr(value, 0.35), 0.0, 1.0);
    if (std::abs(shading - settings.chromeShading) < sameNumber)
        return;
    settings.chromeShading = shading;
    commitStep();
}

void Appearance::setThemeEffectValue(const QString &group, const QString &key, double value)
{
    static const QStringList groups{u"light"_s,          u"material"_s, u"bevel"_s,
                                    u"textureOverlay"_s, u"shadow"_s,   u"highlight"_s};
    if (groups.contains(group.trimmed()) &&
        setOverride(settings.themeEffects, group, key, std::clamp(finiteOr(value, 0), 0.0, 10.0)))
        commitStep(u"Theme material updated"_s);
}

void Appearance::setThemeComponentMetric(const QString &component, const QString &key, double value)
{
    if (setOverride(settings.themeComponentMetrics, component, key, std::clamp(finiteOr(value, 0), 0.0, 256.0)))
        commitStep(u"Theme component metrics updated"_s);
}

bool Appearance::setOverride(QVariantMap &overrides, const QString &group, const QString &key, double value)
{
    const QString groupName = group.trimmed(), name = key.trimmed();
    if (!isThemeName(groupName) || !isThemeName(name))
        return false;
    QVariantMap values = overrides.value(groupName).toMap();
    if (values.contains(name) && std::abs(values.value(name).toDouble() - value) < sameNumber)
        return false;
    values[name] = value;
    overrides[groupName] = values;
    return true;
}

void Appearance::resetThemeMaterialOverrides()
{
    if (settings.themeEffects.isEmpty() && settings.themeComponentMetrics.isEmpty())
        return;
    settings.themeEffects.clear();
    settings.themeComponentMetrics.clear();
    commit(u"Theme material overrides reset"_s);
}

void Appearance::saveThemeEditorSettings()
{
    commit(u"Theme settings saved"_s);
}

// --- Sizes, motion, labels -------------------------------------------------------------------------------------------

void Appearance::setSize(int &setting, int value, const QString &status)
{
    if (setting == value)
        return;
    setting = value;
    commitStep(status.arg(value));
}

void Appearance::setApplicationFontSize(int value)
{
    const int size = kest_settings_clamp_application_font_size(value);
    useApplicationFontSize(size);
    setSize(settings.applicationFontSize, size, u"Application font size %1 px"_s);
}

void Appearance::setInterfacePanelControlFontSize(int value)
{
    setSize(settings.interfacePanelControlFontSize, clampControlFontSize(value), u"Panel control font size %1 px"_s);
}

void Appearance::setInterfaceCompactControlFontSize(int value)
{
    setSize(settings.interfaceCompactControlFontSize, clampControlFontSize(value),
            u"Compact control font size %1 px"_s);
}

void Appearance::setInterfaceControlHeight(int value)
{
    setSize(settings.interfaceControlHeight, clampControlHeight(value), u"Control height %1 px"_s);
}

void Appearance::setInterfaceControlWidthScale(double value)
{
    const double scale = clampControlWidthScale(value);
    if (std::abs(scale - settings.interfaceControlWidthScale) < sameNumber)
        return;
    settings.interfaceControlWidthScale = scale;
    commitStep(u"Control width scale %1x"_s.arg(scale, 0, 'f', 2));
}

void Appearance::setAnimationMode(const QString &value)
{
    const QString mode = normalizeAnimationMode(value);
    if (mode == settings.animationMode)
        return;
    settings.animationMode = mode;
    commit(u"Animation fade length set to %1"_s.arg(mode));
}

void Appearance::setCommandLabelMode(const QString &value)
{
    const QString mode = normalizeCommandLabelMode(value);
    bool differs = false;
    for (QString *area :
         {&settings.commandLabelMode, &settings.toolbarCommandLabelMode, &settings.singerCommandLabelMode,
          &settings.playbackCommandLabelMode, &settings.fillerCommandLabelMode, &settings.libraryCommandLabelMode}) {
        differs |= *area != mode;
        *area = mode;
    }
    if (differs)
        commit(u"Command labels set to %1"_s.arg(mode));
}

void Appearance::setLabelMode(QString &setting, const QString &value)
{
    const QString mode = normalizeCommandLabelMode(value);
    if (setting == mode)
        return;
    setting = mode;
    commit();
}

void Appearance::setToolbarCommandLabelMode(const QString &value)
{
    setLabelMode(settings.toolbarCommandLabelMode, value);
}

void Appearance::setSingerCommandLabelMode(const QString &value)
{
    setLabelMode(settings.singerCommandLabelMode, value);
}

void Appearance::setPlaybackCommandLabelMode(const QString &value)
{
    setLabelMode(settings.playbackCommandLabelMode, value);
}

void Appearance::setFillerCommandLabelMode(const QString &value)
{
    setLabelMode(settings.fillerCommandLabelMode, value);
}

void Appearance::setLibraryCommandLabelMode(const QString &value)
{
    setLabelMode(settings.libraryCommandLabelMode, value);
}

void Appearance::setShowAreaLabels(bool value)
{
    if (settings.showAreaLabels == value)
        return;
    settings.showAreaLabels = value;
    commit();
}

// --- The signal of the play button -----------------------------------------------------------------------------------

void Appearance::setSignalColor(QString &setting, const QString &value, const QString &status)
{
    const QString color = value.trimmed().toUpper();
    if (!isHexColor(color))
        return tell(u"Playback signal colors must be #RRGGBB"_s);
    if (color == setting) {
        Q_EMIT m_notify.changed(); // the field shows it as it is stored again
        return;
    }
    setting = color;
    commit(status);
}

void Appearance::setPlaybackGoColor(const QString &value)
{
    setSignalColor(settings.playbackGoColor, value, u"Playback GO color updated"_s);
}

void Appearance::setPlaybackNoGoColor(const QString &value)
{
    setSignalColor(settings.playbackNoGoColor, value, u"Playback NO GO color updated"_s);
}

void Appearance::setPlaybackHotColor(const QString &value)
{
    setSignalColor(settings.playbackHotColor, value, u"Playback HOT color updated"_s);
}

} // namespace kest::qtquick
