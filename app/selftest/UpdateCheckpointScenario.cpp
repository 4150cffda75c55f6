#include "base/Version.h"
#include "music/MusicDecks.h"
#include "platform/DataLocations.h"
#include "playback/Transport.h"
#include "recording/Recordings.h"
#include "recovery/EventRecoveryDocument.h"
#include "selftest/Scenarios.h"
#include "selftest/SelfTestSupport.h"
#include "selftest/Workflow.h"
#include "soundboard/Soundboard.h"
#include "updates/UpdateDataSnapshot.h"
#include "updates/UpdatePreparation.h"

#include <QDir>
#include <QSettings>

#include <algorithm>

namespace kest::qtquick {

namespace {

struct BlockedAttempt
{
    bool refused = false;
    QString error;
    bool fileRestored = false;
};

/// Prepares a restart while a folder stands in the place of the file.
BlockedAttempt prepareWithFileBlocked(Features &features, const QString &path)
{
    BlockedAttempt attempt;
    const QString preserved = path + ".update-test-preserved";
    if (!QFile::rename(path, preserved))
        return attempt;
    const bool blocked = QDir().mkdir(path);
    attempt.refused = blocked && !prepareForUpdateRestart(features, &attempt.error);
    attempt.fileRestored = (!blocked || QDir().rmdir(path)) && QFile::rename(preserved, path);
    return attempt;
}

bool namesThisBuildAndAllData(const QJsonObject &receipt)
{
    const QJsonObject components = receipt["components"].toObject();
    const QStringList required{"source-locations.json", "event-recovery.json", "portable-settings.json",
                               "profile-security.kest", "qt-settings.bin"};
    return receipt["installedVersion"] == appVersion() && components.size() <= required.size() + 1 &&
           std::ranges::all_of(required, [&](const QString &name) { return components.contains(name); });
}

bool namesThisRunsFiles(const QJsonObject &locations)
{
    return locations["schemaVersion"] == 1 &&
           locations["eventRecovery"] == QFileInfo(eventRecoveryPaths().recoveryFile).absoluteFilePath() &&
           locations["portableSettings"] == QFileInfo(portableSettingsFilePath()).absoluteFilePath() &&
           locations["qtSettings"]["fileName"] == QSettings().fileName();
}

QJsonObject checkpoint(Features &show)
{
    QString error;
    const bool saved = prepareForUpdateRestart(show, &error);
    return {{"checkpointSaved", saved}, {"checkpointError", error}};
}

QJsonObject blockedEventSave(Features &show)
{
    const BlockedAttempt attempt = prepareWithFileBlocked(show, eventRecoveryPaths().recoveryFile);
    return {{"failedSaveRejected", attempt.refused && !attempt.error.isEmpty()}, {"failedSaveError", attempt.error}};
}

QJsonObject blockedSettingsWrite(Features &show)
{
    const BlockedAttempt attempt = prepareWithFileBlocked(show, portableSettingsFilePath());
    return {
        {"settingsFailureRejected", attempt.refused && attempt.error == "Could not persist settings for this update"},
        {"settingsFailureError", attempt.error},
        {"settingsFixtureRestored", attempt.fileRestored}};
}

QJsonObject retry(Features &show)
{
    QString error;
    const bool saved = prepareForUpdateRestart(show, &error);
    return {{"settingsRetrySaved", saved}, {"settingsRetryError", error}};
}

QJsonObject dataSnapshot(Features &show)
{
    QString folder, error;
    const bool prepared = prepareUpdateDataSnapshot(show, folder, &error);
    return {
        {"dataSnapshotPrepared", prepared},
        {"dataSnapshotError", error},
        {"dataSnapshotReceiptValid", namesThisBuildAndAllData(readJsonReportFile(folder + u'/' + snapshotReceiptName))},
        {"sourceLocationsRecorded", namesThisRunsFiles(readJsonReportFile(folder + u'/' + snapshotLocationsName))}};
}

void stopEverything(Features &show)
{
    show.transport->stopPlayback();
    show.music->stopFillerDecks();
    show.soundboardClips->stopSoundboard();
    show.recordings->stopRecording();
}

} // namespace

void updateCheckpoint(Workflow &night, const NightClips &)
{
    const auto results = std::make_shared<QJsonObject>();
    night.extraObserver = [results] { return *results; };
    // Any background job makes the preparation refuse, so it follows the quiet in the same turn of the event loop.
    const auto atRest = [&night, results](QJsonObject (*attempt)(Features &)) {
        return [&night, results, attempt] {
            waitForOperatorIdle(night.operatorState);
            const QJsonObject found = attempt(night.operatorState);
            for (const QString &key : found.keys())
                results->insert(key, found[key]);
        };
    };
    night.addStep("Stopped show produces a durable update checkpoint", {{"checkpointSaved", true}},
                  [&night, save = atRest(checkpoint)] {
                      stopEverything(night.operatorState);
                      save();
                  });
    night.addStep("A failed save keeps the application running", {{"failedSaveRejected", true}},
                  atRest(blockedEventSave));
    night.addStep("Failed portable settings persistence denies an update",
                  {{"settingsFailureRejected", true}, {"settingsFixtureRestored", true}}, atRest(blockedSettingsWrite));
    night.addStep("Settings recovery admits the next update preparation", {{"settingsRetrySaved", true}},
                  atRest(retry));
    night.addStep(
        "Prepared update data is retained before shutdown",
        {{"dataSnapshotPrepared", true}, {"dataSnapshotReceiptValid", true}, {"sourceLocationsRecorded", true}},
        atRest(dataSnapshot));
}

} // namespace kest::qtquick
