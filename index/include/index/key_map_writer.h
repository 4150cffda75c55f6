#pragma once

#include "index/key_map_format.h"
#include "index/output_file.h"

#include <string>
#include <vector>

namespace kest::index {

/// Collects the keys of a new map.
class KeyMapWriter
{
public:
    /// All words that keys are made of, in byte order. They must outlive the writer.
    explicit KeyMapWriter(std::span<const std::string> words);

    /// Every key comes once, in byte order, as the numbers of its words.
    void add(std::span<const std::uint32_t> words);
    std::size_t size() const { return m_seconds.size(); }

    // What the map remembers of the files beside it. The offsets are those of every `rows_per_offset`th row.
    KeyMapHeader header;
    std::vector<std::uint64_t> posting_offsets, track_offsets;
    std::vector<MediaStamp> media_stamps;

    void write(OutputFile &file);

private:
    std::span<const std::string> m_words;
    std::vector<std::uint32_t> m_first_keys, m_seconds, m_further_starts, m_further_words;
};

} // namespace kest::index
