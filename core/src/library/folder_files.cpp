#include "library/folder_files.h"

#include "support/files.h"
#include "support/paths.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <memory>
#include <mutex>
#include <tuple>

namespace kest::core {
namespace {

namespace fs = std::filesystem;

struct FolderFiles
{
    std::string folder;
    fs::file_time_type modified;
    std::vector<std::string> names; ///< by stem, then by name
};

std::string_view stemOf(const std::string &name)
{
    return withoutExtension(name);
}

std::shared_ptr<const FolderFiles> listFiles(const std::string &folder, fs::file_time_type modified)
{
    auto files = std::make_shared<FolderFiles>(folder, modified);
    FolderListing listing = listFolder(folder.empty() ? "." : folder);
    if (listing.openError || listing.readError)
        return files;
    for (FolderEntry &entry : listing.entries) {
        if (entry.kind == FolderEntry::Kind::file)
            files->names.push_back(std::move(entry.name));
    }
    std::ranges::stable_sort(files->names, {}, stemOf);
    return files;
}

std::shared_ptr<const FolderFiles> filesOf(const std::string &folder)
{
    static std::mutex lock;
    static std::shared_ptr<const FolderFiles> last;

    std::error_code failure;
    const fs::file_time_type modified = fs::last_write_time(pathFromUtf8(folder.empty() ? "." : folder), failure);
    {
        const std::scoped_lock guard(lock);
        if (!failure && last && last->folder == folder && last->modified == modified)
            return last;
    }
    // Some file systems count time in steps of two seconds: a younger folder may change without a trace.
    const bool settled = !failure && modified < fs::file_time_type::clock::now() - std::chrono::seconds(3);
    std::shared_ptr<const FolderFiles> files = listFiles(folder, modified);
    if (settled) {
        const std::scoped_lock guard(lock);
        last = files;
    }
    return files;
}

} // namespace

std::vector<std::string> filesNamedLike(const std::string &folder, std::string_view name)
{
    const std::shared_ptr<const FolderFiles> files = filesOf(folder);
    const auto alike = std::ranges::equal_range(files->names, withoutExtension(name), {}, stemOf);
    return {alike.begin(), alike.end()};
}

} // namespace kest::core
