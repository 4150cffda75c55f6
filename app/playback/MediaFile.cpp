#include "playback/MediaFile.h"

#include "base/Literals.h"

#include <QFileInfo>
#include <QStringList>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 chunk = 1 << 20;

QVariantMap refused(const char *reason)
{
    return {{u"ok"_s, false}, {u"reason"_s, QString::fromLatin1(reason)}};
}

} // namespace

bool isVideoMediaPath(const QString &path)
{
    static const QStringList suffixes{u"mp4"_s, u"m4v"_s, u"mov"_s, u"mkv"_s, u"webm"_s, u"avi"_s};
    return suffixes.contains(QFileInfo(path).suffix().toLower());
}

QVariantMap readMediaFile(const QString &path, qint64 limit, const std::atomic_bool &cancel)
{
    const QVariantMap cancelled{{u"cancelled"_s, true}};
    const QFileInfo info(path);
    if (!info.isFile() || !info.isReadable())
        return refused("unreadable");
    const qint64 size = info.size();
    if (size < 1 || size > limit) {
        QVariantMap result = refused("size");
        result.insert(u"bytes"_s, size);
        return result;
    }
    QFile file(path);
    if (cancel)
        return cancelled;
    if (!file.open(QIODevice::ReadOnly))
        return refused("open");
    QByteArray bytes(size, Qt::Uninitialized);
    for (qint64 done = 0; done < size;) {
        if (cancel)
            return cancelled;
        const qint64 read = file.read(bytes.data() + done, std::min(chunk, size - done));
        if (read <= 0)
            return refused("short-read");
        done += read;
    }
    if (cancel)
        return cancelled;
    if (QFileInfo(path).size() != size || !file.atEnd())
        return refused("changed");
    return {{u"ok"_s, true}, {u"bytes"_s, bytes}};
}

} // namespace kest::qtquick
