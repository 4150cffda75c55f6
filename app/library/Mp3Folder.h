#pragma once
#include <QStringList>
#include <QVariant>

#include <atomic>
#include <optional>

namespace kest::qtquick {

/// The files of one folder whose tags can be edited, in the order in which a person would look for them.
struct Mp3Folder
{
    QString path;
    QStringList files;
    QVariantList rows; ///< One for each file.
};

/// Nothing for what is no readable folder, or a link. It opens every file that is not named ".mp3", so it belongs in
/// the background.
std::optional<Mp3Folder> listMp3Folder(const QString &path, const std::atomic_bool &cancelled);

/// {"name", "path", "size", "modified"}, as the operator reads them.
QVariantMap mp3FileRow(const QString &path);

} // namespace kest::qtquick
