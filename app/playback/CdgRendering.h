#pragma once
#include "kest_core.h"

#include <QImage>
#include <QString>

#include <memory>

namespace kest::qtquick {

struct CdgRendererDeleter
{
    void operator()(kest_cdg_renderer *renderer) const { kest_cdg_renderer_destroy(renderer); }
};
using CdgRenderer = std::unique_ptr<kest_cdg_renderer, CdgRendererDeleter>;

/// A copy of the renderer's picture; null while the screen holds too little to be worth showing.
QImage cdgPicture(kest_cdg_renderer *renderer);

/// The fullest of the first pictures of a song as a "data:image/png" text; empty when there is none. For worker
/// threads.
QString renderCdgThumbnail(const QString &cdgPath);

} // namespace kest::qtquick
