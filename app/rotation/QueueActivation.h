#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Makes a queued song the loaded one, after a question where a song would be replaced.
class QueueActivation : public Feature
{
public:
    using Feature::Feature;

    void activateQueueEntry(int index);
    void confirmQueueActivation();
    void cancelQueueActivation();
};

} // namespace kest::qtquick
