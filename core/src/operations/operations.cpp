#include "operations/operations.h"

#include "library/media_scan.h"
#include "operations/parameters.h"
#include "operations/performance_probe.h"
#include "search/song_search.h"
#include "show/operator_history.h"
#include "show/show_state.h"
#include "support/json_text.h"

#include <algorithm>
#include <utility>

namespace kest::core {
namespace {

struct Call
{
    ShowState &state;
    OperatorHistory *history;
    const OperationRequest &request;
    Parameters parameters{request.parameters};

    std::int32_t id(const char *key) const { return parameters.integer(key); }
};

/// Makes the edit one undo step. While another transaction is open nothing is edited.
template <typename Edit>
bool tracked(Call &call, Edit edit)
{
    OperatorHistory *history = call.history;
    if (!history)
        return edit();
    if (!history->begin(call.state))
        return false;
    try {
        const bool stored = edit() && history->commit(call.state);
        history->cancel();
        return stored;
    } catch (...) {
        history->cancel();
        throw;
    }
}

/// The answer of an edit that can be undone.
template <typename Edit>
OperationResult edited(Call &call, const char *success, Edit edit)
{
    return okResult(tracked(call, edit), success);
}

/// The answer of an edit that makes something: its id, or that nothing was made.
template <typename Make>
OperationResult made(Call &call, const char *key, const char *success, const char *refusal, Make make)
{
    std::int32_t id = 0;
    const bool stored = tracked(call, [&] { return (id = make()) > 0; });
    return stored ? okResultWithValue(key, id, success) : okResult(false, refusal);
}

OperationResult operationList(Call &call);

OperationResult addSong(Call &call)
{
    const std::string format = call.parameters.text("format");
    const std::string artist = call.parameters.text("artist");
    const std::string title = call.parameters.text("title");
    const std::int32_t id = call.state.addSongOperation(call.parameters.text("path"), title, artist, format);
    return id > 0 ? okResultWithValue("songId", id, "Song added") : errorResult(400, "Song was not added");
}

OperationResult loadFolder(Call &call)
{
    return dispatchFolderOperation(call.request, [&](std::vector<Song> songs, LibraryChange change) {
        if (change == LibraryChange::replace || !songs.empty())
            call.state.changeLibrary(std::move(songs), change);
    });
}

OperationResult search(Call &call)
{
    const auto limit = static_cast<std::size_t>(std::clamp(call.parameters.integerOr("limit", 100), 1, 250));
    const SearchQuery query = SearchQuery::parse(call.parameters.text("query"));
    std::string songs;
    std::size_t count = 0;
    const auto collect = [&](std::size_t position) {
        if (count++ > 0)
            songs += ',';
        appendSongJson(songs, call.state.songList()[position]);
        return count < limit;
    };
    call.state.library()->search(query, SearchField::fileName, WordMode::allWords, collect);
    OperationResult result{.message = "Search completed", .responseJson = R"({"status":"ok")"};
    appendMember(result.responseJson, "count", count);
    result.responseJson += ",\"results\":[" + songs + "]}";
    return result;
}

OperationResult restoreHistoryEntry(Call &call)
{
    const double playedAt = call.parameters.number("playedAt");
    std::string singer = call.parameters.text("singer");
    const std::int32_t singerId = call.id("singerId");
    return okResult(call.state.restoreHistoryEntry(call.id("songId"), singerId, std::move(singer), playedAt),
                    "History restored");
}

OperationResult moveToSinger(Call &call)
{
    return edited(call, "Queue entry reassigned", [&] {
        const std::int32_t before = call.parameters.integerOr("beforeQueueEntryId", 0);
        const std::int32_t singer = call.id("singerId");
        return call.state.moveQueuedEntryToSingerBefore(call.id("queueEntryId"), singer, before);
    });
}

OperationResult probe(Call &call)
{
    PerformanceProbeRequest request;
    request.diagnosticsDirectory = call.parameters.path("diagnosticsDirectory");
    request.targetDirectory = call.parameters.path("targetDirectory");
    request.writeBytes = call.parameters.unsignedOr("writeBytes", request.writeBytes);
    request.blockBytes = call.parameters.unsignedOr("blockBytes", request.blockBytes);
    request.skipWriteTest = call.parameters.booleanOr("skipWriteTest", false);
    PerformanceProbeOutcome outcome = runStoragePerformanceProbe(request);
    return {outcome.statusCode, outcome.ok ? "ok" : "error", std::move(outcome.message), std::move(outcome.json)};
}

/// Parameters are read in the order in which they stand here: the first bad one is named in the answer.
struct Operation
{
    std::string_view name;
    OperationResult (*run)(Call &) = nullptr; ///< none: the operator's layer answers it
    bool needsHistory = false;
};

const Operation operations[] = {
    {"state", [](Call &call) { return stateSnapshot(call.state, call.history); }},
    {"operations", operationList},
    {"add_song", addSong},
    {"scan_folder", loadFolder},
    {"replace_library_from_folder", loadFolder},
    {"search", search},
    {"add_singer",
     [](Call &call) {
         return made(call, "singerId", "Singer added", "Singer was not added",
                     [&] { return call.state.addSinger(call.parameters.text("name")); });
     }},
    {"update_singer",
     [](Call &call) {
         return edited(call, "Singer updated", [&] {
             std::string name = call.parameters.text("name");
             return call.state.renameSinger(call.id("singerId"), std::move(name));
         });
     }},
    {"delete_singer",
     [](Call &call) {
         return edited(call, "Singer deleted", [&] { return call.state.deleteSinger(call.id("singerId")); });
     }},
    {"move_singer_before",
     [](Call &call) {
         return edited(call, "Singer moved", [&] {
             const std::int32_t before = call.parameters.integerOr("beforeSingerId", 0);
             return call.state.moveSingerBefore(call.id("singerId"), before);
         });
     }},
    {"enqueue",
     [](Call &call) {
         return made(call, "queueId", "Song queued", "Song was not queued", [&] {
             std::string singer = call.parameters.text("singer");
             return call.state.enqueueForSingerName(call.id("songId"), std::move(singer));
         });
     }},
    {"enqueue_for_singer",
     [](Call &call) {
         return made(call, "queueId", "Song queued", "Song was not queued", [&] {
             const std::int32_t singer = call.id("singerId");
             return call.state.enqueue(call.id("songId"), singer);
         });
     }},
    {"remove_queued_entry",
     [](Call &call) {
         return edited(call, "Queue entry removed",
                       [&] { return call.state.removeQueuedEntry(call.id("queueEntryId")); });
     }},
    {"move_queued_entry",
     [](Call &call) {
         return edited(call, "Queue entry moved", [&] {
             const std::int32_t direction = call.parameters.integer("direction");
             return call.state.moveQueuedEntry(call.id("queueEntryId"), direction);
         });
     }},
    {"move_queued_entry_to_top",
     [](Call &call) {
         return edited(call, "Queue entry moved",
                       [&] { return call.state.moveQueuedEntryToTop(call.id("queueEntryId")); });
     }},
    {"move_queued_entry_to_singer_before", moveToSinger},
    {"activate_queued_entry",
     [](Call &call) {
         return okResult(call.state.activateQueuedEntry(call.id("queueEntryId")), "Queue entry activated");
     }},
    {"advance", [](Call &call) { return okResult(call.state.advance(), "Advanced rotation"); }},
    {"advance_for_singer",
     [](Call &call) { return okResult(call.state.advanceForSinger(call.id("singerId")), "Advanced singer"); }},
    {"previous", [](Call &call) { return okResult(call.state.previous(), "Restored previous item"); }},
    {"reset_event",
     [](Call &call) {
         call.state.resetEvent();
         if (call.history)
             call.history->clear();
         return okResult(true, "Event reset");
     }},
    {"restore_current",
     [](Call &call) {
         const std::int32_t singer = call.id("singerId");
         return okResult(call.state.restoreCurrent(call.id("songId"), singer), "Current restored");
     }},
    {"restore_history_entry", restoreHistoryEntry},
    {"replay_history_entry",
     [](Call &call) {
         const std::int32_t singer = call.id("singerId");
         return okResult(call.state.replayHistoryEntry(call.id("historyEntryId"), singer), "History replayed");
     }},
    {"clear_current",
     [](Call &call) {
         call.state.clearCurrent();
         return okResult(true, "Current cleared");
     }},
    {"clear_queue",
     [](Call &call) {
         call.state.clearQueue();
         return okResult(true, "Queue cleared");
     }},
    {"play", [](Call &call) { return okResult(call.state.play(), "Playback started"); }},
    {"pause",
     [](Call &call) {
         call.state.pause();
         return okResult(true, "Playback paused");
     }},
    {"stop",
     [](Call &call) {
         call.state.stop();
         return okResult(true, "Playback stopped");
     }},
    {"set_music_volume",
     [](Call &call) {
         call.state.setMusicVolume(call.parameters.number("value"));
         return okResult(true, "Music volume set");
     }},
    {"filler_state"},
    {"filler_set_mode"},
    {"filler_set_shuffle"},
    {"filler_set_volume"},
    {"filler_set_playlist"},
    {"filler_add_track"},
    {"filler_remove_track"},
    {"filler_move_track"},
    {"filler_previous_track"},
    {"filler_next_track"},
    {"filler_play"},
    {"filler_pause"},
    {"filler_toggle"},
    {"media_set_folder"},
    {"media_rebuild_library"},
    {"app_status_message"},
    {"app_show_window"},
    {"app_hide_window"},
    {"app_focus_window"},
    {"app_open_settings"},
    {"app_open_library"},
    {"app_open_diagnostics"},
    {"performance_probe", probe},
    {"app_audience_show"},
    {"app_audience_toggle_fullscreen"},
    {"app_audience_next_display"},
    {"operator_history_begin",
     [](Call &call) { return okResult(call.history->begin(call.state), "Operator transaction opened"); }, true},
    {"operator_history_commit",
     [](Call &call) { return okResult(call.history->commit(call.state), "Operator transaction committed"); }, true},
    {"operator_history_cancel",
     [](Call &call) {
         call.history->cancel();
         return okResult(true, "Operator transaction cancelled");
     },
     true},
    {"operator_history_undo", [](Call &call) { return okResult(call.history->undo(call.state), "Undo applied"); },
     true},
    {"operator_history_redo", [](Call &call) { return okResult(call.history->redo(call.state), "Redo applied"); },
     true},
    {"operator_history_clear",
     [](Call &call) {
         call.history->clear();
         return okResult(true, "Operator history cleared");
     },
     true},
};

OperationResult operationList(Call &)
{
    OperationResult result{.message = "Operations listed", .responseJson = R"({"status":"ok","operations":)"};
    char separator = '[';
    for (const Operation &operation : operations) {
        result.responseJson += std::exchange(separator, ',');
        appendJson(result.responseJson, operation.name);
    }
    result.responseJson += "]}";
    return result;
}

template <typename Run>
OperationResult answered(Run run)
{
    try {
        return run();
    } catch (const std::exception &failure) {
        return errorResult(400, failure.what());
    } catch (...) {
        return errorResult(500, "Operation failed");
    }
}

} // namespace

OperationResult dispatchOperation(ShowState &state, OperatorHistory *history, const OperationRequest &request)
{
    const auto operation = std::ranges::find(operations, request.operation, &Operation::name);
    if (operation == std::end(operations) || !operation->run || (operation->needsHistory && !history))
        return errorResult(404, "Unknown operation: " + request.operation);
    return answered([&] {
        Call call{state, history, request};
        return operation->run(call);
    });
}

bool readsFolder(std::string_view operation)
{
    return operation == "scan_folder" || operation == "replace_library_from_folder";
}

OperationResult dispatchFolderOperation(const OperationRequest &request,
                                        const std::function<void(std::vector<Song>, LibraryChange)> &changeLibrary)
{
    return answered([&] {
        const bool replace = request.operation == "replace_library_from_folder";
        std::vector<std::string> unreadable;
        std::vector<Song> songs = scanMediaFolder(Parameters(request.parameters).text("folderPath"), {}, &unreadable);
        const auto found = static_cast<std::int32_t>(songs.size());
        changeLibrary(std::move(songs), replace ? LibraryChange::replace : LibraryChange::extend);
        std::string message = replace ? "Library replaced" : "Folder scanned";
        if (!unreadable.empty())
            message += ", but " + unreadable.front() +
                       (unreadable.size() > 1 ? " and " + std::to_string(unreadable.size() - 1) + " more" : "") +
                       " cannot be read";
        return okResultWithValue("indexed", found, std::move(message));
    });
}

} // namespace kest::core
