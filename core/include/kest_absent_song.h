#pragma once
// For an event that comes back without some of its files. The rules of kest_core.h hold here too.
#include "kest_core.h"

#ifdef __cplusplus
extern "C" {
#endif

/// Like kest_core_add_song_with_metadata, for a song whose file is not there now, so that it can be queued until the
/// file is back. No file is looked for: its lyrics are where the caller says. The song belongs to its queue: no search,
/// list or export shows it until it is added as a song that is there.
int kest_core_add_absent_song(kest_core *core, const char *media_path, const char *title, const char *artist,
                              const char *format, const char *cdg_path, const char *karaoke_provider);

#ifdef __cplusplus
}
#endif
