#include "remote/RemoteStateReplies.h"

#include "base/SingerNames.h"
#include "library/MediaIndexing.h"
#include "playback/CurrentSong.h"
#include "remote/RemoteSingers.h"

#include <QFileInfo>
#include <QJsonArray>

namespace kest::qtquick {

namespace {

constexpr int shortestQuery = 3; // in bytes: one Chinese character may be a title
constexpr int mostResults = 250;
constexpr int formatMaximumLength = 16;

QString cleaned(const QString &text)
{
    return sanitizeRemoteText(text, remoteTextMaximumLength);
}

QJsonObject libraryJson(const Features &features)
{
    return {{u"status"_s, u"ok"_s}, {u"libraryRevision"_s, double(features.mediaIndex->libraryRevision())}};
}

} // namespace

QJsonObject remoteHealthJson(int port)
{
    return {{u"status"_s, u"ok"_s}, {u"service"_s, u"kest-remote-queue"_s}, {u"port"_s, port}};
}

QJsonObject remoteStateJson(const Features &features)
{
    const EventReader event(features.core.get());
    QJsonArray singers, queue;
    for (const Singer &singer : event.singers())
        singers.append(QJsonObject{{u"id"_s, singer.id}, {u"name"_s, cleaned(singer.name)}});
    for (const QueueEntry &entry : event.queue()) {
        queue.append(QJsonObject{{u"artist"_s, cleaned(entry.song.artist)},
                                 {u"id"_s, entry.id},
                                 {u"singer"_s, cleaned(entry.singer.name)},
                                 {u"singerId"_s, entry.singer.id},
                                 {u"songId"_s, entry.song.id},
                                 {u"title"_s, cleaned(entry.song.title)}});
    }
    QJsonObject state = libraryJson(features);
    state[u"songCount"] = features.mediaIndex->songCount();
    state[u"playbackStatus"] = playbackStatusText(event.status());
    state[u"currentSinger"] = features.currentSong->currentSinger();
    state[u"currentTitle"] = features.currentSong->currentTitle();
    state[u"scope"] = remoteSingerScopeJson(features.remoteSingers->remoteSingerScope());
    state[u"singers"] = singers;
    state[u"queue"] = queue;
    return state;
}

QJsonObject remoteStateIndexingJson(const Features &features)
{
    QJsonObject state = libraryJson(features);
    state[u"songCount"] = features.mediaIndex->songCount();
    state[u"mediaIndexing"] = true;
    state[u"message"] = features.mediaIndex->mediaIndexProgressText();
    return state;
}

QJsonObject remoteSearchJson(const Features &features, const QString &query, int limit)
{
    const QString wanted = sanitizeRemoteText(query, remoteQueryMaximumLength);
    QJsonArray results;
    if (wanted.toUtf8().size() >= shortestQuery) {
        for (const RemoteSearchRow &row :
             remoteRequestSearchCandidates(features.core.get(), wanted, std::clamp(limit, 1, mostResults))) {
            results.append(QJsonObject{{u"id"_s, row.id},
                                       {u"title"_s, cleaned(row.title)},
                                       {u"artist"_s, cleaned(row.artist)},
                                       {u"filename"_s, cleaned(QFileInfo(row.path).fileName())},
                                       {u"format"_s, sanitizeRemoteText(row.format, formatMaximumLength)}});
        }
    }
    QJsonObject answer = libraryJson(features);
    answer[u"query"] = wanted;
    answer[u"results"] = results;
    return answer;
}

QList<RemoteSearchRow> remoteRequestSearchCandidates(kest_core *core, const QString &query, int limit)
{
    QList<RemoteSearchRow> rows;
    // A tool may put another library in place between two rows; what was read after that are not the songs found.
    for (quint64 library = 0; library != kest_core_library_generation(core);) {
        library = kest_core_library_generation(core);
        rows.clear();
        const int count = kest_core_search(core, query.toUtf8().constData(), limit);
        for (int row = 0; row < count; ++row) {
            rows.append({kest_core_search_result_id(core, row), coreText(kest_core_search_result_title(core, row)),
                         coreText(kest_core_search_result_artist(core, row)),
                         coreText(kest_core_search_result_path(core, row)),
                         coreText(kest_core_search_result_format(core, row))});
        }
    }
    return rows;
}

} // namespace kest::qtquick
