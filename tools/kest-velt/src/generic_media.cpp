#include "generic_media.h"
#include "flac_file.h"
#include "legacy.h"
#include "ogg_file.h"
#include "taglib_stream.h"
#include "taglib_tags.h"

#include <taglib/aifffile.h>
#include <taglib/apetag.h>
#include <taglib/flacfile.h>
#include <taglib/id3v1tag.h>
#include <taglib/infotag.h>
#include <taglib/mpegfile.h>
#include <taglib/wavfile.h>

#include <functional>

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
    TagLib::FLAC::File file(&adapter, false);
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
    auto file = read_flac(stream, start, edits ? Artwork::Read : artwork);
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

// The tags of one file as TagLib holds them.
struct Id3Tags
{
    TagLib::ID3v2::Tag *own = nullptr;
    const TagLib::Tag *other = nullptr; ///< of another kind, shown when there is no ID3v2 tag
    std::function<bool(TagLib::ID3v2::Version)> save;
};

Id3Tags tags_of(TagLib::MPEG::File &file, bool create)
{
    const TagLib::Tag *other = file.hasAPETag() ? static_cast<TagLib::Tag *>(file.APETag()) : nullptr;
    if (!other && file.hasID3v1Tag())
        other = file.ID3v1Tag();
    return {create || file.hasID3v2Tag() ? file.ID3v2Tag(true) : nullptr, other,
            [&file](TagLib::ID3v2::Version version) {
                using Mpeg = TagLib::MPEG::File;
                return file.save(Mpeg::ID3v2, Mpeg::StripNone, version, Mpeg::DoNotDuplicate);
            }};
}

Id3Tags tags_of(TagLib::RIFF::WAV::File &file, bool create)
{
    return {create || file.hasID3v2Tag() ? file.ID3v2Tag() : nullptr, file.hasInfoTag() ? file.InfoTag() : nullptr,
            [&file](TagLib::ID3v2::Version version) {
                using Wav = TagLib::RIFF::WAV::File;
                return file.save(Wav::ID3v2, Wav::StripNone, version);
            }};
}

Id3Tags tags_of(TagLib::RIFF::AIFF::File &file, bool create)
{
    return {create || file.hasID3v2Tag() ? file.tag() : nullptr, nullptr,
            [&file](TagLib::ID3v2::Version version) { return file.save(version); }};
}

Status edit_id3(const Id3Tags &tags, const JsonValue &edits)
{
    const auto edit = check_media_edit(edits, id3_format, tag_from_id3(*tags.own), {});
    if (!edit)
        return edit.failure();
    write_to_id3(*tags.own, *edit);
    const bool is_older = tags.own->header()->majorVersion() == 3;
    if (!tags.save(is_older ? TagLib::ID3v2::v3 : TagLib::ID3v2::v4))
        return Failure{"The tag could not be written"};
    return Done{};
}

// A damaged file can swallow what is written into it, and nobody says so.
template <class File>
Status check_written(const CallerStream &stream, const MediaTag &expected)
{
    TagLibStream adapter(stream);
    File file(&adapter, false);
    const Id3Tags tags = tags_of(file, false);
    const MediaTag written = tags.own ? tag_from_id3(*tags.own) : MediaTag();
    if (adapter.failure())
        return *adapter.failure();
    // Not item by item: older versions of the tag hold less precise dates.
    if (written.items.empty() && !expected.items.empty())
        return Failure{"The written tag could not be read back"};
    return Done{};
}

template <class File>
Result<JsonValue> id3_file(const CallerStream &stream, FileType type, const JsonValue *edits)
{
    TagLibStream adapter(stream);
    File file(&adapter, false);
    if (adapter.failure())
        return *adapter.failure();
    if (!file.isValid())
        return Failure{"The file's tags could not be read"};
    const Id3Tags tags = tags_of(file, edits != nullptr);
    if (edits) {
        const auto edited = edit_id3(tags, *edits);
        if (adapter.failure())
            return *adapter.failure();
        if (!edited)
            return edited.failure();
        if (const auto written = check_written<File>(stream, tag_from_id3(*tags.own)); !written)
            return written.failure();
    }
    std::optional<MediaTag> tag;
    if (tags.own)
        tag = tag_from_id3(*tags.own);
    else if (tags.other)
        tag = tag_from_properties(*tags.other);
    return media_read_back(id3_format, name_of(type), tag ? &*tag : nullptr, {});
}

// Behind a damaged header nobody can tell old frames from sound, so a new tag must not be put in their place.
Status check_id3_header(const CallerStream &stream)
{
    const auto header = read_span(stream, 0, id3_header_size);
    if (!header)
        return header.failure();
    const auto size = legacy_id3_header(*header);
    return size ? Status(Done{}) : size.failure();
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
    if (edits)
        if (auto header = check_id3_header(stream); !header)
            return header.failure();
    switch (file.type) {
    case FileType::Wav:
        return id3_file<TagLib::RIFF::WAV::File>(stream, file.type, edits);
    case FileType::Aiff:
        return id3_file<TagLib::RIFF::AIFF::File>(stream, file.type, edits);
    default:
        return id3_file<TagLib::MPEG::File>(stream, file.type, edits);
    }
}

} // namespace kest::velt
