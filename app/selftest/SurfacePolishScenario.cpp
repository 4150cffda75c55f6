// The small windows that are opened during a show, by pointer and keyboard, with a picture of each.
#include "base/Literals.h"
#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "playback/Transport.h"
#include "recovery/EventRecovery.h"
#include "remote/RemoteRequests.h"
#include "reports/HistoryPanel.h"
#include "selftest/Scenarios.h"
#include "selftest/Workflow.h"

#include <QQuickItem>
#include <QQuickWindow>

namespace kest::qtquick {

namespace {

QJsonObject observeSurfaces(Workflow &night)
{
    constexpr double compactRowHeight = 52;
    const auto isShown = [&night](const char *name) { return night.shownObject(name) != nullptr; };
    const auto *request = qobject_cast<QQuickItem *>(night.shownObject("remoteRequestRow0"));
    return {{"historySurfaceReady", isShown("historyExportButton")},
            {"pdfOptionsVisible", isShown("historyPdfOptions")},
            {"exportMenuVisible", isShown("historyExportMenu")},
            {"musicListVisible", isShown("polishPlaylistA") || isShown("polishPlaylistB")},
            {"remoteSurfaceReady", isShown("remotePolishList")},
            {"remoteMenuVisible", night.valueOf("remotePolishWindow", "childDialogOpen").toBool()},
            {"remoteRequestCount", night.operatorState.remoteRequests->remoteQueueRequestRows().size()},
            {"remoteCompact", request && request->height() <= compactRowHeight},
            {"remoteFailureShown", night.valueOf("remoteRequestRow1", "failed").toBool()},
            {"archiveSurfaceReady", isShown("polishArchiveList")},
            {"archiveCount", night.operatorState.recovery->recoveryArchiveRows().size()},
            {"restoreConfirmation", isShown("polishArchiveRestoreConfirmation")}};
}

void capture(Workflow &night, const QString &stepName, const QString &title, const QString &label)
{
    night.addStep(stepName, {}, [&night, title, label] { night.savePicture(night.bringToFront(title), label); });
}

std::function<void()> clicking(Workflow &night, const QString &name)
{
    return [&night, name] { night.clickShownItem(name); };
}

void exportTheHistory(Workflow &night)
{
    const QString title = u"Kest History"_s;
    Transport &transport = *night.operatorState.transport;
    night.addStep("Create a real history entry", {{"playback", "playing"}}, [&transport] {
        transport.setStartStopProtection(u"none"_s);
        transport.playQueueEntryNow(0);
    });
    night.addStep("Complete and advance the performance", {{"history", 1}}, [&transport] {
        transport.finishCurrentPlayback();
        transport.nextPerformance();
    });
    night.addStep("Show compact History",
                  {{"historyDialogVisible", true}, {"historySurfaceReady", true}, {"pdfOptionsVisible", false}},
                  night.calling("showHistoryDialog"));
    capture(night, "Capture History", title, ".history");
    night.addStep("Open Export menu with pointer", {{"exportMenuVisible", true}},
                  clicking(night, "historyExportButton"));
    night.addStep("Choose PDF and disclose only its options", {{"pdfOptionsVisible", true}},
                  clicking(night, "historyPdfExportItem"));
    capture(night, "Capture PDF options", title, ".pdf-options");
    night.addStep("Escape cancels options and keeps History open",
                  {{"pdfOptionsVisible", false}, {"historyDialogVisible", true}},
                  [&night, title] { night.sendKeyToWindow(title, Qt::Key_Escape); });
}

/// Only in the list, to be looked at: the event keeps its one request.
void showAFailedRequest(Workflow &night)
{
    night.awaitItem("remoteRequestRow0"); // the window fills its list last of all
    QObject *list = night.shownObject("remotePolishList");
    const QVariantList rows = night.operatorState.remoteRequests->remoteQueueRequestRows();
    if (!list || rows.isEmpty())
        return;
    QVariantMap waiting = rows.first().toMap();
    waiting["message"] = QString();
    QVariantMap failed = waiting;
    failed["state"] = u"failed"_s;
    failed["singer"] = u"Failed request fixture"_s;
    failed["message"] = u"The requested song is unavailable. Reconnect the media drive before retrying."_s;
    list->setProperty("model", QVariantList{waiting, failed});
}

void dismissTheRequest(Workflow &night)
{
    const QString title = u"Kest Remote Queue"_s;
    night.addStep("Open Remote Requests", {{"remoteQueueVisible", true}, {"remoteSurfaceReady", true}},
                  [&show = night.operatorState] {
                      show.music->hideFillerDialog();
                      show.remoteRequests->showRemoteQueue();
                  });
    night.addStep("Show compact Remote request and visible failure fixture",
                  {{"remoteCompact", true}, {"remoteFailureShown", true}}, [&night] { showAFailedRequest(night); });
    capture(night, "Capture normal and failed Remote rows", title, ".remote");
    night.addStep("Open request actions with pointer", {{"remoteMenuVisible", true}},
                  clicking(night, "remoteRequestActions0"));
    capture(night, "Capture request actions", title, ".remote-menu");
    night.addStep("Dismiss the real request using its menu", {{"remoteRequestCount", 0}},
                  clicking(night, "remoteRequestDismiss0"));
}

void declineToRestoreTheArchive(Workflow &night)
{
    const QString title = u"Session Properties"_s;
    night.addStep("Archive isolated show and open Sessions",
                  {{"archiveCount", 1}, {"sessionDialogVisible", true}, {"archiveSurfaceReady", true}},
                  [&show = night.operatorState] {
                      show.remoteRequests->hideRemoteQueue();
                      show.transport->stopPlayback();
                      show.recovery->saveEventRecovery();
                      show.recovery->archiveCurrentSessionAndStartFresh();
                      show.session->showSessionDialog();
                  });
    capture(night, "Capture compact archive row", title, ".sessions");
    night.addStep("Focus archive list before keyboard restoration", {}, [&night, title] {
        night.bringToFront(title);
        if (auto *list = qobject_cast<QQuickItem *>(night.shownObject("polishArchiveList"))) {
            list->setProperty("currentIndex", 0);
            list->forceActiveFocus();
        }
    });
    night.addStep("Enter still asks before restoring an archive", {{"restoreConfirmation", true}},
                  [&night, title] { night.sendKeyToWindow(title, Qt::Key_Return); });
    night.addStep("Cancel restoration without changing the live show", {{"restoreConfirmation", false}, {"singers", 0}},
                  [&night, title] { night.sendKeyToWindow(title, Qt::Key_Escape); });
}

} // namespace

void surfacePolish(Workflow &night, const NightClips &)
{
    night.extraObserver = [&night] { return observeSurfaces(night); };
    exportTheHistory(night);
    night.addStep("Open full Background Music playlist", {{"musicListVisible", true}}, [&show = night.operatorState] {
        show.history->hideHistoryDialog();
        show.music->showFillerDialog();
    });
    capture(night, "Capture Music", u"Kest Music"_s, ".music");
    dismissTheRequest(night);
    declineToRestoreTheArchive(night);
}

} // namespace kest::qtquick
