// Bringing a saved event back. The running one stays until the saved one is complete.
#include "base/EventReader.h"
#include "base/Feedback.h"
#include "base/Literals.h"
#include "base/SessionTrace.h"
#include "desk/SessionIdentity.h"
#include "kest_core.h"
#include "library/MediaFolders.h"
#include "library/MediaIndexing.h"
#include "platform/DamagedFiles.h"
#include "platform/DriveAccess.h"
#include "playback/CurrentSong.h"
#include "playback/Seeking.h"
#include "playback/Volumes.h"
#include "recovery/EventRecovery.h"
#include "recovery/EventSnapshot.h"
#include "reports/Statistics.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"

#include <QDir>
#include <QFileInfo>
#include <QJsonDocument>
#include <QTimer>

#include <utility>

namespace kest::qtquick {

namespace {

QString notPreservedMessage()
{
    return u"Current session could not be preserved; archive restore was cancelled"_s;
}

} // namespace

/// Finds the damage that neither a restore would speak of nor an archive keep.
void EventRecovery::examineSavedFiles()
{
    const EventRecoveryRead saved = readEventRecovery(m_paths);
    if (!saved.ok || saved.usedBackup) {
        if (!settings.automaticallyLoadLastSession && !saved.newerSchema && QFileInfo::exists(m_paths.recoveryFile))
            noteDamagedFile(m_paths.recoveryFile);
        return;
    }
    if (!hasTypesOf(saved.document, eventRecoveryDocument(m_features)))
        copyFileAside(m_paths.recoveryFile);
    if (QJsonObject backup;
        !readRecoveryDocumentFile(m_paths.backupFile, backup) && QFileInfo::exists(m_paths.backupFile))
        setFileAside(m_paths.backupFile);
}

void EventRecovery::restoreSavedEvent(RestoreAs way)
{
    writeSessionTrace(u"recovery.restore.request"_s);
    if (!m_features.timeline->ensureEventEditable() || !flushRecoveryWriter(false))
        return;
    EventRecoveryRead saved = readEventRecovery(m_paths);
    if (!saved.ok) {
        writeSessionTrace(u"recovery.restore.unavailable"_s);
        const RecoveryAvailability verdict = eventRecoveryUnavailableMessage(saved.fileExists);
        m_recoveryAvailable = verdict.available;
        m_recoveryProtected = verdict.isProtected;
        report(m_protectionReason = verdict.message);
        Q_EMIT m_notify.changed();
        return;
    }
    // While the saved event is protected or another night's, or saving fails, the running one is nowhere else.
    const bool unsaved = m_recoveryProtected || m_savedEventWaits || !flushRecoveryWriter(true);
    QString archive;
    if (unsaved && hasEventContent(m_features.core.get()) && !archiveLiveEvent(archive)) {
        tell(notPreservedMessage());
        return;
    }
    if (way == RestoreAs::AtStartup)
        saved.document[u"musicVolume"_s] = m_features.volumes->masterVolumeAtStartup();
    const bool started = restoreEventRecoveryDocument(
        {.document = saved.document, .fromBackup = saved.usedBackup, .newerSchema = saved.newerSchema, .way = way});
    writeSessionTrace(u"recovery.restore.result"_s,
                      {{u"ok"_s, started}, {u"backup"_s, saved.usedBackup}, {u"protected"_s, m_recoveryProtected}});
}

void EventRecovery::restoreRecoveryArchive(int index)
{
    if (!m_features.timeline->ensureEventEditable() || !flushRecoveryWriter(false))
        return;
    if (index < 0 || index >= m_recoveryArchivePaths.size())
        return;
    const QString invalid = u"Selected recovery archive did not validate"_s;
    const QByteArray stored = readWholeFile(QDir(m_recoveryArchivePaths[index]).filePath(u"event-recovery.json"_s),
                                            kest_core_max_json_file_bytes())
                                  .bytes;
    const QJsonObject document = QJsonDocument::fromJson(stored).object();
    if (!isValidEventRecoveryDocument(document)) {
        tell(invalid);
        return;
    }
    if (!preserveBeforeReplacing()) {
        tell(notPreservedMessage());
        return;
    }
    if (!writeFileAtomically(m_paths.recoveryFile, stored) || !writeFileAtomically(m_paths.backupFile, stored)) {
        tell(invalid);
        return;
    }
    m_recoveryAvailable = true;
    m_recoveryProtected = false;
    if (!restoreEventRecoveryDocument({.document = document, .onFinished = [this] { refreshRecoveryArchives(); }}))
        refreshRecoveryArchives();
}

bool EventRecovery::preserveBeforeReplacing()
{
    QString archive;
    if (hasEventContent(m_features.core.get()))
        return archiveCurrentSession(archive);
    return (!m_recoveryProtected && !m_savedEventWaits) || keepSavedEvent();
}

bool EventRecovery::restoreEventRecoveryDocument(Restore restore)
{
    if (m_features.shuttingDown || m_features.mediaIndex->mediaIndexing() || isPreparingRestore() ||
        m_features.queueing->importedMediaCheckInProgress() || !flushRecoveryWriter(false))
        return false;
    stopAutosave();
    m_recoveryProtected = true;
    m_needsMediaFolder = false;
    restore.context = std::make_shared<RecoveryRestoreContext>();
    const QStringList folders = mediaFolderCandidates(restore.document.value(u"mediaFolder").toString(),
                                                      m_features.mediaFolders->mediaFolder());
    const auto finish = [this, restore](const QString &error) { onRecoveryMediaFolderLoaded(error, restore); };
    inBackground<QString>(
        m_restoreJob,
        [document = restore.document, context = restore.context, folders,
         indexFolder = MediaIndexing::fuzzyIndexDirectory(),
         withoutMediaFolder = restore.way == RestoreAs::AskedWithoutMediaFolder](const std::atomic_bool &cancelled) {
            return restoreEventRecoveryJob(document, *context, indexFolder, folders, withoutMediaFolder, cancelled);
        },
        finish, finish);
    tell(restoreStartMessage(restore.way == RestoreAs::AtStartup));
    return true;
}

void EventRecovery::onRecoveryMediaFolderLoaded(const QString &error, const Restore &restore)
{
    if (error.isEmpty()) {
        applyRestoredSession(restore);
        return;
    }
    if (restore.onFailed)
        return restore.onFailed(error);
    m_needsMediaFolder = restore.context->needsMediaFolder;
    protect(error, restore.context->missingFile);
    // Perhaps only the library was missing, as on a machine whose caches were emptied. It is built again, and an event
    // that nobody replaced meanwhile comes back with it.
    const auto folderIsThere = [folder = m_features.mediaFolders->mediaFolder()] { return QFileInfo(folder).isDir(); };
    if (event().songCount() == 0 && askDriveBriefly(false, folderIsThere)) {
        QTimer::singleShot(0, &m_notify, [this] {
            m_features.mediaIndex->whenRebuilt([this](const QJsonObject &) { restoreWithLibrary(); });
            m_features.mediaIndex->startMediaIndexing(m_features.mediaFolders->activeFolders(),
                                                      m_features.mediaIndex->fullMediaRefreshAtStartup(), false);
        });
    }
    Q_EMIT m_notify.changed();
}

void EventRecovery::restoreWithLibrary()
{
    QTimer::singleShot(0, &m_notify, [this] {
        if (!m_recoveryProtected || hasEventContent(m_features.core.get()))
            return;
        if (event().songCount() > 0 && !m_features.mediaIndex->mediaIndexing())
            restoreSavedEvent(RestoreAs::AtStartup);
        else // What has ended may be a scan from before the songs were there.
            m_features.mediaIndex->whenRebuilt([this](const QJsonObject &) { restoreWithLibrary(); });
    });
}

void EventRecovery::applyRestoredSession(const Restore &restore)
{
    SharedCore replaced = std::exchange(m_features.core, restore.context->core);
    m_features.statistics->clearEvent();
    m_features.timeline->eventReplaced();
    m_features.rotation->marks = restore.context->marks;
    takeMediaFolder(restore.context->mediaFolder);
    const RecoveryRestorePlan plan = applyRestorePlan(restore);
    // Ending an event prepares the next one, which may be a week away: that one begins when the program does.
    const QDateTime startedAt =
        hasEventContent(restore.document)
            ? QDateTime::fromString(restore.document[u"sessionStartedAt"].toString(), Qt::ISODateWithMs)
            : QDateTime();
    m_features.session->restore(normalizedSessionName(restore.document[u"sessionCustomName"].toString()),
                                startedAt.isValid() ? startedAt : QDateTime::currentDateTime());

    m_recoveryAvailable = true;
    m_savedEventWaits = false;
    m_recoveryProtected = restore.newerSchema;
    if (restore.newerSchema)
        m_protectionReason = newerSchemaMessage();
    if (restore.fromBackup && !restore.newerSchema) {
        setFileAside(m_paths.recoveryFile);
        writeFileAtomically(m_paths.recoveryFile, QJsonDocument(restore.document).toJson());
    }
    saveSoon();
    m_features.mediaIndex->eventRestored(std::move(replaced), restore.context->tracks);
    report(restore.newerSchema ? newerSchemaMessage() : restoreSummaryMessage(*restore.context, restore.fromBackup));
    if (!restore.context->absentFiles.isEmpty()) // the status line is soon another's
        m_features.feedback->showToast(m_recoveryStatus);
    announce();
    if (plan.restorePlaybackPosition && event().loadedSongId() > 0)
        m_features.seeking->restorePosition(plan.playbackPositionMilliseconds);
    if (restore.onFinished)
        restore.onFinished();
}

RecoveryRestorePlan EventRecovery::applyRestorePlan(const Restore &restore)
{
    const int savedId = restore.document[u"selectedSingerId"].toInt();
    const int singerId = restore.context->singerIds.value(savedId);
    const RecoveryRestorePlan plan =
        buildRecoveryRestorePlan(restore.document, event().singerIndex(singerId), eventMusic(m_features));
    m_features.rotation->selectSinger(plan.selectedSingerIndex);
    m_features.currentSong->performanceRestored(
        plan.currentPerformanceCompleted, plan.currentPerformanceHeardMilliseconds, plan.currentPerformanceBeganAt);
    applyEventMusic(m_features, plan.music);
    return plan;
}

/// The event's songs lie there, so it is where the library comes from now.
void EventRecovery::takeMediaFolder(const QString &folder)
{
    auto &folders = m_features.mediaFolders->settings;
    folders.mediaFolder = folder;
    const QString path = normalizedMediaFolderPath(folder);
    if (!path.isEmpty() && !folders.mediaFolders.contains(path))
        folders.mediaFolders.append(path);
    if (!path.isEmpty() && m_features.mediaFolders->activeFolders().isEmpty())
        folders.activeMediaFolders = {path};
}

} // namespace kest::qtquick
