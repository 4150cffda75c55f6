#pragma once
// Chapter frames for tests, byte by byte.

#include "id3_samples.h"

namespace samples {

inline const std::string no_offsets(8, '\xFF');

inline std::string chapter(std::string_view id, std::size_t start, std::size_t end, std::string_view subframes = {},
                           std::string_view offsets = no_offsets)
{
    const auto timing = big_endian(start) + big_endian(end);
    return frame4("CHAP", std::string(id).append(1, '\0').append(timing).append(offsets).append(subframes));
}

inline std::string toc(std::string_view id, char flags, std::initializer_list<std::string_view> children,
                       std::string_view subframes = {})
{
    std::string body(id);
    body.append(1, '\0').append(1, flags).append(1, static_cast<char>(children.size()));
    for (const auto child : children)
        body.append(child).append(1, '\0');
    return frame4("CTOC", body.append(subframes));
}

} // namespace samples
