#pragma once
// The door to the session core: the show state of one event and the engines behind it.
#ifdef __cplusplus
extern "C" {
#endif

typedef struct kest_core kest_core;

#ifdef __cplusplus
}
#endif
