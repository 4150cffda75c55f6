#include "library/FolderListing.h"

#include "base/Literals.h"
#include "platform/FolderContent.h"

#include <QPromise>

#include <algorithm>
#include <thread>

namespace kest::qtquick {

namespace {

/// Copying an album into the folder reports every single file.
constexpr auto rereadDelay = 500ms;

QVariantList folderRows(const QString &path, const QStringList &patterns, bool foldersFirst)
{
    QList<FolderEntry> entries = readFolder(path, fileNames(patterns));
    std::ranges::sort(entries, [&](const FolderEntry &a, const FolderEntry &b) {
        if (foldersFirst && a.isFolder != b.isFolder)
            return a.isFolder;
        return a.file.fileName().compare(b.file.fileName(), foldersFirst ? Qt::CaseInsensitive : Qt::CaseSensitive) < 0;
    });
    QVariantList rows;
    for (const auto &[file, isFolder] : std::as_const(entries)) {
        rows.append(QVariantMap{
            {u"name"_s, file.fileName()}, {u"isFolder"_s, isFolder}, {u"size"_s, isFolder ? 0 : file.size()}});
    }
    return rows;
}

} // namespace

FolderListing::FolderListing(QObject *owner)
{
    setParent(owner);
    m_rereadDelay.setSingleShot(true);
    m_rereadDelay.setInterval(rereadDelay);
    connect(&m_reading, &QFutureWatcherBase::finished, this, [this] {
        m_loading = false;
        watch();
        take(m_reading.future().takeResult());
    });
    connect(&m_folderWatch, &QFileSystemWatcher::directoryChanged, this, [this] {
        if (!m_rereadDelay.isActive())
            m_rereadDelay.start();
    });
    connect(&m_rereadDelay, &QTimer::timeout, this, [this] { m_reading.isRunning() ? m_rereadDelay.start() : read(); });
}

void FolderListing::show(const QString &path, const QStringList &patterns, bool foldersFirst)
{
    if (!m_folderWatch.directories().isEmpty())
        m_folderWatch.removePaths(m_folderWatch.directories());
    m_rereadDelay.stop();

    m_path = path;
    m_patterns = patterns;
    m_foldersFirst = foldersFirst;
    m_loading = true;
    take({});
    read();
}

/// The watcher forgets a reading that is still under way. Each has a thread of its own: a drive that hangs keeps it,
/// and Qt's shared threads are few and waited for at the program's end.
void FolderListing::read()
{
    m_readSince = QDateTime::currentDateTimeUtc();
    QPromise<QVariantList> reading;
    reading.start();
    m_reading.setFuture(reading.future());
    std::thread([reading = std::move(reading), path = m_path, patterns = m_patterns,
                 foldersFirst = m_foldersFirst]() mutable {
        reading.addResult(folderRows(path, patterns, foldersFirst));
        reading.finish();
    }).detach();
}

/// Only a folder that has just answered: to watch one asks its drive as well. What came meanwhile is read again.
void FolderListing::watch()
{
    if (m_folderWatch.directories().isEmpty() && m_folderWatch.addPath(m_path) &&
        QFileInfo(m_path).lastModified() >= m_readSince)
        m_rereadDelay.start();
}

/// Giving back the rows of a large folder takes longer than a frame.
void FolderListing::take(QVariantList rows)
{
    QThreadPool::globalInstance()->start([former = replace(std::move(rows))]() mutable { former = {}; });
}

} // namespace kest::qtquick
