#include "remote/KestRemoteSingerStore.h"

#include "platform/SafeFiles.h"
#include "remote/RemoteSingerRules.h"
#include "rotation/SingerNames.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonDocument>

#include <algorithm>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumFileBytes = 1 << 20;
const QString schema = QStringLiteral("kest-remote-singers-v1");

QString utcNow()
{
    return QDateTime::currentDateTimeUtc().toString(Qt::ISODateWithMs);
}

/// The way from the top of a document down to the singers of a scope, taken apart for a change.
struct Branch
{
    Branch(const QJsonObject &document, const KestRemoteSingerScope &of) : scope(of), top(document)
    {
        profiles = step(top, u"profiles");
        profile = step(profiles, scope.profileId);
        venues = step(profile, u"venues");
        venue = step(venues, scope.venueId);
        singers = step(venue, u"singers");
    }

    QJsonObject joined(const QString &now)
    {
        venue[u"singers"] = singers;
        venues[scope.venueId] = venue;
        profile[u"venues"] = venues;
        profiles[scope.profileId] = profile;
        top[u"profiles"] = profiles;
        top[u"updatedAt"] = now;
        return top;
    }

    KestRemoteSingerScope scope;
    QJsonObject top, profiles, profile, venues, venue, singers;
    bool understood = true; ///< False when something else lies where an object belongs: joining would overwrite it.

private:
    QJsonObject step(const QJsonObject &parent, QStringView key)
    {
        const QJsonValue value = parent[key];
        understood = understood && (value.isObject() || value.isUndefined() || value.isNull());
        return value.toObject();
    }
};

QJsonObject newRecord(const NewRemoteSinger &singer, const QString &now)
{
    QJsonObject record{{QStringLiteral("name"), sanitizeRemoteText(singer.name, singerNameMaximumLength).simplified()},
                       {QStringLiteral("createdAt"), now},
                       {QStringLiteral("updatedAt"), now},
                       {QStringLiteral("source"), singer.source},
                       {QStringLiteral("venueRegular"), false},
                       {QStringLiteral("tags"), QJsonArray()}};
    setRemoteSingerCode(record, singer.code);
    if (singer.liveSingerId > 0)
        record[u"liveSingerId"] = singer.liveSingerId;
    return record;
}

QVariantMap singerRow(const QString &key, const QJsonObject &record, bool inRotation)
{
    const QStringList tags = record[u"tags"].toVariant().toStringList();
    return {{QStringLiteral("key"), key},
            {QStringLiteral("name"), record[u"name"].toString(key)},
            {QStringLiteral("hasCode"), hasRemoteSingerCode(record)},
            {QStringLiteral("source"), record[u"source"].toString()},
            {QStringLiteral("venueRegular"), record[u"venueRegular"].toBool()},
            {QStringLiteral("inRotation"), inRotation},
            {QStringLiteral("tags"), tags},
            {QStringLiteral("tagText"), tags.join(u", ")},
            {QStringLiteral("createdAt"), record[u"createdAt"].toString()},
            {QStringLiteral("updatedAt"), record[u"updatedAt"].toString()}};
}

} // namespace

QJsonObject emptyRemoteSingerDocument()
{
    return {{QStringLiteral("schema"), schema}};
}

QJsonObject scopeSingers(const QJsonObject &document, const KestRemoteSingerScope &scope)
{
    return Branch(document, scope).singers;
}

std::optional<QJsonObject> KestRemoteSingerStore::understoodDocument() const
{
    const FileContent file = readWholeFile(m_path, maximumFileBytes);
    if (file.state == FileContent::Missing || (file.state == FileContent::Read && file.bytes.isEmpty()))
        return emptyRemoteSingerDocument();
    const QJsonDocument document = QJsonDocument::fromJson(file.bytes);
    return document.isObject() ? std::optional(document.object()) : std::nullopt;
}

QJsonObject KestRemoteSingerStore::readRemoteSingerDocument() const
{
    return understoodDocument().value_or(emptyRemoteSingerDocument());
}

/// A file beyond the limit would never be read again, and everybody in it be forgotten.
bool KestRemoteSingerStore::writeRemoteSingerDocument(const QJsonObject &document) const
{
    QByteArray text = QJsonDocument(document).toJson(QJsonDocument::Indented);
    if (text.size() > maximumFileBytes)
        text = QJsonDocument(document).toJson(QJsonDocument::Compact);
    return text.size() <= maximumFileBytes && replaceWholeFile(m_path, text, FileReaders::OwnerOnly);
}

bool KestRemoteSingerStore::ensureRemoteSinger(const KestRemoteSingerScope &scope, const QString &name,
                                               const QString &code, const QString &source, int liveSingerId) const
{
    return ensureRemoteSingers(scope, {{name, code, source, liveSingerId}}).all;
}

KestRemoteSingerStore::Ensured KestRemoteSingerStore::ensureRemoteSingers(const KestRemoteSingerScope &scope,
                                                                          const QList<NewRemoteSinger> &wanted) const
{
    const std::optional<QJsonObject> document = understoodDocument();
    Branch branch(document.value_or(QJsonObject()), scope);
    if (!document || !branch.understood)
        return {wanted.isEmpty(), {}};

    const QJsonObject before = branch.singers;
    const QString now = utcNow();
    bool allNamed = true;
    for (const NewRemoteSinger &singer : wanted) {
        const QString key = normalizedSingerKey(singer.name);
        if (key.isEmpty())
            allNamed = false;
        else if (!branch.singers.contains(key))
            branch.singers.insert(key, newRecord(singer, now));
    }
    if (branch.singers.size() == before.size())
        return {allNamed, before};

    branch.top[u"schema"] = schema;
    branch.profile[u"name"] = scope.profileName;
    branch.venue[u"name"] = scope.venueName;
    return writeRemoteSingerDocument(branch.joined(now)) ? Ensured{allNamed, branch.singers} : Ensured{false, before};
}

bool KestRemoteSingerStore::updateSinger(const KestRemoteSingerScope &scope, const QString &key,
                                         const std::function<void(QJsonObject &)> &modifier) const
{
    Branch branch(readRemoteSingerDocument(), scope);
    QJsonObject record = branch.singers.value(key).toObject();
    if (record.isEmpty())
        return false;
    const QString now = utcNow();
    modifier(record);
    record[u"updatedAt"] = now;
    branch.singers[key] = record;
    return writeRemoteSingerDocument(branch.joined(now));
}

bool KestRemoteSingerStore::updateSingerCode(const KestRemoteSingerScope &scope, const QString &key,
                                             const QString &code) const
{
    return updateSinger(scope, key, [&](QJsonObject &record) { setRemoteSingerCode(record, code); });
}

bool KestRemoteSingerStore::updateSingerTags(const KestRemoteSingerScope &scope, const QString &key,
                                             const QString &tagText) const
{
    const QJsonArray tags = QJsonArray::fromStringList(parseRemoteSingerTags(tagText));
    return updateSinger(scope, key, [&](QJsonObject &record) { record[u"tags"] = tags; });
}

bool KestRemoteSingerStore::updateSingerVenueRegular(const KestRemoteSingerScope &scope, const QString &key,
                                                     bool regular) const
{
    return updateSinger(scope, key, [&](QJsonObject &record) { record[u"venueRegular"] = regular; });
}

bool KestRemoteSingerStore::removeSinger(const KestRemoteSingerScope &scope, const QString &key) const
{
    Branch branch(readRemoteSingerDocument(), scope);
    if (!branch.singers.contains(key))
        return false;
    branch.singers.remove(key);
    return writeRemoteSingerDocument(branch.joined(utcNow()));
}

QJsonObject KestRemoteSingerStore::venueRecord(const KestRemoteSingerScope &scope) const
{
    return Branch(readRemoteSingerDocument(), scope).venue;
}

QJsonObject KestRemoteSingerStore::singerRecord(const KestRemoteSingerScope &scope, const QString &name) const
{
    return scopeSingers(readRemoteSingerDocument(), scope).value(normalizedSingerKey(name)).toObject();
}

QVariantList KestRemoteSingerStore::scopeSingerRows(const KestRemoteSingerScope &scope,
                                                    const QSet<QString> &liveKeys) const
{
    const QJsonObject singers = scopeSingers(readRemoteSingerDocument(), scope);
    QList<QVariantMap> rows;
    for (auto singer = singers.begin(); singer != singers.end(); ++singer) {
        if (singer->isObject())
            rows.append(singerRow(singer.key(), singer->toObject(), liveKeys.contains(singer.key())));
    }
    const QString name = QStringLiteral("name");
    std::sort(rows.begin(), rows.end(), [&name](const QVariantMap &a, const QVariantMap &b) {
        return QString::localeAwareCompare(a[name].toString(), b[name].toString()) < 0;
    });
    return {rows.cbegin(), rows.cend()};
}

} // namespace kest::qtquick
