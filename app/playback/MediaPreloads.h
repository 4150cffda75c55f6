#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Keeps the next songs in memory.
class MediaPreloads : public Feature
{
public:
    using Feature::Feature;

    void refreshQueuedMediaPreloads();
};

} // namespace kest::qtquick
