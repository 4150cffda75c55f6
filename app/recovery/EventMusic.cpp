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
    MusicDecks &decks = *features.music;
    MusicPlaylists &playlists = *features.playlists;
    playlists.restoreTracks(music.tracks);
    decks.settings.fillerMode = music.mode;
    decks.settings.fillerDeckMode = music.deckMode;
    decks.settings.fillerVolume = music.volume;
    if (!music.tracks.isEmpty())
        decks.settings.fillerDeckAIndex = music.currentIndex;
    playlists.followSettings();
    features.saveSettingsSoon();
}

void resetMusicForNewEvent(Features &features)
{
    features.playlists->forgetConsumedTracks();
    features.playlists->switchToPlaylist(defaultFillerPlaylistName());
    MusicDecks::Settings &decks = features.music->settings;
    decks.fillerMode = u"manual"_s;
    decks.fillerShuffle = false;
    decks.fillerVolume = kest_core_default_value_045();
    features.playlists->followSettings();
}

} // namespace kest::qtquick
