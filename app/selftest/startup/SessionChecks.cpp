// The event as a whole: confirming it, undoing, saving, archiving and looking back.
#include "selftest/startup/UiSmokeChecks.h"

#include "desk/SessionIdentity.h"
#include "music/MusicDecks.h"
#include "music/MusicPlaylists.h"
#include "platform/DataLocations.h"
#include "recovery/EventRecovery.h"
#include "reports/SessionHistory.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/SongQueue.h"
#include "rotation/SongQueueing.h"
#include "selftest/DemoEvent.h"

#include <QDirIterator>

namespace kest::qtquick {

namespace {

qsizetype singerCount(const KestQtQuickOperatorState &show)
{
    return show.rotation->singerRows().size();
}

qsizetype queueCount(const KestQtQuickOperatorState &show)
{
    return show.queue->queueRows().size();
}

/// A saved event as the earlier desktop program would have written it.
QJsonObject asLegacySession(QJsonObject event, const QString &musicTrack)
{
    event["version"] = 2;
    event.remove("schemaVersion");
    event.insert("mediaFolderPath", event.take("mediaFolder"));
    event["playbackPosition"] = 12.25;
    for (const char *list : {"queue", "history"}) {
        QJsonArray entries;
        for (const QJsonValue &value : event.value(list).toArray()) {
            QJsonObject entry = value.toObject();
            entry.insert("songPath", entry.take("path"));
            entries.append(entry);
        }
        event[list] = entries;
    }
    event["current"] = QJsonValue::Null;
    event["fillerTracks"] = QJsonArray{musicTrack};
    return event;
}

bool keepsAnEventForGood()
{
    QDirIterator files(QDir(isolatedDataRoot()).filePath("session-history"), {"event-recovery.json"}, QDir::AllEntries,
                       QDirIterator::Subdirectories);
    return files.hasNext() && files.nextFileInfo().isFile();
}

} // namespace

Verdict checkSessionReadiness(KestQtQuickOperatorState &show)
{
    waitForOperatorIdle(show);
    prepareUiSmokeFixture(show);
    const qsizetype singers = singerCount(show), queued = queueCount(show);
    int prompts = 0;
    const auto counting = QObject::connect(&show, &OperatorSignals::sessionConfirmationRequested, [&] { ++prompts; });

    const bool singerBlocked = !show.rotation->addSinger("Blocked Before Confirm") && singerCount(show) == singers;
    show.queueing->queueSearchResult(0, 0);
    const bool songBlocked = queueCount(show) == queued;
    show.music->loadFillerTrackToDeck(0, true);
    show.music->playPauseFillerDeckA();
    const bool musicBlocked = show.music->fillerDeckAStatus() == "paused";
    const bool promptShown = prompts > 2;

    QObject::disconnect(counting);
    show.session->confirmSessionReady();
    return {singerBlocked && songBlocked && musicBlocked && promptShown && show.session->sessionReadyConfirmed(),
            detailText("singer=%1 song=%2 music=%3 prompt=%4", singerBlocked, songBlocked, musicBlocked, promptShown)};
}

Verdict checkStateHistory(KestQtQuickOperatorState &show)
{
    show.music->stopFillerDecks();
    prepareUiSmokeFixture(show);
    const qsizetype queued = queueCount(show);
    const auto firstSingerIs = [&](const char *state) {
        return rowField(show.rotation->singerRows(), 0, "state") == state;
    };

    show.queue->removeQueueEntry(0);
    bool passed = queueCount(show) == queued - 1;
    show.timeline->undo();
    passed &= queueCount(show) == queued;
    show.timeline->redo();
    passed &= queueCount(show) == queued - 1;
    show.timeline->undo();

    show.rotation->updateSingerState(0, "Away");
    passed &= firstSingerIs("Away");
    show.timeline->undo();
    passed &= firstSingerIs("Ready");
    show.timeline->redo();
    return {passed && firstSingerIs("Away")};
}

Verdict checkRecovery(KestQtQuickOperatorState &show)
{
    prepareUiSmokeFixture(show);
    const qsizetype queued = queueCount(show);
    show.recovery->saveEventRecovery();
    show.queue->removeQueueEntry(0);
    show.recovery->restoreEventRecovery();
    waitForOperatorIdle(show);
    const bool restored = queueCount(show) == queued && singerCount(show) == 3 && !show.recovery->recoveryProtected();

    const QDir data(isolatedDataRoot());
    const QString track = data.filePath("offline/filler.mp3"), file = data.filePath("native-session.json");
    QJsonObject legacy = asLegacySession(readJsonReportFile(data.filePath("event-recovery.json")), track);
    const bool imported = writeJsonReportFile(file, legacy) && show.recovery->importLegacySession(file) &&
                          waitForOperatorIdle(show) && queueCount(show) == queued &&
                          show.playlists->fillerTracks() == QStringList{track};
    legacy["version"] = 999;
    const bool refused =
        writeJsonReportFile(file, legacy) && !show.recovery->importLegacySession(file) && queueCount(show) == queued;
    return {restored && imported && refused};
}

Verdict checkSessionArchive(KestQtQuickOperatorState &show)
{
    const auto archives = [&] { return show.recovery->recoveryArchiveRows(); };
    prepareUiSmokeFixture(show);
    waitForOperatorIdle(show);
    const qsizetype earlier = archives().size();
    show.recovery->archiveCurrentSessionAndStartFresh();
    const bool ready = waitForOperatorIdle(show);
    const bool archived = archives().size() > earlier && queueCount(show) == 0;
    show.recovery->restoreRecoveryArchive(0);
    const bool restored = waitForRotationCounts(show, 3, 3);
    return {ready && archived && restored && singerCount(show) == 3 && queueCount(show) >= 3,
            detailText("ready=%1 archived=%2 restored=%3 archives=%4 singers=%5 queue=%6", ready, archived, restored,
                       archives().size(), singerCount(show), queueCount(show))};
}

Verdict checkSessionHistory(KestQtQuickOperatorState &show)
{
    SessionHistory &audit = *show.sessionHistory;
    const auto sessionsWith = [&](const QString &text) {
        audit.setAuditSessionFilters(text, "today", 0, 0, {});
        waitForOperatorIdle(show);
        return audit.auditSessionRows().size();
    };
    audit.unlockAuditAdmin({});
    audit.refreshAuditSessions();
    waitForOperatorIdle(show);
    const bool live = !audit.auditSessionRows().isEmpty() && !audit.auditActionRows().isEmpty();
    audit.selectAuditSession(1);
    waitForOperatorIdle(show);
    const bool archived = audit.auditSessionRows().size() >= 2 && !audit.auditActionRows().isEmpty();
    const bool permanent = keepsAnEventForGood();

    const MediaSmokeTrack song = mediaSmokeFixture({}).primary;
    const bool today = sessionsWith({}) > 0 && audit.auditSessionDatePreset() == "today";
    const bool singer = sessionsWith(mediaSmokeDemoSingerNames().first()) >= 2;
    const bool title = sessionsWith(QString::fromUtf8(song.title)) >= 2;
    const bool artist = sessionsWith(QString::fromUtf8(song.artist)) >= 2;
    audit.clearAuditSessionFilters();
    waitForOperatorIdle(show);

    const Verdict verdict{
        live && archived && permanent && today && singer && title && artist,
        detailText("live=%1 archived=%2 permanent=%3 today=%4 singer=%5 title=%6 artist=%7 rows=%8 actions=%9", live,
                   archived, permanent, today, singer, title, artist, audit.auditSessionRows().size(),
                   audit.auditActionRows().size())};
    audit.hideAuditAdmin();
    return verdict;
}

} // namespace kest::qtquick
