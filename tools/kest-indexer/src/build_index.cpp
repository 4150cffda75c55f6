#include "build_index.h"

#include "index/key_map_writer.h"
#include "report_text.h"
#include "song_keys.h"
#include "stopwatch.h"
#include "velt/provider.h"

#include <algorithm>
#include <format>
#include <optional>

namespace kest::indexer {
namespace {

namespace fs = std::filesystem;
using index::OutputFile;

constexpr const char *tracks_name = "tracks.tsv", *postings_name = "postings.tsv", *keys_name = "keys.fst";

/// A text file whose rows can be found again.
class RowFile
{
public:
    std::vector<std::uint64_t> offsets;

    explicit RowFile(OutputFile file) : m_file(std::move(file)) {}

    void write_heading(std::string_view row) { m_file.write(row); }
    void write_row(std::string_view row)
    {
        if (m_rows++ % index::rows_per_offset == 0)
            offsets.push_back(m_file.size());
        m_file.write(row);
    }
    OutputFile &file() { return m_file; }

private:
    OutputFile m_file;
    std::size_t m_rows = 0;
};

/// What the keys come from besides the songs.
std::uint64_t key_source()
{
    std::string text = std::to_string(index::key_rules) + write_json(velt::provider_catalog());
    text.resize(index::padded_size(text.size()));
    index::Checksum checksum;
    checksum.add(text);
    return checksum.value();
}

std::string track_row(const IndexTrack &track)
{
    std::string row = std::to_string(track.ordinal);
    for (const std::string *field : {&track.media_rel, &track.cdg_rel, &track.artist, &track.title, &track.provider})
        row.append(1, '\t').append(index::escape_tsv_field(*field));
    return row += '\n';
}

/// A generation while it is written. Its files take their places together at the end.
class Generation
{
public:
    Generation(std::vector<MediaFile> files, fs::path folder) : m_files(std::move(files)), m_folder(std::move(folder))
    {}

    Result<BuildResult> write(const std::vector<std::string> &roots, const index::MediaIndex *previous, double scan_ms)
    {
        const Stopwatch build;
        m_result.scan_ms = scan_ms;
        m_result.tracks = m_files.size();
        std::error_code error;
        fs::create_directories(m_folder, error);
        if (error)
            return index::system_failure(error);
        Status written = write_tracks();
        if (written && !(previous && take_over(*previous)))
            written = write_keys();
        if (!written)
            return written.failure();
        m_result.build_ms = build.milliseconds();
        if (written = write_manifest(roots); !written)
            return written.failure();
        for (OutputFile &file : m_done)
            if (const Status published = file.publish(); !published)
                return published.failure();
        return m_result;
    }

private:
    Result<RowFile> create(const char *name) const
    {
        auto file = OutputFile::create(m_folder / name);
        if (!file)
            return file.failure();
        return RowFile(std::move(*file));
    }
    Result<FileStamp> finish(OutputFile &file)
    {
        auto stamp = file.close();
        if (stamp)
            m_done.push_back(std::move(file));
        return stamp;
    }

    Status write_tracks()
    {
        auto rows = create(tracks_name);
        if (!rows)
            return rows.failure();
        rows->write_heading("ordinal\tmedia_rel\tcdg_rel\tartist\ttitle\tprovider\n");
        for (std::uint32_t ordinal = 0; ordinal < m_files.size(); ++ordinal) {
            IndexTrack track = name_track(m_files[ordinal]);
            track.ordinal = ordinal;
            rows->write_row(track_row(track));
        }
        const auto stamp = finish(rows->file());
        if (!stamp)
            return stamp.failure();
        m_tracks_stamp = *stamp;
        m_track_offsets = std::move(rows->offsets);
        return velt::Done{};
    }

    /// When the songs are those of the previous generation, its files serve for this one, too.
    bool take_over(const index::MediaIndex &previous)
    {
        if (previous.keys.header().source != key_source() ||
            !std::ranges::equal(m_files, previous.keys.media_stamps(), {}, &MediaFile::stamp))
            return false;
        const auto tracks = index::FileContent::map(m_done.front().temporary_path());
        if (!tracks || tracks->text() != previous.tracks.text())
            return false;
        for (const char *name : {tracks_name, postings_name, keys_name}) {
            std::error_code error;
            fs::create_hard_link(previous.directory / fs::path(name), m_folder / name, error);
            if (error)
                return false;
        }
        m_done.clear();
        m_result.keys = previous.keys.size();
        m_result.index_bytes = previous.keys.file_size();
        return true;
    }

    Status write_keys()
    {
        SongKeys songs;
        std::vector<MediaStamp> stamps;
        for (const MediaFile &file : m_files) {
            songs.add(name_track(file), file_stem(file));
            stamps.push_back(file.stamp);
        }
        std::vector<MediaFile>().swap(m_files); // the keys need the memory
        songs.sort_words();
        index::KeyMapWriter keys(songs.words());
        auto postings = create(postings_name);
        if (!postings)
            return postings.failure();
        songs.visit([&](auto words, auto ordinals) {
            keys.add(words);
            m_row.clear();
            for (const std::uint32_t word : words)
                m_row.append(m_row.empty() ? "" : " ").append(songs.words()[word]);
            for (const std::uint32_t ordinal : ordinals)
                m_row.append(1, '\t').append(std::to_string(ordinal));
            postings->write_row(m_row += '\n');
        });
        const auto postings_stamp = finish(postings->file());
        if (!postings_stamp)
            return postings_stamp.failure();

        keys.header.source = key_source();
        keys.header.tracks_file = m_tracks_stamp;
        keys.header.postings_file = *postings_stamp;
        keys.track_offsets = std::move(m_track_offsets);
        keys.posting_offsets = std::move(postings->offsets);
        keys.media_stamps = std::move(stamps);
        auto file = OutputFile::create(m_folder / keys_name);
        if (!file)
            return file.failure();
        keys.write(*file);
        const auto stamp = finish(*file);
        if (!stamp)
            return stamp.failure();
        m_result.keys = keys.size();
        m_result.index_bytes = stamp->size;
        return velt::Done{};
    }

    Status write_manifest(const std::vector<std::string> &roots)
    {
        using namespace std::chrono;
        const auto now = duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
        if (now < 0)
            return Failure{"the system clock is set before 1970", std::make_error_code(std::errc::invalid_argument)};
        std::string all_roots;
        for (const std::string &root : roots)
            all_roots += (all_roots.empty() ? "" : ", ") + json_string(replace_invalid_utf8(root));
        auto file = OutputFile::create(m_folder / "manifest.json");
        if (!file)
            return file.failure();
        file->write(std::format("{{\n"
                                "  \"schema\": \"kest.fst-index.v1\",\n"
                                "  \"mediaRoot\": {},\n"
                                "  \"mediaRoots\": [{}],\n"
                                "  \"tracks\": {},\n"
                                "  \"keys\": {},\n"
                                "  \"indexBytes\": {},\n"
                                "  \"scanMs\": {},\n"
                                "  \"buildMs\": {},\n"
                                "  \"createdUnix\": {}\n"
                                "}}\n",
                                json_string(replace_invalid_utf8(roots.front())), all_roots, m_result.tracks,
                                m_result.keys, m_result.index_bytes, milliseconds(m_result.scan_ms),
                                milliseconds(m_result.build_ms), now));
        const auto stamp = finish(*file);
        return stamp ? Status(velt::Done{}) : stamp.failure();
    }

    std::vector<MediaFile> m_files;
    fs::path m_folder;
    std::vector<OutputFile> m_done;
    FileStamp m_tracks_stamp;
    std::vector<std::uint64_t> m_track_offsets;
    std::string m_row;
    BuildResult m_result;
};

std::optional<index::MediaIndex> load_previous(const fs::path &folder)
{
    if (folder.empty())
        return std::nullopt;
    auto index = index::load_generation(folder);
    if (!index || !index->as_written)
        return std::nullopt;
    return std::move(*index);
}

} // namespace

Result<BuildResult> build_index(const std::vector<std::string> &media_roots, const fs::path &folder,
                                const fs::path &previous_folder, const ScanLimits &limits,
                                const std::vector<std::string> &absent)
{
    auto roots = canonical_roots(media_roots);
    if (!roots)
        return roots.failure();
    const Stopwatch scan;
    auto found = find_media_files(*roots, limits);
    if (!found)
        return found.failure();
    const auto previous = load_previous(previous_folder);
    inspect_media_files(found->files, previous ? &*previous : nullptr);
    for (const std::string &root : absent) {
        if (previous)
            keep_media_files(found->files, root, *previous);
        roots->push_back(root);
    }
    const double scan_ms = scan.milliseconds();
    auto built = Generation(std::move(found->files), folder).write(*roots, previous ? &*previous : nullptr, scan_ms);
    if (built)
        built->unlisted = std::move(found->unlisted);
    return built;
}

} // namespace kest::indexer
