#pragma once
// Provider codes: which karaoke label or service a song comes from.

#include "velt/json_value.h"

#include <optional>

namespace kest::velt {

/// Upper case, without the white space around it; nothing unless it is 1 to 3 ASCII letters or digits.
std::optional<std::string> normalize_provider_code(std::string_view text);

/// The providers we know: an object whose "providers" are objects with "code", "name" and remarks.
const JsonValue &provider_catalog();
bool provider_in_catalog(std::string_view code);

struct StemProvider
{
    std::string text; ///< the file's stem without the code
    std::optional<std::string> code;
};
/// Reads "[SC] Artist - Title" or "Artist - Title [SC]". Codes outside the catalogue stay part of the text.
StemProvider provider_from_stem(std::string_view stem);

} // namespace kest::velt
