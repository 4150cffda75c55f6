#pragma once
// keys.fst: the search keys of an index as a finite-state map on two levels. Letters lead through a tree to the words,
// and words lead through sorted tables to the keys; a key's value is its place in byte order. Everything is
// little-endian. Behind the header stand the tables that KeyMap::open takes, in that order, each padded with zeros to a
// multiple of `checksum_block`.

#include "index/file_content.h"

#include <array>
#include <bit>
#include <cstring>
#include <span>

namespace kest::index {

static_assert(std::endian::native == std::endian::little);

/// The rules by which songs get their keys. A change makes every index be built anew.
inline constexpr std::uint64_t key_rules = 2;

struct KeyMapHeader
{
    std::array<char, 8> mark = {'K', 'e', 's', 't', 'K', 'e', 'y', 's'};
    std::uint64_t version = 1;
    std::uint64_t checksum = 0; ///< of the whole file, with 0 in this place
    std::uint64_t source = 0;   ///< what the keys were made from besides the songs
    std::uint64_t letters = 0, text_size = 0, words = 0, keys = 0, further_words = 0, tracks = 0;
    FileStamp postings_file, tracks_file;
    std::array<std::uint64_t, 2> unused = {};
};
static_assert(sizeof(KeyMapHeader) == 128);

/// A place in the tree of letters. The tree stands level by level, so that the children of a place follow those of the
/// place before it.
struct LetterNode
{
    std::uint64_t symbols = 0;  ///< one bit for every child
    std::uint32_t children = 0; ///< the first child; the others follow it in the order of their symbols
    std::uint32_t word = 0;     ///< the number of the word that ends here and 1; 0 for none
};
static_assert(sizeof(LetterNode) == 16);

/// What is kept of a media file, so that the next sweep need not read it again.
struct MediaStamp
{
    FileStamp file;
    std::array<char, 8> provider = {}; ///< the code in its tags; "-" for one that cannot be used

    bool operator==(const MediaStamp &) const = default;
};
static_assert(sizeof(MediaStamp) == 24);

/// Only every so many rows of a text file have their offset stored.
inline constexpr std::size_t rows_per_offset = 16;

inline constexpr std::size_t checksum_block = 32;
constexpr std::size_t padded_size(std::size_t size)
{
    return (size + checksum_block - 1) / checksum_block * checksum_block;
}

/// Finds damage, not forgery. Fed with whole blocks.
class Checksum
{
public:
    void add(std::string_view blocks)
    {
        auto lanes = m_lanes;
        static_assert(sizeof lanes == checksum_block);
        for (std::size_t at = 0; at < blocks.size(); at += sizeof lanes) {
            std::array<std::uint64_t, 4> block;
            std::memcpy(&block, blocks.data() + at, sizeof block);
            for (std::size_t i = 0; i < lanes.size(); ++i)
                lanes[i] = std::rotl((lanes[i] ^ block[i]) * 0x9e3779b97f4a7c15u, 29);
        }
        m_lanes = lanes;
    }
    std::uint64_t value() const
    {
        std::uint64_t sum = 0;
        for (const std::uint64_t lane : m_lanes)
            sum = std::rotl((sum ^ lane) * 0xff51afd7ed558ccdu, 31);
        return sum;
    }

private:
    std::array<std::uint64_t, 4> m_lanes = {1, 2, 3, 4};
};

} // namespace kest::index
