#pragma once
#include <QFileInfo>
#include <QRegularExpression>
#include <QStringList>

namespace kest::qtquick {

/// Fits the names that one of the patterns fits, such as "*.mp3", in any letter case.
QRegularExpression fileNames(const QStringList &patterns);

struct FolderEntry
{
    QFileInfo file;
    bool isFolder; ///< as its directory had it; the file asks its drive again, which may have stopped answering
};

/// The folders in a folder, and the files in it that have such names, in the order of the file system. What is hidden
/// is left out, and so is a name that is not UTF-8, for no text names it. Qt's own lists end at the first such name.
QList<FolderEntry> readFolder(const QString &folder, const QRegularExpression &names);

} // namespace kest::qtquick
