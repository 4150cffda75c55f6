#pragma once
#include "records.h"

#include <string>
#include <string_view>

/// The small JSON file beside a media file that keeps artist and title apart from the file name.
/// Nothing here fails: a sidecar that cannot be used counts as absent.
namespace kest::core {

struct SongSidecar
{
    std::string artist;
    std::string songTitle;
    std::string filePairHealth = "OK"; ///< or "BAD"
    bool venueFavorite = false;
};

SongSidecar readSongSidecar(const std::string &mediaPath);

/// Keeps a sidecar for an MP3 song with graphics. A file that is current, or that another program wrote, stays.
void writeSongSidecar(const Song &song);

std::string sidecarPathFor(std::string_view mediaPath);
bool isMp3Extension(std::string_view text);

} // namespace kest::core
