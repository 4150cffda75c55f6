#pragma once
#include <QJsonObject>
#include <QString>
#include <QStringList>

namespace kest::qtquick {

/// A PIN is six ASCII digits.
bool isValidRemoteSingerCode(const QString &text);
/// What of a typed or sent text counts as the PIN.
QString cutToCode(const QString &text);

struct RemoteSingerCodeCheck
{
    bool ok = false;
    QString code;
    QString message; ///< Why not.
};
/// A new PIN and its repetition.
RemoteSingerCodeCheck checkRemoteSingerCodeConfirmation(const QString &code, const QString &confirmCode);

// Who a phone's request says it comes from
QString remoteRequestSingerName(const QJsonObject &body);
QString remoteRequestCode(const QJsonObject &body);

/// The login that a phone's browser sends along with every request, as the singers' page has stored it.
QJsonObject remoteLoginCookie(const QByteArray &cookies);

/// At most 12 short tags from a text with commas; a tag that differs only in case is the same.
QStringList parseRemoteSingerTags(const QString &text);

/// A singer's record keeps a salted hash of the PIN. Anything but a PIN leaves it without one.
void setRemoteSingerCode(QJsonObject &record, const QString &code);
bool hasRemoteSingerCode(const QJsonObject &record);
bool matchesRemoteSingerCode(const QJsonObject &record, const QString &code);
/// Changes whenever the PIN is set; empty without one. As secret as the record itself.
QString remoteSingerCodeFingerprint(const QJsonObject &record);

} // namespace kest::qtquick
