#pragma once
// The media index: fast search with typing errors over what kest-indexer wrote, and services beside it. Texts are
// UTF-8 and end with a NUL. Every callback runs on the calling thread before the entry returns, and what it is handed
// lives only until it returns.

#include <stdbool.h>
#include <stddef.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

/// One generation of the index. It never changes, so several threads may search it at once.
typedef struct kest_index kest_index;

/// Opens an index root (the folder with current.txt) or a generation folder. Null when anything is wrong with it.
kest_index *kest_index_open(const char *path);
void kest_index_close(kest_index *handle);
/// The generation folder that was opened.
const char *kest_index_directory(const kest_index *handle);

typedef struct
{
    uint32_t ordinal;
    const char *mediaPath;
    const char *cdgPath; // empty without a CD+G file
    const char *artist;
    const char *title;
    const char *provider; // 1 to 3 capital letters or digits, or empty
} kest_index_hit;
typedef void (*kest_index_hit_fn)(const kest_index_hit *hit, void *user);

/// Hands over at most `max_results` songs whose words resemble the query's, and returns their number. `max_distance` is
/// the number of wrong letters allowed, 3 at most. -1 for bad arguments and for a query too long for its distance.
int32_t kest_index_search(kest_index *handle, const char *query, uint32_t max_distance, size_t max_results,
                          kest_index_hit_fn callback, void *user);

/// Reads the karaoke provider's code from a media file's tags: 1 when there is one, 0 when there is none, -1 when the
/// file names its provider twice or in a way that is no code. The buffer must hold 4 bytes.
int32_t kest_index_provider_of(const char *path, char *buffer, size_t capacity);

typedef void (*kest_index_write_fn)(const char *text, size_t length, void *user);

/// Writes a document (JSON text or GCF text, up to 64 MiB) as GCF text. False means that nothing was written.
bool kest_index_encode_gcf(const char *document, size_t length, kest_index_write_fn write, void *user);

/// Checks the 64 bytes of a signature over a message of at most 256 KiB with the 32 bytes of a public key.
bool kest_index_verify_ed25519(const uint8_t *publicKey, const uint8_t *signature, const uint8_t *message,
                               size_t messageLength);

#ifdef __cplusplus
}
#endif
