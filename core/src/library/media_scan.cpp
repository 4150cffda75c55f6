#include "library/media_scan.h"

#include "library/folder_files.h"
#include "library/media_types.h"
#include "library/providers.h"
#include "library/sidecar.h"
#include "library/song_names.h"
#include "support/files.h"
#include "support/paths.h"
#include "support/text.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <system_error>
#include <unordered_map>
#include <utility>

namespace kest::core {
namespace {

namespace fs = std::filesystem;

[[noreturn]] void fail(std::string_view message, const std::error_code &code, std::string_view path)
{
    throw std::runtime_error(std::string(message) + ": " + code.message() + ": \"" + std::string(path) + '"');
}

[[noreturn]] void failAtLimit(std::string_view message, std::string_view path)
{
    fail(message, std::make_error_code(std::errc::value_too_large), path);
}

std::string resolveRoot(const std::string &folder)
{
    std::error_code failure;
    const fs::path resolved = fs::canonical(pathFromUtf8(folder), failure);
    if (failure)
        fail("Could not resolve media folder", failure, folder);
    std::string root = pathToUtf8(resolved);
    if (fs::status(resolved, failure).type() != fs::file_type::directory)
        fail("Media folder is not a directory", failure ? failure : std::make_error_code(std::errc::not_a_directory),
             root);
    return root;
}

struct FoundMedia
{
    std::string path;
    std::string format;
    std::string cdgPath;
    bool hasSidecar = false;
};

struct Content
{
    std::string mediaFormat; ///< empty when the file is no media file
    bool isGraphics = false;
};

/// Reads a file only when its name does not tell.
Content recognise(const std::string &path)
{
    if (std::string extension = mediaExtensionOf(path); !extension.empty())
        return {std::move(extension)};
    if (isCdgExtension(path))
        return {.isGraphics = true};
    const std::optional<FileStart> start = readFileStart(path, cdgSampleBytes);
    if (!start)
        return {};
    std::string format = sniffMediaFormat(*start);
    const bool isGraphics = format.empty() && sniffCdg(*start);
    return {std::move(format), isGraphics};
}

/// Of several graphics files for one song, plain ".cdg" wins over ".CDG" and that over anything else.
bool isBetterCdg(std::string_view name, std::string_view than)
{
    const auto rank = [](std::string_view candidate) {
        const std::string_view extension = extensionOf(candidate);
        return extension == ".cdg" ? 0 : extension == ".CDG" ? 1 : 2;
    };
    return std::pair(rank(name), name) < std::pair(rank(than), than);
}

bool holds(const std::vector<FolderEntry> &entries, std::string_view name)
{
    return std::ranges::binary_search(entries, name, {}, &FolderEntry::name);
}

/// There is one for every song of a large collection: opening them all to look for music would take most of the scan.
bool isSidecar(std::string_view name, const std::vector<FolderEntry> &entries)
{
    if (extensionOf(name) != ".json")
        return false;
    const std::string stem = std::string(withoutExtension(name)) + '.';
    return std::ranges::any_of(mediaExtensions(),
                               [&](const char *extension) { return holds(entries, stem + extension); });
}

/// Walks a tree breadth first, so that a tree without end meets a limit before it fills the memory.
class MediaWalk
{
public:
    explicit MediaWalk(const ScanLimits &limits) : m_limits(limits) {}

    std::vector<FoundMedia> run(std::string root)
    {
        m_folders.push_back({std::move(root), 0});
        for (std::size_t next = 0; next < m_folders.size(); ++next) {
            const Folder folder = std::move(m_folders[next]);
            examine(folder);
        }
        return std::move(m_media);
    }
    std::vector<std::string> unreadable;

private:
    using Graphics = std::unordered_map<std::string_view, std::string_view>; ///< by name without extension

    struct Folder
    {
        std::string path;
        std::size_t depth;
    };

    void examine(const Folder &folder)
    {
        const std::vector<FolderEntry> entries = list(folder);
        const std::size_t firstMedia = m_media.size();
        Graphics graphics;
        for (const FolderEntry &entry : entries) {
            std::string path = folder.path;
            if (!path.ends_with('/'))
                path += '/';
            path += entry.name;
            if (m_entries++ == m_limits.entries)
                failAtLimit("Media folder exceeded the safe entry limit", path);
            if (entry.kind == FolderEntry::Kind::other || !isValidUtf8(entry.name))
                continue;
            if (entry.kind == FolderEntry::Kind::folder) {
                addFolder(std::move(path), folder.depth + 1);
                continue;
            }
            if (isSidecar(entry.name, entries))
                continue;
            Content content = recognise(path);
            if (!content.mediaFormat.empty()) {
                addMedia(std::move(path), std::move(content.mediaFormat));
            } else if (content.isGraphics) {
                std::string_view &stored = graphics[withoutExtension(entry.name)];
                if (stored.empty() || isBetterCdg(entry.name, stored))
                    stored = entry.name;
            }
        }
        for (std::size_t i = firstMedia; i < m_media.size(); ++i)
            findCompanions(m_media[i], entries, graphics);
    }

    static void findCompanions(FoundMedia &media, const std::vector<FolderEntry> &entries, const Graphics &graphics)
    {
        const std::size_t start = media.path.rfind('/') + 1;
        const std::string_view name = std::string_view(media.path).substr(start);
        media.hasSidecar = holds(entries, sidecarPathFor(name));
        if (const auto found = graphics.find(withoutExtension(name)); found != graphics.end())
            media.cdgPath = media.path.substr(0, start).append(found->second);
    }

    std::vector<FolderEntry> list(const Folder &folder)
    {
        FolderListing listing = listFolder(folder.path);
        // A drive that another user has also used may hold folders of theirs, such as their waste bin.
        if (listing.openError == EACCES && folder.depth > 0) {
            if (fileNameOf(folder.path) != "lost+found") // every ext4 drive has one, for root only
                unreadable.push_back(folder.path);
            return {};
        }
        if (listing.openError)
            fail("Could not open media folder", {listing.openError, std::generic_category()}, folder.path);
        if (listing.readError)
            fail("Media folder changed or became unreadable during scan", {listing.readError, std::generic_category()},
                 folder.path);
        return std::move(listing.entries);
    }

    void addFolder(std::string path, std::size_t depth)
    {
        if (depth > m_limits.depth)
            failAtLimit("Media folder nesting exceeded the safe depth limit", path);
        if (m_folders.size() == m_limits.folders)
            failAtLimit("Media folder exceeded the safe directory limit", path);
        m_folders.push_back({std::move(path), depth});
    }

    void addMedia(std::string path, std::string format)
    {
        if (m_media.size() == m_limits.mediaFiles)
            failAtLimit("Media folder exceeded the safe song limit", path);
        m_media.push_back({std::move(path), std::move(format), {}});
    }

    const ScanLimits m_limits;
    std::size_t m_entries = 0;
    std::vector<Folder> m_folders;
    std::vector<FoundMedia> m_media;
};

/// Folder by folder: "a/z" comes before "a-b/y".
bool comesBefore(std::string_view a, std::string_view b)
{
    const auto [inA, inB] = std::ranges::mismatch(a, b);
    if (inA == a.end() || inB == b.end())
        return inB != b.end();
    const auto order = [](char c) { return c == '/' ? 0 : static_cast<unsigned char>(c); };
    return order(*inA) < order(*inB);
}

Song buildSong(std::string path, std::string_view nameStem, std::string format, std::string cdgPath,
               const SongSidecar &sidecar)
{
    ProviderSplit split = splitProviderToken(nameStem);
    SongName name = parseSongFileName(std::move(split.rest));
    if (!sidecar.artist.empty())
        name.artist = sanitizeFileName(sidecar.artist);
    if (!sidecar.songTitle.empty())
        name.title = sanitizeFileName(sidecar.songTitle);
    return {
        .path = std::move(path),
        .title = name.title.empty() ? std::string(nameStem) : std::move(name.title),
        .artist = std::move(name.artist),
        .format = std::move(format),
        .cdgPath = std::move(cdgPath),
        .karaokeProvider = std::move(split.code),
    };
}

} // namespace

std::vector<Song> scanMediaFolder(const std::string &folder, const ScanLimits &limits,
                                  std::vector<std::string> *unreadable)
{
    MediaWalk walk(limits);
    std::vector<FoundMedia> found = walk.run(resolveRoot(folder));
    if (unreadable)
        *unreadable = std::move(walk.unreadable);
    std::ranges::sort(found, comesBefore, &FoundMedia::path);

    std::vector<Song> songs;
    songs.reserve(found.size());
    for (FoundMedia &media : found) {
        const std::string stem(withoutExtension(media.path.substr(media.path.rfind('/') + 1)));
        const SongSidecar sidecar = media.hasSidecar ? readSongSidecar(media.path) : SongSidecar();
        Song &song = songs.emplace_back(
            buildSong(std::move(media.path), stem, std::move(media.format), std::move(media.cdgPath), sidecar));
        song.id = static_cast<std::int32_t>(songs.size());
        writeSongSidecar(song, sidecar);
    }
    return songs;
}

Song songFromPath(const std::string &path)
{
    std::string canonical = canonicalPathText(path);
    std::string format = mediaFormatFor(canonical);
    std::string cdgPath = resolveSongMedia(canonical);
    const SongSidecar sidecar = readSongSidecar(canonical);
    return buildSong(std::move(canonical), withoutExtension(fileNameOf(path)), std::move(format), std::move(cdgPath),
                     sidecar);
}

std::string resolveSongMedia(const std::string &mediaPath)
{
    const std::string stem(withoutExtension(mediaPath));
    for (const char *extension : {".cdg", ".CDG"}) {
        if (const std::string candidate = stem + extension; isPlainFile(candidate))
            return canonicalPathText(candidate);
    }
    const std::string_view name = fileNameOf(mediaPath);
    const std::string folder = mediaPath.substr(0, mediaPath.size() - name.size());
    for (const std::string &companion : filesNamedLike(folder, name)) {
        const std::string candidate = folder + companion;
        if (companion != name && recognise(candidate).isGraphics)
            return canonicalPathText(candidate);
    }
    return {};
}

} // namespace kest::core
