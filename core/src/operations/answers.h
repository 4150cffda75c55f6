#pragma once
#include "show/records.h"

#include <string>
#include <string_view>

/// What a named operation answers: a status, a short sentence and a JSON document.
namespace kest::core {

class OperatorHistory;
class ShowState;

struct OperationResult
{
    std::int32_t statusCode = 200;
    std::string status = "ok"; ///< or "error"
    std::string message;
    std::string responseJson;
};

OperationResult okResult(bool changed, std::string message);
/// Names what was made or counted, as in {"status":"ok","songId":12,"message":"Song added"}.
OperationResult okResultWithValue(std::string_view key, std::int32_t value, std::string message);
OperationResult errorResult(std::int32_t code, std::string message);

/// The whole event, each list cut at 1000 entries. Without a history the document says nothing about undo.
OperationResult stateSnapshot(const ShowState &state, const OperatorHistory *history);

void appendSongJson(std::string &json, const Song &song);

} // namespace kest::core
