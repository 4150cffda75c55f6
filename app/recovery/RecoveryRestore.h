#pragma once
#include "base/SharedCore.h"
#include "platform/DriveAccess.h"
#include "recovery/EventMusic.h"
#include "rotation/EventMarks.h"

#include <QHash>
#include <QJsonObject>
#include <QStringList>

#include <atomic>

namespace kest::qtquick {

/// Turning a saved event back into a live one. The event is built whole in a core of its own, off the GUI thread; the
/// running one is replaced only when every song, singer and performance came back.

/// What the background job hands to the adoption. Marks are kept by the new ids.
struct RecoveryRestoreContext
{
    SharedCore core;
    QByteArray tracks;         ///< The fingerprint of its library.
    QHash<int, int> singerIds; ///< From the saved event to the new one.
    EventMarks marks;
    int queuedCount = 0;
    int historyCount = 0;
    QString mediaFolder;           ///< Where its songs lie now.
    QStringList absentFiles;       ///< Of songs that came back all the same, and wait for their files.
    QString missingFile;           ///< What kept the event from coming back.
    bool needsMediaFolder = false; ///< It would come back without the songs of the media folder.
    std::chrono::milliseconds patience = drivePatience; ///< With a drive that may hang.
};

/// Where the saved event's songs may lie now, the likeliest first.
QStringList mediaFolderCandidates(const QString &savedFolder, const QString &currentFolder);

/// Puts singers, queue, loaded song and history into the context's core, which has its songs. Answers why it could not.
QString restoreEvent(const QJsonObject &document, RecoveryRestoreContext &context, const std::atomic_bool &cancelled);

/// The whole of it, library first. A media folder that is away as a whole may still be plugged in, so the event waits
/// for it, unless the operator wants it back without. A drive that does not answer counts as unplugged.
QString restoreEventRecoveryJob(const QJsonObject &document, RecoveryRestoreContext &context,
                                const QString &indexFolder, const QStringList &mediaFolders, bool withoutMediaFolder,
                                const std::atomic_bool &cancelled);

QString restoreStartMessage(bool atStartup);
QString restoreSummaryMessage(const RecoveryRestoreContext &context, bool fromBackup);

/// What the adoption takes from the document itself.
struct RecoveryRestorePlan
{
    int selectedSingerIndex = -1;
    double playbackPositionMilliseconds = 0;
    bool currentPerformanceCompleted = false;
    double currentPerformanceHeardMilliseconds = 0;
    double currentPerformanceBeganAt = 0;
    bool restorePlaybackPosition = false;
    EventMusic music;
};
/// The selected singer's new place is -1 when only the saved one is known. Music values that the document lacks stay.
RecoveryRestorePlan buildRecoveryRestorePlan(const QJsonObject &document, int mappedSingerIndex, const EventMusic &now);

} // namespace kest::qtquick
