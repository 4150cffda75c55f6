#pragma once
#include <string>

/// Artist and title out of the file names that collections use.
namespace kest::core {

struct SongName
{
    std::string artist; ///< empty when the name does not tell
    std::string title;
};

/// `text` is the file name without extension and provider code.
SongName parseSongFileName(std::string text);

/// Characters that no file name may hold become single spaces.
std::string sanitizeFileName(std::string text);

} // namespace kest::core
