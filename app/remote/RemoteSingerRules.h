#pragma once
#include <QJsonObject>
#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// A PIN is six ASCII digits.
bool isValidRemoteSingerCode(const QString &text);
/// At most 12 short tags from a text with commas; a tag that differs only in case is the same.
QStringList parseRemoteSingerTags(const QString &text);

/// A singer's record keeps a salted hash of the PIN. Anything but a PIN leaves it without one.
void setRemoteSingerCode(QJsonObject &record, const QString &code);
bool hasRemoteSingerCode(const QJsonObject &record);
bool matchesRemoteSingerCode(const QJsonObject &record, const QString &code);

} // namespace kest::qtquick
