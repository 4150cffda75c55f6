#pragma once
#include <cstddef>
#include <string_view>

namespace kest::core {

/// Like text.find(word, from), and fast enough to read a whole library at every key press. The word is not empty.
std::size_t findText(std::string_view text, std::string_view word, std::size_t from = 0);

} // namespace kest::core
