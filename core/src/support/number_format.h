#pragma once
#include <cstdint>
#include <string>

/// Figures for people, the same in every locale.
namespace kest::core {

std::string formatBytes(std::uint64_t count);
std::string formatBytesPerSecond(double rate);
std::string formatMilliseconds(double milliseconds);

/// A rate as a whole number; 0 when it is not above 0 or not finite.
std::uint64_t wholeRate(double rate);

} // namespace kest::core
