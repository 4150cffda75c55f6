#include "recovery/EventMusic.h"

#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "rotation/CoreAccess.h"

namespace kest::qtquick {

EventMusic eventMusic(const Features &features)
{
    const auto &decks = features.music->settings;
    return {decks.fillerMode, decks.fillerDeckMode, decks.fillerVolume, features.playlists->settings.fillerTracks,
            decks.fillerDeckAIndex};
}

void applyEventMusic(Features &features, const EventMusic &music)
{
    auto &decks = features.music->settings;
    decks.fillerMode = music.mode;
    decks.fillerDeckMode = music.deckMode;
    decks.fillerVolume = music.volume;
    auto &playlists = features.playlists->settings;
    playlists.fillerTracks = music.tracks;
    const int next = music.currentIndex < 0
                         ? -1
                         : nextUnconsumedFillerTrack(music.tracks, playlists.deckBConsumedTracks, music.currentIndex);
    features.music->cueTracks(music.currentIndex, next);
}

void resetMusicForNewEvent(Features &features)
{
    features.music->stopFillerDecks();
    auto &playlists = features.playlists->settings;
    playlists.fillerPlaylists[playlists.fillerPlaylistName] = playlists.fillerTracks;
    playlists.fillerPlaylistName = coreText(kest_filler_default_playlist_name());
    const QStringList tracks = playlists.fillerPlaylists[playlists.fillerPlaylistName];
    features.music->settings.fillerShuffle = false;
    applyEventMusic(features, {QStringLiteral("manual"), features.music->fillerDeckMode(),
                               kest_core_default_value_045(), tracks, tracks.isEmpty() ? -1 : 0});
}

} // namespace kest::qtquick
