#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Asks before the same song is queued twice.
class DuplicateGuard : public Feature
{
public:
    using Feature::Feature;

    void confirmDuplicateQueueAction();
    void cancelDuplicateQueueAction();
};

} // namespace kest::qtquick
