#pragma once
#include <QJsonArray>
#include <QJsonObject>
#include <QStringList>

namespace kest::qtquick {

/// Members of a JSON object that count only when they have the right type; the fallback stands in otherwise.
bool jsonBool(const QJsonObject &object, const QString &key, bool fallback);
double jsonDouble(const QJsonObject &object, const QString &key, double fallback);
/// Rounds half away from zero and stays within 32 bits.
int jsonInt(const QJsonObject &object, const QString &key, int fallback);
QString jsonString(const QJsonObject &object, const QString &key, const QString &fallback);
QJsonObject jsonObject(const QJsonObject &object, const QString &key);
/// The texts of an array; elements of other types are skipped.
QStringList jsonStringList(const QJsonObject &object, const QString &key);

/// Half away from zero, within 32 bits; a number that is none becomes 0.
int roundedInt(double value);

} // namespace kest::qtquick
