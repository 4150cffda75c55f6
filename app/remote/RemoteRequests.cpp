#include "remote/RemoteRequests.h"

#include "base/FoldedText.h"
#include "base/OneLine.h"
#include "base/SingerNames.h"
#include "base/Tokens.h"
#include "desk/OperatorWindows.h"
#include "desk/SessionIdentity.h"
#include "library/MediaIndexing.h"
#include "playback/QueuedMedia.h"
#include "remote/RemoteSingerRules.h"
#include "remote/RemoteSingers.h"
#include "remote/RemoteStateReplies.h"
#include "rotation/SessionTimeline.h"
#include "rotation/SingerRotation.h"
#include "rotation/WaitTimes.h"

#include <QDateTime>
#include <QLocale>

namespace kest::qtquick {

namespace {

using State = RemoteRequestRow::State;

constexpr int candidateLimit = 25;
constexpr int announcementsPerSecond = 3;
const QString loginRequired = u"Singer login is required"_s;

/// A single hit is the song; among several it must have the title, and the artist where one is named.
int chooseCandidate(const QList<RemoteSearchRow> &hits, const RemoteQueueRequest &request)
{
    if (hits.size() == 1)
        return hits.first().id;
    const auto same = [](const QString &a, const QString &b) { return foldedText(a) == foldedText(b); };
    for (const RemoteSearchRow &hit : hits) {
        if (same(hit.title, request.query) && (request.artist.isEmpty() || same(hit.artist, request.artist)))
            return hit.id;
    }
    return 0;
}

} // namespace

// --- Arrival ---------------------------------------------------------------------------------------------------------

JsonReply RemoteRequests::remoteQueueJson(const QJsonObject &body, const QString &peerAddress)
{
    const RemoteQueueRequest request = parseRemoteQueueRequest(body, peerAddress);
    RemoteRequestRow row;
    row.id = newUuid();
    row.singer = request.displaySinger;
    row.requestedBy = sanitizeRemoteText(peerAddress, remoteTextMaximumLength);
    row.title = request.title;
    row.artist = request.artist;
    row.createdAt = QLocale::system().toString(QDateTime::currentDateTime(), QLocale::ShortFormat);
    row.body = body;

    m_features.remoteSingers->reloadRecords();
    const SongResolution resolution = resolveRemoteRequestSong(request);
    JsonReply reply;
    if (resolution.song) {
        reply = completeRemoteRequest(row, request, *resolution.song);
    } else {
        row.fail(resolution.message);
        m_lists.appendRemoteRequestRow(row);
        reply = commandErrorJson(resolution.message, resolution.status);
    }
    reply.body[u"requestId"] = row.id;
    announceSoon();
    return reply;
}

RemoteRequests::SongResolution RemoteRequests::resolveRemoteRequestSong(const RemoteQueueRequest &request) const
{
    std::optional<Song> song;
    if (request.songId > 0) {
        if (request.libraryRevision != m_features.mediaIndex->libraryRevision())
            return {{}, 409, u"Search result expired, please search again"_s};
        song = event().song(request.songId);
    }
    if (!song && !request.path.isEmpty())
        song = event().song(event().songIdForPath(request.path));
    if (!song && !request.query.isEmpty()) {
        const auto hits = remoteRequestSearchCandidates(m_features.core.get(), request.query, candidateLimit);
        song = event().song(chooseCandidate(hits, request));
    }
    return song ? SongResolution{song} : SongResolution{{}, 422, u"No unique matching song found"_s};
}

JsonReply RemoteRequests::completeRemoteRequest(RemoteRequestRow row, const RemoteQueueRequest &request,
                                                const Song &song)
{
    row.singer = request.singerName;
    row.takeSong(song);
    derive(row);
    row.message = row.canAdd ? u"Waiting for DJ"_s : loginRequired;
    m_lists.appendRemoteRequestRow(row);
    const QString line = log(u"Remote request from %1 for %2"_s.arg(row.singer, row.title));
    say(line);
    m_features.queuedMedia->requestDuration(song.path);
    return {202, {{u"status"_s, u"pending"_s}, {u"message"_s, line}, {u"canAdd"_s, row.canAdd}}};
}

// --- Rows ------------------------------------------------------------------------------------------------------------

void RemoteRequests::start()
{
    m_announcing.setSingleShot(true);
    m_announcing.setInterval(1s);
    QObject::connect(&m_announcing, &QTimer::timeout, &m_notify, [this] {
        if (std::exchange(m_announced, 0) > announcementsPerSecond)
            announceSoon();
    });
}

void RemoteRequests::announceSoon()
{
    if (!m_announcing.isActive())
        m_announcing.start();
    if (++m_announced > announcementsPerSecond)
        return;
    refreshRemoteQueueRows();
    Q_EMIT m_notify.changed();
}

QVariantList RemoteRequests::remoteQueueRequestRows() const
{
    if (m_mapped != m_lists.rows) {
        m_mapped = m_lists.rows;
        m_rowMaps.clear();
        for (const RemoteRequestRow &row : std::as_const(m_mapped))
            m_rowMaps.append(row.toMap());
    }
    return m_rowMaps;
}

void RemoteRequests::refreshRemoteQueueRows()
{
    for (RemoteRequestRow &row : m_lists.rows)
        derive(row);
    publishRows();
}

void RemoteRequests::derive(RemoteRequestRow &row) const
{
    row.duration = m_features.waitTimes->queueEntryDurationText(row.path);
    row.durationMilliseconds = m_features.queuedMedia->durationMilliseconds(row.path);
    const QJsonObject login = m_features.remoteSingers->record(row.singer);
    row.venueRegular = login[u"venueRegular"].toBool();
    row.loginSince = isNewcomer(login) ? login[u"createdAt"].toString() : QString();
    row.canAdd = false;
    if (row.state != State::Pending || row.songId < 1 || !row.body)
        return;
    if (const QString stored = remoteSingerCodeFingerprint(login); stored != row.checkedAgainst) {
        row.checkedAgainst = stored;
        row.codeMatched = matchesRemoteSingerCode(login, remoteQueueRequestCode(*row.body));
    }
    row.canAdd = row.codeMatched;
}

void RemoteRequests::publishRows()
{
    if (m_lists.rows == m_published)
        return;
    m_published = m_lists.rows;
    ++m_revision;
}

void RemoteRequests::publishAndTell(const QString &status)
{
    publishRows();
    tell(status);
}

QString RemoteRequests::log(const QString &line)
{
    m_lists.prependRemoteRequestLog(oneLine(line));
    return m_lists.log.first();
}

QSet<QString> RemoteRequests::waitingSingerKeys() const
{
    QSet<QString> keys;
    for (const RemoteRequestRow &row : m_lists.rows) {
        if (row.state == State::Pending && row.canAdd)
            keys.insert(normalizedSingerKey(row.singer));
    }
    return keys;
}

QStringList RemoteRequests::requestedPaths() const
{
    QStringList paths;
    for (const RemoteRequestRow &row : m_lists.rows) {
        if (row.state == State::Pending)
            paths.append(row.path);
    }
    return paths;
}

void RemoteRequests::setLists(RemoteRequestLists lists)
{
    m_lists = std::move(lists);
    publishRows();
}

// --- The DJ's answer -------------------------------------------------------------------------------------------------

void RemoteRequests::acceptRemoteQueueRequest(int index)
{
    if (!m_features.session->requireSessionReady())
        return;
    const RemoteRequestRow *asked = m_lists.remoteRequestRowAt(index);
    if (!asked || asked->state != State::Pending || !m_features.timeline->ensureEventEditable())
        return;
    RemoteRequestRow &row = m_lists.rows[index];
    const int songId = checkRemoteRequestAcceptable(row);
    if (songId == 0)
        return publishAndTell(row.message);

    const auto result = m_features.timeline->edit(u"Accept remote queue request"_s, [&] {
        row.queueId = queueRemoteRequestSong(row.singer, songId);
        return row.queueId > 0;
    });
    if (result == SessionTimeline::Edit::Done) {
        m_features.timeline->resetTimelineHistory();
        settleQueued(row);
        say(log(u"Queued remote request for %1"_s.arg(row.singer)));
    } else {
        row.fail(result == SessionTimeline::Edit::Refused ? u"Could not queue the requested song"_s
                                                          : u"Session Timeline History is unavailable"_s);
        say(row.message);
    }
    refreshPublishedState(); // also after a refusal: the singer may have joined
}

/// A phone that heard no answer has sent its request again, and its singer means one song. Takes a copy, for the
/// accepted row gives up its body here too.
void RemoteRequests::settleQueued(RemoteRequestRow accepted)
{
    for (RemoteRequestRow &row : m_lists.rows) {
        if (row.state != State::Pending || row.body != accepted.body)
            continue;
        row.queueId = accepted.queueId;
        row.settle(State::Queued, u"Added to the queue"_s);
    }
}

/// The id of the song to queue; 0 when the row now says why not. A restored event numbers its songs anew, so the path
/// counts.
int RemoteRequests::checkRemoteRequestAcceptable(RemoteRequestRow &row)
{
    if (!m_features.remoteSingers->remoteSingerCodeValid(row.singer,
                                                         remoteQueueRequestCode(row.body.value_or(QJsonObject())))) {
        row.canAdd = false;
        row.message = loginRequired;
        return 0;
    }
    if (const auto song = event().song(row.path.isEmpty() ? row.songId : event().songIdForPath(row.path))) {
        row.takeSong(*song);
        return song->id;
    }
    row.settle(State::Failed, u"Requested song is no longer available"_s);
    return 0;
}

/// The new entry's id, or 0. Who is not in the rotation joins it at its end.
int RemoteRequests::queueRemoteRequestSong(const QString &singerName, int songId)
{
    kest_core *core = m_features.core.get();
    EventMarks &marks = m_features.rotation->marks;
    const QString login = normalizedSingerKey(singerName);
    std::optional<Singer> known = event().singer(marks.loginSingers.value(login));
    if (!known)
        known = m_features.rotation->singerMeantBy(singerName);
    const int singerId = known ? known->id : kest_core_add_singer(core, singerName.toUtf8().constData());
    if (singerId < 1)
        return 0;
    if (!known)
        marks.singerEnteredAt[singerId] = QDateTime::currentMSecsSinceEpoch();
    const int queueId = kest_core_enqueue(core, songId, singerId);
    if (queueId > 0)
        marks.loginSingers[login] = singerId;
    return queueId;
}

void RemoteRequests::denyRemoteQueueRequest(int index)
{
    if (RemoteRequestRow *row = m_lists.remoteRequestRowAt(index)) {
        row->settle(State::Denied, u"Denied by DJ"_s);
        publishAndTell(log(u"Denied remote request for %1"_s.arg(row->singer)));
    }
}

void RemoteRequests::retryRemoteQueueRequest(int index)
{
    const RemoteRequestRow *row = m_lists.remoteRequestRowAt(index);
    if (!row)
        return;
    if (!row->body || row->body->isEmpty())
        return tell(u"Remote request payload is no longer available"_s);
    const RemoteRequestRow taken = m_lists.rows.takeAt(index);
    remoteQueueJson(*taken.body, taken.requestedBy.isEmpty() ? u"Retry"_s : taken.requestedBy);
}

void RemoteRequests::removeRemoteQueueRequest(int index)
{
    if (!m_lists.remoteRequestRowAt(index))
        return;
    m_lists.rows.removeAt(index);
    publishAndTell(u"Remote request dismissed"_s);
}

void RemoteRequests::clearRemoteQueueRequests()
{
    m_lists = {};
    publishAndTell(u"Remote queue request log cleared"_s);
}

// --- Where they are shown --------------------------------------------------------------------------------------------

void RemoteRequests::showRemoteQueue()
{
    m_remoteQueueVisible = true;
    tell(u"Remote Queue visible"_s);
}

void RemoteRequests::hideRemoteQueue()
{
    m_remoteQueueVisible = false;
    tell(u"Remote Queue hidden"_s);
}

void RemoteRequests::showRemoteRequests()
{
    if (!m_features.windows->remoteRequestsVisible())
        m_features.windows->showPanel(false, true, u"Remote requests visible"_s);
}

} // namespace kest::qtquick
