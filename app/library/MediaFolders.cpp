#include "library/MediaFolders.h"

namespace kest::qtquick {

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
