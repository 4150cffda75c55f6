#pragma once

#include <optional>
#include <string>
#include <vector>

namespace kest::indexer {

/// Runs the commands for other programs, `capabilities` and `data`, and returns the exit code; nothing when the
/// arguments (without the program's name) ask for another command.
std::optional<int> run_automation(std::vector<std::string> arguments, const std::string &tool,
                                  const std::string &version);

} // namespace kest::indexer
