#pragma once
#include "kest_core.h"

#include <memory>

namespace kest::qtquick {

/// The live event. A background job keeps a copy; when that is no longer the live core, its result changes no data.
using SharedCore = std::shared_ptr<kest_core>;

inline SharedCore createSharedCore()
{
    return SharedCore(kest_core_create(), kest_core_destroy);
}

} // namespace kest::qtquick
