#include "kest_settings_rules.h"

#include "support/text.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

namespace kest::core {
namespace {

std::string choose(std::string text, std::initializer_list<std::string_view> accepted, std::string_view otherwise)
{
    text = lowerAscii(trimmedText(std::move(text)));
    return std::ranges::find(accepted, text) != accepted.end() ? text : std::string(otherwise);
}

} // namespace

int clampKaraokeSkipSeconds(int seconds)
{
    return std::clamp(seconds, 0, 30);
}

int clampJogSeconds(int seconds)
{
    return std::clamp(seconds, 1, 60);
}

int clampScheduledAdDurationSeconds(int seconds)
{
    return std::clamp(seconds, 5, 600);
}

int clampScheduledAdIntervalSeconds(int seconds)
{
    return std::clamp(seconds, 10, 3600);
}

double clampUnitInterval(double value, double fallback)
{
    return std::isfinite(value) ? std::clamp(value, 0.0, 1.0) : fallback;
}

std::string normalizeFillerMode(std::string text)
{
    std::string mode =
        choose(std::move(text), {"off", "manual", "between", "between singers", "continuous", "after"}, "off");
    return mode == "between singers" ? "between" : mode;
}

std::string normalizeAdMediaType(std::string text)
{
    return choose(std::move(text), {"image", "video", "text"}, "text");
}

std::string normalizeAdPlacement(std::string text)
{
    return choose(std::move(text), {"fullscreen", "overlay", "marquee"}, "fullscreen");
}

} // namespace kest::core
