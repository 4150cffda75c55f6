#pragma once
#include <QByteArray>
#include <QJsonObject>
#include <QString>

namespace kest::qtquick {

/// Passwords of DJ profiles. The security document keeps one record for each protected profile, under the profile's id
/// in its "profiles"; a profile without one has no password.

constexpr int usualPasswordIterations = 50'000;

/// SHA-256 of the password as hexadecimal digits; empty for an empty one. The older format of records, and the owner's
/// password of the Session History.
QString legacyPasswordHash(const QString &password);
QString saltedPasswordHash(const QString &password, const QByteArray &salt, int iterations);

/// A new record with a salt of its own; empty for an empty password, which removes the record.
QJsonObject makePasswordRecord(const QString &password, int iterations = usualPasswordIterations);
bool matchesPasswordRecord(const QJsonObject &record, const QString &password);
/// True for a profile without a password, whatever is typed.
bool verifyProfilePassword(const QJsonObject &store, const QJsonObject &profile, const QString &password);
bool hasProfilePassword(const QJsonObject &store, const QString &profileId);

/// The record of a hash that earlier versions kept in the profile itself; empty when it is none.
QJsonObject legacyPasswordRecord(const QString &hash);

} // namespace kest::qtquick
