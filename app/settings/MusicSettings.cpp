#include "settings/MusicSettings.h"

#include "base/Features.h"
#include "base/Literals.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "platform/LocalPaths.h"

#include "kest_core.h"

#include <QDir>
#include <QJsonDocument>

namespace kest::qtquick {

namespace {

const Rule<QString> playlistName = coreTextRule(kest_settings_normalize_playlist_name);

/// What is kept of a stored list of tracks: the paths that pass the test, up to the limit of a playlist.
template <typename Path>
QStringList trackList(const QJsonArray &stored, const Path &path)
{
    QStringList tracks;
    for (const QJsonValue &element : stored) {
        if (tracks.size() >= kest_core_limit_10000())
            break;
        if (const QString track = path(element.toString()); !track.isEmpty())
            tracks.append(track);
    }
    return tracks;
}

QString nativeTrack(const QString &path)
{
    return QDir::isAbsolutePath(path) ? path : QString();
}

QString portableTrack(const QString &path)
{
    return isLocalAbsolutePath(path) ? QDir::cleanPath(path.trimmed()) : QString();
}

QVariantMap playlistsToStore(const MusicPlaylists::Settings &music)
{
    QVariantMap playlists;
    for (auto list = music.fillerPlaylists.cbegin(); list != music.fillerPlaylists.cend(); ++list)
        playlists.insert(list.key(), *list);
    playlists.insert(music.fillerPlaylistName, music.fillerTracks);
    return playlists;
}

QString profileTrack(const QString &path)
{
    return path.trimmed().isEmpty() ? QString() : QDir::cleanPath(path);
}

template <typename Path>
QMap<QString, QStringList> playlistMap(const QJsonObject &lists, const Path &path)
{
    QMap<QString, QStringList> playlists;
    for (auto list = lists.begin(); list != lists.end(); ++list) {
        if (list->isArray())
            playlists[playlistName(list.key())] = trackList(list->toArray(), path);
    }
    return playlists;
}

/// Tracks, playlists and the selected name come in together: each may overrule the one before.
void takePlaylistsOfProfile(MusicPlaylists::Settings &music, const QJsonObject &profile)
{
    music.fillerPlaylists[music.fillerPlaylistName] = music.fillerTracks;
    if (const QJsonValue tracks = profile[u"fillerTracks"]; tracks.isArray())
        music.fillerTracks = trackList(tracks.toArray(), profileTrack);
    const auto lists = playlistMap(profile[u"fillerPlaylists"].toObject(),
                                   [](const QString &path) { return profileTrack(path.trimmed()); });
    if (!lists.isEmpty())
        music.fillerPlaylists = lists;
    music.fillerPlaylistName = playlistName(profile[u"fillerPlaylistName"].toString(music.fillerPlaylistName));
    music.fillerTracks = music.fillerPlaylists.value(music.fillerPlaylistName, music.fillerTracks);
    music.fillerPlaylists[music.fillerPlaylistName] = music.fillerTracks;
}

SettingRow tracks(QStringList &member)
{
    SettingRow row = setting(member, "filler/tracks", "", [](const QStringList &stored) {
        return stored.first(std::min<qsizetype>(stored.size(), kest_core_limit_10000()));
    });
    row.apply = [&member](const QJsonObject &document) {
        const QJsonValue ours = findInDocument(document, onThisPlatform("filler/tracksByPlatform")).value();
        const QJsonValue any = findInDocument(document, "filler/tracks").value();
        const QStringList tracks = trackList((ours.isArray() ? ours : any).toArray(), portableTrack);
        if (ours.isArray() || !tracks.isEmpty())
            member = tracks;
    };
    row.put = [&member](QVariantMap &document) {
        putInDocument(document, "filler/tracks", member);
        putInDocument(document, onThisPlatform("filler/tracksByPlatform"), member);
    };
    return row;
}

SettingRow playlists(MusicPlaylists::Settings &music)
{
    SettingRow row{"filler/playlistsJson"};
    row.encode = jsonText;
    row.load = [&music](const QSettings &store) {
        const QJsonObject lists = QJsonDocument::fromJson(store.value("filler/playlistsJson").toByteArray()).object();
        for (auto list = lists.begin(); list != lists.end(); ++list) {
            if (list->isArray())
                music.fillerPlaylists[playlistName(list.key())] = trackList(list->toArray(), nativeTrack);
        }
    };
    row.stored = [&music] { return playlistsToStore(music); };
    row.apply = [&music](const QJsonObject &document) {
        QJsonObject lists = findInDocument(document, onThisPlatform("filler/playlistsByPlatform")).value().toObject();
        if (lists.isEmpty())
            lists = findInDocument(document, "filler/playlists").value().toObject();
        if (const auto playlists = playlistMap(lists, portableTrack); !playlists.isEmpty())
            music.fillerPlaylists = playlists;
    };
    row.put = [&music](QVariantMap &document) {
        putInDocument(document, onThisPlatform("filler/playlistsByPlatform"), playlistsToStore(music));
    };
    row.fromProfile = [&music](const DocumentPlace &at) { takePlaylistsOfProfile(music, at.parent); };
    return row;
}

SettingRow selectedPlaylist(QString &member)
{
    const QString key = u"filler/playlistName"_s;
    SettingRow row = setting(member, key, key, playlistName);
    row.load = [&member, key](const QSettings &store) { member = playlistName(store.value(key).toString()); };
    row.fromProfile = nullptr; // It comes with the playlists.
    return row;
}

SettingRow consumedTracks(QSet<QString> &member, const QString &key)
{
    SettingRow row{key};
    row.load = [&member, key](const QSettings &store) {
        const QStringList tracks = store.value(key).toStringList();
        member = QSet<QString>(tracks.begin(), tracks.end());
    };
    row.stored = [&member] { return QVariant::fromValue(member); };
    row.encode = [](const QVariant &stored) {
        QStringList tracks = stored.value<QSet<QString>>().values();
        tracks.sort();
        return QVariant(tracks);
    };
    return row;
}

/// The selected playlist and the list of tracks are two copies of one thing, and the index points into it.
void settle(MusicPlaylists &playlists, MusicDecks &decks, int stored)
{
    MusicPlaylists::Settings &music = playlists.settings;
    if (music.fillerPlaylists.contains(music.fillerPlaylistName))
        music.fillerTracks = music.fillerPlaylists.value(music.fillerPlaylistName);
    decks.settings.fillerDeckAIndex = stored;
    playlists.followSettings();
}

/// Stands below the rows of tracks, playlists and name: it settles what they brought.
SettingRow currentTrack(MusicPlaylists &music, MusicDecks &decks)
{
    int &member = decks.settings.fillerDeckAIndex;
    const QString key = u"filler/currentIndex"_s;
    SettingRow row = setting(member, key, {});
    row.load = [&music, &decks, &member, key](const QSettings &store) {
        settle(music, decks, store.value(key, member).toInt());
    };
    row.apply = [&music, &decks, &member, key](const QJsonObject &document) {
        const DocumentPlace ours = findInDocument(document, onThisPlatform("filler/currentIndexByPlatform"));
        const DocumentPlace any = findInDocument(document, key);
        settle(music, decks, jsonMember(ours.value().isDouble() ? ours : any, member));
    };
    row.put = [&member, key](QVariantMap &document) {
        putInDocument(document, key, member);
        putInDocument(document, onThisPlatform("filler/currentIndexByPlatform"), member);
    };
    return row;
}

/// Profiles from before this switch always faded.
SettingRow autoFade(bool &member, const QString &key)
{
    SettingRow row = setting(member, key, key);
    row.fromProfile = [&member](const DocumentPlace &at) { member = jsonMember(at, true); };
    return row;
}

/// Where a profile or a venue left the crossfader may be the far end from the deck that the room hears now.
SettingRow crossfader(MusicDecks &decks)
{
    SettingRow row = setting(decks.settings.fillerCrossfader, "filler/crossfader", "", kest_settings_clamp_crossfader);
    row.fromProfile = [&decks, take = row.fromProfile](const DocumentPlace &at) {
        if (!decks.isAnyDeckRunning())
            take(at);
    };
    return row;
}

Rule<double> volumeOr(double fallback)
{
    return [fallback](double value) { return kest_settings_clamp_volume(value, fallback); };
}

} // namespace

SettingsTable musicSettings(Features &features)
{
    auto &music = features.playlists->settings;
    auto &decks = features.music->settings;
    const Rule<double> seconds = kest_settings_clamp_fade_seconds;
    // clang-format off
    return {
        tracks(music.fillerTracks).inProfilesWithoutDefault("fillerTracks").checked(check::pathList(4, kest_core_limit_10000())),
        consumedTracks(music.deckAConsumedTracks, "filler/deckAConsumedTracks"),
        consumedTracks(music.deckBConsumedTracks, "filler/deckBConsumedTracks"),
        playlists(music).inProfilesWithoutDefault("fillerPlaylists").checked(check::playlists()),
        selectedPlaylist(music.fillerPlaylistName).inProfilesWithoutDefault("fillerPlaylistName").checked(check::playlistName(4)),
        setting(decks.fillerTrackBehavior, "filler/trackBehavior", "", normalizedTrackBehavior).inProfiles("fillerTrackBehavior").checked(check::choice(7, {"retain", "delete"})).onlyBuiltIn(),
        currentTrack(*features.playlists, *features.music),
        volumeSetting(decks.fillerVolume, "filler/volume", volumeOr(kest_core_default_value_045())).inProfiles("fillerVolume").checked(check::number(14, 0, 1)),
        crossfader(*features.music).inProfiles("fillerCrossfader").checked(check::number(27)),
        setting(decks.fillerMode, "filler/mode", "filler/mode", coreTextRule(kest_settings_normalize_filler_mode)).inProfiles("fillerMode").checked(check::normalizedText(3)),
        setting(decks.fillerDeckMode, "filler/deckMode", "", normalizedDeckMode).inProfiles("fillerDeckMode").checked(check::choice(6, {"single", "dual"})),
        setting(decks.fillerShuffle, "filler/shuffle", "filler/shuffle").inProfiles("fillerShuffle"),
        setting(decks.fillerDeckAGain, "filler/deckAGain", "", volumeOr(1.0)).inProfiles("fillerDeckAGain").checked(check::number(15, 0, 1)),
        setting(decks.fillerDeckBGain, "filler/deckBGain", "", volumeOr(1.0)).inProfiles("fillerDeckBGain").checked(check::number(16, 0, 1)),
        setting(decks.fillerFadeInSeconds, "filler/fadeInSeconds", "filler/fadeInSeconds", seconds).inProfiles("fillerFadeInSeconds").checked(check::number(28)),
        setting(decks.fillerFadeOutSeconds, "filler/fadeOutSeconds", "filler/fadeOutSeconds", seconds).inProfiles("fillerFadeOutSeconds").checked(check::number(29)),
        setting(decks.fillerAutoTransitionSeconds, "filler/autoTransitionSeconds", "filler/autoTransitionSeconds", seconds).inProfiles("fillerAutoTransitionSeconds").checked(check::number(30)),
        setting(decks.fillerAutoTransitionEnabled, "filler/autoTransitionEnabled", "filler/autoTransitionEnabled").inProfiles("fillerAutoTransitionEnabled"),
        autoFade(decks.fillerDeckAAutoFadeEnabled, "filler/deckAAutoFadeEnabled").inProfiles("fillerDeckAAutoFadeEnabled"),
        autoFade(decks.fillerDeckBAutoFadeEnabled, "filler/deckBAutoFadeEnabled").inProfiles("fillerDeckBAutoFadeEnabled"),
        setting(decks.fillerCrossfaderCurve, "filler/crossfaderCurve", "filler/crossfaderCurve", coreTextRule(kest_settings_normalize_crossfader_curve)).inProfiles("fillerCrossfaderCurve").checked(check::normalizedText(5)),
        setting(decks.showFillerDeckEqualizer, "filler/showDeckEqualizer", "filler/showDeckEqualizer").inProfiles("showFillerDeckEqualizer", false),
        setting(decks.fillerDeckAEqualizerVisible, "filler/deckAEqualizerVisible", "filler/deckAEqualizerVisible").inProfiles("fillerDeckAEqualizerVisible", false),
        setting(decks.fillerDeckBEqualizerVisible, "filler/deckBEqualizerVisible", "filler/deckBEqualizerVisible").inProfiles("fillerDeckBEqualizerVisible", false),
    };
    // clang-format on
}

} // namespace kest::qtquick
