#pragma once
#include <string>

namespace kest::core {

/// One CSV cell on one line that no spreadsheet takes for a formula.
std::string quoteCsvField(std::string text);

} // namespace kest::core
