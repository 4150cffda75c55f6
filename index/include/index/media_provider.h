#pragma once

#include "index/open_file.h"

#include <string>

namespace kest::index {

/// The karaoke provider that a file's tags name.
struct MediaProvider
{
    bool named = false;
    std::string code; ///< empty when the file names its provider twice, or in a way that is no code

    bool operator==(const MediaProvider &) const = default;
};

MediaProvider provider_of_media_file(const std::string &path);
/// The same for a file just opened.
MediaProvider provider_of_media_file(const OpenFile &file, const std::string &path);

/// The same from the tag library's report about a media file.
MediaProvider provider_in_report(std::string_view json);

} // namespace kest::index
