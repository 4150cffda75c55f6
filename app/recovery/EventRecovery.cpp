#include "recovery/EventRecovery.h"

#include "base/Feedback.h"
#include "base/SessionTrace.h"
#include "diagnostics/Diagnostics.h"
#include "music/MusicDecks.h"
#include "operator/PublishedState.h"
#include "operator/SessionIdentity.h"
#include "playback/CurrentSong.h"
#include "recovery/EventMusic.h"
#include "recovery/EventSnapshot.h"
#include "reports/Statistics.h"
#include "rotation/RemovedSingers.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"
#include "settings/Settings.h"
#include "soundboard/Soundboard.h"

#include <QDateTime>
#include <QFileInfo>
#include <QTimer>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 autosaveDelay = 750;
constexpr qint64 longestUnsaved = 1500;
constexpr qint64 savedTraceInterval = 30000;

QString protectedMessage()
{
    return u"Saved session is protected; restore, archive, or discard it first"_s;
}

} // namespace

EventRecovery::EventRecovery(Features &features, OperatorSignals &notify)
    : Feature(features, notify)
    , m_paths(eventRecoveryPaths())
    , m_writer(m_paths, [this](const KestRecoveryWriter::Result &result) {
        QMetaObject::invokeMethod(
            &m_notify,
            [this, result] {
                if (!m_features.shuttingDown)
                    applyRecoverySaveResult(result);
            },
            Qt::QueuedConnection);
    })
{}

void EventRecovery::start()
{
    m_autosaveTimer = new QTimer(&m_notify);
    m_autosaveTimer->setSingleShot(true);
    QObject::connect(m_autosaveTimer, &QTimer::timeout, &m_notify, [this] { save(true); });

    m_recoveryAvailable = QFileInfo::exists(m_paths.recoveryFile) || QFileInfo::exists(m_paths.backupFile);
    m_savedEventWaits = m_recoveryAvailable;
    if (m_recoveryAvailable)
        m_recoveryStatus = u"Event recovery available"_s;
    m_features.published->refreshPublishedState();
    if (settings.automaticallyLoadLastSession && m_recoveryAvailable)
        restoreSavedEvent(true);
    m_savingEnabled = true;
    ensureEventOwned(); // last, so that it is what the operator reads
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
    writeSessionTrace(u"recovery.quit.archive"_s, {{u"ok"_s, archived}, {u"archive"_s, archive}});
}

void EventRecovery::setAutomaticallyLoadLastSession(bool value)
{
    change(settings.automaticallyLoadLastSession, value, &OperatorSignals::changed);
}

void EventRecovery::setSaveSessionOnQuit(bool value)
{
    change(settings.saveSessionOnQuit, value, &OperatorSignals::changed);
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
    if (m_recoveryProtected)
        Q_EMIT m_notify.tonightBarRowsChanged();
    m_features.published->publishDerivedState();
}

void EventRecovery::refuse(const QString &status)
{
    say(status);
    Q_EMIT m_notify.changed();
}

// --- Saving ----------------------------------------------------------------------------------------------------------

void EventRecovery::autosaveSoon()
{
    if (!m_savingEnabled || m_recoveryProtected || m_features.shuttingDown)
        return;
    if (!m_unsavedSince.isValid())
        m_unsavedSince.start();
    m_autosaveTimer->start(int(std::clamp<qint64>(longestUnsaved - m_unsavedSince.elapsed(), 0, autosaveDelay)));
}

void EventRecovery::stopAutosave()
{
    m_autosaveTimer->stop();
    m_unsavedSince.invalidate();
}

void EventRecovery::saveEventRecovery()
{
    save(false);
}

void EventRecovery::save(bool unattended)
{
    if (m_restoreInProgress || !m_features.core || !ensureEventOwned())
        return;
    stopAutosave();
    if (m_recoveryProtected) {
        if (!unattended) {
            report(protectedMessage());
            Q_EMIT m_notify.changed();
        }
        return;
    }
    if (!claimSavedEvent())
        return;
    m_lastSubmitted = m_writer.submit(eventRecoveryDocument(m_features), unattended);
    if (!unattended)
        flushRecoveryWriter(true);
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
    m_features.diagnostics->recordTimingMetric(
        u"Recovery.Write"_s, result.elapsedMilliseconds,
        u"%1 singers, %2 queue"_s.arg(result.singerCount).arg(result.queueCount));
    if (result.ok) {
        m_recoveryAvailable = true;
        if (result.unattended)
            m_recoveryStatus = u"Event recovery autosaved"_s;
        else
            report(u"Event recovery saved"_s);
        const qint64 now = QDateTime::currentMSecsSinceEpoch();
        if (!result.unattended || now - m_lastSavedTraceAt >= savedTraceInterval) {
            m_lastSavedTraceAt = now;
            writeSessionTrace(u"recovery.saved"_s, {{u"automatic"_s, result.unattended},
                                                    {u"singers"_s, result.singerCount},
                                                    {u"queue"_s, result.queueCount}});
        }
    } else {
        m_recoveryProtected = m_recoveryProtected || result.isProtected;
        report(u"Event recovery save failed: %1"_s.arg(result.message));
        writeSessionTrace(u"recovery.save.error"_s, {{u"error"_s, result.message}});
    }
    announce();
}

// --- May the event be changed? ---------------------------------------------------------------------------------------

bool EventRecovery::ensureEventOwned()
{
    if (m_writer.available())
        return true;
    m_recoveryProtected = true;
    report(m_writer.statusText());
    announce();
    return false;
}

bool EventRecovery::requireEditableSession()
{
    if (m_features.shuttingDown || !m_features.core || !ensureEventOwned())
        return false;
    if (m_features.queueing->importedMediaCheckInProgress()) {
        refuse(u"Checking imported media..."_s);
        return false;
    }
    return !m_restoreInProgress || skipRestore();
}

/// The first singer of the night is at the desk: what was to be restored goes to the archives instead.
bool EventRecovery::skipRestore()
{
    if (!keepSavedEvent()) {
        refuse(u"Restoring session..."_s);
        return false;
    }
    ++m_restoreGeneration;
    m_restoreInProgress = false;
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
        refuse(u"Could not verify a recovery archive; the current session was kept"_s);
        return;
    }
    beginFreshEvent();
}

void EventRecovery::beginFreshEvent()
{
    stopAutosave();
    kest_core_reset_event(m_features.core.get());
    m_features.statistics->clearEvent();
    m_features.removedSingers->clearEvent();
    m_features.timeline->resetTimelineHistory();
    m_features.rotation->marks = {};
    m_features.rotation->selectSinger(-1);
    m_features.currentSong->performanceUnloaded();
    resetMusicForNewEvent(m_features);
    m_features.soundboardClips->stopSoundboard();
    m_features.session->clearEvent();
    say(u"Started a new event"_s);
    m_features.settings->saveSettings();
    m_features.published->refreshPublishedState();
    save(true);
    flushRecoveryWriter(true);
}

} // namespace kest::qtquick
