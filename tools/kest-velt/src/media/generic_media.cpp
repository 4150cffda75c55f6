#include "media/generic_media.h"
#include "id3/id3_media_edit.h"
#include "media/taglib_stream.h"
#include "media/taglib_tags.h"
#include "xiph/flac_file.h"
#include "xiph/ogg_file.h"

#include <taglib/aifffile.h>
#include <taglib/apetag.h>
#include <taglib/flacfile.h>
#include <taglib/id3v1tag.h>
#include <taglib/infotag.h>
#include <taglib/mpegfile.h>
#include <taglib/tbytevectorstream.h>
#include <taglib/wavfile.h>

namespace kest::velt {

namespace {

// ---- Vorbis comments

Result<JsonValue> vorbis_report(FileType type, const VorbisComments &comments, Artwork artwork)
{
    const MediaTag tag = vorbis_tag(comments);
    return media_read_back(vorbis_format, name_of(type), &tag, vorbis_custom_entries(comments), artwork);
}

// A FLAC file without comments may still carry an ID3 tag, which is shown but never written.
Result<JsonValue> foreign_flac_report(const CallerStream &stream)
{
    TagLibStream adapter(stream);
    TagLib::FLAC::File file(&adapter, false, TagLib::AudioProperties::Average, frames_as_stored());
    if (adapter.failure())
        return *adapter.failure();
    std::optional<MediaTag> tag;
    if (file.hasID3v2Tag())
        tag = tag_from_id3(*file.ID3v2Tag());
    else if (file.hasID3v1Tag())
        tag = tag_from_properties(*file.ID3v1Tag());
    return media_read_back(vorbis_format, name_of(FileType::Flac), tag ? &*tag : nullptr, {});
}

Result<MediaEdit> edit_comments(VorbisComments &comments, const JsonValue &edits)
{
    auto edit = check_media_edit(edits, vorbis_format, vorbis_tag(comments), vorbis_custom_entries(comments));
    if (!edit)
        return edit;
    apply_media_edit(comments, *edit);
    if (auto size = check_vorbis_size(comments); !size)
        return size.failure();
    return edit;
}

Result<JsonValue> flac_media(const CallerStream &stream, std::uint64_t start, const JsonValue *edits, Artwork artwork)
{
    const FlacRead extent = artwork == Artwork::Skip ? FlacRead::Comments : FlacRead::Pictures;
    auto file = read_flac(stream, start, edits ? FlacRead::ForEditing : extent);
    if (!file)
        return file.failure();
    if (!edits)
        return file->tag ? vorbis_report(FileType::Flac, *file->tag, artwork) : foreign_flac_report(stream);

    VorbisComments comments = file->tag.value_or(VorbisComments{.vendor = "Velt"});
    const auto edit = edit_comments(comments, *edits);
    if (!edit)
        return edit.failure();
    if (edit->changes_anything())
        if (auto written = write_flac(stream, *file, comments, edit->pictures_changed); !written)
            return written.failure();
    return flac_media(stream, start, nullptr, artwork);
}

Result<JsonValue> ogg_media(const CallerStream &stream, const DetectedFile &detected, const JsonValue *edits,
                            Artwork artwork)
{
    const OggKind kind = detected.type == FileType::Opus    ? OggKind::Opus
                         : detected.type == FileType::Speex ? OggKind::Speex
                                                            : OggKind::Vorbis;
    auto file = read_ogg(stream, detected.start, kind, edits ? OggRead::ForEditing : OggRead::Comments);
    if (!file)
        return file.failure();
    if (!edits)
        return vorbis_report(detected.type, file->tag, artwork);

    const auto edit = edit_comments(file->tag, *edits);
    if (!edit)
        return edit.failure();
    if (edit->changes_anything())
        if (auto written = write_ogg(stream, *file, edit->pictures_changed); !written)
            return written.failure();
    return ogg_media(stream, detected, nullptr, artwork);
}

// ---- ID3v2

struct Id3Tags
{
    std::optional<MediaTag> own;
    std::optional<MediaTag> other; ///< of another kind, shown when there is no ID3v2 tag
};

Id3Tags tags_of(TagLib::MPEG::File &file)
{
    if (file.hasID3v2Tag())
        return {.own = tag_from_id3(*file.ID3v2Tag())};
    if (file.hasAPETag())
        return {.other = tag_from_properties(*file.APETag())};
    return file.hasID3v1Tag() ? Id3Tags{.other = tag_from_properties(*file.ID3v1Tag())} : Id3Tags();
}

Id3Tags tags_of(TagLib::RIFF::WAV::File &file)
{
    if (file.hasID3v2Tag())
        return {.own = tag_from_id3(*file.ID3v2Tag())};
    return file.hasInfoTag() ? Id3Tags{.other = tag_from_properties(*file.InfoTag())} : Id3Tags();
}

Id3Tags tags_of(TagLib::RIFF::AIFF::File &file)
{
    return file.hasID3v2Tag() ? Id3Tags{.own = tag_from_id3(*file.tag())} : Id3Tags();
}

template <class File>
Result<Id3Tags> read_tags(const CallerStream &stream)
{
    TagLibStream adapter(stream);
    File file(&adapter, false, TagLib::AudioProperties::Average, frames_as_stored());
    if (adapter.failure())
        return *adapter.failure();
    if (!file.isValid())
        return Failure{"The file's tags could not be read"};
    return tags_of(file);
}

Result<Id3Tags> read_stored_tags(const CallerStream &stream, FileType type)
{
    switch (type) {
    case FileType::Wav:
        return read_tags<TagLib::RIFF::WAV::File>(stream);
    case FileType::Aiff:
        return read_tags<TagLib::RIFF::AIFF::File>(stream);
    default:
        return read_tags<TagLib::MPEG::File>(stream);
    }
}

// TagLib stops at an empty frame and cuts one of a misread size short. An edit would store pictures as they were shown.
Result<Id3Tags> read_tags(const CallerStream &stream, FileType type)
{
    auto tags = read_stored_tags(stream, type);
    if (!tags || !tags->own)
        return tags;
    if (const auto tidy = tidy_id3_tag(stream, type)) {
        TagLib::ByteVectorStream bytes(taglib_bytes(*tidy));
        TagLib::MPEG::File file(&bytes, false, TagLib::AudioProperties::Average, frames_as_stored());
        tags->own = tag_from_id3(*file.ID3v2Tag(true));
    } else if (const auto length = caller_stream_length(stream); !length) { // cancelled, not merely damaged
        return length.failure();
    }
    return tags;
}

/// The tags as the file holds them afterwards; it then counts as having an ID3v2 tag.
Result<Id3Tags> edit_tags(const CallerStream &stream, FileType type, const Id3Tags &tags, const JsonValue &edits)
{
    const auto edit = check_media_edit(edits, id3_format, tags.own.value_or(MediaTag()), {});
    if (!edit)
        return edit.failure();
    if (const auto written = write_id3_media(stream, type, tags.own.has_value(), *edit); !written)
        return written.failure();
    auto written = read_tags(stream, type);
    if (!written)
        return written;
    if (!written->own)
        written->own.emplace();
    // A damaged file can swallow what is written into it, and nobody says so.
    if (written->own->items.empty() && !edit->tag.items.empty())
        return Failure{"The written tag could not be read back"};
    return written;
}

} // namespace

Result<JsonValue> vorbis_media(const CallerStream &stream, const DetectedFile &file, const JsonValue *edits,
                               Artwork artwork)
{
    return file.type == FileType::Flac ? flac_media(stream, file.start, edits, artwork)
                                       : ogg_media(stream, file, edits, artwork);
}

Result<JsonValue> id3_media(const CallerStream &stream, const DetectedFile &file, const JsonValue *edits)
{
    // Some programs put the tag in front of a WAV or AIFF file, as they do with MPEG.
    const FileType layout = file.start > 0 ? FileType::Mpeg : file.type;
    auto tags = read_tags(stream, layout);
    if (tags && edits)
        tags = edit_tags(stream, layout, *tags, *edits);
    if (!tags)
        return tags.failure();
    const std::optional<MediaTag> &shown = tags->own ? tags->own : tags->other;
    return media_read_back(id3_format, name_of(file.type), shown ? &*shown : nullptr, {});
}

} // namespace kest::velt
