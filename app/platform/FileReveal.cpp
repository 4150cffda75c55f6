#include "platform/FileReveal.h"

#include "kest_core.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QUrl>

namespace kest::qtquick {

bool hasMediaType(const QFileInfo &file)
{
    const QByteArray suffix = file.suffix().toLower().toUtf8();
    for (int i = 0; i < kest_media_extension_count(); ++i) {
        if (suffix == kest_queue_media_extension(uint64_t(i)))
            return true;
    }
    return false;
}

bool isMediaFile(const QFileInfo &file)
{
    return hasMediaType(file) && file.isFile();
}

QString revealLocation(const QString &mediaPath)
{
    const QFileInfo file(mediaPath);
    return isMediaFile(file) ? file.absoluteFilePath() : file.absolutePath();
}

void revealMedia(const QString &mediaPath)
{
    if (!mediaPath.isEmpty())
        QDesktopServices::openUrl(QUrl::fromLocalFile(revealLocation(mediaPath)));
}

} // namespace kest::qtquick
