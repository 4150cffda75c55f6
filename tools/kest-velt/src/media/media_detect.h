#pragma once
// What kind of audio file a stream holds, told from its content.
#include "support/caller_stream.h"

namespace kest::velt {

enum class FileType { Aac, Aiff, Ape, Flac, Mpeg, Mp4, Mpc, Opus, Vorbis, Speex, Wav, WavPack };

/// As read-backs name it.
std::string_view name_of(FileType type);

struct DetectedFile
{
    FileType type;
    std::uint64_t start; ///< behind an ID3v2 tag that stands in front of everything
};

/// `head` holds the first 16 bytes, or nothing when they could not be read. The stream stands at its start.
Result<DetectedFile> detect_media(const CallerStream &stream, std::span<const std::uint8_t> head);

} // namespace kest::velt
