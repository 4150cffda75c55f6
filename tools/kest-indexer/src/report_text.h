#pragma once

#include <string>
#include <string_view>

namespace kest::indexer {

/// The inside of a JSON string.
std::string escape_json_string(std::string_view text);
/// The same in quotation marks.
std::string json_string(std::string_view text);
/// Milliseconds as reports have them: with six digits behind the point.
std::string milliseconds(double duration);

} // namespace kest::indexer
