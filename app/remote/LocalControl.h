#pragma once
#include "base/Feature.h"

namespace kest::qtquick {

/// The socket through which tools on this computer steer the night.
class LocalControl : public Feature
{
public:
    using Feature::Feature;
};

} // namespace kest::qtquick
