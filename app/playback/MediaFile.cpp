#include "playback/MediaFile.h"

#include "base/Literals.h"

#include <QFileInfo>
#include <QStringList>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 chunk = 1 << 20;

MediaRead refused(const char *reason)
{
    return {.bytes = {}, .reason = QString::fromLatin1(reason)};
}

MediaRead readNow(const QString &path, qint64 limit, const StopSign &stop)
{
    const QFileInfo info(path);
    if (!info.isFile() || !info.isReadable())
        return refused("unreadable");
    const qint64 size = info.size();
    if (size < 1 || size > limit)
        return refused("size");
    QFile file(path);
    if (stop)
        return refused("read");
    if (!file.open(QIODevice::ReadOnly))
        return refused("open");
    QByteArray bytes(size, Qt::Uninitialized);
    for (qint64 done = 0; done < size;) {
        if (stop)
            return refused("read");
        const qint64 read = file.read(bytes.data() + done, std::min(chunk, size - done));
        if (read <= 0)
            return refused("short-read");
        done += read;
    }
    if (stop)
        return refused("read");
    if (QFileInfo(path).size() != size || !file.atEnd())
        return refused("changed");
    return {.bytes = bytes, .reason = {}};
}

} // namespace

void preparePlayers()
{
    qputenv("QT_MEDIA_BACKEND", "ffmpeg");
    qputenv("QT_FFMPEG_PROTOCOL_WHITELIST", "none");
}

bool isVideoMediaPath(const QString &path)
{
    static const QStringList suffixes{u"mp4"_s, u"m4v"_s, u"mov"_s, u"mkv"_s, u"webm"_s, u"avi"_s};
    return suffixes.contains(QFileInfo(path).suffix().toLower());
}

MediaRead MediaRead::abandoned()
{
    return refused("read");
}

QString MediaRead::failureText() const
{
    return u"Could not load media without disk streaming: %1"_s.arg(reason);
}

MediaRead readMediaFile(const QString &path, qint64 limit, const std::atomic_bool &cancel,
                        std::chrono::milliseconds patience)
{
    return askDrive(
               cancel, [=](const StopSign &stop) { return readNow(path, limit, stop); }, patience)
        .value_or(cancel ? MediaRead::abandoned() : refused("unreadable"));
}

} // namespace kest::qtquick
