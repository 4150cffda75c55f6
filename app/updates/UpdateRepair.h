#pragma once
#include "platform/ProcessLock.h"

#include <QJsonObject>
#include <QMap>
#include <QString>

#include <memory>

class QSettings;

namespace kest::qtquick {

/// What an update that did not finish left beside the event (docs/formats/update-records.md). A tool outside the
/// program does the repair; here it is only read.

/// True when a repair is pending and the show must stay closed; the message tells the operator why.
bool readUpdateRepairRecord(const QString &dataRoot, QString &message);

/// Whether the data kept in this event folder can be trusted: the report of --inspect-update-repair=.
QJsonObject inspectUpdateRepair(const QString &folder);

// The steps of the inspection

/// The lock that a running program holds for its event; null when it is not to be had.
std::unique_ptr<ProcessLock> acquireRepairRootLock(const QString &root, QString *error = nullptr);
/// True when a pending transaction is bound to an intact snapshot.
bool verifyUpdateRecoveryData(const QString &root, QString *error = nullptr);
/// True when the snapshot was taken of these files ("eventRecovery", "portableSettings", "profileSecurity") and store.
bool validateRetainedSourceLocations(const QString &snapshot, const QMap<QString, QString> &destinations,
                                     const QSettings &store, QString *error = nullptr);
/// Where a regular file lies or would lie, with the links of its folder resolved; empty for any other path.
QString canonicalPathWithin(const QString &path);

} // namespace kest::qtquick
