#include "appearance/Appearance.h"

#include "appearance/ChromeOptions.h"
#include "appearance/ColorRules.h"
#include "appearance/ThemePresets.h"
#include "operator/PublishedState.h"
#include "profiles/DjProfiles.h"
#include "settings/Settings.h"

#include <QFont>
#include <QGuiApplication>
#include <QPalette>

#include <algorithm>
#include <cmath>

namespace kest::qtquick {

namespace {

constexpr double sameNumber = 0.001;
const QString custom = QStringLiteral("custom");
const QString automatic = QStringLiteral("automatic");

double finiteOr(double value, double fallback)
{
    return std::isfinite(value) ? value : fallback;
}

} // namespace

QString normalizeAnimationMode(const QString &value)
{
    static const QStringList modes{QStringLiteral("off"), QStringLiteral("quick"), QStringLiteral("subtle"),
                                   QStringLiteral("standard"), QStringLiteral("long")};
    const QString mode = value.trimmed();
    return modes.contains(mode) ? mode : QStringLiteral("subtle");
}

QString normalizeCommandLabelMode(const QString &value)
{
    const QString mode = value.trimmed();
    return mode == u"text" || mode == u"icon" ? mode : QStringLiteral("both");
}

void Appearance::useSettings()
{
    if (settings.customSkinColors.isEmpty())
        settings.customSkinColors = defaultSkinPalette(QStringLiteral("default"));
    rebuildEffectiveSkin();
    QFont font = QGuiApplication::font();
    font.setPixelSize(settings.applicationFontSize);
    QGuiApplication::setFont(font);
}

// --- The theme -------------------------------------------------------------------------------------------------------

void Appearance::setAppearanceMode(const QString &value)
{
    const QString mode = value == u"light" || value == u"dark" ? value : QStringLiteral("system");
    if (mode == settings.appearanceMode)
        return;
    settings.appearanceMode = mode;
    rebuildEffectiveSkin();
    commit(Save::Now, QStringLiteral("Appearance mode set to %1").arg(mode));
}

QStringList Appearance::skinPresetOptions() const
{
    return themePresetIds();
}

void Appearance::setSkinPreset(const QString &value)
{
    const QString id = themePresetIds().contains(value) ? value : QStringLiteral("default");
    if (id == custom) {
        if (settings.skinPreset == custom)
            return;
        settings.themeBasePreset = settings.skinPreset;
        settings.customSkinColors = m_effectiveSkin;
    } else {
        const QVariantMap chrome = themeDefinition(id).value(QStringLiteral("chrome")).toMap();
        settings.themeBasePreset = id;
        settings.customSkinColors = defaultSkinPalette(id);
        settings.chromePreset = chrome.value(QStringLiteral("preset"), QStringLiteral("system")).toString();
        settings.chromeTrim = chrome.value(QStringLiteral("trim"), automatic).toString();
        settings.chromeTexture = chrome.value(QStringLiteral("texture"), automatic).toString();
        settings.chromeThickness = chrome.value(QStringLiteral("thickness"), 1.0).toDouble();
        settings.chromeShading = chrome.value(QStringLiteral("shading"), 0.35).toDouble();
        settings.themeEffects.clear();
        settings.themeComponentMetrics.clear();
        settings.accentColor = settings.customSkinColors.value(QStringLiteral("accent")).toString();
    }
    settings.skinPreset = id;
    rebuildEffectiveSkin();
    commit(Save::Now, QStringLiteral("Theme set to %1").arg(id));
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
    m_effectiveSkin = deriveEffectiveSkin(
        {defaultSkinPalette(base), themeDefinition(base).value(QStringLiteral("darkSkin")).toMap(),
         settings.customSkinColors, settings.skinPreset, settings.appearanceMode, settings.accentColor});
    applyApplicationPalette();
}

void Appearance::applyApplicationPalette() const
{
    QPalette palette;
    const std::pair<QPalette::ColorRole, QString> colors[] = {
        {QPalette::Window, canvasColor()},
        {QPalette::WindowText, textPrimaryColor()},
        {QPalette::Base, surfaceColor()},
        {QPalette::AlternateBase, raisedColor()},
        {QPalette::Text, textPrimaryColor()},
        {QPalette::PlaceholderText, textSecondaryColor()},
        {QPalette::Button, raisedColor()},
        {QPalette::ButtonText, textPrimaryColor()},
        {QPalette::Highlight, selectionColor()},
        {QPalette::HighlightedText, textPrimaryColor()},
        {QPalette::Mid, borderColor()},
        {QPalette::Dark, borderColor()},
        {QPalette::Link, readableColorAgainst(QColor(settings.accentColor), {QColor(surfaceColor())}, 5.15).name()}};
    for (const auto &[role, color] : colors)
        palette.setBrush(QPalette::All, role, QColor(color));
    QGuiApplication::setPalette(palette);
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
                                m_effectiveSkin,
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

/// Every theme change ends here: into the DJ's profile, to disk, to the windows. Sliders save a little later and leave
/// out what only the full refresh needs.
void Appearance::commit(Save save, const QString &status)
{
    if (!status.isEmpty())
        say(status);
    m_features.profiles->syncActiveProfileSettings();
    if (save == Save::Now) {
        m_features.settings->saveSettings();
        Q_EMIT m_notify.changed();
        return;
    }
    saveSoon();
    if (!status.isEmpty())
        m_features.published->publishDerivedState();
    publishAppearanceChanged();
}

// --- The operator's own colours --------------------------------------------------------------------------------------

void Appearance::setAccentColor(const QString &value)
{
    const QString color = value.trimmed().toUpper();
    if (!isHexColor(color)) {
        say(QStringLiteral("Accent color must be #RRGGBB"));
        Q_EMIT m_notify.changed();
        return;
    }
    if (color == settings.accentColor)
        return;
    settings.accentColor = color;
    rebuildEffectiveSkin();
    commit(Save::Now, QStringLiteral("Accent color updated"));
}

void Appearance::setCustomSkinColor(const QString &token, const QString &value)
{
    if (!paletteRoles().contains(token))
        return;
    if (settings.skinPreset != custom) {
        settings.themeBasePreset = settings.skinPreset;
        settings.customSkinColors = m_effectiveSkin;
        settings.skinPreset = custom;
    }
    const QVariant fallback = defaultSkinPalette(QStringLiteral("default")).value(token);
    const QString color = normalizeHexColor(value, settings.customSkinColors.value(token, fallback).toString());
    settings.customSkinColors[token] = color;
    if (token == u"accent")
        settings.accentColor = color;
    rebuildEffectiveSkin();
    commit(Save::Now, QStringLiteral("Theme palette updated"));
}

void Appearance::buildMonochromaticSkin()
{
    settings.themeBasePreset = QStringLiteral("default");
    settings.customSkinColors = monochromaticSkin(settings.accentColor);
    settings.skinPreset = custom;
    settings.accentColor = settings.customSkinColors.value(QStringLiteral("accent")).toString();
    rebuildEffectiveSkin();
    commit(Save::Now, QStringLiteral("Monochromatic theme built"));
}

void Appearance::resetCustomSkin()
{
    setSkinPreset(QStringLiteral("default"));
}

void Appearance::importClassicWinampSkin(const QUrl &) {}

// --- Readable colours ------------------------------------------------------------------------------------------------

QString Appearance::role(const char *name, const char *whenUnset) const
{
    return m_effectiveSkin.value(QLatin1StringView(name), QString::fromLatin1(whenUnset)).toString();
}

QString Appearance::sunkenSurfaceColor() const
{
    const bool light = settings.appearanceMode == u"light" ||
                       (settings.appearanceMode == u"system" && relativeLuminance(QColor(canvasColor())) >= 0.179);
    return mixHexColors(canvasColor(), light ? QStringLiteral("#000000") : QStringLiteral("#FFFFFF"), 0.18);
}

QVariantMap Appearance::statusColors() const
{
    static const std::pair<const char *, const char *> roles[] = {{"success", "success"},
                                                                  {"warning", "warning"},
                                                                  {"error", "danger"},
                                                                  {"away", "warning"},
                                                                  {"ready", "success"},
                                                                  {"live", "success"},
                                                                  {"paused", "warning"},
                                                                  {"skipped", "textSecondary"},
                                                                  {"offline", "textSecondary"},
                                                                  {"next", "accent"},
                                                                  {"info", "accent"},
                                                                  {"sessionSingers", "accent"},
                                                                  {"sessionSongsPlayed", "success"},
                                                                  {"sessionStart", "accent"},
                                                                  {"sessionEnd", "textSecondary"},
                                                                  {"sessionLive", "success"},
                                                                  {"sessionSearch", "warning"},
                                                                  {"auditAdded", "accent"},
                                                                  {"auditLoaded", "accent"},
                                                                  {"auditQueued", "warning"},
                                                                  {"auditRecorded", "success"}};
    QVariantMap colors;
    for (const auto &[status, role] : roles)
        colors.insert(QString::fromLatin1(status), m_effectiveSkin.value(QString::fromLatin1(role)));
    return colors;
}

double Appearance::contrastRatio(const QString &foreground, const QString &background) const
{
    return colorContrastRatio(QColor(foreground), QColor(background));
}

QString Appearance::contrastColor(const QString &preferred, const QString &background, double minimum) const
{
    return readableColorAgainst(QColor(preferred), {QColor(background)}, std::clamp(minimum, 1.0, 21.0)).name();
}

QString Appearance::themeTextColor(const QString &preferred) const
{
    return readableColorAgainst(
               QColor(preferred),
               {QColor(canvasColor()), QColor(surfaceColor()), QColor(raisedColor()), QColor(selectionColor())}, 5.15)
        .name();
}

QString Appearance::surfaceTextColor(const QString &background) const
{
    const QColor surface(background);
    return colorContrastRatio(Qt::black, surface) >= colorContrastRatio(Qt::white, surface) ? QStringLiteral("#000000")
                                                                                            : QStringLiteral("#FFFFFF");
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
    setChrome(settings.chromePreset, value, chromePresetIds(), QStringLiteral("system"));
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
    commit(Save::Now);
}

QString Appearance::chromeTrimColor() const
{
    static const QMap<QString, QString> colors{{QStringLiteral("chrome"), QStringLiteral("#B8C2CC")},
                                               {QStringLiteral("cream"), QStringLiteral("#F0E3C2")},
                                               {QStringLiteral("gold"), QStringLiteral("#D4A72C")},
                                               {QStringLiteral("turquoise"), QStringLiteral("#2EC4B6")},
                                               {QStringLiteral("cherry"), QStringLiteral("#C84A62")}};
    return colors.value(settings.chromeTrim, settings.accentColor);
}

void Appearance::setChromeThickness(double value)
{
    const double thickness = std::clamp(finiteOr(value, 1), 1.0, 5.0);
    if (std::abs(thickness - settings.chromeThickness) < sameNumber)
        return;
    settings.chromeThickness = thickness;
    commit(Save::Soon);
}

void Appearance::setChromeShading(double value)
{
    const double shading = std::clamp(finiteOr(value, 0.35), 0.0, 1.0);
    if (std::abs(shading - settings.chromeShading) < sameNumber)
        return;
    settings.chromeShading = shading;
    commit(Save::Soon);
}

void Appearance::setThemeEffectValue(const QString &group, const QString &key, double value)
{
    static const QStringList groups{QStringLiteral("light"),  QStringLiteral("material"),
                                    QStringLiteral("bevel"),  QStringLiteral("textureOverlay"),
                                    QStringLiteral("shadow"), QStringLiteral("highlight")};
    if (groups.contains(group.trimmed()) &&
        setOverride(settings.themeEffects, group, key, std::clamp(finiteOr(value, 0), 0.0, 10.0)))
        commit(Save::Soon, QStringLiteral("Theme material updated"));
}

void Appearance::setThemeComponentMetric(const QString &component, const QString &key, double value)
{
    if (setOverride(settings.themeComponentMetrics, component, key, std::clamp(finiteOr(value, 0), 0.0, 256.0)))
        commit(Save::Soon, QStringLiteral("Theme component metrics updated"));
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
    commit(Save::Now, QStringLiteral("Theme material overrides reset"));
}

void Appearance::saveThemeEditorSettings()
{
    say(QStringLiteral("Theme settings saved"));
    m_features.settings->saveSettings();
    Q_EMIT m_notify.changed();
}

// --- Sizes, motion, labels -------------------------------------------------------------------------------------------

void Appearance::setSize(int &setting, int value, const QString &status)
{
    if (setting == value)
        return;
    setting = value;
    commit(Save::Soon, status.arg(value));
}

void Appearance::setApplicationFontSize(int value)
{
    const int size = kest_settings_clamp_application_font_size(value);
    QFont font = QGuiApplication::font();
    font.setPixelSize(size);
    QGuiApplication::setFont(font);
    setSize(settings.applicationFontSize, size, QStringLiteral("Application font size %1 px"));
}

void Appearance::setInterfacePanelControlFontSize(int value)
{
    setSize(settings.interfacePanelControlFontSize, clampControlFontSize(value),
            QStringLiteral("Panel control font size %1 px"));
}

void Appearance::setInterfaceCompactControlFontSize(int value)
{
    setSize(settings.interfaceCompactControlFontSize, clampControlFontSize(value),
            QStringLiteral("Compact control font size %1 px"));
}

void Appearance::setInterfaceControlHeight(int value)
{
    setSize(settings.interfaceControlHeight, clampControlHeight(value), QStringLiteral("Control height %1 px"));
}

void Appearance::setInterfaceControlWidthScale(double value)
{
    const double scale = clampControlWidthScale(value);
    if (std::abs(scale - settings.interfaceControlWidthScale) < sameNumber)
        return;
    settings.interfaceControlWidthScale = scale;
    commit(Save::Soon, QStringLiteral("Control width scale %1x").arg(scale, 0, 'f', 2));
}

void Appearance::setAnimationMode(const QString &value)
{
    const QString mode = normalizeAnimationMode(value);
    if (mode == settings.animationMode)
        return;
    settings.animationMode = mode;
    commit(Save::Now, QStringLiteral("Animation fade length set to %1").arg(mode));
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
        commit(Save::Now, QStringLiteral("Command labels set to %1").arg(mode));
}

void Appearance::setLabelMode(QString &setting, const QString &value)
{
    const QString mode = normalizeCommandLabelMode(value);
    if (setting == mode)
        return;
    setting = mode;
    commit(Save::Now);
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
    commit(Save::Now);
}

// --- The signal of the play button -----------------------------------------------------------------------------------

void Appearance::setSignalColor(QString &setting, const QString &value, const QString &status)
{
    const QString color = value.trimmed().toUpper();
    if (!isHexColor(color)) {
        say(QStringLiteral("Playback signal colors must be #RRGGBB"));
    } else if (color != setting) {
        setting = color;
        commit(Save::Now, status);
        return;
    }
    Q_EMIT m_notify.changed();
}

void Appearance::setPlaybackGoColor(const QString &value)
{
    setSignalColor(settings.playbackGoColor, value, QStringLiteral("Playback GO color updated"));
}

void Appearance::setPlaybackNoGoColor(const QString &value)
{
    setSignalColor(settings.playbackNoGoColor, value, QStringLiteral("Playback NO GO color updated"));
}

void Appearance::setPlaybackHotColor(const QString &value)
{
    setSignalColor(settings.playbackHotColor, value, QStringLiteral("Playback HOT color updated"));
}

} // namespace kest::qtquick
