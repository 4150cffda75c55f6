#include "media_dispatch.h"
#include "generic_media.h"
#include "mp4_edit.h"
#include "staged_span.h"
#include "structured.h"

namespace kest::velt {

namespace {

constexpr std::size_t largest_edit = 32u << 20;

// Nothing when the stream is too short for any signature.
Result<Bytes> read_head(const CallerStream &stream)
{
    const auto length = caller_stream_length(stream);
    if (!length)
        return length.failure();
    if (*length > largest_stream)
        return Failure{"Audio stream exceeds 4 GiB"};
    if (const auto rewound = caller_stream_rewind(stream); !rewound)
        return rewound.failure();
    Bytes head(16);
    if (!caller_stream_read_exact(stream, head))
        head.clear();
    if (const auto rewound = caller_stream_rewind(stream); !rewound)
        return rewound.failure();
    return head;
}

Result<std::optional<JsonValue>> decode_edits(std::optional<std::span<const std::uint8_t>> edits)
{
    if (!edits)
        return std::optional<JsonValue>();
    auto document = decode_structured({reinterpret_cast<const char *>(edits->data()), edits->size()}, largest_edit);
    if (!document)
        return document.failure();
    return std::optional(std::move(*document));
}

} // namespace

Result<JsonValue> media_dispatch(const CallerStream &stream, std::optional<std::span<const std::uint8_t>> edits,
                                 Artwork artwork)
{
    const auto head = read_head(stream);
    if (!head)
        return head.failure();
    const auto file = detect_media(stream, *head);
    if (!file)
        return file.failure();
    const auto document = decode_edits(edits);
    if (!document)
        return document.failure();
    const JsonValue *edit = *document ? &**document : nullptr;
    switch (file->type) {
    case FileType::Mp4:
        return mp4_edit(stream, edit, artwork);
    case FileType::Flac:
    case FileType::Opus:
    case FileType::Vorbis:
    case FileType::Speex:
        return vorbis_media(stream, *file, edit, artwork);
    default:
        return id3_media(stream, *file, edit);
    }
}

} // namespace kest::velt
