#include "recovery/EventMusic.h"

#include "base/EventReader.h"
#include "base/Literals.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"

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
    decks.fillerDeckAIndex = music.currentIndex;
    features.playlists->settings.fillerTracks = music.tracks;
    features.music->cueDeckB();
}

void resetMusicForNewEvent(Features &features)
{
    features.music->stopFillerDecks();
    auto &playlists = features.playlists->settings;
    playlists.fillerPlaylists[playlists.fillerPlaylistName] = playlists.fillerTracks;
    playlists.fillerPlaylistName = coreText(kest_filler_default_playlist_name());
    const QStringList tracks = playlists.fillerPlaylists[playlists.fillerPlaylistName];
    features.music->settings.fillerShuffle = false;
    applyEventMusic(features, {u"manual"_s, features.music->fillerDeckMode(), kest_core_default_value_045(), tracks,
                               tracks.isEmpty() ? -1 : 0});
}

} // namespace kest::qtquick
