#pragma once
#include "library/song_library.h"
#include "operations/answers.h"

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// Operations that callers name by text, as the remote service does. Everything they say and hear is text.
namespace kest::core {

struct OperationRequest
{
    std::string operation;
    std::unordered_map<std::string, std::string> parameters;
};

/// Runs one operation on the show state. Never throws: a refusal is an answer with an error status. Without an operator
/// history the undo operations are unknown.
OperationResult dispatchOperation(ShowState &state, OperatorHistory *history, const OperationRequest &request);

/// True for the operations that turn a folder into the library. They may take minutes.
bool readsFolder(std::string_view operation);
/// Runs one of them and hands its songs to the caller, who knows how to put them into the library.
OperationResult dispatchFolderOperation(const OperationRequest &request,
                                        const std::function<void(std::vector<Song>, LibraryChange)> &changeLibrary);

} // namespace kest::core
