#pragma once
#include <QJsonObject>
#include <QString>
#include <QStringList>

#include <functional>

namespace kest::qtquick {

/// A PIN is six ASCII digits.
bool isValidRemoteSingerCode(const QString &text);
/// At most 12 short tags from a text with commas; a tag that differs only in case is the same.
QStringList parseRemoteSingerTags(const QString &text);

/// The singer whom a phone's request names.
struct RemoteSingerIdentity
{
    QString name;
    QString code;
    bool exists = false;
    bool hasCode = false;
    bool codeMatches = false;
};
using SingerNameTest = std::function<bool(const QString &name)>;
using SingerCodeTest = std::function<bool(const QString &name, const QString &code)>;

QString remoteRequestSingerName(const QJsonObject &body);
QString remoteRequestCode(const QJsonObject &body);
/// A test that is not given answers no. About a singer who does not exist nothing more is asked.
RemoteSingerIdentity remoteSingerIdentityForName(const QString &name, const SingerNameTest &exists,
                                                 const SingerNameTest &hasCode);
RemoteSingerIdentity remoteSingerIdentityFromRequest(const QJsonObject &body, const SingerNameTest &exists,
                                                     const SingerNameTest &hasCode, const SingerCodeTest &codeMatches);

} // namespace kest::qtquick
