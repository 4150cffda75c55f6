#pragma once
#include "base/Literals.h"
#include "music/PlaylistRules.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QString>
#include <QVariant>

#include <functional>

namespace kest::qtquick {

/// The stored DJ profiles: "id", "name", "settings" and "venues" of each. The built-in profile is not among them.

inline const QString defaultProfileId = u"default"_s;
constexpr qsizetype maximumProfiles = 50;

/// Of the first profile or venue with this id; -1 without one.
qsizetype positionOfId(const QJsonArray &records, const QString &id);
/// The name of a profile or venue: at most 80 characters, none of them a control character.
QString normalizeDisplayName(const QString &text, const QString &fallback);
QString profileDisplayName(const QJsonObject &profile);
/// The name under which the operator's window shows the loaded profile.
QString normalizeProfileName(const QString &text);

/// The media folders belong to the machine, never to a profile.
QJsonObject stripMediaFolderSettings(QJsonObject settings);
/// What a venue keeps of a profile's settings: the Music playlists belong to the DJ.
QJsonObject stripFillerSettings(const QJsonObject &settings);
/// Replaces the settings of that profile, and of its venue when it has one with that id. False, with nothing changed,
/// when there is no such profile.
bool storeProfileSettings(QJsonArray &profiles, const QString &profileId, const QString &venueId,
                          const QJsonObject &settings);

/// Replaces the Music playlists of that profile, if there is one, by those of these settings.
void storeProfilePlaylists(QJsonArray &profiles, const QString &profileId, const QJsonObject &settings);
/// Those with tracks that no profile has in a playlist of its own.
Playlists playlistsOfNoProfile(Playlists playlists, const QJsonArray &profiles);

/// "themePreset", "themeName" and four colours that show what a profile looks like.
QVariantMap profileThemePreview(const QJsonObject &settings, const QJsonObject &presets, const QStringList &presetIds);

struct DjProfileRows
{
    QVariantList rows;  ///< The built-in profile, then the stored ones.
    QString selectedId; ///< The built-in profile when the selected one does not exist.
};
DjProfileRows buildDJProfileRows(const QJsonArray &profiles, const QJsonObject &defaultSettings,
                                 const QString &selectedId, const QJsonObject &presets, const QStringList &presetIds,
                                 const std::function<bool(const QString &id)> &isProtected, const QStringList &shutIds);

} // namespace kest::qtquick
