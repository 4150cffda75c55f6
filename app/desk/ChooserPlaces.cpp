#include "desk/ChooserPlaces.h"

#include "base/Literals.h"
#include "platform/DriveAccess.h"

#include <QDir>
#include <QStandardPaths>
#include <QStorageInfo>

namespace kest::qtquick {

namespace {

bool isDrive(const QString &root)
{
    return QDir(root).isRoot() || root.startsWith(u"/media/") || root.startsWith(u"/run/media/") ||
           root.startsWith(u"/mnt/");
}

/// Every one of them is asked. When one hangs, none is told: a chooser opens at once.
QList<QStorageInfo> mountedVolumes()
{
    return askDriveBriefly(QList<QStorageInfo>(), [] { return QStorageInfo::mountedVolumes(); }, 150ms);
}

} // namespace

QVariantList placesOfThisMachine()
{
    QVariantList places;
    QStringList known;
    const auto add = [&](const QString &name, const QString &path) {
        if (known.contains(path) || !QFileInfo(path).isDir())
            return;
        known.append(path);
        places.append(QVariantMap{{u"name"_s, name}, {u"path"_s, path}, {u"home"_s, path == QDir::homePath()}});
    };
    add(u"Music"_s, QStandardPaths::writableLocation(QStandardPaths::MusicLocation));
    add(u"Home"_s, QDir::homePath());
    add(u"Documents"_s, QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation));
    add(u"Downloads"_s, QStandardPaths::writableLocation(QStandardPaths::DownloadLocation));
    add(u"Computer"_s, QDir::rootPath());
    const QList<QStorageInfo> volumes = mountedVolumes();
    for (const QStorageInfo &volume : volumes) {
        if (const QString root = volume.rootPath(); isDrive(root))
            add(QDir(root).isRoot() ? root : QDir(root).dirName(), root);
    }
    return places;
}

} // namespace kest::qtquick
