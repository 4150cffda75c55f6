#pragma once
#include <cstdint>
#include <cstdio>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// File access that a prepared folder cannot turn against the program. Paths are UTF-8 texts.
namespace kest::core {

struct FolderEntry
{
    enum class Kind { file, folder, other }; ///< links and devices are "other"
    std::string name;
    Kind kind = Kind::other;
};

struct FolderListing
{
    std::vector<FolderEntry> entries; ///< sorted by the bytes of their names
    int openError = 0;                ///< errno when the folder could not be opened
    int readError = 0;                ///< errno when reading stopped early
};

FolderListing listFolder(const std::string &path);

/// A link to a file is none.
bool isPlainFile(const std::string &path);

struct FileStart
{
    std::string bytes;
    std::uint64_t fileSize = 0;
};

/// The first `limit` bytes of a regular file; nothing for anything else, so that no pipe can hold us up.
std::optional<FileStart> readFileStart(const std::string &path, std::size_t limit);

using FileHandle = std::unique_ptr<std::FILE, int (*)(std::FILE *)>;

/// A new file in place of whatever has this name. A planted link is removed, never followed.
FileHandle createFresh(const std::string &path);

/// True when every byte arrived and the file closed without an error.
bool writeAndClose(FileHandle file, std::string_view bytes);

bool replaceFile(const std::string &from, const std::string &to);
void removeFile(const std::string &path);

} // namespace kest::core
