#include "kest_core.h"

kest_cdg_renderer *kest_cdg_renderer_create()
{
    return nullptr;
}

void kest_cdg_renderer_destroy(kest_cdg_renderer *) {}

int kest_cdg_renderer_load(kest_cdg_renderer *, const char *)
{
    return 0;
}

int kest_cdg_renderer_render(kest_cdg_renderer *, double)
{
    return 0;
}

void kest_cdg_renderer_reset(kest_cdg_renderer *) {}

const unsigned char *kest_cdg_renderer_pixels(kest_cdg_renderer *)
{
    return nullptr;
}

int kest_cdg_renderer_pixels_size(kest_cdg_renderer *)
{
    return 0;
}

int kest_cdg_renderer_width(kest_cdg_renderer *)
{
    return 0;
}

int kest_cdg_renderer_height(kest_cdg_renderer *)
{
    return 0;
}

uint64_t kest_cdg_renderer_changed_frames(kest_cdg_renderer *)
{
    return 0;
}

int kest_cdg_renderer_content_pixels(kest_cdg_renderer *)
{
    return 0;
}
