#include "library/MediaFolders.h"

#include "base/Feedback.h"
#include "library/MediaIndexing.h"
#include "platform/DriveAccess.h"
#include "playback/QueuedMedia.h"

#include <QDir>
#include <QFileInfo>
#include <QFileSystemWatcher>
#include <QTimer>
#include <QUrl>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr auto locationCheckInterval = 5s;
const QString missingMedia = u"Missing media"_s;

QString mediaPairKey(const QString &path, const QString &cdgPath)
{
    return path + QChar::Null + cdgPath;
}

QString missingFile(const QString &path, const QString &cdgPath)
{
    if (!QFileInfo::exists(path))
        return missingMedia;
    return cdgPath.isEmpty() || QFileInfo::exists(cdgPath) ? QString() : u"Missing CDG"_s;
}

QueueMediaIssues checkQueuedMedia(const QList<QueueEntry> &queue, const StopSign &stop)
{
    QueueMediaIssues issues;
    for (const QueueEntry &entry : queue) {
        if (stop)
            break;
        issues.insert(mediaPairKey(entry.song.path, entry.song.cdgPath),
                      missingFile(entry.song.path, entry.song.cdgPath));
    }
    return issues;
}

} // namespace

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

QString mediaFolderAttentionTextFor(const QString &folder, bool available)
{
    if (folder.trimmed().isEmpty())
        return u"Choose a media folder in Settings > Media"_s;
    return available ? QString() : u"Media folder unavailable - open Settings > Media"_s;
}

void MediaFolders::start()
{
    m_watcher = new QFileSystemWatcher(&m_notify);
    QObject::connect(m_watcher, &QFileSystemWatcher::directoryChanged, &m_notify,
                     [this] { refreshMediaLocationState(); });
    auto *timer = new QTimer(&m_notify);
    QObject::connect(timer, &QTimer::timeout, &m_notify, [this] {
        refreshMediaLocationState();
        refreshQueueMediaIssues(); // a guest's stick comes and goes unseen
    });
    timer->start(locationCheckInterval);
    refreshMediaLocationState();
}

// --- The list of folders ---------------------------------------------------------------------------------------------

QVariantList MediaFolders::mediaFolderSources() const
{
    QVariantList rows;
    for (const QString &path : settings.mediaFolders) {
        const QString name = QFileInfo(path).fileName();
        rows.append(QVariantMap{
            {u"index"_s, int(rows.size())},
            {u"path"_s, path},
            {u"name"_s, name.isEmpty() ? path : name},
            {u"active"_s, settings.activeMediaFolders.contains(path)},
            {u"primary"_s, path == settings.mediaFolder},
        });
    }
    return rows;
}

void MediaFolders::scanMediaFolder(const QString &folderPath)
{
    m_features.mediaIndex->rebuildMediaIndex(folderPath, true);
}

void MediaFolders::addMediaFolderSource(const QString &folderPath)
{
    const QString path = normalizedMediaFolderPath(folderPath);
    if (path.isEmpty() || QFileInfo(path).isFile()) { // anything may be dropped on the window
        refuse(u"Choose an existing media folder"_s);
        return;
    }
    if (!settings.mediaFolders.contains(path))
        settings.mediaFolders.append(path);
    if (!settings.activeMediaFolders.contains(path))
        settings.activeMediaFolders.append(path);
    choosePrimaryFolder();
    saveAndCheck();
    indexActiveFolders();
}

void MediaFolders::removeMediaFolderSource(int index)
{
    if (!isEditableSource(index))
        return;
    const QString path = settings.mediaFolders.takeAt(index);
    const bool wasActive = settings.activeMediaFolders.removeAll(path) > 0;
    if (settings.mediaFolder == path)
        choosePrimaryFolder();
    saveAndCheck();
    if (wasActive)
        indexActiveFolders(path);
}

void MediaFolders::updateMediaFolderSource(int index, const QString &folderPath)
{
    if (!isEditableSource(index))
        return;
    const QString path = normalizedMediaFolderPath(folderPath);
    const QString old = settings.mediaFolders.at(index);
    if (path.isEmpty()) {
        refuse(u"Choose an existing media folder"_s);
        return;
    }
    if (path == old)
        return;
    if (settings.mediaFolders.contains(path)) {
        refuse(u"Media source already exists"_s);
        return;
    }
    settings.mediaFolders[index] = path;
    const bool wasActive = settings.activeMediaFolders.removeAll(old) > 0;
    if (wasActive)
        settings.activeMediaFolders.append(path);
    if (settings.mediaFolder == old)
        settings.mediaFolder = wasActive ? path : settings.activeMediaFolders.value(0);
    saveAndCheck();
    if (wasActive)
        rebuildActiveMediaFolders(true);
}

void MediaFolders::setMediaFolderSourceActive(int index, bool active)
{
    if (!isEditableSource(index))
        return;
    const QString path = settings.mediaFolders.at(index);
    if (!active)
        settings.activeMediaFolders.removeAll(path);
    else if (!settings.activeMediaFolders.contains(path))
        settings.activeMediaFolders.append(path);
    choosePrimaryFolder();
    saveAndCheck();
    indexActiveFolders(active ? QString() : path);
}

void MediaFolders::rebuildActiveMediaFolders(bool)
{
    indexActiveFolders();
}

/// While a new index joins the library, the folders it belongs to stay as they are.
bool MediaFolders::isEditableSource(int index) const
{
    return index >= 0 && index < settings.mediaFolders.size() && !m_features.mediaIndex->mediaIndexing();
}

void MediaFolders::refuse(const QString &reason)
{
    m_features.feedback->showToast(reason);
    tell(reason);
}

void MediaFolders::choosePrimaryFolder()
{
    settings.mediaFolder = settings.activeMediaFolders.value(0, settings.mediaFolders.value(0));
}

void MediaFolders::saveAndCheck()
{
    saveSoon();
    refreshMediaLocationState();
    Q_EMIT m_notify.changed();
}

void MediaFolders::indexActiveFolders(const QString &left)
{
    if (!left.isEmpty() && activeFolders().isEmpty())
        m_features.mediaIndex->leaveLastFolder();
    else
        m_features.mediaIndex->startMediaIndexing(activeFolders(), true, true);
}

// --- Are the files there? --------------------------------------------------------------------------------------------

void MediaFolders::refreshMediaLocationState()
{
    if (m_features.shuttingDown || m_mediaLocationCheckInFlight)
        return;
    m_mediaLocationCheckInFlight = true;
    const QString folder = settings.mediaFolder.trimmed();
    inBackground<bool>(
        askingDrive([folder](const StopSign &) { return !folder.isEmpty() && QFileInfo(folder).isDir(); }),
        [this, folder](bool available) { applyMediaLocationState(folder, available); },
        [this](const QString &) { m_mediaLocationCheckInFlight = false; }); // the timer looks again
}

void MediaFolders::applyMediaLocationState(const QString &folder, bool available)
{
    m_mediaLocationCheckInFlight = false;
    if (folder != settings.mediaFolder.trimmed()) {
        refreshMediaLocationState();
        return;
    }
    // This folder has just answered. To watch another would ask its drive, which may hang.
    const QStringList watched = m_watcher->directories();
    for (const QString &path : watched) {
        if (!available || path != folder)
            m_watcher->removePath(path);
    }
    if (available && !watched.contains(folder))
        m_watcher->addPath(folder);
    const QString text = mediaFolderAttentionTextFor(folder, available);
    if (available == m_mediaFolderAvailable && text == m_mediaFolderAttentionText)
        return;
    m_mediaFolderAvailable = available;
    m_mediaFolderAttentionText = text;
    refreshQueueMediaIssues(); // the queued songs went or came back with their drive
    refreshDiagnostics();
    Q_EMIT m_notify.changed();
}

/// One check at a time: on a drive that hangs, more of them would only fill the lane.
void MediaFolders::refreshQueueMediaIssues()
{
    m_queueMediaCheckOwed = m_queueMediaCheck.isRunning();
    if (m_queueMediaCheckOwed || event().queueCount() == 0)
        return;
    inBackground<QueueMediaIssues>(
        m_queueMediaCheck,
        askingDrive([queue = event().queue()](const StopSign &stop) { return checkQueuedMedia(queue, stop); }),
        [this](const QueueMediaIssues &issues) { applyQueueMediaIssues(issues); },
        [](const QString &) {}); // the timer looks again
}

void MediaFolders::applyQueueMediaIssues(const QueueMediaIssues &issues)
{
    if (m_queueMediaCheckOwed)
        refreshQueueMediaIssues(); // for songs queued meanwhile
    bool different = false;
    bool cameBack = false;
    for (const auto &[song, issue] : issues.asKeyValueRange()) {
        const QString before = std::exchange(m_queueMediaIssues[song], issue);
        different |= before != issue;
        cameBack |= before == missingMedia && issue != missingMedia;
    }
    if (cameBack)
        m_features.queuedMedia->askAgain();
    const auto missing = std::count(issues.begin(), issues.end(), missingMedia);
    const bool missesSome = missing > 0 && missing < issues.size();
    different |= std::exchange(m_missesSomeQueuedMedia, missesSome) != missesSome;
    if (!different)
        return;
    refreshRotation(); // somebody else may come next
    Q_EMIT m_notify.changed();
}

bool MediaFolders::missesQueuedMedia(const QString &path, const QString &cdgPath) const
{
    return queueMediaIssue(path, cdgPath) == missingMedia;
}

QString MediaFolders::queueMediaIssue(const QString &path, const QString &cdgPath) const
{
    return m_queueMediaIssues.value(mediaPairKey(path, cdgPath));
}

} // namespace kest::qtquick
