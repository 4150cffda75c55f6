#pragma once
// The things a tag may say about a song, and what each tag format calls them.
#include "velt/unicode.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>
#include <optional>
#include <string_view>

namespace kest::velt {

struct ItemNames
{
    std::string_view name;
    std::string_view vorbis;
    std::string_view id3; ///< frame, or ":" and the description of a user text
    std::string_view ape;
    std::string_view mp4; ///< atom, or ":" and the name of a free-form item
    std::string_view asf;
    std::string_view caf;
};

/// Numbers and their totals share one name where a format writes them as "3/12".
// clang-format off
inline constexpr ItemNames item_names[] = {
    {"AlbumTitle", "ALBUM", "TALB", "Album", "\251alb", "WM/AlbumTitle", "album"},
    {"SetSubtitle", "DISCSUBTITLE", "TSST", "DiscSubtitle", ":DISCSUBTITLE", "WM/SetSubTitle"},
    {"ShowName", "", "", "", "tvsh", ""},
    {"ContentGroup", "GROUPING", "TIT1", "Grouping", "\251grp", "WM/ContentGroupDescription"},
    {"TrackTitle", "TITLE", "TIT2", "Title", "\251nam", "Title", "title"},
    {"TrackSubtitle", "SUBTITLE", "TIT3", "Subtitle", ":SUBTITLE", "WM/SubTitle"},
    {"OriginalAlbumTitle", "", "TOAL", "", "", "WM/OriginalAlbumTitle"},
    {"OriginalArtist", "", "TOPE", "Original Artist", "", "WM/OriginalArtist"},
    {"OriginalLyricist", "", "TOLY", "", "", "WM/OriginalLyricist"},
    {"AlbumTitleSortOrder", "ALBUMSORT", "TSOA", "ALBUMSORT", "soal", "WM/AlbumSortOrder"},
    {"AlbumArtistSortOrder", "ALBUMARTISTSORT", "TSO2", "ALBUMARTISTSORT", "soaa", "WM/AlbumArtistSortOrder"},
    {"TrackTitleSortOrder", "TITLESORT", "TSOT", "TITLESORT", "sonm", "WM/TitleSortOrder"},
    {"TrackArtistSortOrder", "ARTISTSORT", "TSOP", "ARTISTSORT", "soar", "WM/ArtistSortOrder"},
    {"ShowNameSortOrder", "", "", "", "sosn", ""},
    {"ComposerSortOrder", "", "TSOC", "", "soco", "WM/ComposerSortOrder"},
    {"AlbumArtist", "ALBUMARTIST", "TPE2", "Album Artist", "aART", "WM/AlbumArtist"},
    {"AlbumArtists", "ALBUMARTISTS", ":ALBUMARTISTS", "", ":ALBUMARTISTS", ""},
    {"TrackArtist", "ARTIST", "TPE1", "Artist", "\251ART", "Author", "artist"},
    {"TrackArtists", "ARTISTS", ":ARTISTS", "Artists", ":ARTISTS", "WM/ARTISTS"},
    {"Arranger", "ARRANGER", ":ARRANGER", "Arranger", ":ARRANGER", "WM/Arranger"},
    {"Writer", "AUTHOR", ":WRITER", "Writer", ":WRITER", ""},
    {"Composer", "COMPOSER", "TCOM", "Composer", "\251wrt", "WM/Composer", "composer"},
    {"Conductor", "CONDUCTOR", "TPE3", "Conductor", ":CONDUCTOR", "WM/Conductor"},
    {"Director", "DIRECTOR", ":DIRECTOR", "Director", "\251dir", "WM/Director"},
    {"Engineer", "ENGINEER", ":ENGINEER", "Engineer", ":ENGINEER", "WM/Engineer"},
    {"Lyricist", "LYRICIST", "TEXT", "Lyricist", ":LYRICIST", "WM/Writer", "lyricist"},
    {"MixDj", "DJMIXER", ":DJMIXER", "DjMixer", ":DJMIXER", "WM/DJMixer"},
    {"MixEngineer", "MIXER", ":MIXER", "Mixer", ":MIXER", "WM/Mixer"},
    {"Performer", "PERFORMER", ":PERFORMER", "Performer", ":PERFORMER", ""},
    {"Producer", "PRODUCER", ":PRODUCER", "Producer", ":PRODUCER", "WM/Producer"},
    {"Publisher", "PUBLISHER", "TPUB", "Publisher", ":PUBLISHER", "WM/Publisher"},
    {"Label", "LABEL", ":LABEL", "Label", ":LABEL", ""},
    {"InternetRadioStationName", "", "TRSN", "", "", ""},
    {"InternetRadioStationOwner", "", "TRSO", "", "", ""},
    {"Remixer", "REMIXER", "TPE4", "MixArtist", ":REMIXER", "WM/ModifiedBy"},
    {"DiscNumber", "DISCNUMBER", "TPOS", "Disc", "disk", "WM/PartOfSet"},
    {"DiscTotal", "DISCTOTAL", "", "", "", ""},
    {"TrackNumber", "TRACKNUMBER", "TRCK", "Track", "trkn", "WM/TrackNumber", "track number"},
    {"TrackTotal", "TRACKTOTAL", "", "", "", ""},
    {"Popularimeter", "RATING", "POPM", "", "", ""},
    {"ParentalAdvisory", "", ":ITUNESADVISORY", "", "rtng", ""},
    {"RecordingDate", "DATE", "TDRC", "Year", "\251day", "WM/Year", "year"},
    {"Year", "YEAR", "TYER", "", "", ""},
    {"ReleaseDate", "RELEASEDATE", "TDRL", "", "", ""},
    {"OriginalReleaseDate", "ORIGINALDATE", "TDOR", "ORIGINALDATE", ":ORIGINALDATE", "WM/OriginalReleaseTime"},
    {"Isrc", "ISRC", "TSRC", "ISRC", ":ISRC", "WM/ISRC"},
    {"Barcode", "BARCODE", ":BARCODE", "Barcode", ":BARCODE", "WM/Barcode"},
    {"AcoustId", "ACOUSTID_ID", ":Acoustid Id", "ACOUSTID_ID", ":Acoustid Id", "Acoustid/Id"},
    {"AcoustIdFingerprint", "ACOUSTID_FINGERPRINT", ":Acoustid Fingerprint", "ACOUSTID_FINGERPRINT", ":Acoustid Fingerprint", "Acoustid/Fingerprint"},
    {"CatalogNumber", "CATALOGNUMBER", ":CATALOGNUMBER", "CatalogNumber", ":CATALOGNUMBER", "WM/CatalogNo"},
    {"Work", "WORK", ":WORK", "WORK", "\251wrk", "WM/Work"},
    {"Movement", "MOVEMENTNAME", "MVNM", "MOVEMENTNAME", "\251mvn", ""},
    {"MovementNumber", "MOVEMENT", "MVIN", "MOVEMENT", "\251mvi", ""},
    {"MovementTotal", "MOVEMENTTOTAL", "", "MOVEMENTTOTAL", "\251mvc", ""},
    {"ReleaseCountry", "RELEASECOUNTRY", ":MusicBrainz Album Release Country", "RELEASECOUNTRY", ":MusicBrainz Album Release Country", "MusicBrainz/Album Release Country"},
    {"MusicBrainzRecordingId", "MUSICBRAINZ_TRACKID", "", "MUSICBRAINZ_TRACKID", ":MusicBrainz Track Id", "MusicBrainz/Track Id"},
    {"MusicBrainzTrackId", "MUSICBRAINZ_RELEASETRACKID", ":MusicBrainz Release Track Id", "MUSICBRAINZ_RELEASETRACKID", ":MusicBrainz Release Track Id", "MusicBrainz/Release Track Id"},
    {"MusicBrainzReleaseId", "MUSICBRAINZ_ALBUMID", ":MusicBrainz Album Id", "MUSICBRAINZ_ALBUMID", ":MusicBrainz Album Id", "MusicBrainz/Album Id"},
    {"MusicBrainzReleaseGroupId", "MUSICBRAINZ_RELEASEGROUPID", ":MusicBrainz Release Group Id", "MUSICBRAINZ_RELEASEGROUPID", ":MusicBrainz Release Group Id", "MusicBrainz/Release Group Id"},
    {"MusicBrainzArtistId", "MUSICBRAINZ_ARTISTID", ":MusicBrainz Artist Id", "MUSICBRAINZ_ARTISTID", ":MusicBrainz Artist Id", "MusicBrainz/Artist Id"},
    {"MusicBrainzReleaseArtistId", "MUSICBRAINZ_ALBUMARTISTID", ":MusicBrainz Album Artist Id", "MUSICBRAINZ_ALBUMARTISTID", ":MusicBrainz Album Artist Id", "MusicBrainz/Album Artist Id"},
    {"MusicBrainzWorkId", "MUSICBRAINZ_WORKID", ":MusicBrainz Work Id", "MUSICBRAINZ_WORKID", ":MusicBrainz Work Id", "MusicBrainz/Work Id"},
    {"MusicBrainzReleaseType", "RELEASETYPE", ":MusicBrainz Album Type", "MUSICBRAINZ_ALBUMTYPE", ":MusicBrainz Album Type", "MusicBrainz/Album Type"},
    {"FlagCompilation", "COMPILATION", "TCMP", "Compilation", "cpil", "WM/IsCompilation"},
    {"FlagPodcast", "", "PCST", "", "pcst", ""},
    {"FileOwner", "", "TOWN", "", "", ""},
    {"TaggingTime", "", "TDTG", "", "", ""},
    {"Length", "", "TLEN", "", "", ""},
    {"OriginalFileName", "", "TOFN", "", "", "WM/OriginalFilename"},
    {"OriginalMediaType", "MEDIA", "TMED", "Media", ":MEDIA", "WM/Media"},
    {"EncodedBy", "ENCODEDBY", "TENC", "EncodedBy", "\251enc", "WM/EncodedBy"},
    {"EncoderSoftware", "ENCODER", "TSSE", "Encoder", "\251too", "WM/ToolName", "encoding application"},
    {"EncoderSettings", "ENCODING", "", "", "", "WM/EncodingSettings"},
    {"EncodingTime", "", "TDEN", "", "", "WM/EncodingTime"},
    {"ReplayGainAlbumGain", "REPLAYGAIN_ALBUM_GAIN", ":REPLAYGAIN_ALBUM_GAIN", "REPLAYGAIN_ALBUM_GAIN", ":REPLAYGAIN_ALBUM_GAIN", "REPLAYGAIN_ALBUM_GAIN"},
    {"ReplayGainAlbumPeak", "REPLAYGAIN_ALBUM_PEAK", ":REPLAYGAIN_ALBUM_PEAK", "REPLAYGAIN_ALBUM_PEAK", ":REPLAYGAIN_ALBUM_PEAK", "REPLAYGAIN_ALBUM_PEAK"},
    {"ReplayGainTrackGain", "REPLAYGAIN_TRACK_GAIN", ":REPLAYGAIN_TRACK_GAIN", "REPLAYGAIN_TRACK_GAIN", ":REPLAYGAIN_TRACK_GAIN", "REPLAYGAIN_TRACK_GAIN"},
    {"ReplayGainTrackPeak", "REPLAYGAIN_TRACK_PEAK", ":REPLAYGAIN_TRACK_PEAK", "REPLAYGAIN_TRACK_PEAK", ":REPLAYGAIN_TRACK_PEAK", "REPLAYGAIN_TRACK_PEAK"},
    {"R128TrackGain", "R128_TRACK_GAIN", "", "", "", ""},
    {"R128AlbumGain", "R128_ALBUM_GAIN", "", "", "", ""},
    {"AudioFileUrl", "", "WOAF", "File", "", "WM/AudioFileURL"},
    {"AudioSourceUrl", "", "WOAS", "", "", "WM/AudioSourceURL"},
    {"CommercialInformationUrl", "", "WCOM", "Buy URL", "", "WM/PromotionURL"},
    {"CopyrightUrl", "", "WCOP", "Copyright URL", "", "CopyrightURL"},
    {"TrackArtistUrl", "", "WOAR", "Artist URL", "", "WM/AuthorURL"},
    {"RadioStationUrl", "", "WORS", "", "", ""},
    {"PaymentUrl", "", "WPAY", "", "", ""},
    {"PublisherUrl", "", "WPUB", "Publisher URL", "", ""},
    {"Genre", "GENRE", "TCON", "Genre", "\251gen", "WM/Genre", "genre"},
    {"InitialKey", "INITIALKEY", "TKEY", "INITIALKEY", ":initialkey", "WM/InitialKey", "key signature"},
    {"Color", "COLOR", ":COLOR", "COLOR", ":COLOR", ""},
    {"Mood", "MOOD", "TMOO", "Mood", ":MOOD", "WM/Mood"},
    {"Bpm", "BPM", "", "BPM", ":BPM", "WM/BeatsPerMinute", "tempo"},
    {"IntegerBpm", "", "TBPM", "", "tmpo", ""},
    {"CopyrightMessage", "COPYRIGHT", "TCOP", "Copyright", "cprt", "Copyright", "copyright"},
    {"License", "LICENSE", "", "LICENSE", ":LICENSE", "LICENSE"},
    {"PodcastDescription", "", "TDES", "", "ldes", ""},
    {"PodcastSeriesCategory", "", "TCAT", "", "catg", ""},
    {"PodcastUrl", "", "WFED", "", "purl", ""},
    {"PodcastGlobalUniqueId", "", "TGID", "", "egid", ""},
    {"PodcastKeywords", "", "TKWD", "", "keyw", ""},
    {"Comment", "COMMENT", "COMM", "Comment", "\251cmt", "Description", "comments"},
    {"Description", "DESCRIPTION", "", "", "desc", ""},
    {"Language", "LANGUAGE", "TLAN", "Language", ":LANGUAGE", "WM/Language"},
    {"Script", "SCRIPT", ":SCRIPT", "Script", ":SCRIPT", "WM/Script"},
    {"Lyrics", "LYRICS", "", "Lyrics", "\251lyr", "WM/Lyrics"},
    {"UnsyncLyrics", "UNSYNCEDLYRICS", "USLT", "", "", ""},
    {"AppleXid", "", "", "", "xid ", ""},
    {"AppleId3v2ContentGroup", "", "GRP1", "", "", ""},
};
// clang-format on

/// A row of the table above.
enum class ItemKey : std::uint8_t {};

constexpr const ItemNames &names_of(ItemKey key)
{
    return item_names[static_cast<std::size_t>(key)];
}

consteval ItemKey item_key(std::string_view name)
{
    const auto *row = std::ranges::find(item_names, name, &ItemNames::name);
    if (row == std::end(item_names))
        throw "no such item";
    return static_cast<ItemKey>(row - item_names);
}

/// The item that one tag format knows by this name, in any case of letters.
inline std::optional<ItemKey> item_key_in(std::string_view ItemNames::*format, std::string_view name)
{
    const auto *row = std::ranges::find_if(item_names, [&](const ItemNames &names) {
        return !(names.*format).empty() && equals_ignoring_ascii_case(names.*format, name);
    });
    return row == std::end(item_names) ? std::nullopt : std::optional(static_cast<ItemKey>(row - item_names));
}

/// The fields that read-backs and edit documents know by name.
struct CommonField
{
    std::string_view name;
    ItemKey key;
    bool may_be_list = false;
};

inline constexpr std::array<CommonField, 22> common_fields{{
    {"title", item_key("TrackTitle"), true},
    {"artist", item_key("TrackArtist"), true},
    {"album", item_key("AlbumTitle"), true},
    {"year", item_key("RecordingDate")},
    {"track", item_key("TrackNumber")},
    {"genre", item_key("Genre"), true},
    {"comment", item_key("Comment")},
    {"albumArtist", item_key("AlbumArtist"), true},
    {"composer", item_key("Composer"), true},
    {"conductor", item_key("Conductor"), true},
    {"lyricist", item_key("Lyricist"), true},
    {"publisher", item_key("Publisher"), true},
    {"copyright", item_key("CopyrightMessage")},
    {"language", item_key("Language"), true},
    {"disc", item_key("DiscNumber")},
    {"isrc", item_key("Isrc")},
    {"key", item_key("InitialKey")},
    {"bpm", item_key("Bpm")}, // `IntegerBpm` in formats that keep it as a whole number
    {"grouping", item_key("ContentGroup"), true},
    {"subtitle", item_key("TrackSubtitle"), true},
    {"catalog", item_key("CatalogNumber")},
    {"barcode", item_key("Barcode")},
}};

} // namespace kest::velt
