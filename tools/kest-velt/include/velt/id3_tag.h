#pragma once
// ID3v2.3 and ID3v2.4 tags in memory: read strictly, rewritten whole. What is not understood is carried byte for byte.

#include "velt/id3_text.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace kest::velt {

inline constexpr std::size_t id3_header_size = 10;
inline constexpr std::size_t maximum_id3_size = 16'777'216;
inline constexpr std::size_t maximum_id3_frames = 65'536;

/// One frame as stored. Points into its tag's bytes.
struct Id3Frame
{
    std::string_view raw;

    std::string_view id() const { return raw.substr(0, 4); }
    std::string_view body() const { return raw.substr(id3_header_size); }
    std::uint8_t status_flags() const { return static_cast<std::uint8_t>(raw[8]); }
    std::uint8_t format_flags() const { return static_cast<std::uint8_t>(raw[9]); }
    bool flagged() const { return status_flags() != 0 || format_flags() != 0; }
};

struct Id3Tag
{
    int version = 4;
    std::size_t size = 0; ///< with its header; 0 when there was no tag
    std::vector<Id3Frame> frames;
    /// The common fields that occur, by field key, in the order of their first frames.
    std::vector<std::pair<std::string_view, std::string>> fields;
    std::shared_ptr<const Bytes> bytes; ///< what the frames point into, when the tag owns it

    const std::string *field(std::string_view key) const;
};

/// The length of the whole tag at the start of `bytes`, 0 when there is none. Needs the first 10 bytes only.
Result<std::size_t> read_id3_header(std::span<const std::uint8_t> bytes);
/// `bytes` begins at the tag; what follows the tag is ignored.
Result<Id3Tag> parse_id3_tag(Bytes bytes);
/// The same without a copy: `bytes` must outlive the tag.
Result<Id3Tag> parse_borrowed_id3_tag(std::span<const std::uint8_t> bytes);

struct Id3UserText
{
    std::string description;
    std::vector<std::string> values;

    std::string value() const { return join_id3_values(values); }
};
/// Reads a TXXX frame.
Result<Id3UserText> read_user_text_frame(const Id3Frame &frame);

struct Id3Comment
{
    std::uint8_t encoding;
    std::string_view descriptor, text; // undecoded
};
/// Splits a COMM frame.
Result<Id3Comment> split_id3_comment(const Id3Frame &frame);

bool id3_provider_present(const Id3Tag &tag);
/// The provider code in upper case; nothing when it is malformed or ambiguous.
std::optional<std::string> id3_provider_code(const Id3Tag &tag);

/// Frames are looked at as text; streams and pictures as numbers.
std::string_view text_of(std::span<const std::uint8_t> bytes);

/// The four bytes of a number, 7 bits each.
Result<std::uint32_t> read_syncsafe(std::string_view four_bytes);
/// A big-endian number from all the bytes given.
std::uint32_t read_big_endian(std::string_view bytes);
void append_big_endian(std::string &out, std::uint32_t number);
/// A frame size as the version reads and writes it.
Result<std::uint32_t> read_id3_frame_size(std::string_view four_bytes, int version);
bool is_id3_frame_id(std::string_view id);

/// Collects the frames of a new tag.
class Id3TagWriter
{
public:
    explicit Id3TagWriter(int version);

    void copy(const Id3Frame &frame) { append(frame.raw); }
    void add(std::string_view id, std::string_view body);
    /// Zero bytes until the tag is `size` long.
    void pad_to(std::size_t size);

    std::size_t frames_size() const { return m_bytes.size() - id3_header_size; }
    Bytes finish() &&;

private:
    void append(std::string_view bytes) { m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end()); }

    int m_version;
    Bytes m_bytes;
};

/// Header without flags, and body.
std::string write_id3_frame(std::string_view id, std::string_view body, int version);

} // namespace kest::velt
