#include "library/Mp3Folder.h"

#include "base/Literals.h"
#include "library/Mp3Tags.h"
#include "platform/FolderContent.h"

#include <QCollator>
#include <QDateTime>
#include <QDir>
#include <QLocale>

#include <algorithm>

namespace kest::qtquick {

std::optional<Mp3Folder> listMp3Folder(const QString &path, const std::atomic_bool &cancelled)
{
    const QFileInfo info(QDir::cleanPath(path));
    if (!info.isDir() || info.isSymLink() || !info.isReadable())
        return std::nullopt;
    Mp3Folder folder{info.absoluteFilePath()};

    QStringList names;
    for (const auto &[file, isFolder] : readFolder(folder.path, fileNames({u"*"_s}))) {
        if (!cancelled && !isFolder && file.isReadable() && isEditableMp3File(file.filePath()))
            names.append(file.fileName());
    }
    // The collator of the plain C locale knows no letter cases.
    QCollator collator(QLocale().language() == QLocale::C ? QLocale(QLocale::English) : QLocale());
    collator.setCaseSensitivity(Qt::CaseInsensitive);
    std::sort(names.begin(), names.end(), std::cref(collator));

    const QDir place(folder.path);
    for (qsizetype i = 0; i < names.size() && !cancelled; ++i) {
        folder.files.append(place.filePath(names.at(i)));
        folder.rows.append(mp3FileRow(folder.files.constLast()));
    }
    return folder;
}

QVariantMap mp3FileRow(const QString &path)
{
    const QFileInfo file(path);
    const QLocale locale;
    return {{u"name"_s, file.fileName()},
            {u"path"_s, path},
            {u"size"_s, locale.formattedDataSize(file.size())},
            {u"modified"_s, locale.toString(file.lastModified(), QLocale::ShortFormat)}};
}

} // namespace kest::qtquick
