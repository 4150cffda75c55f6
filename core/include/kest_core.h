#pragma once
// The door to the session core: the show state of one event and the engines behind it.
//
// Every entry may be called from any thread and never throws. A null handle gets the neutral answer: null, 0, 0.0,
// the empty text, or what the entry's line says. So does a failure; kest_core_last_error then tells the reason where
// there is one to tell.
//
// Texts are NUL-terminated UTF-8 of at most 32768 bytes. A text that comes back is valid until the same thread asks
// the core for the next text: copy it at once.
//
// Lists are read by position from 0 to the count; a position outside the list answers 0 or the empty text.

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

typedef struct kest_core kest_core;

// ---- The core of one event

kest_core *kest_core_create(void);
/// No other thread may be inside an entry of this core.
void kest_core_destroy(kest_core *core);
/// The last failure on record; a success seldom clears it. "Invalid Kest core" without a core.
const char *kest_core_last_error(kest_core *core);

// ---- Show state

int kest_core_song_count(kest_core *core);
int kest_core_song_id(kest_core *core, int index);
const char *kest_core_song_path(kest_core *core, int index);
const char *kest_core_song_title(kest_core *core, int index);
const char *kest_core_song_artist(kest_core *core, int index);
const char *kest_core_song_format(kest_core *core, int index);
const char *kest_core_song_cdg_path(kest_core *core, int index);
const char *kest_core_song_karaoke_provider(kest_core *core, int index);
/// Library position of the song, or -1.
int kest_core_song_index_for_id(kest_core *core, int song_id);

/// The rotation, first singer first.
int kest_core_singer_count(kest_core *core);
int kest_core_singer_id(kest_core *core, int index);
const char *kest_core_singer_name(kest_core *core, int index);

/// One queue for all singers, without the loaded performance.
int kest_core_queue_count(kest_core *core);
int kest_core_queue_id(kest_core *core, int index);
int kest_core_queue_singer_id(kest_core *core, int index);
const char *kest_core_queue_singer_name(kest_core *core, int index);
int kest_core_queue_song_id(kest_core *core, int index);
const char *kest_core_queue_path(kest_core *core, int index);
const char *kest_core_queue_title(kest_core *core, int index);
const char *kest_core_queue_artist(kest_core *core, int index);
const char *kest_core_queue_cdg_path(kest_core *core, int index);
const char *kest_core_queue_karaoke_provider(kest_core *core, int index);

/// Performed songs, oldest first. A song that left the library has song id 0; its singer may be gone as well.
int kest_core_history_count(kest_core *core);
int kest_core_history_id(kest_core *core, int index);
int kest_core_history_singer_id(kest_core *core, int index);
const char *kest_core_history_singer_name(kest_core *core, int index);
int kest_core_history_song_id(kest_core *core, int index);
const char *kest_core_history_path(kest_core *core, int index);
const char *kest_core_history_title(kest_core *core, int index);
const char *kest_core_history_artist(kest_core *core, int index);
const char *kest_core_history_cdg_path(kest_core *core, int index);
const char *kest_core_history_karaoke_provider(kest_core *core, int index);
/// Unix seconds with a fraction.
double kest_core_history_played_at(kest_core *core, int index);
/// The id that the next performed song will get.
int kest_core_next_history_id(kest_core *core);

/// The loaded performance; 0 and empty texts when nothing is loaded.
int kest_core_current_song_id(kest_core *core);
int kest_core_current_singer_id(kest_core *core);
const char *kest_core_current_singer_name(kest_core *core);
const char *kest_core_current_path(kest_core *core);
const char *kest_core_current_title(kest_core *core);
const char *kest_core_current_artist(kest_core *core);
const char *kest_core_current_cdg_path(kest_core *core);
const char *kest_core_current_karaoke_provider(kest_core *core);

/// Adds the singer at the end of the rotation and answers the new id. An empty name becomes "Singer".
int kest_core_add_singer(kest_core *core, const char *name);
int kest_core_rename_singer(kest_core *core, int singer_id, const char *name);
/// Removes the singer with the singer's queue entries and loaded performance.
int kest_core_delete_singer(kest_core *core, int singer_id);

/// 1 when a performance is loaded.
int kest_core_play(kest_core *core);
void kest_core_pause(kest_core *core);
void kest_core_stop(kest_core *core);
/// "playing", "paused" or "stopped".
const char *kest_core_playback_status(kest_core *core);
void kest_core_set_music_volume(kest_core *core, double volume);
double kest_core_music_volume(kest_core *core);

void kest_core_clear_current(kest_core *core);
void kest_core_clear_queue(kest_core *core);
/// Forgets singers, queue, loaded performance and performed songs; the library stays.
void kest_core_reset_event(kest_core *core);

// ---- Queue and performance flow

/// Queues the song behind all others and answers the new entry's id.
int kest_core_enqueue(kest_core *core, int song_id, int singer_id);
int kest_core_remove_queued_entry(kest_core *core, int queue_entry_id);
/// One step within the singer's own songs: earlier for a negative direction, later for a positive one.
int kest_core_move_queued_entry(kest_core *core, int queue_entry_id, int direction);
int kest_core_move_queued_entry_to_top(kest_core *core, int queue_entry_id);
/// before_queue_entry_id 0 places the entry behind the singer's last one.
int kest_core_move_queued_entry_to_singer_before(kest_core *core, int queue_entry_id, int singer_id,
                                                 int before_queue_entry_id);
/// before_singer_id 0 moves the singer to the end of the rotation.
int kest_core_move_singer_before(kest_core *core, int singer_id, int before_singer_id);

/// Loads the entry; a performance loaded before goes back to the front of the queue.
int kest_core_activate_queued_entry(kest_core *core, int queue_entry_id);
/// Records the loaded performance as performed and loads the singer's next song.
int kest_core_advance_for_singer(kest_core *core, int singer_id);
/// Takes the newest performed song that can still be sung back out of the history and loads it.
int kest_core_previous(kest_core *core);
/// Loads a performed song again, for any singer; the history keeps it.
int kest_core_replay_history_entry(kest_core *core, int history_entry_id, int singer_id);

/// The rest puts a saved event back in place. None of it changes the library.
int kest_core_restore_current(kest_core *core, int song_id, int singer_id);
int kest_core_restore_history_entry(kest_core *core, int song_id, int singer_id, const char *singer_name,
                                    double played_at);
int kest_core_restore_history_entry_with_song(kest_core *core, const char *media_path, const char *title,
                                              const char *artist, int singer_id, const char *singer_name,
                                              double played_at);
/// The same with the karaoke provider's code; null keeps the one found for the path.
int kest_core_restore_history_entry_with_song_alt(kest_core *core, const char *media_path, const char *title,
                                                  const char *artist, int singer_id, const char *singer_name,
                                                  double played_at, const char *karaoke_provider);

// ---- Media library

/// Adds the file, or updates the song with the same path, and answers the song's id. An empty title is taken from
/// the file's sidecar or name.
int kest_core_add_song(kest_core *core, const char *media_path, const char *title, const char *artist,
                       const char *format);
int kest_core_add_song_with_metadata(kest_core *core, const char *media_path, const char *title, const char *artist,
                                     const char *format, const char *karaoke_provider);
int kest_core_song_id_for_path(kest_core *core, const char *media_path);
/// Changes with every change of the library; never 0.
uint64_t kest_core_library_generation(kest_core *core);

/// Makes the tracks of an index generation the whole library and answers their number. Known paths keep their song
/// ids; queued and loaded songs that are not in the index are dropped. Reads its files without blocking the core.
int kest_core_import_media_index(kest_core *core, const char *index_directory);
/// The same, but songs that the queue or the loaded performance needs stay in the library.
int kest_core_import_media_index_keeping_queue(kest_core *core, const char *index_directory);

// ---- Song search and library browser

/// Search by file name; limit below 1 means 100. Answers the number of results.
int kest_core_search(kest_core *core, const char *query, int limit);
/// field: 1 title, 2 artist, 3 file name, else all of them. word_mode: 1 any word, else all words. provider: empty for
/// all, "?" for songs without a code, or a code.
int kest_core_search_filtered(kest_core *core, const char *query, int limit, int field, int word_mode, int hide_recent,
                              int venue_favorites, const char *provider);
int kest_core_search_result_count(kest_core *core);
int kest_core_search_result_id(kest_core *core, int row);
const char *kest_core_search_result_title(kest_core *core, int row);
const char *kest_core_search_result_artist(kest_core *core, int row);
const char *kest_core_search_result_path(kest_core *core, int row);
const char *kest_core_search_result_format(kest_core *core, int row);
const char *kest_core_search_result_cdg_path(kest_core *core, int row);
const char *kest_core_search_result_karaoke_provider(kest_core *core, int row);
/// 1 when the filename word cache answered the last search or browser query.
int kest_core_search_results_current(kest_core *core);

/// Fills the browser's page and answers the number of all matches.
int kest_core_library_page_search(kest_core *core, const char *query, int offset, int page_size, int field,
                                  int word_mode, int hide_recent, int venue_favorites, const char *provider);
int kest_core_library_page_count(kest_core *core);
int kest_core_library_page_id(kest_core *core, int row);
const char *kest_core_library_page_title(kest_core *core, int row);
const char *kest_core_library_page_artist(kest_core *core, int row);
const char *kest_core_library_page_path(kest_core *core, int row);
const char *kest_core_library_page_format(kest_core *core, int row);
const char *kest_core_library_page_cdg_path(kest_core *core, int row);
const char *kest_core_library_page_karaoke_provider(kest_core *core, int row);

/// 1 for mp3 in any letter case, with or without its dot.
int kest_media_extension_is_mp3(const char *extension);

// ---- Named operations
// Clear the parameters, set each one, run, read the result: all on one thread, which keeps parameters and result of
// its own for every core. Keys and operation names have at most 128 bytes.

void kest_core_operation_parameters_clear(kest_core *core);
void kest_core_operation_parameter_set(kest_core *core, const char *key, const char *value);
/// 1 when the operation answered "ok".
int kest_core_operation_run(kest_core *core, const char *operation);
/// 200, 400, 404 or 500; 500 without a core.
int kest_core_operation_result_status(kest_core *core);
const char *kest_core_operation_result_message(kest_core *core);
const char *kest_core_operation_result_json(kest_core *core);

// ---- Undo and redo of the operator's edits
// Begin, edit, then commit or cancel. Cancel forgets the step, it rolls nothing back. An edit made outside a
// transaction discards all steps.

/// 1 opened, 0 when a transaction is open already.
int kest_core_history_begin(kest_core *core);
/// 1 a step was stored, 0 nothing had changed, -1 no transaction was open or it could not be closed.
int kest_core_history_commit(kest_core *core);
void kest_core_history_cancel(kest_core *core);
void kest_core_history_clear(kest_core *core);
int kest_core_history_transaction_open(kest_core *core);
int kest_core_undo(kest_core *core);
int kest_core_redo(kest_core *core);
int kest_core_undo_count(kest_core *core);
int kest_core_redo_count(kest_core *core);

// ---- Operation job queue
// Runs named operations in the background, one after another, on a show state of its own. One thread at a time may
// use a queue handle; its texts stay valid until the next load, error or destroy.

typedef struct kest_operation_job_queue kest_operation_job_queue;

kest_operation_job_queue *kest_operation_job_queue_create(void);
/// Waits until every accepted job has run.
void kest_operation_job_queue_destroy(kest_operation_job_queue *queue);
/// Refuses further jobs; accepted ones still run.
void kest_operation_job_queue_close(kest_operation_job_queue *queue);
const char *kest_operation_job_queue_last_error(kest_operation_job_queue *queue);

void kest_operation_job_parameters_clear(kest_operation_job_queue *queue);
void kest_operation_job_parameter_set(kest_operation_job_queue *queue, const char *key, const char *value);
/// The job's id, or 0 when it was refused (see the last error).
uint64_t kest_operation_job_submit(kest_operation_job_queue *queue, const char *operation);
/// Drops a finished job.
int kest_operation_job_forget(kest_operation_job_queue *queue, uint64_t job_id);

/// Copies the job's present status for the getters below; 0 when the queue does not know the job.
int kest_operation_job_status_load(kest_operation_job_queue *queue, uint64_t job_id);
uint64_t kest_operation_job_status_id(kest_operation_job_queue *queue);
/// 0 queued, 1 running, 2 succeeded, 3 failed, 4 missing.
int kest_operation_job_status_state(kest_operation_job_queue *queue);
const char *kest_operation_job_status_state_name(kest_operation_job_queue *queue);
int kest_operation_job_status_code(kest_operation_job_queue *queue);
const char *kest_operation_job_status_message(kest_operation_job_queue *queue);
const char *kest_operation_job_status_operation(kest_operation_job_queue *queue);
const char *kest_operation_job_status_json(kest_operation_job_queue *queue);

uint64_t kest_operation_job_queue_submitted_count(kest_operation_job_queue *queue);
uint64_t kest_operation_job_queue_completed_count(kest_operation_job_queue *queue);
uint64_t kest_operation_job_queue_failed_count(kest_operation_job_queue *queue);
/// Jobs queued or running.
uint64_t kest_operation_job_queue_waiting_count(kest_operation_job_queue *queue);
uint64_t kest_operation_job_queue_retained_count(kest_operation_job_queue *queue);
uint64_t kest_operation_job_queue_executor_worker_count(kest_operation_job_queue *queue);
uint64_t kest_operation_job_queue_executor_queued_count(kest_operation_job_queue *queue);

// ---- Settings rules
// A value that is not finite becomes the fallback: the caller's, or the setting's own.

int kest_settings_clamp_application_font_size(int value);
int kest_settings_clamp_marquee_speed(int value);
int kest_settings_clamp_progress_bar_thickness(int value);
int kest_settings_clamp_marquee_singer_count(int value);
int kest_settings_clamp_karaoke_skip_seconds(int value);
int kest_settings_clamp_intro_outro_fade_seconds(int value);
int kest_settings_clamp_jog_seconds(int value);
int kest_settings_clamp_key_semitones(int value);
int kest_settings_clamp_remote_queue_port(int value);
int kest_settings_clamp_statistics_snapshot_limit(int value);
double kest_settings_clamp_audience_font_size(double value, double fallback);
int kest_settings_clamp_audience_position(double value, int fallback);
double kest_settings_clamp_text_shadow_strength(double value);
double kest_settings_clamp_equalizer_gain(double value);
double kest_settings_clamp_fade_seconds(double value);
double kest_settings_clamp_crossfader(double value);
double kest_settings_clamp_lyric_display_scale(double value);
double kest_settings_clamp_tempo(double value);
double kest_settings_clamp_volume(double value, double fallback);

/// Texts are valid until the thread's next call of the same entry.
const char *kest_settings_normalize_marquee_direction(const char *text);
const char *kest_settings_normalize_progress_bar_position(const char *text);
const char *kest_settings_normalize_crossfader_curve(const char *text);
const char *kest_settings_normalize_filler_mode(const char *text);
const char *kest_settings_normalize_playlist_name(const char *text);

/// 0 is deck A alone, 1 is deck B alone.
double kest_filler_crossfader_mix(double position);
/// 1 while the track is within its transition time of the end and all three flags are set.
int kest_filler_should_auto_transition(int transition_enabled, int deck_auto_fade_enabled, int automatic_mode,
                                       double position_milliseconds, double duration_milliseconds,
                                       double transition_seconds);
/// 1 when the value of this key must not be shown.
int kest_diagnostics_key_is_sensitive(const char *key);

// ---- Shared constants

int kest_core_default_common_cache_word_limit(void);
int kest_core_max_common_cache_word_limit(void);
int kest_core_min_common_cache_word_limit(void);
int kest_core_max_marquee_text_length(void);
int kest_core_default_one(void);
int kest_core_default_value_20(void);
int kest_core_default_value_500(void);
double kest_core_default_value_4(void);
double kest_core_default_value_0(void);
double kest_core_default_value_045(void);
double kest_core_default_scale(void);
double kest_core_default_music_volume(void);
int kest_core_limit_256(void);
int kest_core_limit_2000(void);
int kest_core_limit_10000(void);
int kest_core_limit_1mib(void);
int kest_core_max_json_file_bytes(void);
int kest_event_recovery_schema_version(void);
int kest_recovery_limit_50(void);
int kest_recovery_max_archive_bytes(void);
int kest_cdg_max_file_bytes(void);
int kest_lyrics_sync_limit_ms(void);
int kest_profile_limit_80(void);
int kest_queue_recent_performance_window(void);
const char *kest_diagnostics_redacted_text(void);
const char *kest_filler_default_playlist_name(void);

int kest_remote_default_port(void);
int kest_remote_connection_limit(void);
int kest_remote_timeout_seconds(void);
int kest_remote_limit_3(void);
int kest_remote_limit_120(void);
int kest_remote_limit_2048(void);
int kest_remote_limit_4096(void);
int kest_remote_size_limit_64k(void);
int kest_remote_size_limit_128k(void);

const char *kest_audience_default_marquee_direction(void);
int kest_audience_default_value_36(void);
const char *kest_audience_default_progress_bar_position(void);
double kest_audience_default_text_shadow_strength(void);
int kest_audience_text_field_count(void);
int kest_audience_text_field_default_font_size(uint64_t index);
int kest_audience_text_field_default_x(uint64_t index);
int kest_audience_text_field_default_y(uint64_t index);

const char *kest_capabilities_option_name(uint64_t index);
int kest_library_max_visible_search_rows(void);
int kest_library_page_size_option_count(void);
int kest_library_page_size_option(uint64_t index);
int kest_filler_audio_extension_count(void);
const char *kest_filler_audio_extension(uint64_t index);
int kest_media_extension_count(void);
const char *kest_queue_media_extension(uint64_t index);
const char *kest_soundboard_audio_extension(uint64_t index);

// ---- Library export
// A copy of the library with ready-made CSV cells. Its texts live as long as the table.

typedef struct kest_library_export kest_library_export;

kest_library_export *kest_library_export_create(kest_core *core);
void kest_library_export_destroy(kest_library_export *table);
int kest_library_export_count(const kest_library_export *table);
/// Path, artist, title, and the one-line forms of path and CD+G path.
const char *kest_library_export_text_0(const kest_library_export *table, int row);
const char *kest_library_export_text_2(const kest_library_export *table, int row);
const char *kest_library_export_text_3(const kest_library_export *table, int row);
const char *kest_library_export_text_6(const kest_library_export *table, int row);
const char *kest_library_export_text_7(const kest_library_export *table, int row);
const char *kest_library_export_csv_path(const kest_library_export *table, int row);
const char *kest_library_export_csv_filename(const kest_library_export *table, int row);
const char *kest_library_export_csv_artist(const kest_library_export *table, int row);
const char *kest_library_export_csv_title(const kest_library_export *table, int row);
const char *kest_library_export_csv_format(const kest_library_export *table, int row);
const char *kest_library_export_csv_cdg_path(const kest_library_export *table, int row);

/// One CSV cell that no spreadsheet takes for a formula. Valid until the thread's next call of this entry.
const char *kest_csv_quote_field(const char *text);

// ---- Filename word cache
// Create a snapshot, reserve, copy until 0, build, install, destroy. Only create, copy and install touch the core, so
// reserve and build belong on a worker.

typedef struct kest_common_cache_snapshot kest_common_cache_snapshot;

kest_common_cache_snapshot *kest_common_cache_snapshot_create(kest_core *core);
/// Frees the caches that this snapshot took out of the core.
void kest_common_cache_snapshot_release_previous(kest_common_cache_snapshot *snapshot);
int kest_common_cache_snapshot_reserve(kest_common_cache_snapshot *snapshot);
/// Songs copied by this call; 0 when all are, -1 when the library changed.
int kest_common_cache_snapshot_copy_songs(kest_core *core, kest_common_cache_snapshot *snapshot, int chunk);
int kest_common_cache_snapshot_build(kest_common_cache_snapshot *snapshot, int word_limit);
int kest_common_cache_install(kest_core *core, kest_common_cache_snapshot *snapshot);
void kest_common_cache_snapshot_destroy(kest_common_cache_snapshot *snapshot);

int kest_common_cache_ready(kest_core *core);
int kest_common_cache_word_count(kest_core *core);
int kest_common_cache_word_limit(kest_core *core);
uint64_t kest_common_cache_reference_count(kest_core *core);
uint64_t kest_common_cache_resident_bytes(kest_core *core);
double kest_common_cache_build_milliseconds(kest_core *core);
uint64_t kest_common_cache_hits(kest_core *core);
uint64_t kest_common_cache_misses(kest_core *core);

// ---- CD+G renderer
// One thread at a time may use a renderer.

typedef struct kest_cdg_renderer kest_cdg_renderer;

kest_cdg_renderer *kest_cdg_renderer_create(void);
void kest_cdg_renderer_destroy(kest_cdg_renderer *renderer);
int kest_cdg_renderer_load(kest_cdg_renderer *renderer, const char *path);
/// Makes the picture show this moment of the song; 0 when no file is loaded.
int kest_cdg_renderer_render(kest_cdg_renderer *renderer, double seconds);
void kest_cdg_renderer_reset(kest_cdg_renderer *renderer);
/// Red, green, blue, alpha, row after row; the address stays the same until the renderer is destroyed.
const unsigned char *kest_cdg_renderer_pixels(kest_cdg_renderer *renderer);
int kest_cdg_renderer_pixels_size(kest_cdg_renderer *renderer);
int kest_cdg_renderer_width(kest_cdg_renderer *renderer);
int kest_cdg_renderer_height(kest_cdg_renderer *renderer);
/// Grows with every render that changed the picture.
uint64_t kest_cdg_renderer_changed_frames(kest_cdg_renderer *renderer);
/// Pixels that differ from the background; 0 for an empty screen.
int kest_cdg_renderer_content_pixels(kest_cdg_renderer *renderer);

// ---- Storage performance probe and number formats

uint64_t kest_performance_probe_default_write_bytes(void);
/// Reads the answer of the operation "performance_probe" for this thread's getters below.
int kest_performance_probe_parse_result(const char *json);
int kest_performance_probe_ok(void);
const char *kest_performance_probe_message(void);
const char *kest_performance_probe_exported_path(void);
const char *kest_performance_probe_payload_label(void);
const char *kest_performance_probe_identity(void);
int kest_performance_probe_write_present(void);
double kest_performance_probe_write_bytes_per_second(void);
int kest_performance_probe_read_present(void);
double kest_performance_probe_read_bytes_per_second(void);
double kest_performance_probe_total_milliseconds(void);

/// Texts are valid until the thread's next call of one of these three.
const char *kest_format_bytes(uint64_t bytes);
const char *kest_format_bytes_per_second(double rate);
const char *kest_format_milliseconds(double milliseconds);

#ifdef __cplusplus
}
#endif
