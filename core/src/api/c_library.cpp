#include "api/core_handle.h"
#include "kest_absent_song.h"
#include "kest_media_folders.h"
#include "library/index_import.h"
#include "library/media_scan.h"
#include "library/providers.h"
#include "library/song_library.h"
#include "support/text.h"

#include <span>
#include <stdexcept>

using namespace kest::core;

namespace {

void recordError(kest_core &core, std::string_view message)
{
    const std::lock_guard hold(core.lock);
    core.lastError = message;
}

/// What the operator knows about a file goes before what its name or sidecar tells.
void applyTexts(Song &song, std::string_view title, std::string_view artist, std::string_view format)
{
    if (!title.empty()) {
        song.title = title;
        song.artist = artist;
        song.format = format;
    } else if (!format.empty()) {
        song.format = format;
    }
}

struct SongTexts
{
    const char *path;
    const char *title;
    const char *artist;
    const char *format;
    const char *provider;
};

/// `describe` makes the song of its path; what the caller knows goes before that. `put` gives it its id.
template <typename Describe, typename Put>
int addSong(kest_core &core, const SongTexts &given, const Describe &describe, const Put &put)
{
    const auto path = readPathText(given.path);
    if (!path) {
        recordError(core, pathRefused);
        return 0;
    }
    const auto title = readText(given.title);
    const auto artist = readText(given.artist);
    const auto format = readText(given.format);
    if (!title || !artist || !format) {
        recordError(core, textRefused);
        return 0;
    }
    const auto provider = readProvider(given.provider);
    if (path->empty() || !provider)
        return 0;

    Song song = describe(*path); // may wait for a slow drive, so nobody waits for us here
    applyTexts(song, trimBlanks(*title), trimBlanks(*artist), trimBlanks(*format));
    if (given.provider)
        song.karaokeProvider = *provider;
    const std::lock_guard hold(core.lock);
    return put(std::move(song));
}

int addPresentSong(kest_core &core, const SongTexts &given)
{
    return addSong(core, given, songFromPath, [&](Song song) {
        const int id = core.state.addSong(std::move(song));
        if (id != 0)
            noteLibraryChanged(core);
        return id;
    });
}

int addAbsentSong(kest_core &core, const SongTexts &given, const char *cdgPathText)
{
    const auto cdgPath = readPathText(cdgPathText);
    if (!cdgPath) {
        recordError(core, pathRefused);
        return 0;
    }
    const auto describe = [&](const std::string &path) {
        return Song{.path = path, .title = titleFromPath(path), .cdgPath = *cdgPath};
    };
    return addSong(core, given, describe, [&](Song song) { return core.state.addAbsentSong(std::move(song)); });
}

int importMediaIndex(kest_core &core, const char *indexDirectory, LibraryChange change)
{
    const std::lock_guard alone(core.importLock);
    const auto folder = readPathText(indexDirectory);
    if (!folder) {
        recordError(core, pathRefused);
        return 0;
    }
    std::vector<Song> songs;
    try {
        songs = readIndexTracks(*folder);
    } catch (const std::runtime_error &failure) {
        recordError(core, failure.what());
        return 0;
    }
    const std::size_t count = changeLibrary(core, std::move(songs), change);
    recordError(core, "");
    return static_cast<int>(count);
}

int keepMediaFolders(kest_core &core, std::span<const char *const> paths)
{
    const std::lock_guard alone(core.importLock);
    std::vector<std::string> folders;
    for (const char *path : paths) {
        std::optional<std::string> folder = readPathText(path);
        if (!folder || folder->empty()) {
            recordError(core, pathRefused);
            return kest_core_song_count(&core);
        }
        folders.push_back(std::move(*folder));
    }
    return static_cast<int>(keepFolders(core, std::move(folders)));
}

int importGuarded(kest_core *core, const char *indexDirectory, LibraryChange change)
{
    return core && indexDirectory ? guarded(0, [=] { return importMediaIndex(*core, indexDirectory, change); }) : 0;
}

} // namespace

int kest_core_add_song(kest_core *core, const char *media_path, const char *title, const char *artist,
                       const char *format)
{
    return kest_core_add_song_with_metadata(core, media_path, title, artist, format, nullptr);
}

int kest_core_add_song_with_metadata(kest_core *core, const char *media_path, const char *title, const char *artist,
                                     const char *format, const char *karaoke_provider)
{
    return core ? guarded(0,
                          [=] { return addPresentSong(*core, {media_path, title, artist, format, karaoke_provider}); })
                : 0;
}

int kest_core_add_absent_song(kest_core *core, const char *media_path, const char *title, const char *artist,
                              const char *format, const char *cdg_path, const char *karaoke_provider)
{
    return core ? guarded(0,
                          [=] {
                              return addAbsentSong(*core, {media_path, title, artist, format, karaoke_provider},
                                                   cdg_path);
                          })
                : 0;
}

int kest_core_song_id_for_path(kest_core *core, const char *media_path)
{
    return answer(core, 0, [=] {
        const auto path = readPathText(media_path);
        const Song *song = path ? core->state.findSongByPath(*path) : nullptr;
        return song && core->state.library()->positionOf(song->id) ? song->id : 0;
    });
}

uint64_t kest_core_library_generation(kest_core *core)
{
    return answer(core, uint64_t{0}, [=] { return core->libraryGeneration; });
}

int kest_core_import_media_index(kest_core *core, const char *index_directory)
{
    return importGuarded(core, index_directory, LibraryChange::replace);
}

int kest_core_import_media_index_keeping_queue(kest_core *core, const char *index_directory)
{
    return importGuarded(core, index_directory, LibraryChange::replaceKeepingQueue);
}

int kest_core_keep_media_folders(kest_core *core, const char *const *folders, int folder_count)
{
    const std::size_t count = folders && folder_count > 0 ? static_cast<std::size_t>(folder_count) : 0;
    return core ? guarded(0, [=] { return keepMediaFolders(*core, {folders, count}); }) : 0;
}
