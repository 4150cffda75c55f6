#pragma once
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// The session files of the earlier desktop shell (docs/formats/legacy-session.md).

/// An event-recovery document, or the reason why there is none.
struct LegacySession
{
    QJsonObject document;
    QString error;
};

/// Members that the conversion does not know ride along.
LegacySession convertLegacySession(const QJsonObject &legacy);
/// Reads, converts and validates. A pipe or a device is never opened for reading.
LegacySession readLegacySession(const QString &path);

} // namespace kest::qtquick
