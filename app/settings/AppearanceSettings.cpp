#include "settings/AppearanceSettings.h"

#include "appearance/Appearance.h"
#include "appearance/ChromeOptions.h"
#include "appearance/ColorRules.h"
#include "appearance/ThemePresets.h"
#include "base/Features.h"
#include "base/Literals.h"
#include "profiles/DjProfiles.h"
#include "profiles/ProfileList.h"

#include <utility>

namespace kest::qtquick {

namespace {

const QString defaultPreset = u"default"_s;
const QString customPreset = u"custom"_s;

/// Other programs know only these accents, by name.
const std::pair<const char *, const char *> legacyAccents[] = {
    {"blue", "#0A84FF"},   {"green", "#30D158"},  {"pink", "#FF375F"}, {"orange", "#FF9F0A"},
    {"purple", "#BF5AF2"}, {"silver", "#A8B0BC"}, {"teal", "#40C8E0"}};

/// The document keeps the mode when it names none; the native store falls back to the system's.
SettingRow appearanceMode(QString &member)
{
    const QStringList modes{u"system"_s, u"light"_s, u"dark"_s};
    SettingRow row = setting(member, "appearance/mode", "appearance/theme", oneOf(modes, modes.first()));
    row.apply = [&member, modes](const QJsonObject &document) {
        const QString mode = findInDocument(document, "appearance/theme").value().toString();
        if (modes.contains(mode))
            member = mode;
    };
    return row;
}

SettingRow basePreset(QString &member)
{
    const QString key = u"appearance/themeBasePreset"_s;
    const auto known = [](const QString &id) { return themePresetCollection().contains(id) ? id : defaultPreset; };
    SettingRow row = setting(member, key, key, known);
    row.load = [&member, key, known](const QSettings &store) {
        member = known(store.value(key, defaultPreset).toString());
    };
    return row;
}

QString knownSkinPreset(const QString &id)
{
    return themePresetIds().contains(id) ? id : defaultPreset;
}

SettingRow chrome(QString &member, const Appearance::Settings &look, const QString &key, const QString &name,
                  const QStringList &ids)
{
    return setting(member, key, key, [&look, name, &ids](const QString &value) {
        return acceptedChromeValue(value, ids, look.themeBasePreset, name, ids.first());
    });
}

/// The operator's own numbers over the preset's. What the native store holds was tested when it was set.
SettingRow overrides(QVariantMap &member, const QString &key, double limit)
{
    SettingRow row = setting(member, key, {});
    row.apply = [&member, key, limit](const QJsonObject &document) {
        const DocumentPlace at = findInDocument(document, key);
        if (at.parent.contains(at.key))
            member = normalizeThemeComponentMetrics(jsonObject(at.parent, at.key), limit);
    };
    row.put = [&member, key](QVariantMap &document) { putInDocument(document, key, member); };
    // A profile that names none has none.
    row.fromProfile = [&member, limit](const DocumentPlace &at) {
        member = normalizeThemeComponentMetrics(at.value().toObject(), limit);
    };
    return row;
}

/// The roles of a custom skin that the document names. Without any, the base preset's colours are the skin.
QVariantMap skinFromDocument(const QJsonObject &skin, const Appearance::Settings &look)
{
    const QVariantMap palette = defaultSkinPalette(look.themeBasePreset);
    QVariantMap colors;
    if (look.skinPreset == customPreset) {
        const QStringList roles = paletteRoles();
        for (const QString &role : roles) {
            const bool isStatus = role == u"success" || role == u"warning" || role == u"danger";
            if (!isStatus && skin.value(role).isString())
                colors[role] = normalizeHexColor(skin.value(role).toString(), palette.value(role).toString());
        }
    }
    return colors.isEmpty() ? palette : colors;
}

SettingRow skinColors(Appearance::Settings &look)
{
    const QString key = u"appearance/customSkinColors"_s, place = u"appearance/skin"_s;
    SettingRow row = setting(look.customSkinColors, key, {});
    row.load = [&look, key](const QSettings &store) {
        look.customSkinColors = store.value(key, defaultSkinPalette(defaultPreset)).toMap();
    };
    row.apply = [&look, place](const QJsonObject &document) {
        look.customSkinColors = skinFromDocument(findInDocument(document, place).value().toObject(), look);
    };
    row.put = [&look, place](QVariantMap &document) {
        QVariantMap skin;
        for (auto color = look.customSkinColors.cbegin(); color != look.customSkinColors.cend(); ++color)
            skin.insert(color.key(), color->toString());
        if (!skin.contains(u"accent"_s))
            skin.insert(u"accent"_s, look.accentColor);
        putInDocument(document, place, skin);
    };
    row.fromProfile = [&look](const DocumentPlace &at) {
        if (at.value().isObject())
            look.customSkinColors = at.value().toObject().toVariantMap();
    };
    return row;
}

/// The document may name the accent itself, within the skin, or by one of the old names.
QString accentFromDocument(const QJsonObject &section, const QString &present)
{
    const QString accent = section[u"accentColor"].toString();
    const QJsonValue inSkin = section[u"skin"].toObject()[u"accent"];
    if (!accent.isEmpty() || inSkin.isString())
        return normalizeHexColor(accent.isEmpty() ? inSkin.toString() : accent, present);
    const QString name = section[u"accent"].toString().trimmed();
    for (const auto &[legacyName, color] : legacyAccents) {
        if (name == QLatin1StringView(legacyName))
            return QString::fromLatin1(color);
    }
    return present;
}

QString legacyAccentName(const QString &color)
{
    for (const auto &[name, legacyColor] : legacyAccents) {
        if (color.toUpper() == QLatin1StringView(legacyColor))
            return QString::fromLatin1(name);
    }
    return u"blue"_s;
}

SettingRow accentColor(QString &member)
{
    const QString key = u"appearance/accentColor"_s;
    SettingRow row = setting(member, key, key);
    row.load = [&member, key](const QSettings &store) {
        const QString color = store.value(key, member).toString().trimmed();
        if (isHexColor(color))
            member = color.toUpper();
    };
    row.apply = [&member](const QJsonObject &document) {
        member = accentFromDocument(jsonObject(document, u"appearance"_s), member);
    };
    row.put = [&member, key](QVariantMap &document) {
        putInDocument(document, key, member);
        putInDocument(document, u"appearance/accent"_s, legacyAccentName(member));
    };
    row.fromProfile = colorOrPresent(member);
    return row;
}

} // namespace

SettingsTable appearanceSettings(Features &features)
{
    auto &look = features.appearance->settings;
    // A preset allows chrome, and a base allows a skin: each row may use the members of the rows above it.
    // clang-format off
    return {
        setting(features.profiles->settings.profileName, "profile/name", "", normalizeProfileName),
        basePreset(look.themeBasePreset).inProfiles("themeBasePreset").checked(check::themePreset(2)),
        appearanceMode(look.appearanceMode).inProfiles("appearanceMode").checked(check::choice(1, {"system", "light", "dark"})),
        setting(look.animationMode, "appearance/animationMode", "appearance/animationMode", normalizeAnimationMode).inProfiles("animationMode").checked(check::choice(2, {"off", "quick", "subtle", "standard", "long"})),
        setting(look.skinPreset, "appearance/skinPreset", "appearance/skinPreset", knownSkinPreset).inProfiles("skinPreset").checked(check::themePreset(1)),
        chrome(look.chromePreset, look, "appearance/chromePreset", "preset", chromePresetIds()).inProfiles("chromePreset").checked(check::chrome(3, chromePresetIds(), "preset")),
        chrome(look.chromeTrim, look, "appearance/chromeTrim", "trim", chromeTrimIds()).inProfiles("chromeTrim").checked(check::chrome(4, chromeTrimIds(), "trim")),
        chrome(look.chromeTexture, look, "appearance/chromeTexture", "texture", chromeTextureIds()).inProfiles("chromeTexture").checked(check::chrome(5, chromeTextureIds(), "texture")),
        setting(look.chromeThickness, "appearance/chromeThickness", "appearance/chromeThickness", within(1.0, 5.0)).inProfiles("chromeThickness", 2.0).checked(check::number(1, 1, 5)),
        setting(look.chromeShading, "appearance/chromeShading", "appearance/chromeShading", within(0.0, 1.0)).inProfiles("chromeShading", 0.56).checked(check::number(2, 0, 1)),
        overrides(look.themeEffects, "appearance/themeEffects", 10).inProfiles("themeEffects").checked(check::themeOverrides(1, 10)),
        overrides(look.themeComponentMetrics, "appearance/themeComponentMetrics", 256).inProfiles("themeComponentMetrics").checked(check::themeOverrides(2, 256)),
        skinColors(look).inProfiles("customSkinColors", defaultSkinPalette(defaultPreset)).checked(check::colorMembers(13)).checked(check::skinRoles(6)),
        accentColor(look.accentColor).inProfiles("accentColor", "#4F9BFF").checked(check::color(1)),
    };
    // clang-format on
}

} // namespace kest::qtquick
