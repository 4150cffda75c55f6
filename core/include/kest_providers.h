#pragma once
#include <span>
#include <string>
#include <string_view>

/// Producers of karaoke discs, known by the short code that collectors put into file names: "[SC] Artist - Title".
namespace kest::core {

struct KaraokeProvider
{
    std::string_view code;
    std::string_view name;
};

std::span<const KaraokeProvider> karaokeProviders();

struct ProviderSplit
{
    std::string rest;
    std::string code;
};

/// Takes a known code in brackets off the front or the end of a title.
ProviderSplit splitProviderToken(std::string_view text);

} // namespace kest::core
