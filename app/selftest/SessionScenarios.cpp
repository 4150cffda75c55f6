// Nights that look back: the show's name through saving, archiving and restoring, and the Session History's export.
#include "base/Literals.h"
#include "desk/SessionIdentity.h"
#include "recovery/EventRecovery.h"
#include "reports/SessionHistory.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueueing.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"

#include <QFile>
#include <QJsonDocument>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

const QString showName = u"Friday at the Legion"_s;

QJsonObject savedEvent()
{
    QFile file(eventRecoveryPaths().recoveryFile);
    return file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll()).object() : QJsonObject();
}

void overwriteSavedEvent(const QByteArray &bytes)
{
    QFile file(eventRecoveryPaths().recoveryFile);
    if (file.open(QIODevice::WriteOnly | QIODevice::Truncate))
        file.write(bytes);
}

// What is missing is left alone, and the step fails on what it expects.

void invoke(Workflow &night, const QString &name, const char *method)
{
    if (QObject *object = night.object(name))
        QMetaObject::invokeMethod(object, method);
}

void set(Workflow &night, const QString &name, const char *property, const QVariant &value)
{
    if (QObject *object = night.object(name))
        object->setProperty(property, value);
}

void renameInTheWindow(Workflow &night)
{
    night.addStep("Open Session Properties", {{"sessionDialogVisible", true}, {"renameReady", true}},
                  [&night] { night.operatorState.session->showSessionDialog(); });
    night.addStep("Open the rename editor", {{"renameVisible", true}},
                  [&night] { invoke(night, "sessionRenameButton", "clicked"); });
    night.addStep("Rename this show and persist its independent override",
                  {{"sessionCustomName", showName}, {"sessionDisplayName", showName}, {"savedCustomName", showName}},
                  [&night] {
                      set(night, "sessionNameField", "text", QString(u"  "_s + showName + u"  "_s));
                      invoke(night, "sessionRenameDialog", "accept");
                  });
}

void saveAndRestore(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    night.addStep("Queue a song before saving", {{"selectedQueue", 1}, {"durationSeconds", 42.863}},
                  [&show, clips] { show.queueing->addSongsToSinger({clips.shortClip}, 3); });
    night.addStep("Save populated event twice and confirm replacement succeeds",
                  {{"recoveryAvailable", true}, {"recoveryProtected", false}, {"statusText", "Event recovery saved"}},
                  [&show] {
                      show.recovery->saveEventRecovery();
                      show.recovery->saveEventRecovery();
                  });
    night.addStep("Change event then restore saved singers and queue",
                  {{"singers", 4},
                   {"totalQueue", 5},
                   {"selected", 3},
                   {"selectedQueue", 1},
                   {"queueOwnerMatches", true},
                   {"sessionCustomName", showName}},
                  [&show] {
                      show.rotation->addSinger("Unsaved Singer");
                      show.recovery->restoreEventRecovery();
                  });
    night.addStep("Recover from backup when primary file is corrupt",
                  {{"singers", 4},
                   {"totalQueue", 5},
                   {"selectedQueue", 1},
                   {"recoveryFromBackup", true},
                   {"recoveryProtected", false},
                   {"sessionCustomName", showName}},
                  [&show] {
                      overwriteSavedEvent("{broken");
                      show.recovery->restoreEventRecovery();
                  });
}

void archiveAndRestore(Workflow &night)
{
    auto &show = night.operatorState;
    const QJsonObject archivedName{
        {"sessionCustomName", "Archived Show"}, {"sessionDisplayName", "Archived Show"}, {"recoveryProtected", false}};
    night.addStep("Reset to the calculated name", {{"sessionCustomName", ""}, {"savedCustomName", ""}},
                  [&show] { show.session->renameSession({}); });
    night.addStep("Restore a renamed saved show", archivedName, [&show] {
        show.session->renameSession("Archived Show");
        show.recovery->restoreEventRecovery();
    });
    night.addStep("End Show archives the override and clears the live name",
                  {{"sessionCustomName", ""}, {"singers", 0}, {"archiveCount", 1}},
                  [&show] { show.recovery->archiveCurrentSessionAndStartFresh(); });
    night.addStep("Restore the archived show name", archivedName,
                  [&show] { show.recovery->restoreRecoveryArchive(0); });
    night.addStep("Legacy document without an override keeps its calculated default", {{"sessionCustomName", ""}},
                  [&show] {
                      QJsonObject document = savedEvent();
                      document.remove(u"sessionCustomName");
                      overwriteSavedEvent(QJsonDocument(document).toJson());
                      show.recovery->restoreEventRecovery();
                  });
}

} // namespace

void sessionRecovery(Workflow &night, const NightClips &clips)
{
    auto &show = night.operatorState;
    night.extraObserver = [&night, &show] {
        return QJsonObject{{"sessionCustomName", show.session->sessionCustomName()},
                           {"sessionDisplayName", show.session->sessionDisplayName()},
                           {"savedCustomName", savedEvent().value(u"sessionCustomName")},
                           {"archiveCount", show.recovery->recoveryArchiveRows().size()},
                           {"renameReady", night.object("sessionRenameButton") != nullptr},
                           {"renameVisible", night.valueOf("sessionRenameDialog", "visible").toBool()}};
    };
    renameInTheWindow(night);
    saveAndRestore(night, clips);
    archiveAndRestore(night);
    night.addStep("Give the next reset a custom name", {{"sessionCustomName", "Reset Me"}},
                  [&show] { show.session->renameSession("Reset Me"); });
    night.addStep("New show clears the previous override",
                  {{"sessionCustomName", ""}, {"savedCustomName", ""}, {"singers", 0}},
                  [&show] { show.recovery->startNewEvent(); });
    night.addStep("Show renamed Session Properties for visual review",
                  {{"sessionCustomName", "New Show"}, {"sessionDialogVisible", true}}, [&show] {
                      show.session->renameSession("New Show");
                      show.session->showSessionDialog();
                  });
    night.addStep("Capture Session Properties", {},
                  [&night] { night.savePicture(night.object("sessionWindow"), ".session"); });
}

void auditGcfExport(Workflow &night, const NightClips &)
{
    const QString panel = u"auditAdminPanel"_s;
    SessionHistory &history = *night.operatorState.sessionHistory;
    night.extraObserver = [&night, panel] {
        return QJsonObject{{"exportVisible", night.valueOf(panel, "exportDialogVisible").toBool()},
                           {"exportFormat", night.valueOf(panel, "exportFormat").toString()}};
    };
    night.addStep("Unlock isolated Session History", {{"auditAdminVisible", true}},
                  [&history] { history.unlockAuditAdmin({}); });
    night.addStep("Open report format selector", {{"exportVisible", true}, {"exportFormat", "csv"}},
                  [&night, panel] { invoke(night, panel, "openExportDialog"); });
    night.addStep("Select GCF report", {{"exportFormat", "gcf"}},
                  [&night, panel] { set(night, panel, "exportFormat", u"gcf"_s); });
    night.addStep("Capture GCF export dialog", {},
                  [&night, panel] { night.savePicture(night.object(panel), ".gcf-export"); });
    night.addStep("Select automatic format", {{"exportFormat", "auto"}},
                  [&night, panel] { set(night, panel, "exportFormat", u"auto"_s); });
    night.addStep("Capture auto export dialog", {},
                  [&night, panel] { night.savePicture(night.object(panel), ".auto-export"); });
    night.addStep("Close export dialog", {{"exportVisible", false}},
                  [&night, panel] { set(night, panel, "exportDialogVisible", false); });
    night.addStep("Close Session History", {{"auditAdminVisible", false}}, [&history] { history.hideAuditAdmin(); });
}

} // namespace kest::qtquick
