#pragma once
#include "base/Feature.h"

namespace kest::qtquick {

/// The songs that singers have asked for, until the DJ decides.
class RemoteRequests : public Feature
{
public:
    using Feature::Feature;
};

} // namespace kest::qtquick
