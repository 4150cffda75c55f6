#pragma once
#include <span>
#include <string_view>

/// Producers of karaoke discs, known by the short code that collectors put into file names: "[SC] Artist - Title".
namespace kest::core {

struct KaraokeProvider
{
    std::string_view code;
    std::string_view name;
};

std::span<const KaraokeProvider> karaokeProviders();

} // namespace kest::core
