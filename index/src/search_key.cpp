#include "index/search_key.h"

#include "text/folded.h"

#include <algorithm>

namespace kest::index {
namespace {

void sort_unique(auto &list)
{
    std::ranges::sort(list);
    list.erase(std::ranges::unique(list).begin(), list.end());
}

std::vector<std::string_view> distinct_words(std::string_view key)
{
    auto words = split_words(key);
    sort_unique(words);
    return words;
}

} // namespace

std::string normalize_index_key(std::string_view text)
{
    return text::foldedWords(text);
}

std::vector<std::string_view> split_words(std::string_view key)
{
    std::vector<std::string_view> words;
    while (!key.empty()) {
        const std::size_t end = std::min(key.find(' '), key.size());
        words.push_back(key.substr(0, end));
        key.remove_prefix(std::min(end + 1, key.size()));
    }
    return words;
}

std::string sorted_words_key(std::string_view key)
{
    std::string sorted;
    for (const std::string_view word : distinct_words(key)) {
        if (!sorted.empty())
            sorted += ' ';
        sorted += word;
    }
    return sorted;
}

std::vector<std::string> word_pair_keys(std::string_view key)
{
    const auto words = distinct_words(key);
    std::vector<std::string> pairs;
    if (words.size() > most_paired_words)
        return pairs;
    for (auto first = words.begin(); first != words.end(); ++first)
        for (auto second = first + 1; second != words.end(); ++second)
            pairs.push_back(std::string(*first) + ' ' + std::string(*second));
    return pairs;
}

std::vector<std::string> query_keys(std::string_view query)
{
    std::vector<std::string> keys = word_pair_keys(query);
    keys.emplace_back(query);
    keys.push_back(sorted_words_key(query));
    sort_unique(keys);
    return keys;
}

} // namespace kest::index
