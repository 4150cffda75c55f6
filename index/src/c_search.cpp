#include "kest_index.h"

#include "index/media_index.h"
#include "index/search_key.h"
#include "velt/unicode.h"

struct kest_index
{
    kest::index::MediaIndex index;
};

namespace kest::index {
namespace {

constexpr std::uint32_t largest_distance = 3;

bool is_path(const char *path)
{
    return path && velt::is_valid_utf8(path) && !velt::trimmed(path).empty();
}

/// Hands songs over, each once, until there are enough.
class Hits
{
public:
    Hits(const MediaIndex &index, std::size_t most, kest_index_hit_fn callback, void *user)
        : m_index(index)
        , m_most(std::min<std::size_t>(most, INT32_MAX))
        , m_callback(callback)
        , m_user(user)
        , m_seen(index.tracks.size())
    {}

    std::int32_t count() const { return m_count; }
    bool complete() const { return static_cast<std::size_t>(m_count) == m_most; }

    void add_row(std::string_view row)
    {
        const auto positions = parse_positions(row);
        if (!positions)
            return;
        for (const std::uint32_t position : *positions) {
            if (complete())
                return;
            if (position < m_seen.size() && !m_seen[position]) {
                m_seen[position] = true;
                add_track(m_index.tracks[position]);
            }
        }
    }

private:
    void add_track(std::string_view row)
    {
        const auto parsed = parse_track(row);
        if (!parsed || !*parsed)
            return;
        const IndexTrack &track = **parsed;
        const std::string media = join_media_path(m_index.media_root, track.media_rel);
        const std::string cdg = track.cdg_rel.empty() ? "" : join_media_path(m_index.media_root, track.cdg_rel);
        for (const std::string *text : {&media, &cdg, &track.artist, &track.title})
            if (text->find('\0') != text->npos)
                return;
        const kest_index_hit hit{track.ordinal,        media.c_str(),       cdg.c_str(),
                                 track.artist.c_str(), track.title.c_str(), track.provider.c_str()};
        m_callback(&hit, m_user);
        ++m_count;
    }

    const MediaIndex &m_index;
    std::size_t m_most;
    kest_index_hit_fn m_callback;
    void *m_user;
    std::vector<bool> m_seen;
    std::int32_t m_count = 0;
};

std::int32_t search(const MediaIndex &index, std::string_view text, std::uint32_t distance, std::size_t most,
                    kest_index_hit_fn callback, void *user)
{
    const std::string query = normalize_index_key(text);
    if (query.empty())
        return 0;
    std::vector<KeyRange> found;
    for (const std::string &key : query_keys(query)) {
        found.push_back(index.keys.starting_with(key));
        if (!index.keys.find_similar(key, std::min(distance, largest_distance), found))
            return -1;
    }
    merge_ranges(found);

    Hits hits(index, most, callback, user);
    for (const KeyRange range : found)
        for (std::size_t row = range.first; row < range.end && row < index.postings.size() && !hits.complete(); ++row)
            hits.add_row(index.postings[row]);
    return hits.count();
}

} // namespace
} // namespace kest::index

// No exception leaves these entries; the only one to expect is that memory runs out.

kest_index *kest_index_open(const char *path)
try {
    if (!kest::index::is_path(path))
        return nullptr;
    auto index = kest::index::load_media_index(path);
    return index ? new kest_index{std::move(*index)} : nullptr;
} catch (const std::exception &) {
    return nullptr;
}

void kest_index_close(kest_index *handle)
{
    delete handle;
}

const char *kest_index_directory(const kest_index *handle)
{
    return handle ? handle->index.directory.c_str() : nullptr;
}

int32_t kest_index_search(kest_index *handle, const char *query, uint32_t max_distance, size_t max_results,
                          kest_index_hit_fn callback, void *user)
try {
    if (!handle || !query || max_results == 0 || !callback)
        return -1;
    return kest::index::search(handle->index, query, max_distance, max_results, callback, user);
} catch (const std::exception &) {
    return -1;
}
