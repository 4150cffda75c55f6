#pragma once
// Builds ID3v2 tags for tests, byte by byte, without the code under test.

#include "velt/id3_tag.h"
#include "velt/json_value.h"

#include <initializer_list>
#include <string>
#include <string_view>

namespace samples {

using namespace std::string_literals;
using namespace std::string_view_literals;

inline kest::velt::Bytes bytes(std::string_view text)
{
    return {text.begin(), text.end()};
}

inline std::string text(const kest::velt::Bytes &bytes)
{
    return {bytes.begin(), bytes.end()};
}

inline std::string syncsafe(std::size_t size)
{
    const auto at = [&](int shift) { return static_cast<char>(size >> shift & 0x7F); };
    return {at(21), at(14), at(7), at(0)};
}

inline std::string big_endian(std::size_t size)
{
    const auto at = [&](int shift) { return static_cast<char>(size >> shift & 0xFF); };
    return {at(24), at(16), at(8), at(0)};
}

inline std::string frame4(std::string_view id, std::string_view body, std::string_view flags = "\0\0"sv)
{
    return std::string(id).append(syncsafe(body.size())).append(flags).append(body);
}

inline std::string frame3(std::string_view id, std::string_view body, std::string_view flags = "\0\0"sv)
{
    return std::string(id).append(big_endian(body.size())).append(flags).append(body);
}

inline kest::velt::Bytes tag(char version, std::string_view frames)
{
    return bytes("ID3"s.append(1, version).append("\0\0"sv).append(syncsafe(frames.size())).append(frames));
}

/// UTF-16 little-endian without a mark.
inline std::string wide(std::string_view ascii)
{
    std::string units;
    for (const char c : ascii)
        units.append(1, c).append(1, '\0');
    return units;
}

inline kest::velt::Id3Tag parsed(kest::velt::Bytes bytes)
{
    auto tag = kest::velt::parse_id3_tag(std::move(bytes));
    return tag ? std::move(*tag) : throw std::runtime_error(tag.error());
}

inline kest::velt::JsonValue json(std::string_view text)
{
    auto value = kest::velt::parse_json(text);
    return value ? std::move(*value) : throw std::runtime_error(value.error());
}

} // namespace samples
