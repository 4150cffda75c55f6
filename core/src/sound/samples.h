#pragma once
// What every stage of the sound chain agrees on: finite samples between -1 and +1.
#include <algorithm>
#include <cmath>

namespace kest::core {

/// Full scale is the limit; the order of the comparisons lets the compiler use single instructions.
template <class Sample>
inline Sample limited(Sample sample)
{
    return std::min(std::max(sample, Sample(-1)), Sample(1));
}

template <class Sample>
inline Sample cleaned(Sample sample)
{
    return std::isfinite(sample) ? limited(sample) : Sample(0);
}

/// A setting from outside: the neutral value when it is no number, else kept within its range.
inline double bounded(double value, double neutral, double low, double high)
{
    return std::clamp(std::isfinite(value) ? value : neutral, low, high);
}

} // namespace kest::core
