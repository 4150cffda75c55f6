#pragma once
#include <span>
#include <string>
#include <string_view>

/// What a file holds, by its name or else by its first bytes.
namespace kest::core {

struct FileStart;

/// Lower case, without the dot.
std::span<const char *const> mediaExtensions();

/// The lower-case extension when it is one of mediaExtensions(), else nothing.
std::string mediaExtensionOf(std::string_view path);
bool isMediaExtension(std::string_view path);
bool isCdgExtension(std::string_view path);

constexpr std::size_t cdgSampleBytes = 300 * 24; ///< the longest start that a recogniser below looks at
bool sniffMp4(const FileStart &file);
bool sniffMp3(const FileStart &file);
bool sniffCdg(const FileStart &file);

/// "mp4" or "mp3" by content, else nothing.
std::string sniffMediaFormat(const FileStart &file);

/// By extension, else by content.
std::string mediaFormatFor(const std::string &path);

} // namespace kest::core
