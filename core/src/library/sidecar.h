#pragma once
#include "show/records.h"

#include <string>
#include <string_view>

/// The small JSON file beside a media file that keeps artist and title apart from the file name.
/// Nothing here fails: a sidecar that cannot be used counts as absent.
namespace kest::core {

struct SongSidecar
{
    enum class File { missing, current, outdated, foreign };

    std::string artist;
    std::string songTitle;
    std::string filePairHealth = "OK"; ///< or "BAD"
    bool venueFavorite = false;
    File file = File::missing; ///< foreign: not ours to write
};

SongSidecar readSongSidecar(const std::string &mediaPath);

/// Keeps a sidecar for an MP3 song with graphics. `present` is what stands there now; its marks stay.
void writeSongSidecar(const Song &song, const SongSidecar &present);

std::string sidecarPathFor(std::string_view mediaPath);
bool isMp3Extension(std::string_view text);

} // namespace kest::core
