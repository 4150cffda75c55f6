#pragma once
// Custom entries and pictures of an edit document. Every container refuses them by the same rules and in the same
// words.

#include "velt/json_value.h"
#include "velt/result.h"

#include <span>

namespace kest::velt {

Status validate_custom_name(std::string_view name);
Result<std::vector<std::string>> validate_custom_values(const JsonValue &values);

struct PictureEdit
{
    std::string mime;
    std::uint8_t type = 0; // as numbered by the attached pictures of ID3v2
    std::string description;
    Bytes data;
};

Result<PictureEdit> parse_picture_edit(const JsonValue &element);

struct PixelSize
{
    std::uint32_t width = 0, height = 0;
};
/// Of a PNG or JPEG; zeros for anything else.
PixelSize picture_size(std::span<const std::uint8_t> data, std::string_view mime);

/// A PNG or JPEG, as its MIME text says, of a size we accept.
bool picture_fits_limits(std::span<const std::uint8_t> data, std::string_view mime);

/// How a picture is read back. It is "readOnly" when it could not be sent back as an edit.
JsonValue picture_json(std::string_view mime, std::uint8_t type, std::string_view description,
                       std::span<const std::uint8_t> data, std::uint64_t source_index);

} // namespace kest::velt
