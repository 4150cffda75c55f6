#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Durations and missing files of queued songs.
class QueuedMedia : public Feature
{
public:
    using Feature::Feature;

    void refreshQueueDurations();
};

} // namespace kest::qtquick
