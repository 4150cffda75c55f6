#include "remote/RemoteSingerRules.h"

#include "base/Literals.h"
#include "base/SingerNames.h"
#include "profiles/ProfilePasswords.h"

#include <QJsonDocument>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int codeLength = 6;
/// Few, because a PIN is checked on the GUI thread for every request of a phone.
constexpr int codeHashIterations = 1000;
constexpr int maximumTagLength = 32;
constexpr int maximumTags = 12;

} // namespace

bool isValidRemoteSingerCode(const QString &text)
{
    return text.size() == codeLength && std::ranges::all_of(text, [](QChar c) { return c >= u'0' && c <= u'9'; });
}

QString cutToCode(const QString &text)
{
    return sanitizeRemoteText(text, codeLength);
}

RemoteSingerCodeCheck checkRemoteSingerCodeConfirmation(const QString &code, const QString &confirmCode)
{
    const QString pin = cutToCode(code);
    if (!isValidRemoteSingerCode(pin))
        return {false, {}, u"Use a 6 digit code"_s};
    if (cutToCode(confirmCode) != pin)
        return {false, {}, u"The confirmation code does not match"_s};
    return {true, pin, {}};
}

QString remoteRequestSingerName(const QJsonObject &body)
{
    return sanitizeRemoteText(body[u"singer"].toString(body[u"name"].toString()), singerNameMaximumLength);
}

QString remoteRequestCode(const QJsonObject &body)
{
    return cutToCode(body[u"code"].toString());
}

QJsonObject remoteLoginCookie(const QByteArray &cookies)
{
    constexpr QByteArrayView name = "kestRemoteLogin=";
    for (const QByteArray &cookie : cookies.split(';')) {
        const QByteArray trimmed = cookie.trimmed();
        if (trimmed.startsWith(name))
            return QJsonDocument::fromJson(QByteArray::fromPercentEncoding(trimmed.sliced(name.size()))).object();
    }
    return {};
}

QStringList parseRemoteSingerTags(const QString &text)
{
    QStringList tags;
    for (const QString &part : text.split(u',', Qt::SkipEmptyParts)) {
        const QString tag = sanitizeRemoteText(part.simplified(), maximumTagLength);
        if (!tag.isEmpty() && !tags.contains(tag, Qt::CaseInsensitive))
            tags.append(tag);
        if (tags.size() == maximumTags)
            break;
    }
    return tags;
}

void setRemoteSingerCode(QJsonObject &record, const QString &code)
{
    record[u"code"] = QString();
    record.remove(u"codeHash");
    if (isValidRemoteSingerCode(code))
        record[u"codeHash"] = makePasswordRecord(code, codeHashIterations);
}

bool hasRemoteSingerCode(const QJsonObject &record)
{
    return isValidRemoteSingerCode(record[u"code"].toString()) || !record[u"codeHash"].toObject().isEmpty();
}

bool matchesRemoteSingerCode(const QJsonObject &record, const QString &code)
{
    if (!isValidRemoteSingerCode(code))
        return false;
    const QString plain = record[u"code"].toString();
    return isValidRemoteSingerCode(plain) ? plain == code : matchesPasswordRecord(record[u"codeHash"].toObject(), code);
}

QString remoteSingerCodeFingerprint(const QJsonObject &record)
{
    return record[u"code"].toString() + record[u"codeHash"][u"hash"].toString();
}

} // namespace kest::qtquick
