#include "soundboard/BuiltInClips.h"

#include "base/Literals.h"
#include "platform/DataLocations.h"
#include "platform/SafeFiles.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QStandardPaths>

namespace kest::qtquick {

namespace {

constexpr auto resourceFolder = ":/soundboard/"_L1;

QString clipCacheFolder()
{
    const QString isolated = isolatedDataRoot();
    if (!isolated.isEmpty())
        return QDir(isolated).filePath(u"cache/soundboard"_s);
    const QString cache = QStandardPaths::writableLocation(QStandardPaths::CacheLocation);
    return QDir(cache.isEmpty() ? QDir::tempPath() : cache).filePath(u"soundboard"_s);
}

} // namespace

QString cacheSoundboardClipCopy(const QString &path)
{
    QFile clip(path);
    if (!clip.open(QIODevice::ReadOnly))
        return {};
    const QString copy = QDir(clipCacheFolder()).filePath(QFileInfo(path).fileName());
    const QByteArray sound = clip.readAll();
    return readWholeFile(copy, sound.size()).bytes == sound || replaceWholeFile(copy, sound) ? copy : QString();
}

bool isBuiltInClip(const QString &path)
{
    return path.startsWith(resourceFolder);
}

QString originalClipPath(const QString &path)
{
    const QString name = QFileInfo(path).fileName();
    const QString resource = resourceFolder + name;
    return path == QDir(clipCacheFolder()).filePath(name) && QFile::exists(resource) ? resource : path;
}

} // namespace kest::qtquick
