#pragma once
#include "base/Feature.h"
#include "recovery/EventSnapshot.h"
#include "recovery/KestRecoveryWriter.h"
#include "recovery/RecoveryRestore.h"

#include <QDeadlineTimer>
#include <QString>
#include <QStringList>
#include <QVariant>

#include <functional>

class QTimer;

namespace kest::qtquick {

/// Keeps the running event safe and brings it back. No event leaves the disk or the program without a copy in the
/// archives, or in the venue that it came from.
///
/// The saved event is protected while it may not be overwritten: it could not be restored, or it is not ours to write.
/// The show goes on then and is saved beside it, for the archives: they take it when the program quits, or when it
/// starts again after a crash.
class EventRecovery : public Feature
{
public:
    EventRecovery(Features &features, OperatorSignals &notify);

    void start() override;
    void shutdown() override;
    /// Called once, when every feature has started: brings back the last event, or begins a fresh one.
    void continueLastNight();

    bool automaticallyLoadLastSession() const { return settings.automaticallyLoadLastSession; }
    void setAutomaticallyLoadLastSession(bool value);
    bool saveSessionOnQuit() const { return settings.saveSessionOnQuit; }
    void setSaveSessionOnQuit(bool value);
    QString recoveryStatus() const { return m_recoveryStatus; }
    bool recoveryAvailable() const { return m_recoveryAvailable; }
    bool recoveryProtected() const { return m_recoveryProtected; }
    /// The saved event waits for its media folder, and would come back without.
    bool recoveryNeedsMediaFolder() const { return m_recoveryProtected && m_needsMediaFolder; }

    /// Why the night is not being saved; empty while it is.
    QString recoveryWarning() const;

    // Saving
    /// Saves the event shortly after the last change, and never long after the first.
    void autosaveSoon();
    /// Hands the event to the writer without waiting, and without a word to the operator.
    void autosaveNow() { save(true); }
    /// The same, when a change waits for its save: quitting takes a while, and nothing may happen to it meanwhile.
    void saveWhatWaits();
    /// The same, but waits. True only when this very state is on disk; `why` is the writer's reason when it has one.
    [[nodiscard]] bool autosaveAndWait(QString &why);
    void saveEventRecovery();
    /// Waits until everything submitted is written. False when the event is not ours, or when success is required and
    /// the last write failed.
    bool flushRecoveryWriter(bool requireSuccess);
    void startNewEvent();
    /// Archives the running event, unless it is held elsewhere, ends it and lets `fill` make another; the Music plays
    /// on. The caller refreshes what is published. Says why when it refuses.
    bool replaceEvent(bool isHeldElsewhere, const std::function<void()> &fill);

    // May the event be changed?
    bool ownsEvent() const { return m_writer.available(); }
    /// False when another process owns the event; says so and protects the saved event.
    bool ensureEventOwned();
    bool isPreparingRestore() const { return m_restoreJob.isRunning(); }
    /// The guard of singer edits: skips a restore that is still running. Says why when it refuses.
    bool requireEditableSession();

    // Bringing back
    void restoreEventRecovery() { restoreSavedEvent(RestoreAs::Asked); }
    /// Songs whose files are away wait in the queue until they are back.
    void restoreWithoutMediaFolder() { restoreSavedEvent(RestoreAs::AskedWithoutMediaFolder); }
    void restoreRecoveryArchive(int index);
    bool importLegacySession(const QString &path);

    // Archives
    QVariantList recoveryArchiveRows() const { return m_recoveryArchiveRows; }
    /// Changes when a listing has arrived.
    int recoveryArchiveRevision() const { return m_recoveryArchiveRevision; }
    /// The folder of each row.
    const QStringList &recoveryArchivePaths() const { return m_recoveryArchivePaths; }
    void refreshRecoveryArchives();
    void archiveCurrentSessionAndStartFresh();
    void discardEventRecovery();
    void openRecoveryArchivesFolder();

    /// What stays between nights.
    struct Settings
    {
        bool automaticallyLoadLastSession = true;
        bool saveSessionOnQuit = true;
    } settings;

    SavedPerformances savedPerformances;

private:
    enum class RestoreAs { AtStartup, Asked, AskedWithoutMediaFolder };

    /// A restore under way.
    struct Restore
    {
        QJsonObject document;
        bool fromBackup = false;
        bool newerSchema = false; ///< The file to write to is a newer program's.
        RestoreAs way = RestoreAs::Asked;
        std::function<void()> onFinished;
        /// For a document that is not the saved event, so that its failure protects nothing.
        std::function<void(const QString &why)> onFailed;
        std::shared_ptr<RecoveryRestoreContext> context;
    };

    void save(bool unattended);
    void saveBesideProtected();
    void stopAutosave();
    void applyRecoverySaveResult(const KestRecoveryWriter::Result &result);
    void noteSaved(const KestRecoveryWriter::Result &result);
    void noteSaveFailed(const KestRecoveryWriter::Result &result);
    void beginFreshEvent();
    void clearRunningEvent();

    void report(const QString &text);
    void announce();
    void protect(const QString &reason, const QString &missingFile = {});

    bool keepSavedEvent();
    bool claimSavedEvent();
    bool archiveLiveEvent(QString &name);
    bool archiveCurrentSession(QString &name);
    bool preserveBeforeReplacing();
    bool removeSavedFiles();
    bool setUnarchivableFilesAside();
    void archiveUnsavedEvent();
    void forgetUnsavedEvent();

    void examineSavedFiles();
    void restoreSavedEvent(RestoreAs way);
    bool restoreEventRecoveryDocument(Restore restore);
    void onRecoveryMediaFolderLoaded(const QString &error, const Restore &restore);
    void restoreWithLibrary();
    void applyRestoredSession(const Restore &restore);
    RecoveryRestorePlan applyRestorePlan(const Restore &restore);
    void takeMediaFolder(const QString &folder);
    bool skipRestore();

    const EventRecoveryPaths m_paths;
    KestRecoveryWriter m_writer;
    const EventRecoveryPaths m_unsavedPaths; ///< Of the event that runs while the saved one is protected.
    std::optional<KestRecoveryWriter> m_unsavedWriter;
    QTimer *m_autosaveTimer = nullptr;
    QDeadlineTimer m_saveBy = QDeadlineTimer::Forever; ///< Set by the first change that is not saved yet.
    bool m_savingEnabled = false;
    qint64 m_lastSubmitted = 0;
    qint64 m_lastApplied = 0;
    QDeadlineTimer m_nextSavedTrace;

    QString m_recoveryStatus = u"Event recovery not saved"_s;
    bool m_recoveryAvailable = false;
    bool m_recoveryProtected = false;
    bool m_needsMediaFolder = false;
    QString m_protectionReason;
    QString m_saveFailure; ///< Of the last save; empty when that succeeded.
    QString m_announcedWarning;
    bool m_savedEventWaits = false; ///< The event on disk is an earlier run's, and nobody decided about it yet.

    LatestJob m_restoreJob;

    QVariantList m_recoveryArchiveRows;
    QStringList m_recoveryArchivePaths;
    int m_recoveryArchiveRevision = 0;
    LatestJob m_archiveListing;
};

} // namespace kest::qtquick
