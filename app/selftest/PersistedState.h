#pragma once
#include <QJsonObject>

class QObject;

namespace kest::qtquick {

/// What must come back after the end of the program. One run leaves it in its data folder, and the next run compares
/// itself with it (docs/formats/workflow-report.md).

/// The window may be null.
QJsonObject persistedStateSnapshot(const QObject &operatorState, const QObject *window);

/// Leaves what the next run must find: the snapshot, at the volume with which every run begins.
bool writeExpectedState(QJsonObject snapshot);
/// Empty, and so equal to no snapshot, when the run before left nothing that can be read.
QJsonObject readExpectedState();

} // namespace kest::qtquick
