#pragma once

#include <string>
#include <vector>

namespace kest::indexer {

/// Runs the command that the arguments (the program's name first) ask for and returns the exit code.
int run_command(const std::vector<std::string> &arguments);

} // namespace kest::indexer
