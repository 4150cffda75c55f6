#pragma once
#include <filesystem>
#include <string>
#include <string_view>

/// Between the library's UTF-8 path texts and the paths of the operating system.
/// Both directions throw std::invalid_argument when the text has no counterpart on the other side.
namespace kest::core {

std::filesystem::path pathFromUtf8(std::string_view text);
std::string pathToUtf8(const std::filesystem::path &path);
std::filesystem::path joinPath(const std::filesystem::path &directory, const std::filesystem::path &name);

/// The path with its links resolved as far as it exists; as it is when that fails.
std::string canonicalPathText(const std::string &path);

/// What follows the last "/" or "\": a library may hold paths of either system.
std::string_view fileNameOf(std::string_view pathText);

/// From the last "." of the file name on; empty for names such as ".hidden" and "..".
std::string_view extensionOf(std::string_view pathText);
std::string_view withoutExtension(std::string_view pathText);

} // namespace kest::core
