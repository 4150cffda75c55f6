#pragma once

#include "index/key_map.h"
#include "index/key_map_writer.h"
#include "index/search_key.h"
#include "tests/core/temporary_folder.h"

#include <algorithm>
#include <set>

/// Writes a map of the given keys.
inline void write_key_map(const std::filesystem::path &path, const std::set<std::string> &keys)
{
    std::set<std::string> words;
    for (const std::string &key : keys)
        for (const std::string_view word : kest::index::split_words(key))
            words.emplace(word);
    const std::vector<std::string> sorted(words.begin(), words.end());
    kest::index::KeyMapWriter writer(sorted);
    for (const std::string &key : keys) {
        std::vector<std::uint32_t> numbers;
        for (const std::string_view word : kest::index::split_words(key))
            numbers.push_back(static_cast<std::uint32_t>(std::ranges::lower_bound(sorted, word) - sorted.begin()));
        writer.add(numbers);
    }
    writer.posting_offsets.resize((keys.size() + kest::index::rows_per_offset - 1) / kest::index::rows_per_offset);
    auto file = kest::index::OutputFile::create(path);
    writer.write(*file);
    if (!file->close() || !file->publish())
        throw std::runtime_error("no key map written");
}
