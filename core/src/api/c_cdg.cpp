#include "api/c_input.h"
#include "cdg/cdg_renderer.h"
#include "kest_core.h"
#include "support/paths.h"

using namespace kest::core;

struct kest_cdg_renderer
{
    CdgRenderer engine;
};

kest_cdg_renderer *kest_cdg_renderer_create()
{
    return guarded<kest_cdg_renderer *>(nullptr, [] { return new kest_cdg_renderer; });
}

void kest_cdg_renderer_destroy(kest_cdg_renderer *renderer)
{
    delete renderer;
}

int kest_cdg_renderer_load(kest_cdg_renderer *renderer, const char *path)
{
    if (!renderer)
        return 0;
    return guarded(0, [&] {
        const auto text = textInput(path);
        return text && renderer->engine.loadFile(pathFromUtf8(*text)) ? 1 : 0;
    });
}

int kest_cdg_renderer_render(kest_cdg_renderer *renderer, double seconds)
{
    return renderer ? guarded(0, [&] { return renderer->engine.renderTo(seconds) ? 1 : 0; }) : 0;
}

void kest_cdg_renderer_reset(kest_cdg_renderer *renderer)
{
    if (renderer)
        renderer->engine.unload();
}

const unsigned char *kest_cdg_renderer_pixels(kest_cdg_renderer *renderer)
{
    return renderer ? renderer->engine.framePixels() : nullptr;
}

int kest_cdg_renderer_pixels_size(kest_cdg_renderer *renderer)
{
    return renderer ? static_cast<int>(renderer->engine.frameBytes()) : 0;
}

int kest_cdg_renderer_width(kest_cdg_renderer *renderer)
{
    return renderer ? CdgRenderer::width : 0;
}

int kest_cdg_renderer_height(kest_cdg_renderer *renderer)
{
    return renderer ? CdgRenderer::height : 0;
}

uint64_t kest_cdg_renderer_changed_frames(kest_cdg_renderer *renderer)
{
    return renderer ? renderer->engine.changedFrames() : 0;
}

int kest_cdg_renderer_content_pixels(kest_cdg_renderer *renderer)
{
    return renderer ? renderer->engine.contentPixels() : 0;
}
