#pragma once
// Rules for setting values that the desktop program calls without a core. The others are kest_settings_... entries.
#include <string>

namespace kest::core {

int clampKaraokeSkipSeconds(int seconds);
int clampJogSeconds(int seconds);
int clampScheduledAdDurationSeconds(int seconds);
int clampScheduledAdIntervalSeconds(int seconds);

/// 0 to 1; the fallback, as it is, for a value that is not finite.
double clampUnitInterval(double value, double fallback);

/// "off", "manual", "between", "continuous" or "after".
std::string normalizeFillerMode(std::string text);
/// "image", "video" or "text".
std::string normalizeAdMediaType(std::string text);
/// "fullscreen", "overlay" or "marquee".
std::string normalizeAdPlacement(std::string text);

} // namespace kest::core
