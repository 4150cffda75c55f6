#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Compares what the window shows with what the features hold, and signals only what changed.
class PublishedState : public Feature
{
public:
    using Feature::Feature;
};

} // namespace kest::qtquick
