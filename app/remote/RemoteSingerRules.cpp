#include "remote/RemoteSingerRules.h"

#include "base/SingerNames.h"
#include "profiles/ProfilePasswords.h"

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

} // namespace kest::qtquick
