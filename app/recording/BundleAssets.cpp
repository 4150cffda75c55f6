#include "recording/BundleAssets.h"

#include "base/Literals.h"

#include <QDir>
#include <QFileInfo>
#include <QSaveFile>
#include <QStorageInfo>

#include <algorithm>

namespace kest::qtquick {

namespace {

QString karaokeMediaRole(const QString &path)
{
    static const QStringList videos{u"mp4"_s, u"m4v"_s, u"mov"_s, u"mkv"_s, u"webm"_s};
    return videos.contains(QFileInfo(path).suffix().toLower()) ? u"karaoke-video"_s : u"karaoke-audio"_s;
}

QString uniqueBundleAssetFileName(const QFileInfo &source, QString key, const QList<BundleAsset> &others)
{
    const QString extension = source.suffix().isEmpty() ? QString() : u'.' + source.suffix();
    const QString base = key.replace(u'\\', u'_').replace(u':', u'_').trimmed();
    const auto isUsed = [&others](const QString &name) {
        return std::ranges::any_of(others, [&name](const BundleAsset &other) {
            return other.fileName.compare(name, Qt::CaseInsensitive) == 0;
        });
    };
    QString name = base + extension;
    for (int number = 2; isUsed(name); ++number)
        name = u"%1-%2%3"_s.arg(base, QString::number(number), extension);
    return name;
}

void addBundleAsset(QList<BundleAsset> &assets, const QString &role, const QString &path)
{
    const QFileInfo source(path);
    if (!source.isFile() || std::ranges::count(assets, source.absoluteFilePath(), &BundleAsset::sourcePath) > 0)
        return;
    const QString key = u"%1-%2"_s.arg(role, source.completeBaseName());
    assets.append(
        {key, role, source.absoluteFilePath(), uniqueBundleAssetFileName(source, key, assets), source.size()});
}

QString pathInBundle(const BundleAsset &asset)
{
    return u"%1/%2"_s.arg(originalMediaFolder, asset.fileName);
}

} // namespace

QJsonObject BundleAsset::manifestEntry() const
{
    return {{u"id"_s, key},
            {u"role"_s, role},
            {u"sourcePath"_s, sourcePath},
            {u"fileName"_s, fileName},
            {u"bundlePath"_s, pathInBundle(*this)},
            {u"bytes"_s, bytes}};
}

QList<BundleAsset> collectKaraokeAssets(const QString &mediaPath, const QString &cdgPath)
{
    QList<BundleAsset> assets;
    addBundleAsset(assets, karaokeMediaRole(mediaPath), mediaPath);
    addBundleAsset(assets, u"karaoke-cdg"_s, cdgPath);
    const QFileInfo media(mediaPath);
    if (!media.exists())
        return assets;
    for (const QStringView extension : {u"cdg"_s, u"mp3"_s, u"m4a"_s, u"wav"_s, u"flac"_s, u"ogg"_s, u"opus"_s,
                                        u"aac"_s, u"mp4"_s, u"mkv"_s, u"kar"_s, u"mid"_s, u"lrc"_s, u"txt"_s})
        addBundleAsset(assets, extension == u"cdg" ? u"karaoke-cdg"_s : u"karaoke-sidecar"_s,
                       media.absoluteDir().filePath(u"%1.%2"_s.arg(media.completeBaseName(), extension)));
    return assets;
}

bool copyBundleAsset(const BundleAsset &asset, const QString &bundlePath, const std::atomic_bool &cancelled)
{
    constexpr qint64 chunk = 1 << 20;
    // A copy that fills the disk would end the take that is being written beside it.
    if (const QStorageInfo disk(bundlePath); disk.bytesTotal() > 0 && disk.bytesAvailable() <= asset.bytes)
        return false;
    QFile source(asset.sourcePath);
    QSaveFile copy(QDir(bundlePath).filePath(pathInBundle(asset)));
    if (!source.open(QIODevice::ReadOnly) || !copy.open(QIODevice::WriteOnly))
        return false;
    while (copy.pos() < asset.bytes) {
        const QByteArray bytes = source.read(chunk);
        if (cancelled || bytes.isEmpty() || copy.write(bytes) != bytes.size())
            return false;
    }
    return source.size() == asset.bytes && copy.commit();
}

} // namespace kest::qtquick
