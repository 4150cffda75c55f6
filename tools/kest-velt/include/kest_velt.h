#pragma once
// The tag library Velt: tags of media files and structured documents. No entry keeps state between calls; every
// callback runs on the calling thread before the entry returns, and what it is handed lives only until it returns.

#include <stdbool.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

// ---- Structured documents: JSON text or the compact text form GCF

enum {
    KEST_VELT_FORMAT_JSON = 0,
    KEST_VELT_FORMAT_GCF = 1,
    KEST_VELT_FORMAT_AUTO = 2, // GCF where it is shorter and reads back equal
};

typedef void (*kest_velt_write_fn)(const char *text, uint64_t length, void *user);

/// Reads a document of 1 byte to 64 MiB in either form and writes it in the wanted one.
/// False means that nothing was written.
bool kest_velt_convert_structured(const char *data, uint64_t length, uint32_t format, kest_velt_write_fn write,
                                  void *user);

// ---- The ID3v2 tag at the start of an MP3 file

/// Length of the whole tag, told from the first (at most 10) bytes of the file; 0 without a tag, -1 when the header
/// is not acceptable.
int64_t kest_velt_id3_tag_size(const uint8_t *data, uint64_t length);

typedef void (*kest_velt_id3_reply_fn)(const char *json, uint64_t json_length, const uint8_t *tag, uint64_t tag_length,
                                       void *user);

/// Reads the tag and, where an edit document is given, builds the edited one. The caller writes the new file: the
/// returned tag followed by the old file from the reply's "audioOffset" on.
void kest_velt_id3_edit(const uint8_t *tag, uint64_t tag_length, const char *edits, uint64_t edits_length,
                        kest_velt_id3_reply_fn reply, void *user);

// ---- Whole media files behind a stream of the caller

enum {
    KEST_VELT_STREAM_READ = 0,       // buffer, length: bytes stored, 0 at the end
    KEST_VELT_STREAM_WRITE = 1,      // buffer, length: bytes taken
    KEST_VELT_STREAM_SEEK = 2,       // offset, origin in length (0 start, 1 end, 2 current): the new position
    KEST_VELT_STREAM_LENGTH = 3,     // total length, the position stays
    KEST_VELT_STREAM_SET_LENGTH = 4, // offset: the new length
    KEST_VELT_STREAM_FLUSH = 5,
};

/// Answers one operation; any negative result fails or cancels, and a callback that cancels fails every later call.
typedef int64_t (*kest_velt_stream_fn)(void *user, int32_t op, int64_t offset, uint8_t *buffer, uint64_t length);

/// The last pointer and length before `user` are always null and 0.
typedef void (*kest_velt_report_fn)(const char *json, uint64_t json_length, const uint8_t *unused,
                                    uint64_t unused_length, void *user);

/// Reports the tags of a media file and, where an edit document is given, changes them first. Without edits the stream
/// is never written. A failed edit is taken back, but an edit moves the file's tail in place, so an interruption
/// damages the file: pass a copy.
void kest_velt_media_apply(kest_velt_stream_fn stream, void *stream_user, const char *edits, uint64_t edits_length,
                           kest_velt_report_fn report, void *report_user);

/// The same report without edits and without pictures ("artwork" is empty), so that a look-up in thousands of files
/// does not read their covers.
void kest_velt_media_look_up(kest_velt_stream_fn stream, void *stream_user, kest_velt_report_fn report,
                             void *report_user);

#ifdef __cplusplus
}
#endif
