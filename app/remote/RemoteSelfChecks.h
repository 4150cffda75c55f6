#pragma once
#include "remote/RemoteReply.h"
#include "remote/RemoteRequestLists.h"

namespace kest::qtquick {

/// What the built-in self-tests ask of the published rows. The first request row is the newest.

bool firstRemoteRequestStateIs(const QVariantList &requestRows, const QString &state);
/// A regular's request waits and can be added, and the queue has not grown.
bool checkRemoteRequestOutcome(const JsonReply &reply, const QVariantList &requestRows, qsizetype queueCount,
                               qsizetype queueCountBefore);
bool remoteRequestQueuedOnce(const QVariantList &requestRows, qsizetype queueCount, qsizetype queueCountBefore);
/// The first row of that singer is a regular's, or is not, as expected.
bool findRemoteSingerRow(const QVariantList &rows, const QString &singerKey, bool expected);
/// Store, rotation, queue and newest request agree that the singer is no regular.
bool checkVenueRegularRow(bool stored, const QVariantList &singerRows, const QVariantList &queueRows,
                          const QVariantList &requestRows, const QString &singerKey);
/// Neither a published row nor a kept body is left.
bool isEmptyRowList(const QVariantList &requestRows, const RemoteRequestLists &lists);

bool remoteQueueStatusListening(bool enabled, bool listening, const QString &statusText);
/// Some systems let two programs share a port, so listening counts too.
bool remoteQueueStatusFailed(bool enabled, bool listening, const QString &statusText);

} // namespace kest::qtquick
