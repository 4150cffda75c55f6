#include "ape/tak.h"
#include "ape/ape_edit.h"
#include "support/byte_reader.h"

#include <array>

namespace kest::velt {

namespace {

enum BlockType : std::uint8_t { EndOfMetadata = 0, LastFrame = 7 };

struct TakAudio
{
    std::uint64_t start = 0;
    std::optional<std::uint64_t> length; ///< unknown where the encoder left it out
};

Result<TakAudio> walk_metadata(const CallerStream &stream, std::uint64_t end)
{
    constexpr int most_blocks = 65'536;
    TakAudio audio{4, {}};
    for (int count = 0; count < most_blocks; ++count) {
        std::array<std::uint8_t, 12> block{};
        const std::uint64_t available = std::min<std::uint64_t>(block.size(), end - audio.start);
        if (const auto sought = caller_stream_seek(stream, SeekFrom::Start, audio.start); !sought)
            return sought.failure();
        if (const auto read = caller_stream_read_exact(stream, std::span(block).first(available)); !read)
            return read.failure();
        ByteReader reader(block);
        const std::uint64_t type = reader.little(1) & 0x7F, size = reader.little(3);
        if (available < 4 || size > end - audio.start - 4)
            break;
        audio.start += 4 + size;
        if (type == EndOfMetadata)
            return audio;
        // Place and size of the last frame, counted from the first one, and a checksum.
        if (type == LastFrame && size == 11) {
            const std::uint64_t frame = reader.little(5);
            audio.length = frame + reader.little(3);
        }
    }
    return Failure{"Invalid TAK metadata"};
}

} // namespace

Result<TakFacts> tak_inspect(const CallerStream &stream)
{
    const auto place = find_ape_tag(stream);
    if (!place)
        return place.failure();
    const auto audio = walk_metadata(stream, place->offset);
    if (!audio)
        return audio.failure();
    const std::uint64_t end = audio->length ? audio->start + *audio->length : place->offset;
    if (end > place->offset)
        return Failure{"TAK audio runs into its tag or past the end of the file"};
    return TakFacts{end, place->offset, place->size, place->id3v1_follows};
}

JsonValue tak_report_json(JsonValue ape_read_back, const TakFacts &facts)
{
    ape_read_back.set("format", "Tak");
    ape_read_back.set("apeOffset", facts.ape_offset);
    ape_read_back.set("apeSize", facts.ape_size);
    ape_read_back.set("nativeAudioEnd", facts.native_audio_end);
    ape_read_back.set("secondaryId3v1Present", facts.id3v1_follows);
    return ape_read_back;
}

} // namespace kest::velt
