#include "remote/RemoteSingerRules.h"

#include "rotation/SingerNames.h"

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr int codeLength = 6;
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

QString remoteRequestSingerName(const QJsonObject &body)
{
    return sanitizeRemoteText(body[u"singer"].toString(body[u"name"].toString()), singerNameMaximumLength);
}

QString remoteRequestCode(const QJsonObject &body)
{
    return sanitizeRemoteText(body[u"code"].toString(), codeLength);
}

RemoteSingerIdentity remoteSingerIdentityForName(const QString &name, const SingerNameTest &exists,
                                                 const SingerNameTest &hasCode)
{
    RemoteSingerIdentity identity;
    identity.name = sanitizeRemoteText(name, singerNameMaximumLength);
    identity.exists = exists && exists(identity.name);
    identity.hasCode = identity.exists && hasCode && hasCode(identity.name);
    return identity;
}

RemoteSingerIdentity remoteSingerIdentityFromRequest(const QJsonObject &body, const SingerNameTest &exists,
                                                     const SingerNameTest &hasCode, const SingerCodeTest &codeMatches)
{
    RemoteSingerIdentity identity = remoteSingerIdentityForName(remoteRequestSingerName(body), exists, hasCode);
    identity.code = remoteRequestCode(body);
    identity.codeMatches = identity.exists && codeMatches && codeMatches(identity.name, identity.code);
    return identity;
}

} // namespace kest::qtquick
