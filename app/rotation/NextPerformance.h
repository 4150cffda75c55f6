#pragma once
#include "operator/Feature.h"

namespace kest::qtquick {

/// Who sings next and what, and the advance of the rotation.
class NextPerformance : public Feature
{
public:
    using Feature::Feature;

    void previousPerformance();
};

} // namespace kest::qtquick
