#include "remote/KestRemoteSingerStore.h"

#include "base/Clock.h"
#include "base/Literals.h"
#include "base/SingerNames.h"
#include "platform/DamagedFiles.h"
#include "remote/RemoteReply.h"
#include "remote/RemoteSingerRules.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonDocument>

#include <algorithm>
#include <utility>

namespace kest::qtquick {

namespace {

constexpr qint64 maximumFileBytes = 4 << 20;
/// Of this, newcomers from the phones may fill so much.
constexpr qint64 maximumBytesForPhones = 1 << 20;
const QString schema = u"kest-remote-singers-v1"_s;
const QString sourceRemote = u"remote"_s;
const QString neverAsked = u"neverAsked"_s;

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

/// Whether it is missing, or an object whose members all pass.
bool isObjectOf(const QJsonValue &value, const std::function<bool(const QJsonValue &)> &passes)
{
    const QJsonObject members = value.toObject();
    return hasTypesOf(value, QJsonObject()) &&
           std::all_of(members.begin(), members.end(),
                       [&](const QJsonValue &member) { return member.isObject() && passes(member); });
}

bool hasSoundTypes(const QJsonObject &document)
{
    const QJsonObject record{{u"name"_s, u""_s},
                             {u"code"_s, u""_s},
                             {u"codeHash"_s, QJsonObject()},
                             {u"tags"_s, QJsonArray()},
                             {u"venueRegular"_s, false}};
    const auto isSinger = [&](const QJsonValue &singer) { return hasTypesOf(singer, record); };
    const auto isVenue = [&](const QJsonValue &venue) { return isObjectOf(venue[u"singers"], isSinger); };
    return isObjectOf(document[u"profiles"],
                      [&](const QJsonValue &profile) { return isObjectOf(profile[u"venues"], isVenue); });
}

QJsonObject newRecord(const NewRemoteSinger &singer, const QString &now)
{
    QJsonObject record{{u"name"_s, sanitizeRemoteText(singer.name, singerNameMaximumLength).simplified()},
                       {u"createdAt"_s, now},
                       {u"updatedAt"_s, now},
                       {u"source"_s, singer.source},
                       {u"venueRegular"_s, false},
                       {u"tags"_s, QJsonArray()}};
    setRemoteSingerCode(record, singer.code);
    if (singer.source == sourceRemote)
        record[neverAsked] = true;
    if (singer.liveSingerId > 0)
        record[u"liveSingerId"] = singer.liveSingerId;
    return record;
}

struct Newcomer
{
    QString createdAt;
    QString profileId;
    QString venueId;
    QString key;
    qsizetype bytes = 0;
};

/// Of every profile and venue, the oldest first.
QList<Newcomer> newcomers(const QJsonObject &document)
{
    QList<Newcomer> logins;
    const QJsonObject profiles = document[u"profiles"].toObject();
    for (auto profile = profiles.begin(); profile != profiles.end(); ++profile) {
        const QJsonObject venues = profile.value()[u"venues"].toObject();
        for (auto venue = venues.begin(); venue != venues.end(); ++venue) {
            const QJsonObject singers = venue.value()[u"singers"].toObject();
            for (auto singer = singers.begin(); singer != singers.end(); ++singer) {
                if (singer.value()[neverAsked].toBool())
                    logins.append({singer.value()[u"createdAt"].toString(), profile.key(), venue.key(), singer.key(),
                                   compactJson(singer.value().toObject()).size() + singer.key().toUtf8().size()});
            }
        }
    }
    std::ranges::sort(logins, {}, &Newcomer::createdAt);
    return logins;
}

/// Removes newcomers until they keep to their part and the document can be stored. False when that is not enough.
bool makeRoom(QJsonObject &document, const QSet<QString> &waitingKeys, const QString &now)
{
    const qint64 size = compactJson(document).size();
    if (size <= maximumBytesForPhones)
        return true;
    const QList<Newcomer> logins = newcomers(document);
    qint64 ofNewcomers = 0;
    for (const Newcomer &login : logins)
        ofNewcomers += login.bytes;
    qint64 surplus = std::max(ofNewcomers - maximumBytesForPhones, size - maximumFileBytes);
    if (surplus <= 0)
        return true;
    for (const Newcomer &login : logins) {
        if (login.createdAt == now)
            break; // it is the one that wants the room
        if (waitingKeys.contains(login.key))
            continue;
        Branch branch(document, {login.profileId, {}, login.venueId, {}});
        branch.singers.remove(login.key);
        document = branch.joined(now);
        surplus -= login.bytes;
        if (surplus <= 0)
            return true;
    }
    return false;
}

QVariantMap singerRow(const QString &key, const QJsonObject &record, bool inRotation)
{
    const QStringList tags = record[u"tags"].toVariant().toStringList();
    return {{u"key"_s, key},
            {u"name"_s, record[u"name"].toString(key)},
            {u"hasCode"_s, hasRemoteSingerCode(record)},
            {u"source"_s, record[u"source"].toString()},
            {u"venueRegular"_s, record[u"venueRegular"].toBool()},
            {u"inRotation"_s, inRotation},
            {u"tags"_s, tags},
            {u"tagText"_s, tags.join(u", ")},
            {u"createdAt"_s, record[u"createdAt"].toString()},
            {u"updatedAt"_s, record[u"updatedAt"].toString()}};
}

} // namespace

QJsonObject remoteSingerScopeJson(const KestRemoteSingerScope &scope)
{
    return {{u"profileId"_s, scope.profileId},
            {u"profileName"_s, scope.profileName},
            {u"venueId"_s, scope.venueId},
            {u"venueName"_s, scope.venueName}};
}

QJsonObject emptyRemoteSingerDocument()
{
    return {{u"schema"_s, schema}};
}

QJsonObject scopeSingers(const QJsonObject &document, const KestRemoteSingerScope &scope)
{
    return Branch(document, scope).singers;
}

bool isNewcomer(const QJsonObject &record)
{
    return record[neverAsked].toBool();
}

void welcome(QJsonObject &record)
{
    record.remove(neverAsked);
}

QList<RemoteSingerRow> scopeSingerRows(const QJsonObject &singers, const QSet<QString> &liveKeys)
{
    QList<RemoteSingerRow> rows;
    for (auto singer = singers.begin(); singer != singers.end(); ++singer) {
        if (!singer->isObject())
            continue;
        const QString key = singer.key();
        const QJsonObject record = singer->toObject();
        rows.append({key, record[u"name"].toString(key), singerRow(key, record, liveKeys.contains(key))});
    }
    std::ranges::sort(rows, [](const RemoteSingerRow &a, const RemoteSingerRow &b) {
        return QString::localeAwareCompare(a.name, b.name) < 0;
    });
    return rows;
}

std::optional<QJsonObject> KestRemoteSingerStore::understoodDocument() const
{
    const auto understand = [this](const QByteArray &bytes) {
        if (bytes == m_knownBytes)
            return true;
        const QJsonDocument document = QJsonDocument::fromJson(bytes);
        if (!document.isObject() && !bytes.isEmpty())
            return false;
        m_knownBytes = bytes;
        m_knownDocument = bytes.isEmpty() ? emptyRemoteSingerDocument() : document.object();
        if (!std::exchange(m_typesChecked, true) && !hasSoundTypes(m_knownDocument))
            copyFileAside(m_path);
        return true;
    };
    const FileContent::State state = readOrSetAside(m_path, maximumFileBytes, understand);
    if (state == FileContent::Missing)
        return emptyRemoteSingerDocument();
    return state == FileContent::Read ? std::optional(m_knownDocument) : std::nullopt;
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
    if (text.size() > maximumFileBytes || !replaceWholeFile(m_path, text, FileReaders::OwnerOnly))
        return false;
    m_knownBytes = text;
    m_knownDocument = document;
    return true;
}

bool KestRemoteSingerStore::ensureRemoteSinger(const KestRemoteSingerScope &scope, const QString &name,
                                               const QString &code, const QString &source, int liveSingerId) const
{
    return ensureRemoteSingers(scope, {{name, code, source, liveSingerId}}).all;
}

KestRemoteSingerStore::Ensured KestRemoteSingerStore::ensureRemoteSingers(const KestRemoteSingerScope &scope,
                                                                          const QList<NewRemoteSinger> &wanted,
                                                                          const QSet<QString> &waitingKeys) const
{
    const std::optional<QJsonObject> document = understoodDocument();
    Branch branch(document.value_or(QJsonObject()), scope);
    if (!document || (!branch.understood && copyFileAside(m_path).isEmpty()))
        return {wanted.isEmpty(), {}};

    const QJsonObject before = branch.singers;
    const QString now = utcStamp();
    bool allNamed = true, changed = false;
    for (const NewRemoteSinger &singer : wanted) {
        const QString key = normalizedSingerKey(singer.name);
        const QJsonValue known = std::as_const(branch.singers)[key];
        const bool claims = singer.source == sourceRemote;
        if (key.isEmpty()) {
            allNamed = false;
        } else if (known.isUndefined()) {
            branch.singers.insert(key, newRecord(singer, now));
            changed = true;
        } else if (!claims && known[neverAsked].toBool()) {
            QJsonObject record = known.toObject();
            welcome(record);
            branch.singers.insert(key, record);
            changed = true;
        }
    }
    if (!changed)
        return {allNamed, before};

    branch.top[u"schema"] = schema;
    branch.profile[u"name"] = scope.profileName;
    branch.venue[u"name"] = scope.venueName;
    QJsonObject joined = branch.joined(now);
    const bool stored = makeRoom(joined, waitingKeys, now) && writeRemoteSingerDocument(joined);
    return stored ? Ensured{allNamed, scopeSingers(joined, scope)} : Ensured{false, before};
}

bool KestRemoteSingerStore::updateSinger(const KestRemoteSingerScope &scope, const QString &key,
                                         const std::function<void(QJsonObject &)> &modifier) const
{
    Branch branch(readRemoteSingerDocument(), scope);
    QJsonObject record = branch.singers.value(key).toObject();
    if (record.isEmpty())
        return false;
    const QString now = utcStamp();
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
    return updateSinger(scope, key, [&](QJsonObject &record) {
        record[u"tags"] = tags;
        welcome(record);
    });
}

bool KestRemoteSingerStore::updateSingerVenueRegular(const KestRemoteSingerScope &scope, const QString &key,
                                                     bool regular) const
{
    return updateSinger(scope, key, [&](QJsonObject &record) {
        record[u"venueRegular"] = regular;
        welcome(record);
    });
}

bool KestRemoteSingerStore::removeSinger(const KestRemoteSingerScope &scope, const QString &key) const
{
    Branch branch(readRemoteSingerDocument(), scope);
    if (!branch.singers.contains(key))
        return false;
    branch.singers.remove(key);
    return writeRemoteSingerDocument(branch.joined(utcStamp()));
}

bool KestRemoteSingerStore::copySingers(const KestRemoteSingerScope &from, const KestRemoteSingerScope &to) const
{
    const std::optional<QJsonObject> document = understoodDocument();
    Branch branch(document.value_or(QJsonObject()), to);
    if (!document || !branch.understood)
        return false;
    QJsonObject singers = scopeSingers(*document, from);
    for (auto present = branch.singers.constBegin(); present != branch.singers.constEnd(); ++present)
        singers[present.key()] = *present;
    if (singers == branch.singers)
        return true;
    branch.singers = singers;
    branch.profile[u"name"] = to.profileName;
    branch.venue[u"name"] = to.venueName;
    return writeRemoteSingerDocument(branch.joined(utcStamp()));
}

QJsonObject KestRemoteSingerStore::venueRecord(const KestRemoteSingerScope &scope) const
{
    return Branch(readRemoteSingerDocument(), scope).venue;
}

QJsonObject KestRemoteSingerStore::singerRecord(const KestRemoteSingerScope &scope, const QString &name) const
{
    return scopeSingers(readRemoteSingerDocument(), scope).value(normalizedSingerKey(name)).toObject();
}

} // namespace kest::qtquick
