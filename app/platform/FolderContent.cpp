#include "platform/FolderContent.h"

#include "base/Literals.h"

#include <filesystem>

namespace kest::qtquick {

QRegularExpression fileNames(const QStringList &patterns)
{
    QStringList expressions{u"(?!)"_s}; // without a pattern, no name fits
    for (const QString &pattern : patterns)
        expressions.append(QRegularExpression::wildcardToRegularExpression(pattern));
    return QRegularExpression(expressions.join(u'|'), QRegularExpression::CaseInsensitiveOption);
}

QList<FolderEntry> readFolder(const QString &folder, const QRegularExpression &names)
{
    QList<FolderEntry> content;
    const QString place = folder.endsWith(u'/') ? folder : folder + u'/';
    const QByteArray path = folder.toUtf8();
    std::error_code failure; // a drive that goes away has told what it could
    std::filesystem::directory_iterator entry(std::u8string(path.begin(), path.end()), failure);
    for (; entry != std::filesystem::directory_iterator(); entry.increment(failure)) {
        const std::u8string bytes = entry->path().filename().u8string();
        if (bytes.starts_with(u8'.') || !QUtf8StringView(bytes).isValidUtf8())
            continue;
        const QString name = QUtf8StringView(bytes).toString();
        // The name comes first, for some drives must be asked what an entry is.
        const bool isFile = names.matchView(name).hasMatch() && entry->is_regular_file(failure);
        if (isFile || entry->is_directory(failure))
            content.append({QFileInfo(place + name), !isFile});
    }
    return content;
}

} // namespace kest::qtquick
