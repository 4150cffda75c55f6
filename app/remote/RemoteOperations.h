#pragma once
#include "base/Feature.h"

namespace kest::qtquick {

/// What a tool that holds the token may ask of the service.
class RemoteOperations : public Feature
{
public:
    using Feature::Feature;
};

} // namespace kest::qtquick
