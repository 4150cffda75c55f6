#include "media_scan.h"

#include "index/media_provider.h"
#include "kest_disc_codes.h"
#include "velt/provider.h"
#include "velt/unicode.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <functional>
#include <set>
#include <thread>

namespace kest::indexer {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view media_extensions[] = {"mp3", "mp4", "m4a", "wav",  "ogg",
                                                 "mov", "avi", "mkv", "flac", "webm"};
constexpr std::string_view cdg_extensions[] = {"cdg", "CDG"};
constexpr std::string_view unusable_provider = "-";

/// Where the extension's dot stands in a path; its end when there is no extension.
std::size_t extension_dot(std::string_view path)
{
    const std::size_t name = path.rfind('/') + 1;
    const std::size_t dot = path.rfind('.');
    return dot == path.npos || dot <= name ? path.size() : dot;
}

std::string_view extension_of(std::string_view path)
{
    return path.substr(std::min(extension_dot(path) + 1, path.size()));
}

/// One whose name is not UTF-8 is left out: the program could not open it by the text that it is given.
bool is_media_file(std::string_view path)
{
    const auto is_extension = [extension = extension_of(path)](std::string_view known) {
        return velt::equals_ignoring_ascii_case(extension, known);
    };
    return std::ranges::any_of(media_extensions, is_extension) && velt::is_valid_utf8(path);
}

/// Without folder and extension; what a file system that ignores case would compare.
std::string lower_case_name(std::string_view path)
{
    const std::size_t start = path.rfind('/') + 1;
    std::string name(path.substr(start, extension_dot(path) - start));
    for (char &c : name)
        if (c >= 'A' && c <= 'Z')
            c += 'a' - 'A';
    return name;
}

void sort_by_path(std::vector<MediaFile> &files)
{
    std::ranges::sort(files, {}, &MediaFile::path);
    files.erase(std::ranges::unique(files, {}, &MediaFile::path).begin(), files.end());
}

/// The walk through one media root, folder by folder.
class FolderWalk
{
public:
    FolderWalk(const ScanLimits &limits, FoundMedia &found)
        : m_limits(limits)
        , m_files(found.files)
        , m_unlisted(found.unlisted)
    {}

    Status run(const fs::path &root)
    {
        m_waiting.push_back({root, 0});
        while (!m_waiting.empty()) {
            const Folder folder = std::move(m_waiting.front());
            m_waiting.pop_front();
            if (folder.depth > m_limits.depth)
                return Failure{"Media folder nesting exceeded the safe depth limit: " +
                               replace_invalid_utf8(folder.path.native())};
            if (++m_folders > m_limits.folders)
                return Failure{"Media folder exceeded the safe directory limit"};
            if (const Status listed = list(folder); !listed)
                return listed;
        }
        // A drive that was pulled out in the meantime is no media without songs.
        std::error_code error;
        if (m_lost_a_folder)
            fs::directory_iterator(root, error);
        return error ? Status(index::system_failure(error)) : velt::Done{};
    }

private:
    struct Folder
    {
        fs::path path;
        std::size_t depth;
    };

    Status list(const Folder &folder)
    {
        const std::size_t first_song = m_files.size();
        std::set<std::string> cdg_names;
        std::error_code error;
        fs::directory_iterator entry(folder.path, error);
        if (folder.depth > 0 && can_be_left_out(error)) {
            m_unlisted.push_back(replace_invalid_utf8(folder.path.native()));
            return velt::Done{};
        }
        for (; !error && entry != fs::directory_iterator(); entry.increment(error)) {
            if (++m_entries > m_limits.entries)
                return Failure{"Media folder exceeded the safe entry limit"};
            std::error_code ignored;
            const std::string &path = entry->path().native();
            if (velt::equals_ignoring_ascii_case(extension_of(path), "cdg"))
                cdg_names.insert(lower_case_name(path));
            if (entry->is_symlink(ignored))
                continue;
            if (entry->is_directory(ignored)) {
                if (entry->path().filename() != "lost+found") // every ext4 drive has one, for root only
                    m_waiting.push_back({entry->path(), folder.depth + 1});
            } else if (is_media_file(path) && entry->is_regular_file(ignored)) { // no pipe that ends in .mp4
                m_files.push_back({path});
                if (++m_songs > m_limits.songs)
                    return Failure{"Media folder exceeded the safe song limit"};
            }
        }
        if (error)
            return index::system_failure(error);
        for (std::size_t song = first_song; song < m_files.size(); ++song)
            m_files[song].may_have_cdg = cdg_names.contains(lower_case_name(m_files[song].path));
        return velt::Done{};
    }

    /// A drive that another user has also used may hold folders of theirs, such as their waste bin. Other folders are
    /// renamed while we look at their neighbours.
    bool can_be_left_out(std::error_code error)
    {
        const bool is_gone = error == std::errc::no_such_file_or_directory;
        m_lost_a_folder = m_lost_a_folder || is_gone;
        return is_gone || error == std::errc::permission_denied;
    }

    const ScanLimits &m_limits;
    std::vector<MediaFile> &m_files;
    std::vector<std::string> &m_unlisted;
    bool m_lost_a_folder = false;
    std::deque<Folder> m_waiting;
    std::size_t m_folders = 0, m_entries = 0, m_songs = 0;
};

std::string_view find_cdg_extension(const std::string &path)
{
    for (const std::string_view extension : cdg_extensions)
        if (index::stamp_of(path.substr(0, extension_dot(path) + 1).append(extension)))
            return extension;
    return {};
}

/// Gives the files the stamps that the previous generation has for them. Both lists are in order.
void recall_stamps(std::vector<MediaFile> &files, const index::MediaIndex &previous)
{
    auto file = files.begin();
    for (std::size_t row = 0; row < previous.tracks.size() && file != files.end(); ++row) {
        const auto track = index::parse_track(previous.tracks[row]);
        if (!track || !*track)
            return;
        while (file != files.end() && file->path < (*track)->media_rel)
            ++file;
        if (file != files.end() && file->path == (*track)->media_rel)
            file->stamp = previous.keys.media_stamps()[row];
    }
}

std::array<char, 8> stored_provider(const index::MediaProvider &provider)
{
    std::array<char, 8> stored = {};
    if (provider.named)
        std::ranges::copy(provider.code.empty() ? unusable_provider : std::string_view(provider.code), stored.begin());
    return stored;
}

void inspect(MediaFile &file)
{
    const std::string &path = file.path;
    if (file.may_have_cdg)
        file.cdg_extension = find_cdg_extension(path);
    if (file.stamp != MediaStamp()) {
        const auto stamp = index::stamp_of(path);
        if (stamp && *stamp == file.stamp.file)
            return;
    }
    // A file that changes from now on has another stamp in the next sweep.
    const auto open = index::OpenFile::open(path);
    if (open)
        file.stamp = {open->stamp(), stored_provider(index::provider_of_media_file(*open, path))};
    else
        file.stamp = {};
}

/// Mostly waits for the disk, so there may be more threads than processors.
void for_each_in_parallel(std::size_t count, const std::function<void(std::size_t)> &work)
{
    constexpr std::size_t threads = 8, batch = 64;
    std::atomic<std::size_t> next = 0;
    const auto run = [&] {
        for (std::size_t first; (first = next.fetch_add(batch)) < count;)
            for (std::size_t i = first; i < std::min(first + batch, count); ++i)
                work(i);
    };
    std::vector<std::jthread> helpers;
    while (helpers.size() + 1 < std::min(threads, count / batch + 1))
        helpers.emplace_back(run);
    run();
}

} // namespace

std::string replace_invalid_utf8(std::string_view text)
{
    std::string valid;
    while (const auto flaw = velt::find_utf8_flaw(text)) {
        valid.append(text.substr(0, flaw->index)).append("\uFFFD");
        text.remove_prefix(flaw->length == 0 ? text.size() : flaw->index + flaw->length);
    }
    return valid.append(text);
}

Result<std::vector<std::string>> canonical_roots(const std::vector<std::string> &media_roots)
{
    if (media_roots.empty())
        return Failure{"at least one --media-root is required"};
    std::vector<std::string> roots;
    for (const std::string &root : media_roots) {
        std::error_code error;
        roots.push_back(fs::canonical(root, error).native());
        if (error)
            return index::system_failure(error);
    }
    return roots;
}

Result<FoundMedia> find_media_files(const std::vector<std::string> &canonical_roots, const ScanLimits &limits)
{
    FoundMedia found;
    for (const std::string &root : canonical_roots)
        if (const Status walked = FolderWalk(limits, found).run(root); !walked)
            return walked.failure();
    sort_by_path(found.files);
    return found;
}

void inspect_media_files(std::vector<MediaFile> &files, const index::MediaIndex *previous)
{
    if (previous)
        recall_stamps(files, *previous);
    for_each_in_parallel(files.size(), [&](std::size_t i) { inspect(files[i]); });
}

void keep_media_files(std::vector<MediaFile> &files, const std::string &root, const index::MediaIndex &previous)
{
    for (std::size_t row = 0; row < previous.tracks.size(); ++row) {
        const auto track = index::parse_track(previous.tracks[row]);
        if (!track || !*track || !(*track)->media_rel.starts_with(root + '/'))
            continue;
        MediaFile &file = files.emplace_back(MediaFile{(*track)->media_rel});
        file.stamp = previous.keys.media_stamps()[row];
        for (const std::string_view extension : cdg_extensions)
            if ((*track)->cdg_rel.ends_with(extension))
                file.cdg_extension = extension;
    }
    sort_by_path(files);
}

std::string file_stem(const MediaFile &file)
{
    const std::size_t name = file.path.rfind('/') + 1;
    return file.path.substr(name, extension_dot(file.path) - name);
}

IndexTrack name_track(const MediaFile &file)
{
    const velt::StemProvider name = velt::provider_from_stem(file_stem(file));
    IndexTrack track;
    track.media_rel = file.path;
    if (!file.cdg_extension.empty())
        track.cdg_rel = file.path.substr(0, extension_dot(file.path) + 1).append(file.cdg_extension);

    constexpr std::string_view separator = " - ";
    const std::string_view text = name.text;
    std::string_view names = text;
    if (const std::size_t first = text.find(separator); first != text.npos &&
                                                        text.find(separator, first + separator.size()) != text.npos &&
                                                        core::looksLikeDiscCode(text.substr(0, first)))
        names.remove_prefix(first + separator.size());
    if (const std::size_t at = names.find(separator); at != names.npos) {
        track.artist = velt::trimmed(names.substr(0, at));
        track.title = velt::trimmed(names.substr(at + separator.size()));
    }
    if (track.artist.empty() || track.title.empty()) {
        track.artist.clear();
        track.title = velt::trimmed(text);
    }

    const std::string_view tagged = file.stamp.provider.data();
    track.provider = tagged.empty() ? name.code.value_or("") : tagged == unusable_provider ? "" : std::string(tagged);
    return track;
}

} // namespace kest::indexer
