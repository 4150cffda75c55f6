#include "library/MediaFolders.h"

#include <QDir>
#include <QUrl>

namespace kest::qtquick {

QString normalizedMediaFolderPath(const QString &folder)
{
    const QString text = folder.trimmed();
    const QUrl url(text);
    const QString path = url.isValid() && url.isLocalFile() ? url.toLocalFile() : text;
    return path.isEmpty() ? path : QDir::cleanPath(path);
}

QStringList normalizedMediaFolderList(const QStringList &folders)
{
    QStringList paths;
    for (const QString &folder : folders) {
        const QString path = normalizedMediaFolderPath(folder);
        if (!path.isEmpty() && !paths.contains(path))
            paths.append(path);
    }
    return paths;
}

void MediaFolders::scanMediaFolder(const QString &) {}

void MediaFolders::addMediaFolderSource(const QString &) {}

void MediaFolders::updateMediaFolderSource(int, const QString &) {}

void MediaFolders::removeMediaFolderSource(int) {}

void MediaFolders::setMediaFolderSourceActive(int, bool) {}

void MediaFolders::rebuildActiveMediaFolders(bool) {}

void MediaFolders::refreshQueueMediaIssues() {}

QString MediaFolders::queueMediaIssue(const QString &, const QString &) const
{
    return {};
}

} // namespace kest::qtquick
