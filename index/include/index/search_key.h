#pragma once
// Search keys: how titles and queries are written so that they meet. A key holds the words of the folded text with one
// space between them. Stored keys depend on these rules: raise `key_rules` in key_map_format.h when they change.

#include <string>
#include <string_view>
#include <vector>

namespace kest::index {

std::string normalize_index_key(std::string_view text);

// The functions below expect a normalised text.

std::vector<std::string_view> split_words(std::string_view key);
/// Its distinct words in byte order.
std::string sorted_words_key(std::string_view key);
/// Every two of its distinct words, in byte order; none for more than 8 words.
std::vector<std::string> word_pair_keys(std::string_view key);
/// The keys under which a query is looked up, sorted.
std::vector<std::string> query_keys(std::string_view query);

inline constexpr std::size_t most_paired_words = 8;

} // namespace kest::index
