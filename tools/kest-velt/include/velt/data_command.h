#pragma once
// What the `data` commands of both programs have in common.

#include "velt/result.h"
#include "velt/structured.h"

#include <optional>

namespace kest::velt {

/// Takes "--format NAME" out of the words; nothing when the name is missing or not one of json, gcf and auto.
std::optional<Format> take_format(std::vector<std::string> &words, Format usual);

/// Reads the file, or standard input for "-", up to one byte more than a document may have. Fails with the system's
/// message.
Result<std::string> read_document(const std::string &name);

/// Writes the text to standard output, with a line feed behind it when it has none.
Status print_document(std::string_view text);

} // namespace kest::velt
