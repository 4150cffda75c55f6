// The archives of the event: what is kept before something else takes its place.
#include "base/Feedback.h"
#include "base/Literals.h"
#include "base/SessionTrace.h"
#include "kest_core.h"
#include "platform/DamagedFiles.h"
#include "playback/CurrentSong.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventSnapshot.h"
#include "recovery/RecoveryArchives.h"
#include "reports/SessionHistory.h"
#include "rotation/SessionTimeline.h"

#include <QDir>
#include <QFile>
#include <QTimer>

namespace kest::qtquick {

namespace {

/// Nobody reads a notice that appears earlier in a run.
constexpr auto splashTime = 5s;

bool archiveFiles(const EventRecoveryPaths &paths, QString &name)
{
    return archiveRecoverySession(paths, kest_recovery_limit_50(), quint64(kest_recovery_max_archive_bytes()), name);
}

} // namespace

bool EventRecovery::keepSavedEvent()
{
    QString name;
    if (!archiveStoredEvent(m_paths, name))
        return false;
    m_savedEventWaits = false;
    return true;
}

/// The first save of a night would replace an event that was neither restored nor discarded.
bool EventRecovery::claimSavedEvent()
{
    if (!m_savedEventWaits || keepSavedEvent())
        return true;
    protect(protectedMessage());
    announce();
    return false;
}

bool EventRecovery::archiveLiveEvent(QString &name)
{
    return archiveEventDocument(m_paths, eventRecoveryDocument(m_features), kest_recovery_limit_50(),
                                quint64(kest_recovery_max_archive_bytes()), name);
}

/// Afterwards both the running event and what lies on disk are in the archives. Usually they are the same.
bool EventRecovery::archiveCurrentSession(QString &name)
{
    if (m_features.currentSong->performance().currentPerformanceCompleted) {
        m_features.currentSong->fileCompletedPerformance(); // The night's last song has no next one to file it.
        refreshPublishedState();
    }
    const bool wasProtected = m_recoveryProtected;
    if (!flushRecoveryWriter(false))
        return false;
    save(true);
    if (!flushRecoveryWriter(!wasProtected))
        return false;
    if (!m_recoveryProtected)
        return archiveFiles(m_paths, name);
    if (!setUnarchivableFilesAside())
        return false;
    const bool saved = QFile::exists(m_paths.recoveryFile) || QFile::exists(m_paths.backupFile);
    if (saved && !archiveFiles(m_paths, name))
        return false;
    return (saved && !hasEventContent(m_features.core.get())) || archiveLiveEvent(name);
}

/// What no archive takes, such as an empty or oversized file or a pipe, stays where it is under another name.
bool EventRecovery::setUnarchivableFilesAside()
{
    return std::ranges::all_of(QStringList{m_paths.recoveryFile, m_paths.backupFile}, [](const QString &path) {
        const FileContent file = readWholeFile(path, kest_core_max_json_file_bytes());
        return file.state == FileContent::Missing || !file.bytes.isEmpty() || !setFileAside(path).isEmpty();
    });
}

/// The last run ended before it could do this itself.
void EventRecovery::archiveUnsavedEvent()
{
    QString name;
    if (!readEventRecovery(m_unsavedPaths).fileExists || !archiveStoredEvent(m_unsavedPaths, name))
        return;
    forgetUnsavedEvent();
    if (name.isEmpty())
        return;
    writeSessionTrace(u"recovery.unsaved.archive"_s, {{u"archive"_s, name}});
    QTimer::singleShot(splashTime, &m_notify, [this] {
        m_features.feedback->showToast(u"The last event could not be saved as usual; it is in the recovery archives"_s);
    });
}

void EventRecovery::forgetUnsavedEvent()
{
    m_unsavedWriter.reset();
    for (const QString &file :
         {m_unsavedPaths.recoveryFile, m_unsavedPaths.backupFile, m_unsavedPaths.recoveryFile + u".lock"_s})
        QFile::remove(file);
}

bool EventRecovery::removeSavedFiles()
{
    const auto remove = [](const QString &path) { return !QFile::exists(path) || QFile::remove(path); };
    if (!remove(m_paths.recoveryFile) || !remove(m_paths.backupFile))
        return false;
    m_savedEventWaits = false;
    return true;
}

void EventRecovery::archiveCurrentSessionAndStartFresh()
{
    if (!m_features.timeline->ensureEventEditable())
        return;
    const bool wasProtected = m_recoveryProtected;
    QString name;
    if (!archiveCurrentSession(name)) {
        tell(u"Could not verify a recovery archive; the current session was kept"_s);
        return;
    }
    if (wasProtected && !removeSavedFiles()) {
        tell(u"Session was archived, but its protected recovery files could not be cleared"_s);
        return;
    }
    m_recoveryProtected = false;
    beginFreshEvent();
    save(false); // the second save takes the ended event out of the backup as well
    if (!flushRecoveryWriter(true))
        return;
    report(u"Session archived as %1; started fresh"_s.arg(name));
    refreshRecoveryArchives();
    Q_EMIT m_notify.changed();
}

void EventRecovery::discardEventRecovery()
{
    if (!flushRecoveryWriter(false))
        return;
    stopAutosave();
    const bool removed = removeSavedFiles();
    m_recoveryAvailable = m_recoveryProtected = !removed;
    if (removed)
        report(u"Event recovery discarded"_s);
    else
        protect(u"Saved session could not be discarded; recovery files remain protected"_s);
    Q_EMIT m_notify.changed();
}

void EventRecovery::refreshRecoveryArchives()
{
    m_recoveryArchiveRows.clear();
    m_recoveryArchivePaths.clear();
    m_features.sessionHistory->forgetStoredSessions();
    const auto show = [this](const RecoveryArchiveListing &listing) {
        m_recoveryArchiveRows = listing.rows;
        m_recoveryArchivePaths = listing.paths;
        ++m_recoveryArchiveRevision;
        m_features.sessionHistory->storedSessionsListed();
        Q_EMIT m_notify.changed();
    };
    inBackground<RecoveryArchiveListing>(
        m_archiveListing,
        [paths = m_paths] {
            RecoveryArchiveListing listing;
            listRecoveryArchives(listing, paths.sessionHistoryFolder, true);
            listRecoveryArchives(listing, paths.archivesFolder, false);
            return listing;
        },
        show,
        [this, show](const QString &why) {
            say(why);
            show({});
        });
}

void EventRecovery::openRecoveryArchivesFolder()
{
    QDir().mkpath(m_paths.archivesFolder);
    openFolder(m_paths.archivesFolder, u"Opened recovery archives folder"_s);
}

} // namespace kest::qtquick
