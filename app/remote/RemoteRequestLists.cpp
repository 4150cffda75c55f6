#include "remote/RemoteRequestLists.h"

#include "base/OneLine.h"
#include "base/SingerNames.h"
#include "remote/RemoteSingerRules.h"
#include "remote/RemoteStateReplies.h"

#include <QFileInfo>

namespace kest::qtquick {

namespace {

constexpr qsizetype remoteRequestLogLimit = 250;

/// The first of these members that holds a text.
QString firstText(const QJsonObject &body, std::initializer_list<QStringView> keys, int maxLength)
{
    for (const QStringView key : keys) {
        if (const QString text = sanitizeRemoteText(body[key].toString(), maxLength); !text.isEmpty())
            return text;
    }
    return {};
}

quint64 revisionOf(const QJsonValue &value)
{
    if (value.isString())
        return value.toString().toULongLong();
    const double number = value.toDouble();
    return number >= 1 && number < 0x1p64 ? quint64(number) : 0;
}

QString stateText(RemoteRequestRow::State state)
{
    switch (state) {
    case RemoteRequestRow::State::Failed:
        return u"failed"_s;
    case RemoteRequestRow::State::Queued:
        return u"queued"_s;
    case RemoteRequestRow::State::Denied:
        return u"denied"_s;
    case RemoteRequestRow::State::Pending:
        break;
    }
    return u"pending"_s;
}

/// The row that the DJ would miss least: of the address that has most, the oldest. Somebody with a thousand addresses
/// sends one request from each, but needs a new login for each too. No bar has so many new singers waiting at a time.
qsizetype mostExpendable(const QList<RemoteRequestRow> &rows)
{
    constexpr qsizetype mostNewcomers = 125;
    QHash<QString, int> ofAddress, ofSinger;
    QMap<QString, QString> newcomers;
    for (const RemoteRequestRow &row : rows) {
        if (!row.canAdd)
            continue;
        const QString singer = normalizedSingerKey(row.singer);
        ++ofAddress[row.requestedBy];
        ++ofSinger[singer];
        if (!row.loginSince.isEmpty())
            newcomers[singer] = row.loginSince;
    }
    QStringList logins = newcomers.values();
    logins.sort();
    const QString lastOfTheBar = logins.value(std::min(mostNewcomers, logins.size()) - 1);
    const auto expendable = [&](const RemoteRequestRow &row) {
        constexpr int most = std::numeric_limits<int>::max();
        if (row.state != RemoteRequestRow::State::Pending)
            return most;
        if (!row.canAdd)
            return most - 1;
        if (row.loginSince > lastOfTheBar)
            return most - 2;
        return std::max(ofAddress[row.requestedBy], ofSinger[normalizedSingerKey(row.singer)]);
    };
    const auto oldest = std::ranges::max_element(rows.rbegin(), rows.rend(), {}, expendable);
    return std::distance(oldest, rows.rend()) - 1;
}

} // namespace

RemoteQueueRequest parseRemoteQueueRequest(const QJsonObject &body, const QString &peer)
{
    RemoteQueueRequest request;
    const QString named = firstText(body, {u"singer", u"requestedBy"}, singerNameMaximumLength);
    const QString address = sanitizeRemoteText(peer, singerNameMaximumLength);
    request.displaySinger = named.isEmpty() ? u"Remote"_s : named;
    request.singerName = named.isEmpty() && !address.isEmpty() ? address : request.displaySinger;
    request.artist = firstText(body, {u"artist"}, remoteTextMaximumLength);
    request.path = body[u"path"].toString().left(remotePathMaximumLength); // compared, and never shown
    for (const QStringView key : {u"title", u"song", u"query"}) {
        request.query = body[key].toString();
        if (!request.query.isEmpty())
            break;
    }
    request.query = sanitizeRemoteText(request.query, remoteQueryMaximumLength);
    request.libraryRevision = revisionOf(body[u"libraryRevision"]);
    request.songId = body[u"songId"].toInt();
    request.title = firstText(body, {u"title", u"song", u"query"}, remoteTextMaximumLength);
    if (request.title.isEmpty())
        request.title = sanitizeRemoteText(QFileInfo(request.path).completeBaseName(), remotePathMaximumLength);
    if (request.title.isEmpty() && request.songId > 0)
        request.title = u"Song %1"_s.arg(request.songId);
    return request;
}

QString remoteQueueRequestCode(const QJsonObject &body)
{
    return cutToCode(body[u"singerCode"].toString(body[u"code"].toString()));
}

void RemoteRequestRow::takeSong(const Song &song)
{
    songId = song.id;
    path = song.path;
    cdgPath = song.cdgPath;
    if (!song.title.isEmpty())
        title = song.title;
    artist = song.artist;
}

void RemoteRequestRow::fail(const QString &why)
{
    state = State::Failed;
    message = why;
    canAdd = false;
}

void RemoteRequestRow::settle(State outcome, const QString &text)
{
    state = outcome;
    message = text;
    canAdd = false;
    body.reset();
}

QVariantMap RemoteRequestRow::toMap() const
{
    return {{u"id"_s, id},
            {u"state"_s, stateText(state)},
            {u"singer"_s, oneLine(singer)},
            {u"singerKey"_s, normalizedSingerKey(singer)},
            {u"requestedBy"_s, requestedBy},
            {u"title"_s, oneLine(title)},
            {u"artist"_s, oneLine(artist)},
            {u"message"_s, message},
            {u"queueId"_s, queueId},
            {u"createdAt"_s, createdAt},
            {u"songId"_s, songId},
            {u"path"_s, path},
            {u"cdgPath"_s, cdgPath},
            {u"duration"_s, duration},
            {u"durationMilliseconds"_s, durationMilliseconds},
            {u"venueRegular"_s, venueRegular},
            {u"canAdd"_s, canAdd}};
}

void RemoteRequestLists::appendRemoteRequestRow(RemoteRequestRow row)
{
    rows.prepend(std::move(row));
    if (rows.size() > remoteRequestLogLimit)
        rows.removeAt(mostExpendable(rows));
}

void RemoteRequestLists::prependRemoteRequestLog(const QString &line)
{
    log.prepend(line);
    if (log.size() > remoteRequestLogLimit)
        log.removeLast();
}

RemoteRequestRow *RemoteRequestLists::remoteRequestRowAt(int index)
{
    return index >= 0 && index < rows.size() ? &rows[index] : nullptr;
}

} // namespace kest::qtquick
