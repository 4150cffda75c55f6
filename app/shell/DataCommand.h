#pragma once

#include <optional>
#include <string>

namespace kest::qtquick {

/// Runs `capabilities` or `data ...` and returns the exit code; nothing when the program was started for anything else.
/// Called before any Qt object exists.
std::optional<int> runDataCommand(int argc, const char *const *argv, const std::string &tool,
                                  const std::string &version);

/// Writes the message to standard error, for other programs to read, and returns the exit code.
int printCommandStatus(const std::string &message, int exitCode);

} // namespace kest::qtquick
