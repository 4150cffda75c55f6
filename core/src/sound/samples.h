#pragma once
// What every stage of the sound chain agrees on: finite samples. Louder ones than full scale pass through it whole, as
// a volume still follows.
#include <algorithm>
#include <cmath>

namespace kest::core {

/// For what comes from outside. No decoder exceeds full scale by more than a few dB, but a broken file may hold
/// anything. The order of the comparisons lets the compiler use single instructions.
template <class Sample>
inline Sample cleaned(Sample sample)
{
    constexpr Sample loudest = 4;
    return std::isfinite(sample) ? std::min(std::max(sample, -loudest), loudest) : Sample(0);
}

/// A setting from outside: the neutral value when it is no number, else kept within its range.
inline double bounded(double value, double neutral, double low, double high)
{
    return std::clamp(std::isfinite(value) ? value : neutral, low, high);
}

} // namespace kest::core
