#include "library/index_import.h"

#include "library/providers.h"
#include "support/files.h"
#include "support/paths.h"
#include "support/text.h"

#include <algorithm>
#include <array>
#include <limits>
#include <optional>
#include <stdexcept>

namespace kest::core {
namespace {

constexpr std::size_t wholeFile = std::numeric_limits<std::size_t>::max();

std::optional<std::string> readWhole(const std::filesystem::path &path)
{
    std::optional<FileStart> file = readFileStart(pathToUtf8(path), wholeFile);
    if (!file)
        return std::nullopt;
    if (file->bytes.size() != file->fileSize)
        throw std::runtime_error("Media index file " + pathToUtf8(path.filename()) + " cannot be read to its end");
    return std::move(file->bytes);
}

/// Undoes a backslash before one of these letters; `others` tells whether any other character may be escaped as well.
std::string unescape(std::string_view text, bool others)
{
    constexpr std::string_view letters = "nrt";
    constexpr std::string_view meanings = "\n\r\t";
    if (text.find('\\') == std::string_view::npos)
        return std::string(text);
    std::string plain;
    plain.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\' || i + 1 == text.size()) {
            plain += text[i];
            continue;
        }
        const char escaped = text[++i];
        if (const std::size_t letter = letters.find(escaped); letter != std::string_view::npos)
            plain += meanings[letter];
        else if (escaped == '\\' || others)
            plain += escaped;
        else
            (plain += '\\') += escaped;
    }
    return plain;
}

/// The indexer writes its manifest as fixed text, so the one value we need is looked up in the text.
std::string mediaRootOf(std::string_view manifest)
{
    const auto skipPast = [&manifest](std::string_view text) {
        const std::size_t found = manifest.find(text);
        manifest.remove_prefix(found == std::string_view::npos ? manifest.size() : found + text.size());
    };
    skipPast("\"mediaRoot\"");
    skipPast(":");
    skipPast("\"");
    for (std::size_t i = 0; i < manifest.size(); ++i) {
        if (manifest[i] == '"')
            return unescape(manifest.substr(0, i), true);
        if (manifest[i] == '\\')
            ++i;
    }
    return {};
}

/// Most rows hold a tidy absolute path already; the path library would double the time of an import.
bool isTidy(std::string_view path)
{
    return path.starts_with('/') && path.find("//") == std::string_view::npos &&
           path.find("/.") == std::string_view::npos && isValidUtf8(path);
}

std::string absolutePath(const std::filesystem::path &mediaRoot, const std::string &path)
{
    return isTidy(path) ? path : pathToUtf8(joinPath(mediaRoot, pathFromUtf8(path)).lexically_normal());
}

/// The fields of a row; nothing unless it has five or six.
std::optional<std::array<std::string, 6>> splitRow(std::string_view row, bool &hasProvider)
{
    const auto fields = std::ranges::count(row, '\t') + 1;
    if (fields != 5 && fields != 6)
        return std::nullopt;
    hasProvider = fields == 6;
    std::array<std::string, 6> texts;
    for (std::string &text : texts) {
        const std::size_t end = std::min(row.find('\t'), row.size());
        text = unescape(row.substr(0, end), false);
        row.remove_prefix(std::min(end + 1, row.size()));
    }
    return texts;
}

std::optional<Song> songOf(std::string_view row, const std::filesystem::path &mediaRoot)
{
    bool hasProvider = false;
    const auto fields = splitRow(row, hasProvider);
    if (!fields)
        return std::nullopt;
    const auto &[ordinal, media, cdg, artist, title, provider] = *fields;

    Song song{.path = absolutePath(mediaRoot, media),
              .title = blankInvalidUtf8(title),
              .artist = blankInvalidUtf8(artist),
              .cdgPath = cdg.empty() ? std::string() : absolutePath(mediaRoot, cdg)};
    const std::string_view name = fileNameOf(song.path);
    if (const std::string_view extension = extensionOf(name); !extension.empty())
        song.format = upperAscii(std::string(extension.substr(1)));
    song.karaokeProvider =
        hasProvider ? normalizeProviderCode(provider) : splitProviderToken(withoutExtension(name)).code;
    return song;
}

} // namespace

std::vector<Song> readIndexTracks(const std::string &indexFolder)
{
    const std::filesystem::path folder = pathFromUtf8(indexFolder);
    const std::optional<std::string> tracks = readWhole(joinPath(folder, "tracks.tsv"));
    if (!tracks)
        throw std::runtime_error("Media index file tracks.tsv is unavailable");
    const std::string mediaRoot = mediaRootOf(readWhole(joinPath(folder, "manifest.json")).value_or(""));
    if (mediaRoot.empty())
        throw std::runtime_error("Media index manifest.json is missing mediaRoot");

    const std::filesystem::path root = pathFromUtf8(mediaRoot);
    std::vector<Song> songs;
    songs.reserve(static_cast<std::size_t>(std::ranges::count(*tracks, '\n')));
    std::string_view rest = *tracks;
    for (bool isHeader = true; !rest.empty(); isHeader = false) {
        const std::size_t end = std::min(rest.find('\n'), rest.size());
        std::string_view row = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (row.ends_with('\r'))
            row.remove_suffix(1);
        if (isHeader)
            continue;
        if (std::optional<Song> song = songOf(row, root))
            songs.push_back(std::move(*song));
    }
    return songs;
}

} // namespace kest::core
