#pragma once
// How a search reads a text, so that a song is found however its name is typed: "Beyoncé", "BEYONCÉ" and "beyonce" are
// one. Whatever compares identities, such as paths and favourites, compares the texts themselves.

#include <string>
#include <string_view>

namespace kest::text {

/// Lower case, without the accents of Latin, Greek and Cyrillic letters, katakana as hiragana, and the quotation marks
/// and dashes of a phone as those of a keyboard. The text is UTF-8; a malformed byte becomes a space.
std::string folded(std::string_view text);
void appendFolded(std::string &to, std::string_view text);

/// The letters and digits of the folded text, with one space between its words.
std::string foldedWords(std::string_view text);

} // namespace kest::text
