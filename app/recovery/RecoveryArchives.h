#pragma once
#include "recovery/EventRecoveryDocument.h"

#include <QSet>
#include <QStringList>
#include <QVariant>

namespace kest::qtquick {

/// Sealed copies of the saved event, taken before it is replaced or thrown away. Each also goes to the session history,
/// which keeps them all; here the oldest make room.

/// Archives the files as they lie on disk, readable or not. When only the backup is left, it is the event. The name of
/// the archive is known also when it fails.
bool archiveRecoverySession(const EventRecoveryPaths &paths, int maximumCount, quint64 maximumBytes, QString &name);
/// The same within the usual limits. Does nothing, and leaves the name empty, when there is no event or nothing
/// happened in it.
bool archiveStoredEvent(const EventRecoveryPaths &paths, QString &name);
/// Archives an event that is not on disk.
bool archiveEventDocument(const EventRecoveryPaths &paths, const QJsonObject &document, int maximumCount,
                          quint64 maximumBytes, QString &name);

/// Removes the oldest archives until both limits hold. The one named counts as the newest, whatever its time.
void pruneRecoveryArchives(const QString &archivesFolder, int maximumCount, quint64 maximumBytes,
                           const QString &newest = {});

/// What the session window shows of stored sessions, and the folder of each.
struct RecoveryArchiveListing
{
    QVariantList rows;
    QStringList paths;
    QSet<QString> seenNames;
};
/// Appends the sessions of the folder, newest first; a name that was listed before is left out.
void listRecoveryArchives(RecoveryArchiveListing &listing, const QString &folder, bool sessionHistory);

} // namespace kest::qtquick
