#pragma once
// For the folders that the songs come from. The rules of kest_core.h hold here too.
#include "kest_core.h"

#ifdef __cplusplus
extern "C" {
#endif

/// Takes the songs out of the library that lie below none of these folders, except those that the queue or the loaded
/// performance needs, and answers how many are left.
int kest_core_keep_media_folders(kest_core *core, const char *const *folders, int folder_count);

#ifdef __cplusplus
}
#endif
