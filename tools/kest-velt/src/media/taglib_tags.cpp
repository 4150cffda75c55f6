#include "media/taglib_tags.h"
#include "velt/unicode.h"
#include "xiph/vorbis_comments.h"

#include <taglib/attachedpictureframe.h>
#include <taglib/commentsframe.h>
#include <taglib/textidentificationframe.h>
#include <taglib/tpropertymap.h>
#include <taglib/tvariant.h>
#include <taglib/unsynchronizedlyricsframe.h>

namespace kest::velt {

namespace {

namespace id3 = TagLib::ID3v2;

class StoredText : public id3::TextIdentificationFrame
{
public:
    StoredText(const TagLib::ByteVector &data, Header *header) : TextIdentificationFrame(data, header) {}
};

class StoredFrames : public id3::FrameFactory
{
protected:
    id3::Frame *createFrame(const TagLib::ByteVector &data, id3::Frame::Header *header,
                            const id3::Header *tag_header) const override
    {
        if (header->frameID() == "TCON")
            return new StoredText(data, header);
        return FrameFactory::createFrame(data, header, tag_header);
    }
};

std::string frame_id(const id3::Frame &frame)
{
    const TagLib::ByteVector id = frame.frameID();
    return {id.data(), id.size()};
}

void add_text(MediaTag &tag, ItemKey key, std::string text)
{
    if (total_of(key))
        tag.add_numbered(key, text);
    else
        tag.add(key, std::move(text));
}

void add_frame(MediaTag &tag, const id3::Frame &frame)
{
    if (const auto *picture = dynamic_cast<const id3::AttachedPictureFrame *>(&frame)) {
        tag.pictures.push_back({utf8(picture->mimeType()), static_cast<std::uint8_t>(picture->type()),
                                utf8(picture->description()), bytes_of(picture->picture())});
    } else if (const auto *comment = dynamic_cast<const id3::CommentsFrame *>(&frame)) {
        if (comment->description().isEmpty())
            tag.add(item_key("Comment"), utf8(comment->text()));
    } else if (const auto *lyrics = dynamic_cast<const id3::UnsynchronizedLyricsFrame *>(&frame)) {
        tag.add(item_key("UnsyncLyrics"), utf8(lyrics->text()));
    } else if (const auto *user = dynamic_cast<const id3::UserTextIdentificationFrame *>(&frame)) {
        const TagLib::StringList fields = user->fieldList(); // the description comes first
        if (const auto key = item_key_in(&ItemNames::id3, ":" + utf8(user->description())))
            for (auto field = std::next(fields.begin(), fields.isEmpty() ? 0 : 1); field != fields.end(); ++field)
                add_text(tag, *key, utf8(*field));
    } else if (const auto key = item_key_in(&ItemNames::id3, frame_id(frame))) {
        if (const auto *text = dynamic_cast<const id3::TextIdentificationFrame *>(&frame))
            for (const TagLib::String &field : text->fieldList())
                add_text(tag, *key, utf8(field));
        else
            tag.items.push_back({*key, {}, false});
    }
}

} // namespace

// Custom names follow the Vorbis rules everywhere, even where no custom entries can be written.
const TagFormat id3_format{
    .tag_type = "Id3v2",
    .custom_name_style = "vorbis",
    .names = &ItemNames::id3,
    .reserved_name = reserved_vorbis_name,
    .bpm = item_key("IntegerBpm"),
    .custom_entries = false,
    .several_values = false,
};

id3::FrameFactory *frames_as_stored()
{
    static StoredFrames frames;
    return &frames;
}

MediaTag tag_from_id3(const id3::Tag &tag)
{
    MediaTag result;
    for (const id3::Frame *frame : tag.frameList())
        add_frame(result, *frame);
    return result;
}

MediaTag tag_from_properties(const TagLib::Tag &tag)
{
    MediaTag result;
    for (const auto &[name, values] : tag.properties())
        if (const auto key = vorbis_item_key(utf8(name)))
            for (const TagLib::String &value : values)
                add_text(result, *key, utf8(value));
    for (const TagLib::VariantMap &picture : tag.complexProperties("PICTURE"))
        result.pictures.push_back({utf8(picture["mimeType"].toString()), 0, utf8(picture["description"].toString()),
                                   bytes_of(picture["data"].toByteVector())});
    return result;
}

std::string utf8(const TagLib::String &text)
{
    return readable_utf8(text.to8Bit(true));
}

TagLib::String taglib_text(std::string_view text)
{
    return {std::string(text), TagLib::String::UTF8};
}

Bytes bytes_of(const TagLib::ByteVector &data)
{
    return {data.begin(), data.end()};
}

TagLib::ByteVector taglib_bytes(std::span<const std::uint8_t> bytes)
{
    return {reinterpret_cast<const char *>(bytes.data()), static_cast<unsigned int>(bytes.size())};
}

} // namespace kest::velt
