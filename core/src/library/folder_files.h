#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace kest::core {

/// The regular files of a folder that differ from `name` in nothing but the extension, in name order. Remembers the
/// last folder, so that adding its files one by one does not list it again for each.
std::vector<std::string> filesNamedLike(const std::string &folder, std::string_view name);

} // namespace kest::core
