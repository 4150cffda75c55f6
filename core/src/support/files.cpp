#include "support/files.h"

#include <algorithm>
#include <cerrno>
#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace kest::core {
namespace {

FolderEntry::Kind kindOf(const dirent &entry, int folder)
{
    switch (entry.d_type) {
    case DT_REG:
        return FolderEntry::Kind::file;
    case DT_DIR:
        return FolderEntry::Kind::folder;
    case DT_UNKNOWN:
        break;
    default:
        return FolderEntry::Kind::other;
    }
    struct stat status = {};
    if (fstatat(folder, entry.d_name, &status, AT_SYMLINK_NOFOLLOW) != 0)
        return FolderEntry::Kind::other;
    return S_ISREG(status.st_mode)   ? FolderEntry::Kind::file
           : S_ISDIR(status.st_mode) ? FolderEntry::Kind::folder
                                     : FolderEntry::Kind::other;
}

} // namespace

FolderListing listFolder(const std::string &path)
{
    FolderListing listing;
    const std::unique_ptr<DIR, int (*)(DIR *)> folder(opendir(path.c_str()), closedir);
    if (!folder) {
        listing.openError = errno;
        return listing;
    }
    for (;;) {
        errno = 0;
        const dirent *entry = readdir(folder.get());
        if (!entry)
            break;
        const std::string_view name = entry->d_name;
        if (name != "." && name != "..")
            listing.entries.push_back({std::string(name), kindOf(*entry, dirfd(folder.get()))});
    }
    listing.readError = errno;
    std::ranges::sort(listing.entries, {}, &FolderEntry::name);
    return listing;
}

bool isPlainFile(const std::string &path)
{
    struct stat status = {};
    return lstat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode);
}

std::optional<FileStart> readFileStart(const std::string &path, std::size_t limit)
{
    const int file = open(path.c_str(), O_RDONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
    if (file < 0)
        return std::nullopt;
    const std::unique_ptr<const int, void (*)(const int *)> closer(&file, [](const int *f) { close(*f); });
    struct stat status = {};
    if (fstat(file, &status) != 0 || !S_ISREG(status.st_mode))
        return std::nullopt;

    FileStart start;
    start.fileSize = static_cast<std::uint64_t>(status.st_size);
    start.bytes.resize(std::min<std::uint64_t>(start.fileSize, limit));
    std::size_t filled = 0;
    while (filled < start.bytes.size()) {
        const ssize_t count = read(file, start.bytes.data() + filled, start.bytes.size() - filled);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            return std::nullopt;
        if (count == 0)
            break;
        filled += static_cast<std::size_t>(count);
    }
    start.bytes.resize(filled);
    return start;
}

FileHandle createFresh(const std::string &path)
{
    removeFile(path);
    return {std::fopen(path.c_str(), "wbxe"), std::fclose};
}

bool writeAndClose(FileHandle file, std::string_view bytes)
{
    if (!file)
        return false;
    const bool written = std::fwrite(bytes.data(), 1, bytes.size(), file.get()) == bytes.size();
    return std::fclose(file.release()) == 0 && written;
}

bool replaceFile(const std::string &from, const std::string &to)
{
    return rename(from.c_str(), to.c_str()) == 0;
}

void removeFile(const std::string &path)
{
    unlink(path.c_str());
}

} // namespace kest::core
