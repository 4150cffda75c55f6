#include "profiles/ProfileList.h"

#include "appearance/ColorRules.h"

namespace kest::qtquick {

namespace {

const QString settingsKey = QStringLiteral("settings");
const QString venuesKey = QStringLiteral("venues");
const QString defaultPreset = QStringLiteral("default");
const QString customPreset = QStringLiteral("custom");

/// Only roles that the skin has, and only with colours.
QJsonObject overlaidSkin(QJsonObject skin, const QJsonObject &colors)
{
    for (auto color = colors.begin(); color != colors.end(); ++color) {
        if (skin.contains(color.key()))
            skin[color.key()] = normalizeHexColor(color->toString(), skin.value(color.key()).toString());
    }
    return skin;
}

} // namespace

qsizetype positionOfId(const QJsonArray &records, const QString &id)
{
    for (qsizetype i = 0; i < records.size() && !id.isEmpty(); ++i) {
        if (records[i][u"id"].toString() == id)
            return i;
    }
    return -1;
}

QString normalizeDisplayName(const QString &text, const QString &fallback)
{
    const QString name = text.left(80).removeIf([](QChar c) { return c < u' ' || c == u'\x7F'; }).trimmed();
    return name.isEmpty() ? fallback : name;
}

QString normalizeProfileName(const QString &text)
{
    const QString name = text.trimmed().left(80);
    return name.isEmpty() ? QStringLiteral("Default") : name;
}

QJsonObject stripMediaFolderSettings(QJsonObject settings)
{
    for (const char *key :
         {"mediaFolder", "mediaFolders", "activeMediaFolders", "fullMediaRefreshAtStartup", "skipStartupMediaIndex"})
        settings.remove(QLatin1StringView(key));
    return settings;
}

QJsonObject stripFillerSettings(const QJsonObject &settings)
{
    QJsonObject stripped = stripMediaFolderSettings(settings);
    for (const char *key : {"fillerTracks", "fillerPlaylists", "fillerPlaylistName"})
        stripped.remove(QLatin1StringView(key));
    return stripped;
}

bool storeProfileSettings(QJsonArray &profiles, const QString &profileId, const QString &venueId,
                          const QJsonObject &settings)
{
    const qsizetype profileAt = positionOfId(profiles, profileId);
    if (profileAt < 0)
        return false;
    QJsonObject profile = profiles.at(profileAt).toObject();
    profile[settingsKey] = settings;
    QJsonArray venues = profile.value(venuesKey).toArray();
    if (const qsizetype venueAt = positionOfId(venues, venueId); venueAt >= 0) {
        QJsonObject venue = venues.at(venueAt).toObject();
        venue[settingsKey] = stripFillerSettings(settings);
        venues[venueAt] = venue;
        profile[venuesKey] = venues;
    }
    profiles[profileAt] = profile;
    return true;
}

QVariantMap profileThemePreview(const QJsonObject &settings, const QJsonObject &presets, const QStringList &presetIds)
{
    const QString chosen = settings[u"skinPreset"].toString();
    const QString skin = presetIds.contains(chosen) ? chosen : defaultPreset;
    const bool isCustom = skin == customPreset;
    const QString named = settings[u"themeBasePreset"].toString(isCustom ? defaultPreset : skin);
    const QString base = presets.contains(named) ? named : defaultPreset;
    const QJsonObject preset = presets[base].toObject();

    QJsonObject colors = preset[u"skin"].toObject();
    if (isCustom)
        colors = overlaidSkin(colors, settings[u"customSkinColors"].toObject());
    else if (settings[u"appearanceMode"].toString() == u"dark")
        colors = overlaidSkin(colors, preset[u"darkSkin"].toObject());
    const auto color = [&colors](QStringView role, const char *fallback) {
        return normalizeHexColor(colors.value(role).toString(), QString::fromLatin1(fallback));
    };
    const QString name = preset[u"name"].toString(base);
    return {{QStringLiteral("themePreset"), skin},
            {QStringLiteral("themeName"), isCustom ? QStringLiteral("%1 Custom").arg(name) : name},
            {QStringLiteral("themeAccent"),
             normalizeHexColor(settings[u"accentColor"].toString(), color(u"accent", "#4F9BFF"))},
            {QStringLiteral("themeSurface"), color(u"surface", "#20242A")},
            {QStringLiteral("themeRaised"), color(u"raised", "#2A3038")},
            {QStringLiteral("themeText"), color(u"textPrimary", "#F5F7FA")}};
}

DjProfileRows buildDJProfileRows(const QJsonArray &profiles, const QJsonObject &defaultSettings,
                                 const QString &selectedId, const QJsonObject &presets, const QStringList &presetIds,
                                 const std::function<bool(const QString &id)> &isProtected)
{
    DjProfileRows built{{}, defaultProfileId};
    const auto addRow = [&](const QString &id, const QString &name, const QJsonObject &settings) {
        const bool isDefault = id == defaultProfileId;
        QVariantMap row = profileThemePreview(settings, presets, presetIds);
        row.insert({{QStringLiteral("id"), id},
                    {QStringLiteral("name"), name},
                    {QStringLiteral("isDefault"), isDefault},
                    {QStringLiteral("isProtected"), !isDefault && isProtected(id)},
                    {QStringLiteral("isSelected"), id == selectedId}});
        built.rows.append(row);
        if (id == selectedId)
            built.selectedId = id;
    };
    addRow(defaultProfileId, QStringLiteral("Default"), defaultSettings);
    for (const QJsonValue &profile : profiles) {
        if (const QString id = profile[u"id"].toString(); !id.isEmpty() && id != defaultProfileId)
            addRow(id, normalizeDisplayName(profile[u"name"].toString(), QStringLiteral("DJ Profile")),
                   profile[settingsKey].toObject());
    }
    return built;
}

} // namespace kest::qtquick
