#pragma once
#include <QHash>
#include <QString>

namespace kest::qtquick {

/// Getting at the files of a classic player skin. A skin is a stranger's file: everything is read within limits, in
/// memory, and nothing is written.

/// Contents by file name, in lower case and without folders.
using SkinFiles = QHash<QString, QByteArray>;

struct SkinArchive
{
    SkinFiles files;
    QString error; ///< For the operator; there are no files then.
};
SkinArchive readSkinArchive(const QString &path);
SkinArchive unpackSkinArchive(QByteArrayView zip);

/// The file of that name in any letter case; empty when the folder has none that is small enough.
QByteArray readSkinFolderFile(const QString &folder, const QString &name);

} // namespace kest::qtquick
