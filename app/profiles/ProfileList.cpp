#include "profiles/ProfileList.h"

#include "appearance/ColorRules.h"
#include "base/Literals.h"

#include <QSet>

namespace kest::qtquick {

namespace {

const QString settingsKey = u"settings"_s;
const QString venuesKey = u"venues"_s;
const QString defaultPreset = u"default"_s;
const QStringList playlistKeys{u"fillerTracks"_s, u"fillerPlaylists"_s, u"fillerPlaylistName"_s};
const QString customPreset = u"custom"_s;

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

QString profileDisplayName(const QJsonObject &profile)
{
    return normalizeDisplayName(profile[u"name"].toString(), u"DJ Profile"_s);
}

QString normalizeProfileName(const QString &text)
{
    const QString name = text.trimmed().left(80);
    return name.isEmpty() ? u"Default"_s : name;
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
    for (const QString &key : playlistKeys)
        stripped.remove(key);
    return stripped;
}

void storeProfilePlaylists(QJsonArray &profiles, const QString &profileId, const QJsonObject &settings)
{
    const qsizetype profileAt = positionOfId(profiles, profileId);
    if (profileAt < 0)
        return;
    QJsonObject profile = profiles.at(profileAt).toObject(), stored = profile.value(settingsKey).toObject();
    for (const QString &key : playlistKeys)
        stored[key] = settings[key];
    profile[settingsKey] = stored;
    profiles[profileAt] = profile;
}

Playlists playlistsOfNoProfile(Playlists playlists, const QJsonArray &profiles)
{
    QSet<QStringList> stored{QStringList()};
    for (const QJsonValue &profile : profiles) {
        const QJsonObject lists = profile[settingsKey][u"fillerPlaylists"].toObject();
        for (const QJsonValue &tracks : lists)
            stored.insert(tracks.toVariant().toStringList());
    }
    playlists.removeIf([&stored](const Playlists::iterator &playlist) { return stored.contains(*playlist); });
    return playlists;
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
    return {{u"themePreset"_s, skin},
            {u"themeName"_s, isCustom ? u"%1 Custom"_s.arg(name) : name},
            {u"themeAccent"_s, normalizeHexColor(settings[u"accentColor"].toString(), color(u"accent", "#4F9BFF"))},
            {u"themeSurface"_s, color(u"surface", "#20242A")},
            {u"themeRaised"_s, color(u"raised", "#2A3038")},
            {u"themeText"_s, color(u"textPrimary", "#F5F7FA")}};
}

DjProfileRows buildDJProfileRows(const QJsonArray &profiles, const QJsonObject &defaultSettings,
                                 const QString &selectedId, const QJsonObject &presets, const QStringList &presetIds,
                                 const std::function<bool(const QString &id)> &isProtected, const QStringList &shutIds)
{
    DjProfileRows built{{}, defaultProfileId};
    const auto addRow = [&](const QString &id, const QString &name, const QJsonObject &settings) {
        const bool isDefault = id == defaultProfileId;
        QVariantMap row = profileThemePreview(settings, presets, presetIds);
        row.insert({{u"id"_s, id},
                    {u"name"_s, name},
                    {u"isDefault"_s, isDefault},
                    {u"isProtected"_s, !isDefault && isProtected(id)},
                    {u"isShut"_s, shutIds.contains(id)},
                    {u"isSelected"_s, id == selectedId}});
        built.rows.append(row);
        if (id == selectedId)
            built.selectedId = id;
    };
    addRow(defaultProfileId, u"Default"_s, defaultSettings);
    for (const QJsonValue &profile : profiles) {
        if (const QString id = profile[u"id"].toString(); !id.isEmpty() && id != defaultProfileId)
            addRow(id, profileDisplayName(profile.toObject()), profile[settingsKey].toObject());
    }
    return built;
}

} // namespace kest::qtquick
