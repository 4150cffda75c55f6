#include "index/media_index.h"

#include "velt/unicode.h"

namespace kest::index {
namespace {

/// Finds the value in the text of the manifest, whose other parts are nobody's business here.
Result<std::string> read_media_root(const std::filesystem::path &folder)
{
    const auto manifest = read_text_file(folder / "manifest.json");
    if (!manifest)
        return manifest;
    const Failure missing{"missing mediaRoot in manifest"};
    constexpr std::string_view name = "\"mediaRoot\"";
    std::string_view rest = *manifest;
    const std::size_t key = rest.find(name);
    const std::size_t colon = key == rest.npos ? key : rest.find(':', key + name.size());
    if (colon == rest.npos)
        return missing;
    rest = velt::trimmed_start(rest.substr(colon + 1));
    if (!rest.starts_with('"'))
        return missing;

    std::string root;
    for (std::size_t i = 1; i < rest.size(); ++i) {
        if (rest[i] == '"')
            return root;
        if (rest[i] != '\\') {
            root += rest[i];
        } else if (++i < rest.size()) {
            const char c = rest[i];
            root += c == 'n' ? '\n' : c == 'r' ? '\r' : c == 't' ? '\t' : c;
        }
    }
    return missing;
}

} // namespace

Result<std::filesystem::path> current_generation(const std::filesystem::path &index)
{
    std::error_code ignored;
    if (!std::filesystem::is_regular_file(index / "current.txt", ignored))
        return index;
    const auto pointer = read_text_file(index / "current.txt");
    if (!pointer)
        return pointer.failure();
    const std::string_view name = velt::trimmed(*pointer);
    if (name.empty() || name.find("..") != name.npos || name.find('\0') != name.npos)
        return Failure{"invalid current index pointer"};
    return index / name;
}

Result<MediaIndex> load_generation(const std::filesystem::path &folder)
{
    const auto keys_path = folder / "keys.fst", postings_path = folder / "postings.tsv",
               tracks_path = folder / "tracks.tsv";
    auto keys = KeyMap::open(keys_path);
    if (!keys)
        return keys.failure();
    auto postings = FileContent::map(postings_path);
    if (!postings)
        return postings.failure();
    auto tracks = FileContent::map(tracks_path);
    if (!tracks)
        return tracks.failure();

    MediaIndex index;
    index.directory = folder.native();
    index.keys = std::move(*keys);
    const KeyMapHeader &known = index.keys.header();
    if (postings->stamp() == known.postings_file && tracks->stamp() == known.tracks_file) {
        index.as_written = true;
        index.postings = {std::move(*postings), index.keys.posting_offsets(), known.keys};
        index.tracks = {std::move(*tracks), index.keys.track_offsets(), known.tracks};
        return index;
    }
    // Copied or changed since they were written.
    auto read_postings = IndexRows::read_postings(postings_path);
    if (!read_postings)
        return read_postings.failure();
    auto read_tracks = IndexRows::read_tracks(tracks_path);
    if (!read_tracks)
        return read_tracks.failure();
    index.postings = std::move(*read_postings);
    index.tracks = std::move(*read_tracks);
    return index;
}

Result<MediaIndex> load_media_index(const std::filesystem::path &index)
{
    const auto folder = current_generation(index);
    if (!folder)
        return folder.failure();
    auto media_root = read_media_root(*folder);
    if (!media_root)
        return media_root.failure();
    auto loaded = load_generation(*folder);
    if (loaded)
        loaded->media_root = std::move(*media_root);
    return loaded;
}

std::string join_media_path(const std::string &media_root, const std::string &path)
{
    return (std::filesystem::path(media_root) / path).native();
}

} // namespace kest::index
