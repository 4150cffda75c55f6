#include "library/song_library.h"

#include "library/providers.h"
#include "support/paths.h"

#include <algorithm>
#include <bit>
#include <functional>
#include <stdexcept>
#include <utility>

namespace kest::core {
namespace {

/// keep() runs while the whole core waits; it must not have to move a large library.
constexpr std::size_t roomForKeptSongs = 1024;

std::uint32_t hashOf(std::string_view path)
{
    const std::uint64_t hash = std::hash<std::string_view>{}(path);
    return static_cast<std::uint32_t>(hash ^ hash >> 32);
}

bool normalizeProvider(Song &song)
{
    if (song.karaokeProvider.empty())
        return true;
    song.karaokeProvider = normalizeProviderCode(song.karaokeProvider);
    return !song.karaokeProvider.empty();
}

} // namespace

SongLibrary::SongLibrary(IdCounter ids) : m_byPath(16), m_ids(ids) {}

const Song *SongLibrary::findById(std::int32_t id) const
{
    if (const auto position = positionOf(id))
        return &m_songs[*position];
    const auto path = m_absentPaths.find(id);
    return path == m_absentPaths.end() ? nullptr : &m_absent.find(path->second)->second;
}

std::optional<std::size_t> SongLibrary::positionOf(std::int32_t id) const
{
    const auto slot = std::ranges::lower_bound(m_byId, id, {}, &IdSlot::id);
    return slot != m_byId.end() && slot->id == id ? std::optional<std::size_t>(slot->position) : std::nullopt;
}

const Song *SongLibrary::findByPath(std::string_view path) const
{
    if (const std::uint32_t number = numberOf(path, hashOf(path)))
        return &m_songs[number - 1];
    const auto absent = m_absent.find(path);
    return absent == m_absent.end() ? nullptr : &absent->second;
}

void SongLibrary::search(const SearchQuery &query, SearchField field, WordMode mode,
                         const std::function<bool(std::size_t)> &found) const
{
    if (!query.isReadAsTyped(mode)) {
        m_searchTexts.search(query, field, mode, found);
        return;
    }
    for (std::size_t position = 0; position < m_songs.size(); ++position) {
        if (matches(position, query, field, mode) && !found(position))
            return;
    }
}

bool SongLibrary::matches(std::size_t position, const SearchQuery &query, SearchField field, WordMode mode) const
{
    return (query.isReadAsTyped(mode) &&
            query.matchesAsTyped(m_songs[position], m_searchTexts.punctuation(position, field), field, mode)) ||
           (query.reading != SearchQuery::alone && m_searchTexts.matches(position, query, field, mode));
}

std::uint32_t SongLibrary::numberOf(std::string_view path, std::uint32_t hash) const
{
    const std::size_t mask = m_byPath.size() - 1;
    for (std::size_t i = hash & mask; m_byPath[i].number != 0; i = (i + 1) & mask) {
        if (m_byPath[i].hash == hash && m_songs[m_byPath[i].number - 1].path == path)
            return m_byPath[i].number;
    }
    return 0;
}

std::int32_t SongLibrary::put(Song song)
{
    return song.path.empty() || !normalizeProvider(song) ? 0 : place(std::move(song));
}

std::int32_t SongLibrary::putAbsent(Song song)
{
    if (song.path.empty() || !normalizeProvider(song))
        return 0;
    const Song *known = findByPath(song.path);
    if (!known && m_ids.exhausted())
        return 0;
    song.id = known ? known->id : m_ids.take();
    if (!positionOf(song.id))
        noteAbsent(song);
    return song.id;
}

void SongLibrary::noteAbsent(const Song &song)
{
    m_absent.insert_or_assign(song.path, song);
    m_absentPaths.insert_or_assign(song.id, song.path);
}

/// 0 when the ids are used up.
std::int32_t SongLibrary::place(Song song)
{
    const std::uint32_t hash = hashOf(song.path);
    if (const std::uint32_t known = numberOf(song.path, hash)) {
        overwrite(m_songs[known - 1], std::move(song));
        return m_songs[known - 1].id;
    }
    const auto absent = m_absent.find(song.path);
    if (absent == m_absent.end() && m_ids.exhausted())
        return 0;
    song.id = absent == m_absent.end() ? m_ids.take() : absent->second.id;
    append(std::move(song), hash);
    if (absent != m_absent.end()) {
        m_absentPaths.erase(absent->second.id);
        m_absent.erase(absent);
        const auto last = m_byId.end() - 1;
        std::rotate(std::ranges::lower_bound(m_byId.begin(), last, last->id, {}, &IdSlot::id), last, m_byId.end());
    }
    return m_songs.back().id;
}

SongLibrary SongLibrary::changedBy(std::vector<Song> &songs, LibraryChange change) const
{
    return change == LibraryChange::extend ? extendedBy(songs) : replacedBy(songs);
}

SongLibrary SongLibrary::replacedBy(std::vector<Song> &songs) const
{
    SongLibrary next(m_ids);
    next.reserve(songs.size() + roomForKeptSongs);
    for (Song &song : songs) {
        if (song.path.empty())
            continue;
        const std::uint32_t hash = hashOf(song.path);
        if (const std::uint32_t earlier = next.numberOf(song.path, hash)) {
            next.overwrite(next.m_songs[earlier - 1], std::move(song));
            continue;
        }
        if (const std::uint32_t known = numberOf(song.path, hash))
            song.id = m_songs[known - 1].id;
        else if (const auto absent = m_absent.find(song.path); absent != m_absent.end())
            song.id = absent->second.id;
        else if (!next.m_ids.exhausted())
            song.id = next.m_ids.take();
        else
            throw std::overflow_error("Song identity space is exhausted");
        next.append(std::move(song), hash);
    }
    next.sortIds();
    return next;
}

SongLibrary SongLibrary::extendedBy(const std::vector<Song> &songs) const
{
    SongLibrary next = *this;
    next.reserve(m_songs.size() + songs.size());
    for (const Song &song : songs) {
        if (!song.path.empty() && next.place(song) == 0)
            throw std::overflow_error("Song identity space is exhausted");
    }
    return next;
}

void SongLibrary::keep(std::vector<Song> songs, const SongLibrary &former)
{
    for (Song &song : songs) {
        const std::uint32_t hash = hashOf(song.path);
        if (former.m_absent.contains(song.path))
            noteAbsent(song);
        else if (!numberOf(song.path, hash))
            append(std::move(song), hash);
    }
    sortIds();
}

void SongLibrary::reserve(std::size_t songs)
{
    m_songs.reserve(songs);
    m_byId.reserve(songs);
    const std::size_t slots = std::bit_ceil(songs * 2 + 16);
    if (slots <= m_byPath.size())
        return;
    const std::vector<PathSlot> old = std::exchange(m_byPath, std::vector<PathSlot>(slots));
    for (const PathSlot slot : old) {
        if (slot.number != 0)
            placePath(slot);
    }
}

/// The caller keeps the ids in order: new ones are the largest, others are put in their place.
void SongLibrary::append(Song song, std::uint32_t hash)
{
    if (m_songs.size() == m_songs.capacity() || (m_songs.size() + 1) * 2 > m_byPath.size())
        reserve(m_songs.size() * 2 + 16);
    m_searchTexts.append(song);
    m_providerCount += !song.karaokeProvider.empty();
    m_byId.push_back({song.id, static_cast<std::uint32_t>(m_songs.size())});
    m_songs.push_back(std::move(song));
    placePath({hash, static_cast<std::uint32_t>(m_songs.size())});
}

void SongLibrary::overwrite(Song &known, Song song)
{
    m_searchTexts.replace(static_cast<std::size_t>(&known - m_songs.data()), song);
    m_providerCount += !song.karaokeProvider.empty();
    m_providerCount -= !known.karaokeProvider.empty();
    song.id = known.id;
    known = std::move(song);
}

void SongLibrary::placePath(PathSlot slot)
{
    const std::size_t mask = m_byPath.size() - 1;
    std::size_t i = slot.hash & mask;
    while (m_byPath[i].number != 0)
        i = (i + 1) & mask;
    m_byPath[i] = slot;
}

void SongLibrary::sortIds()
{
    if (!std::ranges::is_sorted(m_byId, {}, &IdSlot::id))
        std::ranges::sort(m_byId, {}, &IdSlot::id);
}

std::string titleFromPath(std::string_view path)
{
    const std::string_view title = withoutExtension(fileNameOf(path));
    return title.empty() ? "Unknown song" : std::string(title);
}

} // namespace kest::core
