#include "platform/OwnerOnly.h"

#include <QFileInfo>

#include <filesystem>

namespace kest::qtquick {

void closeToOthers(const QString &path)
{
    using std::filesystem::perms;
    std::error_code ignored;
    if (const QFileInfo file(path); !file.isSymLink())
        std::filesystem::permissions(file.filesystemFilePath(), perms::group_all | perms::others_all,
                                     std::filesystem::perm_options::remove, ignored);
}

} // namespace kest::qtquick
