#include "kest_core.h"

int kest_core_song_count(kest_core *)
{
    return 0;
}

int kest_core_song_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_song_path(kest_core *, int)
{
    return "";
}

const char *kest_core_song_title(kest_core *, int)
{
    return "";
}

const char *kest_core_song_artist(kest_core *, int)
{
    return "";
}

const char *kest_core_song_format(kest_core *, int)
{
    return "";
}

const char *kest_core_song_cdg_path(kest_core *, int)
{
    return "";
}

const char *kest_core_song_karaoke_provider(kest_core *, int)
{
    return "";
}

int kest_core_song_index_for_id(kest_core *, int)
{
    return -1;
}

int kest_core_singer_count(kest_core *)
{
    return 0;
}

int kest_core_singer_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_singer_name(kest_core *, int)
{
    return "";
}

int kest_core_queue_count(kest_core *)
{
    return 0;
}

int kest_core_queue_id(kest_core *, int)
{
    return 0;
}

int kest_core_queue_singer_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_queue_singer_name(kest_core *, int)
{
    return "";
}

int kest_core_queue_song_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_queue_path(kest_core *, int)
{
    return "";
}

const char *kest_core_queue_title(kest_core *, int)
{
    return "";
}

const char *kest_core_queue_artist(kest_core *, int)
{
    return "";
}

const char *kest_core_queue_cdg_path(kest_core *, int)
{
    return "";
}

const char *kest_core_queue_karaoke_provider(kest_core *, int)
{
    return "";
}

int kest_core_history_count(kest_core *)
{
    return 0;
}

int kest_core_history_id(kest_core *, int)
{
    return 0;
}

int kest_core_history_singer_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_history_singer_name(kest_core *, int)
{
    return "";
}

int kest_core_history_song_id(kest_core *, int)
{
    return 0;
}

const char *kest_core_history_path(kest_core *, int)
{
    return "";
}

const char *kest_core_history_title(kest_core *, int)
{
    return "";
}

const char *kest_core_history_artist(kest_core *, int)
{
    return "";
}

const char *kest_core_history_cdg_path(kest_core *, int)
{
    return "";
}

const char *kest_core_history_karaoke_provider(kest_core *, int)
{
    return "";
}

double kest_core_history_played_at(kest_core *, int)
{
    return 0.0;
}

int kest_core_current_song_id(kest_core *)
{
    return 0;
}

int kest_core_current_singer_id(kest_core *)
{
    return 0;
}

const char *kest_core_current_singer_name(kest_core *)
{
    return "";
}

const char *kest_core_current_path(kest_core *)
{
    return "";
}

const char *kest_core_current_title(kest_core *)
{
    return "";
}

const char *kest_core_current_artist(kest_core *)
{
    return "";
}

const char *kest_core_current_cdg_path(kest_core *)
{
    return "";
}

const char *kest_core_current_karaoke_provider(kest_core *)
{
    return "";
}

int kest_core_add_singer(kest_core *, const char *)
{
    return 0;
}

int kest_core_rename_singer(kest_core *, int, const char *)
{
    return 0;
}

int kest_core_delete_singer(kest_core *, int)
{
    return 0;
}

int kest_core_play(kest_core *)
{
    return 0;
}

void kest_core_pause(kest_core *) {}

void kest_core_stop(kest_core *) {}

const char *kest_core_playback_status(kest_core *)
{
    return "stopped";
}

void kest_core_set_music_volume(kest_core *, double) {}

double kest_core_music_volume(kest_core *)
{
    return 0.0;
}

void kest_core_clear_current(kest_core *) {}

void kest_core_clear_queue(kest_core *) {}

void kest_core_reset_event(kest_core *) {}
