#pragma once
#include "search/song_search.h"
#include "show/ids.h"
#include "show/records.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace kest::core {

/// How a list of songs enters the library.
enum class LibraryChange {
    extend,             ///< the songs join the present ones
    replace,            ///< they become the whole library; queued songs that are not among them are dropped
    replaceKeepingQueue ///< the same, but songs of the queue and of the loaded performance stay
};

/// The songs of an event in library order, found by id and by path. Paths compare byte for byte. A song whose file is
/// away belongs to the queue that holds it: it is found as well, but no list and no search shows it.
class SongLibrary
{
public:
    explicit SongLibrary(IdCounter ids = {});

    const std::vector<Song> &songs() const { return m_songs; }
    const SearchTexts &searchTexts() const { return m_searchTexts; }
    /// Songs that carry a karaoke provider's code.
    std::size_t providerCount() const { return m_providerCount; }

    const Song *findById(std::int32_t id) const;
    const Song *findByPath(std::string_view path) const;
    /// The song's place in songs(), which an absent one has not.
    std::optional<std::size_t> positionOf(std::int32_t id) const;

    /// Calls found(position) for every match in library order until it answers false.
    void search(const SearchQuery &query, SearchField field, WordMode mode,
                const std::function<bool(std::size_t)> &found) const;
    bool matches(std::size_t position, const SearchQuery &query, SearchField field, WordMode mode) const;

    /// Adds the song, or gives the one with its path all its texts. Answers the id; 0 without a path, with an invalid
    /// provider code or when the ids are used up.
    std::int32_t put(Song song);
    /// The same for a song whose file is away. It joins the others when it is put again.
    std::int32_t putAbsent(Song song);

    /// The library that the songs make of this one. A known path keeps its id; of two songs with one path the first
    /// gives the position, the last the texts. A replacement takes the songs out of the list, releaseSongs() gives them
    /// back. Throws when the ids are used up.
    SongLibrary changedBy(std::vector<Song> &songs, LibraryChange change) const;

    /// Takes over songs of the library that this one was made from, with their ids.
    void keep(std::vector<Song> songs, const SongLibrary &former);
    std::vector<Song> releaseSongs() && { return std::move(m_songs); }

private:
    struct IdSlot
    {
        std::int32_t id;
        std::uint32_t position;
    };
    /// Slots of an open hash table; the hash stands beside the position so that a search seldom touches a song.
    struct PathSlot
    {
        std::uint32_t hash = 0;
        std::uint32_t number = 0; ///< position + 1; 0 marks a free slot
    };

    SongLibrary extendedBy(const std::vector<Song> &songs) const;
    SongLibrary replacedBy(std::vector<Song> &songs) const;
    std::uint32_t numberOf(std::string_view path, std::uint32_t hash) const;
    std::int32_t place(Song song);
    void noteAbsent(const Song &song);
    void reserve(std::size_t songs);
    void append(Song song, std::uint32_t hash);
    void overwrite(Song &known, Song song);
    void placePath(PathSlot slot);
    void sortIds();

    std::vector<Song> m_songs;
    SearchTexts m_searchTexts;
    std::vector<IdSlot> m_byId;
    std::vector<PathSlot> m_byPath;
    std::map<std::string, Song, std::less<>> m_absent; ///< by path
    std::map<std::int32_t, std::string> m_absentPaths; ///< by id
    std::size_t m_providerCount = 0;
    IdCounter m_ids;
};

/// What to call a song of which only the path is known.
std::string titleFromPath(std::string_view path);

} // namespace kest::core
