// The archives of the event: what is kept before something else takes its place.
#include "base/Feedback.h"
#include "base/Literals.h"
#include "kest_core.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventSnapshot.h"
#include "recovery/RecoveryArchives.h"
#include "reports/SessionHistory.h"
#include "rotation/SessionTimeline.h"

#include <QDesktopServices>
#include <QDir>
#include <QFile>
#include <QUrl>

namespace kest::qtquick {

namespace {

bool archiveFiles(const EventRecoveryPaths &paths, QString &name)
{
    return archiveRecoverySession(paths, kest_recovery_limit_50(), quint64(kest_recovery_max_archive_bytes()), name);
}

} // namespace

/// Archives the event on disk, unless there is none or nothing happened in it.
bool EventRecovery::keepSavedEvent()
{
    const EventRecoveryRead saved = readEventRecovery(m_paths);
    const bool nothingToKeep = !saved.fileExists || (saved.ok && !saved.usedBackup && !hasEventContent(saved.document));
    QString name;
    if (!nothingToKeep && !archiveFiles(m_paths, name))
        return false;
    m_savedEventWaits = false;
    return true;
}

/// The first save of a night would replace an event that was neither restored nor discarded.
bool EventRecovery::claimSavedEvent()
{
    if (!m_savedEventWaits || keepSavedEvent())
        return true;
    m_recoveryProtected = true;
    report(u"Saved session is protected; restore, archive, or discard it first"_s);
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
    const bool wasProtected = m_recoveryProtected;
    if (!flushRecoveryWriter(false))
        return false;
    save(true);
    if (!flushRecoveryWriter(!wasProtected))
        return false;
    if (!m_recoveryProtected)
        return archiveFiles(m_paths, name);
    const bool saved = QFile::exists(m_paths.recoveryFile) || QFile::exists(m_paths.backupFile);
    const bool running = hasEventContent(m_features.core.get());
    return (saved || running) && (!saved || archiveFiles(m_paths, name)) && (!running || archiveLiveEvent(name));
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
        refuse(u"Could not verify a recovery archive; the current session was kept"_s);
        return;
    }
    if (wasProtected && !removeSavedFiles()) {
        refuse(u"Session was archived, but its protected recovery files could not be cleared"_s);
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
    report(removed ? u"Event recovery discarded"_s
                   : u"Saved session could not be discarded; recovery files remain protected"_s);
    Q_EMIT m_notify.changed();
}

void EventRecovery::refreshRecoveryArchives()
{
    m_recoveryArchiveRows.clear();
    m_recoveryArchivePaths.clear();
    m_features.sessionHistory->forgetStoredSessions();
    const int generation = ++m_recoveryArchiveGeneration;
    const QString rowsKey = u"rows"_s, pathsKey = u"paths"_s;
    inBackground(
        [paths = m_paths, rowsKey, pathsKey] {
            RecoveryArchiveListing listing;
            listRecoveryArchives(listing, paths.sessionHistoryFolder, true);
            listRecoveryArchives(listing, paths.archivesFolder, false);
            return QVariantMap{{rowsKey, listing.rows}, {pathsKey, listing.paths}};
        },
        [this, generation, rowsKey, pathsKey](const QVariantMap &result) {
            if (generation != m_recoveryArchiveGeneration)
                return;
            m_recoveryArchiveRows = result[rowsKey].toList();
            m_recoveryArchivePaths = result[pathsKey].toStringList();
            m_features.sessionHistory->storedSessionsListed();
            Q_EMIT m_notify.changed();
        });
}

void EventRecovery::openRecoveryArchivesFolder()
{
    QDir().mkpath(m_paths.archivesFolder);
    QDesktopServices::openUrl(QUrl::fromLocalFile(m_paths.archivesFolder));
    refuse(u"Opened recovery archives folder"_s);
}

} // namespace kest::qtquick
