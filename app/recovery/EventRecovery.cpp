#include "recovery/EventRecovery.h"

#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "desk/SessionIdentity.h"
#include "library/MediaIndexing.h"
#include "music/MusicDecks.h"
#include "platform/OwnerOnly.h"
#include "playback/CurrentSong.h"
#include "recovery/EventMusic.h"
#include "recovery/EventSnapshot.h"
#include "reports/Statistics.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"
#include "soundboard/Soundboard.h"

#include <QDir>
#include <QFileInfo>
#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr std::chrono::milliseconds autosaveDelay = 750ms;
constexpr auto longestUnsaved = 1500ms;
constexpr auto retryDelay = 3s;
constexpr auto savedTraceInterval = 30s;

EventRecoveryPaths unsavedEventPaths(EventRecoveryPaths paths)
{
    const QDir folder = QFileInfo(paths.recoveryFile).dir();
    paths.recoveryFile = folder.filePath(u"event-recovery.unsaved.json"_s);
    paths.backupFile = folder.filePath(u"event-recovery.unsaved.backup.json"_s);
    return paths;
}

} // namespace

EventRecovery::EventRecovery(Features &features, OperatorSignals &notify)
    : Feature(features, notify)
    , m_paths(eventRecoveryPaths())
    , m_writer(m_paths,
               [this](const KestRecoveryWriter::Result &result) {
                   QMetaObject::invokeMethod(
                       &m_notify,
                       [this, result] {
                           if (!m_features.shuttingDown)
                               applyRecoverySaveResult(result);
                       },
                       Qt::QueuedConnection);
               })
    , m_unsavedPaths(unsavedEventPaths(m_paths))
{}

void EventRecovery::start()
{
    m_autosaveTimer = new QTimer(&m_notify);
    m_autosaveTimer->setSingleShot(true);
    QObject::connect(m_autosaveTimer, &QTimer::timeout, &m_notify, [this] { save(true); });
}

void EventRecovery::continueLastNight()
{
    m_recoveryAvailable = QFileInfo::exists(m_paths.recoveryFile) || QFileInfo::exists(m_paths.backupFile);
    m_savedEventWaits = m_recoveryAvailable;
    if (m_recoveryAvailable)
        m_recoveryStatus = u"Event recovery available"_s;
    for (const QString &path :
         {m_paths.recoveryFile, m_paths.backupFile, m_paths.archivesFolder, m_paths.sessionHistoryFolder})
        closeToOthers(path);
    refreshPublishedState();
    if (m_recoveryAvailable && ownsEvent())
        examineSavedFiles();
    if (settings.automaticallyLoadLastSession && m_recoveryAvailable)
        restoreSavedEvent(RestoreAs::AtStartup);
    m_savingEnabled = true;
    if (ensureEventOwned()) // last, so that it is what the operator reads
        archiveUnsavedEvent();
}

void EventRecovery::shutdown()
{
    if (settings.saveSessionOnQuit && m_savingEnabled && !m_recoveryProtected)
        save(true);
    const bool saved = flushRecoveryWriter(true) && !m_recoveryProtected;
    if (saved || !ownsEvent() || !hasEventContent(m_features.core.get()))
        return;
    // Tonight is nowhere but in this process.
    QString archive;
    const bool archived = archiveLiveEvent(archive);
    if (archived && m_unsavedWriter)
        forgetUnsavedEvent();
    writeSessionTrace(u"recovery.quit.archive"_s, {{u"ok"_s, archived}, {u"archive"_s, archive}});
    qWarning("The event was not saved (%s). %s", qPrintable(recoveryWarning()),
             archived ? "It is kept in the recovery archives." : "It could not be archived either.");
}

void EventRecovery::setAutomaticallyLoadLastSession(bool value)
{
    change(settings.automaticallyLoadLastSession, value, &OperatorSignals::changed,
           value ? u"Last session will load automatically"_s : u"Automatic session loading disabled"_s);
}

void EventRecovery::setSaveSessionOnQuit(bool value)
{
    change(settings.saveSessionOnQuit, value, &OperatorSignals::changed,
           value ? u"Session will save when Kest closes"_s : u"Save on quit disabled"_s);
}

// --- What the operator is told ---------------------------------------------------------------------------------------

void EventRecovery::report(const QString &text)
{
    m_recoveryStatus = text;
    say(text);
}

void EventRecovery::announce()
{
    if (m_features.shuttingDown)
        return;
    Q_EMIT m_notify.recoveryStateChanged();
    if (const QString warning = recoveryWarning(); std::exchange(m_announcedWarning, warning) != warning)
        Q_EMIT m_notify.tonightBarRowsChanged();
    publishDerivedState();
}

void EventRecovery::protect(const QString &reason, const QString &missingFile)
{
    m_recoveryProtected = true;
    m_protectionReason = missingFile.isEmpty() ? reason : u"%1. Missing: %2"_s.arg(reason, missingFile);
    report(reason);
    m_features.feedback->showToast(reason);
}

QString EventRecovery::recoveryWarning() const
{
    if (isPreparingRestore())
        return {};
    return m_recoveryProtected ? m_protectionReason : m_saveFailure;
}

// --- Saving ----------------------------------------------------------------------------------------------------------

void EventRecovery::autosaveSoon()
{
    if (!m_savingEnabled || !ownsEvent() || isPreparingRestore() || m_features.shuttingDown)
        return;
    if (m_saveBy.isForever())
        m_saveBy.setRemainingTime(longestUnsaved);
    m_autosaveTimer->start(std::min(std::chrono::milliseconds(m_saveBy.remainingTime()), autosaveDelay));
}

void EventRecovery::saveWhatWaits()
{
    if (m_autosaveTimer->isActive())
        save(true);
}

void EventRecovery::stopAutosave()
{
    m_autosaveTimer->stop();
    m_saveBy = QDeadlineTimer::Forever;
}

void EventRecovery::saveEventRecovery()
{
    save(false);
}

void EventRecovery::save(bool unattended)
{
    if (isPreparingRestore() || !m_features.core || !ensureEventOwned())
        return;
    stopAutosave();
    if (m_recoveryProtected) {
        if (!unattended) {
            report(protectedMessage());
            Q_EMIT m_notify.changed();
        }
        return saveBesideProtected();
    }
    if (!claimSavedEvent())
        return saveBesideProtected();
    m_lastSubmitted = m_writer.submit(eventRecoveryDocument(m_features), unattended);
    if (!unattended)
        flushRecoveryWriter(true);
}

/// A crash must not cost a night whose predecessor was never sorted out.
void EventRecovery::saveBesideProtected()
{
    if (!m_unsavedWriter && !hasEventContent(m_features.core.get()))
        return;
    if (!m_unsavedWriter)
        m_unsavedWriter.emplace(m_unsavedPaths, nullptr);
    m_unsavedWriter->submit(eventRecoveryDocument(m_features), true);
}

bool EventRecovery::autosaveAndWait(QString &why)
{
    const qint64 before = m_lastSubmitted;
    autosaveNow();
    const KestRecoveryWriter::Result result = m_writer.waitForIdle();
    applyRecoverySaveResult(result);
    why = result.message;
    return m_lastSubmitted > before && result.generation == m_lastSubmitted && result.ok && !m_recoveryProtected;
}

bool EventRecovery::flushRecoveryWriter(bool requireSuccess)
{
    if (!ensureEventOwned())
        return false;
    const KestRecoveryWriter::Result result = m_writer.waitForIdle();
    applyRecoverySaveResult(result);
    return !requireSuccess || result.generation == 0 || result.ok;
}

void EventRecovery::applyRecoverySaveResult(const KestRecoveryWriter::Result &result)
{
    if (result.generation == 0 || result.generation < m_lastSubmitted || result.generation <= m_lastApplied)
        return;
    m_lastApplied = result.generation;
    recordTiming(u"Recovery.Write"_s, result.elapsedMilliseconds,
                 u"%1 singers, %2 queue"_s.arg(result.singerCount).arg(result.queueCount));
    if (result.ok)
        noteSaved(result);
    else
        noteSaveFailed(result);
    announce();
}

void EventRecovery::noteSaved(const KestRecoveryWriter::Result &result)
{
    m_recoveryAvailable = true;
    if (m_unsavedWriter)
        forgetUnsavedEvent();
    m_recoveryStatus = result.unattended ? u"Event recovery autosaved"_s : u"Event recovery saved"_s;
    if (const bool failedBefore = !std::exchange(m_saveFailure, {}).isEmpty(); failedBefore || !result.unattended)
        say(m_recoveryStatus);
    if (result.unattended && !m_nextSavedTrace.hasExpired())
        return;
    m_nextSavedTrace.setRemainingTime(savedTraceInterval);
    writeSessionTrace(
        u"recovery.saved"_s,
        {{u"automatic"_s, result.unattended}, {u"singers"_s, result.singerCount}, {u"queue"_s, result.queueCount}});
}

/// A disk that is full now may have room in a moment. The attempts that follow fail quietly: the warning stays in
/// sight.
void EventRecovery::noteSaveFailed(const KestRecoveryWriter::Result &result)
{
    const QString failure = u"Event recovery save failed: %1"_s.arg(result.message);
    if (result.isProtected)
        protect(failure);
    if (!m_features.shuttingDown)
        m_autosaveTimer->start(retryDelay);
    if (std::exchange(m_saveFailure, failure) == failure && result.unattended)
        return;
    report(failure);
    m_features.feedback->showToast(failure);
    writeSessionTrace(u"recovery.save.error"_s, {{u"error"_s, result.message}});
}

// --- May the event be changed? ---------------------------------------------------------------------------------------

bool EventRecovery::ensureEventOwned()
{
    if (m_writer.available())
        return true;
    protect(m_writer.statusText());
    announce();
    return false;
}

bool EventRecovery::requireEditableSession()
{
    if (m_features.shuttingDown || !m_features.core || !ensureEventOwned())
        return false;
    if (m_features.queueing->importedMediaCheckInProgress()) {
        tell(u"Checking imported media..."_s);
        return false;
    }
    return !isPreparingRestore() || skipRestore();
}

/// The first singer of the night is at the desk: what was to be restored goes to the archives instead.
bool EventRecovery::skipRestore()
{
    if (!keepSavedEvent()) {
        tell(u"Restoring session..."_s);
        return false;
    }
    m_restoreJob.cancel();
    m_recoveryProtected = false;
    report(u"Session restore skipped; keeping current event"_s);
    Q_EMIT m_notify.recoveryStateChanged();
    m_features.feedback->showToast(m_recoveryStatus);
    return true;
}

// --- A new event -----------------------------------------------------------------------------------------------------

void EventRecovery::startNewEvent()
{
    if (!m_features.timeline->ensureEventEditable() || !flushRecoveryWriter(false))
        return;
    if (m_recoveryProtected) {
        report(protectedMessage());
        announce();
        return;
    }
    QString archive;
    if (hasEventContent(m_features.core.get()) && !archiveCurrentSession(archive)) {
        tell(u"Could not verify a recovery archive; the current session was kept"_s);
        return;
    }
    beginFreshEvent();
}

bool EventRecovery::replaceEvent(bool isHeldElsewhere, const std::function<void()> &fill)
{
    if (!m_features.timeline->ensureEventEditable())
        return false;
    const bool ended = hasEventContent(m_features.core.get());
    const bool isPreserved = isHeldElsewhere && !m_recoveryProtected && !m_savedEventWaits;
    if ((!isPreserved && !preserveBeforeReplacing()) || (m_recoveryProtected && !removeSavedFiles())) {
        tell(u"Could not verify a recovery archive; the current session was kept"_s);
        return false;
    }
    m_recoveryProtected = false;
    // A name given before the first singer came is meant for what begins now.
    m_features.session->restore(ended ? QString() : m_features.session->sessionCustomName(),
                                QDateTime::currentDateTime());
    clearRunningEvent();
    fill();
    m_features.timeline->eventReplaced();
    m_features.currentSong->performanceRestored(false);
    if (event().songCount() != m_features.mediaIndex->songCount()) { // It brought songs from elsewhere.
        m_features.mediaIndex->raiseLibraryRevision();
        m_features.mediaIndex->readSongCount();
    }
    refreshRecoveryArchives();
    announce();
    return true;
}

void EventRecovery::clearRunningEvent()
{
    stopAutosave();
    m_features.statistics->recordWholeEvent();
    kest_core_reset_event(m_features.core.get());
    m_features.statistics->clearEvent();
    m_features.timeline->eventReplaced();
    m_features.rotation->marks = {};
    m_features.rotation->selectSinger(-1);
    m_features.currentSong->performanceUnloaded();
}

void EventRecovery::beginFreshEvent()
{
    clearRunningEvent();
    m_features.removedSingers->clearEvent();
    resetMusicForNewEvent(m_features);
    m_features.soundboardClips->stopSoundboard();
    m_features.session->clearEvent();
    say(u"Started a new event"_s);
    saveSoon();
    refreshPublishedState();
    save(true);
    flushRecoveryWriter(true);
}

} // namespace kest::qtquick
