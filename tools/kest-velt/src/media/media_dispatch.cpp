#include "media/media_dispatch.h"
#include "ape/ape_edit.h"
#include "ape/tak.h"
#include "asf/asf_edit.h"
#include "caf/caf_edit.h"
#include "dsd/dsd_edit.h"
#include "media/generic_media.h"
#include "mp4/mp4_edit.h"
#include "support/staged_span.h"
#include "velt/structured.h"

namespace kest::velt {

using namespace std::literals;

namespace {

constexpr std::size_t largest_edit = 32u << 20;

// Nothing when no signature could be read.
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

// Containers that have a handler of their own and a signature at the start.
using Handler = Result<JsonValue> (*)(const CallerStream &stream, const JsonValue *edits);

Result<JsonValue> tak_edit(const CallerStream &stream, const JsonValue *edits)
{
    // Everything is checked before the edit: a report of failure must mean an unchanged file.
    if (edits) {
        if (auto tag = ape_edit(stream, "Tak", nullptr); !tag)
            return tag;
        if (const auto facts = tak_inspect(stream); !facts)
            return facts.failure();
    }
    auto tag = ape_edit(stream, "Tak", edits);
    if (!tag)
        return tag;
    const auto facts = tak_inspect(stream);
    if (!facts)
        return facts.failure();
    return tak_report_json(std::move(*tag), *facts);
}

Handler handler_of(std::span<const std::uint8_t> head)
{
    constexpr std::string_view asf_header = "\x30\x26\xB2\x75\x8E\x66\xCF\x11\xA6\xD9\x00\xAA\x00\x62\xCE\x6C"sv;
    const std::string_view text(reinterpret_cast<const char *>(head.data()), head.size());
    if (text == asf_header)
        return asf_edit;
    if (text.starts_with("FRM8") && text.ends_with("DSD "))
        return dff_edit;
    if (text.starts_with("DSD "))
        return dsf_edit;
    if (text.starts_with("caff"))
        return caf_edit;
    if (text.starts_with("tBaK"))
        return tak_edit;
    return nullptr;
}

} // namespace

Result<JsonValue> media_dispatch(const CallerStream &stream, std::optional<std::span<const std::uint8_t>> edits,
                                 Artwork artwork)
{
    const auto head = read_head(stream);
    if (!head)
        return head.failure();
    const Handler handler = handler_of(*head);
    const auto file = handler ? Result(DetectedFile{}) : detect_media(stream, *head);
    if (!file)
        return file.failure();
    const auto document = decode_edits(edits);
    if (!document)
        return document.failure();
    const JsonValue *edit = *document ? &**document : nullptr;
    if (handler)
        return handler(stream, edit);
    switch (file->type) {
    case FileType::Mp4:
        return mp4_edit(stream, edit, artwork);
    case FileType::Flac:
    case FileType::Opus:
    case FileType::Vorbis:
    case FileType::Speex:
        return vorbis_media(stream, *file, edit, artwork);
    case FileType::Ape:
    case FileType::Mpc:
    case FileType::WavPack:
        return ape_edit(stream, name_of(file->type), edit);
    default:
        return id3_media(stream, *file, edit);
    }
}

} // namespace kest::velt
