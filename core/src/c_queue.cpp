#include "kest_core.h"

int kest_core_enqueue(kest_core *, int, int)
{
    return 0;
}

int kest_core_remove_queued_entry(kest_core *, int)
{
    return 0;
}

int kest_core_move_queued_entry(kest_core *, int, int)
{
    return 0;
}

int kest_core_move_queued_entry_to_top(kest_core *, int)
{
    return 0;
}

int kest_core_move_queued_entry_to_singer_before(kest_core *, int, int, int)
{
    return 0;
}

int kest_core_move_singer_before(kest_core *, int, int)
{
    return 0;
}

int kest_core_activate_queued_entry(kest_core *, int)
{
    return 0;
}

int kest_core_advance_for_singer(kest_core *, int)
{
    return 0;
}

int kest_core_previous(kest_core *)
{
    return 0;
}

int kest_core_replay_history_entry(kest_core *, int, int)
{
    return 0;
}

int kest_core_restore_current(kest_core *, int, int)
{
    return 0;
}

int kest_core_restore_history_entry(kest_core *, int, int, const char *, double)
{
    return 0;
}

int kest_core_restore_history_entry_with_song(kest_core *, const char *, const char *, const char *, int, const char *,
                                              double)
{
    return 0;
}

int kest_core_restore_history_entry_with_song_alt(kest_core *, const char *, const char *, const char *, int,
                                                  const char *, double, const char *)
{
    return 0;
}
