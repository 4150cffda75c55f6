#pragma once
// Texts as ID3v2 frames hold them: in four encodings, and several of them in a row.

#include "velt/result.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace kest::velt {

/// Text after its encoding byte, without trailing U+0000. `mark` stands in for a byte-order mark that the text lacks.
Result<std::string> decode_id3_text(std::string_view bytes, std::uint8_t encoding, std::string_view mark = {});
Result<std::string> decode_id3_text_trimmed(std::string_view bytes, std::uint8_t encoding);
/// The values of a frame that may hold several. `mark` stands in for the first value's.
Result<std::vector<std::string>> decode_id3_values(std::string_view bytes, std::uint8_t encoding,
                                                   std::string_view mark = {});
/// Cuts the text up to the first terminator off `bytes`, terminator included; nothing when there is no terminator.
std::optional<std::string_view> take_terminated_id3_text(std::string_view &bytes, std::uint8_t encoding);
/// The byte-order mark at the start of the text, or nothing.
std::string_view id3_byte_order_mark(std::string_view text);
/// Encoding byte and text as the version writes them, without terminator.
std::string encode_id3_text(std::string_view text, int version);
/// For bodies with several texts behind one encoding byte.
char id3_encoding_byte(int version);
void append_id3_text(std::string &body, std::string_view text, int version);
void append_terminated_id3_text(std::string &body, std::string_view text, int version);

/// Several values as one text, with U+0000 between them.
std::string join_id3_values(std::span<const std::string> values);

} // namespace kest::velt
