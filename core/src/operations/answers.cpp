#include "operations/answers.h"

#include "show/operator_history.h"
#include "show/show_state.h"
#include "support/json_text.h"

#include <algorithm>

namespace kest::core {
namespace {

constexpr std::size_t maxListed = 1000;

template <typename Record, typename Append>
void appendList(std::string &json, std::string_view key, const std::vector<Record> &records, Append append)
{
    json += ",\"" + std::string(key) + "\":[";
    for (std::size_t i = 0; i < std::min(records.size(), maxListed); ++i) {
        if (i > 0)
            json += ',';
        append(json, records[i]);
    }
    json += ']';
}

void appendSinger(std::string &json, const Singer &singer)
{
    json += '{';
    appendMember(json, "id", singer.id);
    appendMember(json, "name", singer.name);
    json += '}';
}

void appendEntryStart(std::string &json, const auto &entry)
{
    json += '{';
    appendMember(json, "id", entry.id);
    appendMember(json, "singerId", entry.singerId);
    appendMember(json, "singer", entry.singerName);
}

void appendEntryEnd(std::string &json, const Song &song)
{
    json += ",\"song\":";
    appendSongJson(json, song);
    json += '}';
}

void appendQueueEntry(std::string &json, const QueueEntry &entry)
{
    appendEntryStart(json, entry);
    appendEntryEnd(json, entry.song);
}

void appendHistoryEntry(std::string &json, const HistoryEntry &entry)
{
    appendEntryStart(json, entry);
    appendMember(json, "playedAt", entry.playedAt);
    appendEntryEnd(json, entry.song);
}

void appendOperatorHistory(std::string &json, const OperatorHistory &history)
{
    json += ",\"operatorHistory\":{";
    appendMember(json, "undoCount", history.undoCount());
    appendMember(json, "redoCount", history.redoCount());
    appendMember(json, "transactionOpen", history.transactionOpen());
    appendMember(json, "deltaBytes", history.deltaBytes());
    appendMember(json, "residentBytes", history.residentBytes());
    json += '}';
}

OperationResult finished(OperationResult result)
{
    if (!result.message.empty() || result.status == "error")
        appendMember(result.responseJson, "message", result.message);
    result.responseJson += '}';
    return result;
}

} // namespace

void appendSongJson(std::string &json, const Song &song)
{
    json += '{';
    appendMember(json, "id", song.id);
    appendMember(json, "path", song.path);
    appendMember(json, "title", song.title);
    appendMember(json, "artist", song.artist);
    appendMember(json, "format", song.format);
    appendMember(json, "karaokeProvider", song.karaokeProvider);
    appendMember(json, "cdgPath", song.cdgPath);
    json += '}';
}

OperationResult okResult(bool changed, std::string message)
{
    OperationResult result{.message = std::move(message), .responseJson = R"({"status":"ok")"};
    appendMember(result.responseJson, "changed", changed);
    return finished(std::move(result));
}

OperationResult okResultWithValue(std::string_view key, std::int32_t value, std::string message)
{
    OperationResult result{.message = std::move(message), .responseJson = R"({"status":"ok")"};
    appendMember(result.responseJson, key, value);
    return finished(std::move(result));
}

OperationResult errorResult(std::int32_t code, std::string message)
{
    return finished({code, "error", std::move(message), R"({"status":"error")"});
}

OperationResult stateSnapshot(const ShowState &state, const OperatorHistory *history)
{
    OperationResult result{.message = "State captured", .responseJson = R"({"status":"ok","playback":{)"};
    std::string &json = result.responseJson;
    appendMember(json, "status", nameOf(state.playbackStatus()));
    appendMember(json, "musicVolume", state.musicVolume());
    json += R"(},"library":{)";
    appendMember(json, "songCount", state.songList().size());
    json += '}';
    appendList(json, "singers", state.singerList(), appendSinger);
    appendList(json, "queue", state.queueList(), appendQueueEntry);
    json += ",\"current\":";
    if (state.currentEntry())
        appendQueueEntry(json, *state.currentEntry());
    else
        json += "null";
    appendList(json, "history", state.historyList(), appendHistoryEntry);
    json += R"(,"truncated":{)";
    appendMember(json, "singers", state.singerList().size() > maxListed);
    appendMember(json, "queue", state.queueList().size() > maxListed);
    appendMember(json, "history", state.historyList().size() > maxListed);
    json += '}';
    if (history)
        appendOperatorHistory(json, *history);
    json += '}';
    return result;
}

} // namespace kest::core
