#pragma once
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// Appends one event to the session trace, the program's log of the night. Any thread may call; a failure to write is
/// never the caller's trouble. Event names are dotted lower-case ("session.start").
void writeSessionTrace(const QString &event, const QJsonObject &details = {});

/// This process's trace file; empty when there is no usable logs folder.
QString sessionTracePath();

} // namespace kest::qtquick
