#include "kest_core.h"

int kest_core_add_song(kest_core *, const char *, const char *, const char *, const char *)
{
    return 0;
}

int kest_core_add_song_with_metadata(kest_core *, const char *, const char *, const char *, const char *, const char *)
{
    return 0;
}

int kest_core_song_id_for_path(kest_core *, const char *)
{
    return 0;
}

uint64_t kest_core_library_generation(kest_core *)
{
    return 0;
}

int kest_core_import_media_index(kest_core *, const char *)
{
    return 0;
}

int kest_core_import_media_index_keeping_queue(kest_core *, const char *)
{
    return 0;
}
